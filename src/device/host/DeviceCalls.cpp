/*
 * Sends calls to the host and finds the caller of a reply by its number. The Call with a callback
 * stores it under a new number and sends that number along; OnReply takes the callback out and
 * runs it.
 */
#include "device/host/DeviceCalls.h"

#include <map>

#include "device/host/Host.h"
#include "device/host/HostMessages.h"
#include "engine/base/Log.h"

using engine::Json;

namespace device {
namespace {

constexpr const char* kReplies = "DeviceMessageReceiver";
std::map<int32_t, DeviceCalls::Reply> awaitedReplies;
int32_t lastRequest = 0;

}  // namespace

void DeviceCalls::Call(const std::string& function, const Json& data) {
  try {
    AnsweringHost().CallDevice(function, data.Write());
  } catch (const HostError& error) {
    engine::Log::Warning("The application can't {0}: {1}", function, error.what());
    // Reply in the phone's place, as the callback would otherwise stay in `awaitedReplies`.
    if (!data["request"].IsNull()) PostReply(data["request"].ToInt32());
  }
}

void DeviceCalls::Call(const std::string& function, const Json& data, Reply reply) {
  HostMessages::MakeReceiver<DeviceReplies>(kReplies);
  const int32_t request = ++lastRequest;
  const Json numbered = data.Clone();
  numbered.Members().Set("request", request);
  // Store the callback before the call: LocalHost posts its reply during it.
  awaitedReplies[request] = std::move(reply);
  Call(function, numbered);
}

void DeviceCalls::OnReply(const std::string& text) {
  const Json reply = Json::Parse(text);
  // The entry is taken out first, so a second reply with the same number finds nothing and is only
  // logged.
  const auto awaited = awaitedReplies.extract(reply["request"].ToInt32());
  if (awaited) {
    awaited.mapped()(reply);
  } else {
    engine::Log::Warning("Nobody awaits the device's reply {0}", reply["request"].ToInt32());
  }
}

void DeviceCalls::PostReply(int32_t request) {
  HostMessages::Send(kReplies, "OnDeviceReply", Json::Object({{"request", request}}).Write());
}

}  // namespace device

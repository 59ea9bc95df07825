// A script runtime, and an application around the game whose answers the test sets.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/DispatcherEx.h"
#include "device/Types.h"
#include "device/host/DeviceCalls.h"
#include "device/host/Host.h"
#include "device/host/HostMessages.h"
#include "device/sdk/SDKManager.h"
#include "engine/ScriptTypes.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "launcher/Types.h"
#include "launcher/identity/GameConfig.h"

// Lets scripts and native code use the device layer while every device call ends in a recording
// host. Code under test finds that host through the static Host::current, which the constructor
// sets and the destructor clears before host_ itself is destroyed. Run drives the script side;
// Reply and Answer send messages back the way a device would. The host pointer, sdkID and
// dispatcher queue are shared by the whole process, so these tests can't run side by side in one
// process.
class DeviceFixture : public testing::Test {
 protected:
  struct TestHost final : device::Host {
    // Keeps the name but no request, so a CallSDK made before a CallDevice would shift the indices
    // that Answer relies on.
    std::optional<std::string> CallSDK(const std::string&, const std::string& function,
                                       const std::string& data) override {
      calls.push_back(function);
      if (fails) throw device::HostError("no");
      if (function == "nothing") return std::nullopt;
      return data;
    }
    void CallDevice(const std::string& function, const std::string& data) override {
      // Recorded before the throw, so failed calls show up in the lists too.
      calls.push_back(function);
      requests.push_back(engine::Json::Parse(data));
      if (fails) throw device::HostError("no");
    }
    std::string GetScreenSafeArea() override { return {}; }
    std::vector<std::string> calls;
    std::vector<engine::Json> requests;
    bool fails = false;
  };

  DeviceFixture() {
    engine::RegisterScriptTypes();
    launcher::RegisterTypes();
    device::RegisterTypes();
    core::DispatcherEx::Clear();
    device::Host::current = &host_;
    launcher::GameConfig::sdkID = 1;
  }
  ~DeviceFixture() override {
    device::SDKManager::Reset();
    device::Host::current = nullptr;
    launcher::GameConfig::sdkID = 10000;
  }

  std::string Run(const std::string& script) {
    const auto results = lua_.DoString(script, "test");
    return results.empty() ? "" : results.front().ToText();
  }
  static void Reply(const std::string& text) {
    device::HostMessages::Send("SDKMessageReceiver", "OnGameSDKCallback", text);
  }
  // To the latest of the device's calls with that name.
  void Answer(const std::string& function, engine::Json reply) {
    // Counts down so that the newest match wins. The same index must fit calls and requests.
    for (size_t i = host_.calls.size(); i-- > 0;) {
      if (host_.calls[i] != function) continue;
      reply.Members().Set("request", host_.requests[i]["request"]);
      device::HostMessages::Send("DeviceMessageReceiver", "OnDeviceReply", reply.Write());
      // Runs what the reply has queued, so its callbacks are done when Answer returns.
      return core::DispatcherEx::Drain();
    }
    FAIL() << function;
  }

  engine::World world_;
  engine::LuaState lua_;
  TestHost host_;
};

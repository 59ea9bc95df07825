// Decodes message bodies from the network. The connection has open requests, short routes and a schema.
#include "engine/base/Log.h"
#include "net/buffers/MemoryPool.h"
#include "net/messages/MessageProtocol.h"
#include "net/messages/ProtoManager.h"

using engine::Json;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static const bool quiet = [] {
    engine::Log::SetReceiver([](engine::LogLevel, std::string_view) {});
    PomeloNet::ProtoManager::InitOrignalProtos(
        Json::Parse(R"({"ask":{"optional string text":1}})"),
        Json::Parse(
            R"({"ask":{"required uInt32 code":1,"repeated string names":2},"on.push":{"optional float x":1}})"),
        Json::Parse(R"(["on.push","json"])"));
    return true;
  }();
  static_cast<void>(quiet);
  using PomeloNet::ProtoManager;
  PomeloNet::MessageProtocol protocol({}, "", ProtoManager::dict, ProtoManager::serverProtos,
                                      ProtoManager::clientProtos);
  const Pomelo::Common::MemoryPool::Frame frame;
  protocol.encode("ask", 1, PomeloNet::MSG_REQUEST, Json::Object());
  protocol.encode("json", 2, PomeloNet::MSG_REQUEST, Json::Object());
  const auto body = Pomelo::Common::MemoryPool::Instance->Alloc(size);
  std::copy_n(data, size, body->Used().begin());
  try {
    protocol.decode(body);
  } catch (const std::runtime_error&) {
    // The transport also catches this error, logs it and continues.
  }
  return 0;
}

// Decodes message bodies by a schema that has all types. The result is encoded, decoded and encoded again;
// both encodings must be equal.
#include <algorithm>
#include <cstdlib>

#include "engine/base/Log.h"
#include "net/buffers/MemoryPool.h"
#include "net/messages/ProtoManager.h"
#include "net/messages/Protobuf.h"

using engine::Json;

// Built on the first call and kept for later inputs, since parsing the schema each time would cost
// more than most decodings. The same definitions serve both directions, so whatever is encoded can
// be decoded again.
static const Pomelo::Protobuf::Protobuf& Codec() {
  static const auto codec = [] {
    engine::Log::SetReceiver([](engine::LogLevel, std::string_view) {});
    const Json schema = PomeloNet::ProtoManager::parseProtoObject(Json::Parse(
        R"({"optional uInt32 a":1,"optional sInt32 b":2,"optional float c":3,"optional double d":4,
            "optional byte e":5,"optional string f":6,"optional Tree g":7,"repeated uInt32 h":8,
            "repeated string i":9,"repeated Tree j":10,"optional uInt64 k":11,"repeated Lost l":12})"));
    // `Tree` contains itself, once and as a list, so an input can nest messages. `Lost` has no
    // definition here, which tests a field of unknown type.
    const Json tree = PomeloNet::ProtoManager::parseProtoObject(
        Json::Parse(R"({"optional Tree next":1,"repeated Tree all":2,"repeated byte bytes":3})"));
    const Json protos = Json::Object({{"route", schema}, {"message Tree", tree}});
    return std::make_unique<Pomelo::Protobuf::Protobuf>(protos, protos);
  }();
  return *codec;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const Pomelo::Common::MemoryPool::Frame frame;
  const Json msg = Codec().decode("route", {data, size});
  if (msg.IsNull()) return 0;
  const auto written = Codec().encode("route", msg);
  // The first encoding is compared, not the input, because one message can have several encodings,
  // for example with its fields in another order.
  const auto again = Codec().encode("route", Codec().decode("route", written->Used()));
  if (!std::ranges::equal(written->Used(), again->Used())) std::abort();
  return 0;
}

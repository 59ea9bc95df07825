// Encodes and decodes the messages of a running battle. Each phone sends and receives twenty of them a
// second. Each must take less than 10 us. After the first message, none may need a new packet buffer
// ("new_buffers").
#include <benchmark/benchmark.h>

#include "net/buffers/MemoryPool.h"
#include "net/messages/MessageProtocol.h"
#include "net/messages/PackageProtocol.h"
#include "net/messages/ProtoManager.h"

namespace PomeloNet {
namespace {

using engine::Json;
using Pomelo::Common::MemoryPool;

constexpr std::string_view kUploadRoute = "replicator.replicationHandler.uploadCharState";
constexpr std::string_view kFrameRoute = "onCharStateChange";
constexpr const char* kInput =
    R"({"optional int32 eventID":1,"optional uInt32 key":2,"optional uInt32 state":3,
    "optional int32 dirX":4,"optional int32 dirZ":5,"optional int32 storageValue":6})";

// Puts the same Input type into both schemas, for the upload and for the frame. This must run
// before Codec, which is given the tables of ProtoManager that are filled here.
void LoadSchemas() {
  const std::string input = kInput;
  const std::string upload = R"({"required uInt32 clientGuid":1,"required uInt32 playerID":2,
      "required uInt32 frameID":3,"message Input":)" +
                             input + R"(,"repeated Input inputs":4})";
  const std::string frame = R"({"required int32 frameID":1,"message Player":{"required uInt32 playerID":1,
      "message Input":)" + input +
                            R"(,"repeated Input inputs":2},"repeated Player playerInputs":2})";
  Json client = Json::Object({{std::string(kUploadRoute), Json::Parse(upload)}});
  Json server = Json::Object({{std::string(kFrameRoute), Json::Parse(frame)}});
  ProtoManager::InitOrignalProtos(client, server, Json::Array({kFrameRoute}));
}

// Leaves out eventID, which the schema marks as optional.
Json Input(int direction) {
  return Json::Object({{"key", 1}, {"state", 1}, {"dirX", direction}, {"dirZ", -7071}, {"storageValue", 0}});
}

// Makes one end of a connection. The caller names its own schemas first and those of the other end
// second; the constructor takes them in the reverse order. Both ends use the same key, so that one
// can read what the other has written.
std::unique_ptr<MessageProtocol> Codec(bool ciphered, const Json& client, const Json& server) {
  const std::vector<uint8_t> key{3, 1, 4, 1, 5, 9, 2, 6};
  return std::make_unique<MessageProtocol>(key, ciphered ? "rc4" : "", ProtoManager::dict, server, client);
}

// Reports how many times the pool had no buffer to offer during the lifetime of this object. It
// has to be created after the first message and before the measured loop, because the count begins
// at construction and is written to the state in the destructor.
class NewBuffers {
 public:
  explicit NewBuffers(benchmark::State& state) : state_(state) {}
  ~NewBuffers() {
    state_.counters["new_buffers"] = static_cast<double>(MemoryPool::Instance->poolMiss - before_);
  }

 private:
  benchmark::State& state_;
  const uint64_t before_ = MemoryPool::Instance->poolMiss;
};

void EncodeInputUpload(benchmark::State& state) {
  LoadSchemas();
  const auto codec = Codec(state.range(0) != 0, ProtoManager::clientProtos, ProtoManager::serverProtos);
  const Json msg = Json::Object({{"clientGuid", 12},
                                 {"playerID", 3},
                                 {"frameID", 2400},
                                 {"inputs", Json::Array({Input(7071), Input(100)})}});
  const auto encode = [&] {
    // Each run opens its own frame. It is declared before the package, so the package is destroyed
    // first and the frame closes last.
    MemoryPool::Frame frame;
    // Two layers are measured together: the message is encoded first, and the result is then
    // wrapped in a package.
    const auto package = PackageProtocol::encode(PKG_DATA, codec->encode(kUploadRoute, 0, MSG_REQUEST, msg));
    benchmark::DoNotOptimize(package->Used().data());
  };
  // The first message may need new buffers. It is encoded before the counter exists, so these are
  // not reported.
  encode();
  const NewBuffers counter(state);
  for (auto _ : state) encode();
}
BENCHMARK(EncodeInputUpload)->ArgName("cipher")->Arg(0)->Arg(1);

void DecodeTenPlayerFrame(benchmark::State& state) {
  LoadSchemas();
  const auto codec = Codec(state.range(0) != 0, ProtoManager::clientProtos, ProtoManager::serverProtos);
  // The schemas are swapped, which makes this the server's end. It only prepares the package; its
  // work is not measured.
  const auto server = Codec(state.range(0) != 0, ProtoManager::serverProtos, ProtoManager::clientProtos);
  const Json players = Json::Array();
  for (int id = 1; id <= 10; ++id)
    players.Elements().Add(Json::Object({{"playerID", id}, {"inputs", Json::Array({Input(id * 100)})}}));
  const Json msg = Json::Object({{"frameID", 2400}, {"playerInputs", players}});
  // Encoded once and kept through the whole loop, so every run decodes the same bytes.
  const auto package = PackageProtocol::encode(PKG_DATA, server->encode(kFrameRoute, 0, MSG_REQUEST, msg));
  const auto decode = [&] {
    MemoryPool::Frame frame;
    return codec->decode(PackageProtocol::decode(package).body);
  };
  // Besides checking that all ten players come out, this decodes the first message ahead of the
  // counter, as the single call of `encode` does in the upload benchmark.
  if (decode().data["playerInputs"].Elements().Size() != 10) state.SkipWithError("The frame was not read");
  const NewBuffers counter(state);
  for (auto _ : state) benchmark::DoNotOptimize(decode());
}
BENCHMARK(DecodeTenPlayerFrame)->ArgName("cipher")->Arg(0)->Arg(1);

}  // namespace
}  // namespace PomeloNet

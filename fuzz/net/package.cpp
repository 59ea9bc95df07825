// Lets a complete client handle the bytes that a server sends, from the start of the connection. The first
// byte of the input sets the size of the pieces in which the others arrive.
#include <algorithm>

#include "engine/base/Log.h"
#include "net/session/PomeloClient.h"
#include "net/transport/Transporter.h"

namespace {

class Stream final : public PomeloNet::Transporter {
 public:
  using Transporter::Transporter;
  void open() override { handlers_.connected(); }
  void receive() override {}
  void send(const Pomelo::Common::BytesPtr&) override {}
  bool IsSocketConnected() const override { return !Closed(); }
};

class NoTimers final : public PomeloNet::Timers {
 public:
  int64_t NowMs() const override { return 0; }
  uint64_t Start(int64_t, int64_t, std::function<void()>) override { return 1; }
  void Stop(uint64_t) override {}
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  // At lower levels, every disconnection would log its call stack, which would take most of the time.
  engine::Log::SetFilter(engine::LogLevel::Warning);
  static const auto before = engine::Log::SetReceiver([](engine::LogLevel, std::string_view) {});
  if (size == 0) return 0;
  NoTimers timers;
  std::shared_ptr<Stream> stream;
  PomeloNet::PomeloClient::Services services;
  services.timers = &timers;
  services.transports = [&](const PomeloNet::TransportAddress&, PomeloNet::TransportHandlers handlers) {
    return stream = std::make_shared<Stream>(std::move(handlers));
  };
  const auto client =
      PomeloNet::PomeloClient::Create("::1", 1, PomeloNet::NetworkProtocol::Tcp, {}, 0, services);
  int answers = 0;
  const auto count = [&](const engine::Json&, uint32_t) { ++answers; };
  client->connect([&](const engine::Json&, uint32_t) { client->request("ask", count); });
  client->on("push", 1, [&](const engine::Json&, uint32_t) { client->request("more", count); });

  std::span<const uint8_t> rest(data + 1, size - 1);
  const size_t piece = data[0] + size_t{1};
  while (!rest.empty()) {
    const auto bytes = rest.first(std::min(piece, rest.size()));
    stream->processBytes(bytes);
    rest = rest.subspan(bytes.size());
  }
  return 0;
}

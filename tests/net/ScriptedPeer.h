// A game server inside the test, which takes the place of the transport, and timers that the test advances.
#pragma once

#include <gtest/gtest.h>

#include <map>

#include "net/session/PomeloClient.h"
#include "tests/net/Wire.h"

namespace net_test {

class ManualTimers final : public PomeloNet::Timers {
 public:
  int64_t NowMs() const override { return now_; }
  uint64_t Start(int64_t delayMs, int64_t periodMs, std::function<void()> action) override {
    timers_[++lastId_] = {now_ + delayMs, periodMs, std::move(action)};
    return lastId_;
  }
  void Stop(uint64_t id) override { timers_.erase(id); }

  void Advance(int64_t ms) {
    const int64_t end = now_ + ms;
    while (true) {
      const auto next = std::min_element(timers_.begin(), timers_.end(), [](const auto& a, const auto& b) {
        return a.second.due < b.second.due;
      });
      if (next == timers_.end() || next->second.due > end) break;
      now_ = next->second.due;
      const auto action = next->second.action;
      if (next->second.period > 0) {
        next->second.due += next->second.period;
      } else {
        timers_.erase(next);
      }
      action();
    }
    now_ = end;
  }
  // As if the process was paused: the timers that were due meanwhile run once, at the end.
  void Pause(int64_t ms) {
    now_ += ms;
    for (auto& [id, timer] : timers_) timer.due = std::max(timer.due, now_);
    Advance(0);
  }
  size_t Count() const { return timers_.size(); }

 private:
  struct Timer {
    int64_t due = 0;
    int64_t period = 0;
    std::function<void()> action;
  };
  int64_t now_ = 1'000'000;
  uint64_t lastId_ = 0;
  std::map<uint64_t, Timer> timers_;
};

// Records what the client sends, and passes packages to it like a transport: exceptions of handlers are
// logged.
class ScriptedPeer final : public PomeloNet::Transport {
 public:
  explicit ScriptedPeer(PomeloNet::TransportHandlers handlers) : handlers_(std::move(handlers)) {}

  void open() override {
    connected = reachable;
    handlers_.connected();
  }
  void receive() override {
    if (!connected) throw std::runtime_error("not connected");
    receiving = true;
  }
  void send(const Pomelo::Common::BytesPtr& package) override {
    if (!closed) sent.push_back(Hex(package));
  }
  void Update() override { ++updates; }
  bool IsSocketConnected() const override { return connected; }
  bool IsHeldBack() const override { return heldBack; }
  void close() override {
    closed = true;
    connected = false;
  }

  void Deliver(PomeloNet::PackageType type, std::string_view body) {
    try {
      handlers_.package(PomeloNet::PackageProtocol::encode(type, Pooled(body)));
    } catch (const std::exception& error) {
      engine::Log::Error("{0}", error.what());
    }
  }
  // A data package: the flag byte, then the rest.
  void Push(std::string_view route, std::string_view json) {
    Deliver(PomeloNet::PKG_DATA,
            std::string(1, 6) + static_cast<char>(route.size()) + std::string(route) + std::string(json));
  }
  void Respond(uint8_t id, std::string_view json) {
    Deliver(PomeloNet::PKG_DATA, std::string(1, 4) + static_cast<char>(id) + std::string(json));
  }
  // A part of a long package.
  void DeliverPart() { handlers_.heard(); }
  void Disconnect() { handlers_.disconnected(); }

  static inline bool reachable = true;
  bool connected = false;
  bool receiving = false;
  bool heldBack = false;
  bool closed = false;
  int updates = 0;
  std::vector<std::string> sent;

 private:
  PomeloNet::TransportHandlers handlers_;
};

// A client and its server. Over TCP, the client is ready after `Welcome` was called.
struct Connection {
  explicit Connection(PomeloNet::NetworkProtocol protocol = PomeloNet::NetworkProtocol::Tcp) {
    PomeloNet::PomeloClient::Services services;
    services.timers = &timers;
    services.transports = [this](const PomeloNet::TransportAddress&, PomeloNet::TransportHandlers handlers) {
      peer = std::make_shared<ScriptedPeer>(std::move(handlers));
      return peer;
    };
    client = PomeloNet::PomeloClient::Create(
        "10.0.0.7", 3010, protocol, [this](const auto&) { ++connects; }, 5, services);
  }
  bool Connect() {
    return client->connect([this](const engine::Json& data, uint32_t id) {
      EXPECT_EQ(id, 0u);
      results.push_back(data.Write());
    });
  }
  void Welcome(std::string_view reply = R"({"code":200,"sys":{}})") {
    Connect();
    peer->Deliver(PomeloNet::PKG_HANDSHAKE, reply);
    peer->sent.clear();
    results.clear();
  }

  ManualTimers timers;
  std::shared_ptr<ScriptedPeer> peer;
  std::shared_ptr<PomeloNet::PomeloClient> client;
  int connects = 0;
  std::vector<std::string> results;
};

}  // namespace net_test

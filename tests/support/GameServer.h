// A small game server for tests and for trying out clients. It accepts connections over TCP, KCP and
// socket.io, only from this machine, and distributes the inputs of battles as frames (see FrameRelay.h).
// Its network can be made slow, lossy or unreliable.
#pragma once

#include <future>
#include <map>
#include <thread>

#include <boost/asio/dispatch.hpp>

#include "tests/support/Client.h"

namespace game_server {

class FrameRelay;

class GameServer final : private Hub {
 public:
  using Options = Hub::Options;

  GameServer() : GameServer(Options{}) {}
  explicit GameServer(Options options);
  ~GameServer() override;

  uint16_t GetTcpPort() const { return tcp_->GetPort(); }
  uint16_t GetKcpPort() const { return kcp_->GetPort(); }
  uint16_t GetSocketIoPort() const { return socketIo_->GetPort(); }

  // These may be called from any thread, also by handlers, and have taken effect when they return.

  // In place of an earlier handler of the route. Requests to other routes are answered with code 404.
  void Handle(std::string route, Handler handler);
  // The connections that are open, by number; they count from 1 in the order in which they came.
  std::vector<int> GetConnections();
  // The conditions of one connection, also of one that is still to come, or of all without their own.
  void SetLink(int connection, const LinkConditions& conditions);
  void SetLink(const LinkConditions& conditions);
  // Calls `action(Client&)` for a connection, if it is open, or for all.
  template <class F>
  void ForOne(int connection, F action) {
    Do([&] {
      if (const auto client = Find(connection)) action(*client);
    });
  }
  template <class F>
  void ForAll(F action) {
    for (const int connection : GetConnections()) ForOne(connection, action);
  }

 private:
  template <class F>
  void Do(F action) {
    std::promise<void> done;
    boost::asio::dispatch(io_, [&] {
      action();
      done.set_value();
    });
    done.get_future().wait();
  }
  void Run();
  std::shared_ptr<Client> Find(int connection) const;

  const Options& GetOptions() const override { return options_; }
  boost::asio::io_context& GetIo() override { return io_; }
  int NextNumber() override { return ++lastNumber_; }
  void OnConnected(const std::shared_ptr<Client>& client) override;
  void OnMessage(Client& client, uint32_t id, const std::string& route, const engine::Json& body) override;

  Options options_;
  boost::asio::io_context io_{1};
  std::map<std::string, Handler> handlers_;
  std::map<int, LinkConditions> links_;
  std::map<int, std::weak_ptr<Client>> clients_;
  int lastNumber_ = 0;
  std::unique_ptr<FrameRelay> battles_;
  std::unique_ptr<Listener> tcp_, kcp_, socketIo_;
  std::thread thread_;
};

}  // namespace game_server

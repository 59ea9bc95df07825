// A world with the connection manager, as in the game. The test advances it frame by frame.
#pragma once

#include <thread>

#include "core/DispatcherEx.h"
#include "engine/World.h"
#include "net/PomeloClientManager.h"
#include "tests/support/GameServer.h"
#include "tests/support/Script.h"

namespace game_server {

class ConnectedGame {
 public:
  ConnectedGame() { core::DispatcherEx::Clear(); }
  ~ConnectedGame() {
    manager.Disconnect();
    core::DispatcherEx::Clear();
  }

  void Frame() {
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    world.Frame(0.002);
    core::DispatcherEx::Drain();
  }
  // Turns frames until `done()`; false after 20 seconds.
  template <class F>
  bool Until(F done) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!done()) {
      if (std::chrono::steady_clock::now() > end) return false;
      Frame();
    }
    return true;
  }
  // A client that is ready for requests.
  net::PomeloClientManager::Client Connect(PomeloNet::NetworkProtocol protocol, uint16_t port) {
    int32_t code = 0;
    const auto client = manager.NewClient("127.0.0.1:" + std::to_string(port), protocol,
                                          Script([&](int32_t result) { code = result; }));
    Until([&] { return code != 0; });
    manager.SetMainClient(client);
    bool ready = false;
    manager.Connect(client, Script([&](const engine::Json&) { ready = true; }));
    Until([&] { return ready; });
    return client;
  }

  engine::World world;
  net::PomeloClientManager& manager = AddManager(world);

 private:
  static net::PomeloClientManager& AddManager(engine::World& world) {
    engine::Registry::Add<net::PomeloClientManager>();
    return world.CreateObject("managers").AddComponent<net::PomeloClientManager>();
  }
};

}  // namespace game_server

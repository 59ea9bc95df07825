// Accepts TCP connections, and creates a client of the given type for each socket.
#pragma once

#include <boost/asio/ip/tcp.hpp>

#include "tests/support/Client.h"

namespace game_server {

// Kind needs a constructor from hub and socket, and an Open method that starts it.
template <class Kind>
class StreamListener final : public Listener {
 public:
  StreamListener(Hub& hub, uint16_t port)
      : hub_(hub), acceptor_(hub.GetIo(), {boost::asio::ip::address_v4::loopback(), port}) {
    Accept();
  }
  // Asks the socket, because for port 0 the system chooses a free one.
  uint16_t GetPort() const override { return acceptor_.local_endpoint().port(); }

 private:
  void Accept() {
    acceptor_.async_accept([this](const boost::system::error_code& end, boost::asio::ip::tcp::socket socket) {
      // The acceptor was closed, so this object may be gone already: return without touching it.
      if (end == boost::asio::error::operation_aborted) return;
      if (!end) {
        const auto client = std::make_shared<Kind>(hub_, std::move(socket));
        // The hub learns of the client before Open lets it receive anything.
        hub_.OnConnected(client);
        client->Open();
      }
      Accept();
    });
  }

  Hub& hub_;
  boost::asio::ip::tcp::acceptor acceptor_;
};

}  // namespace game_server

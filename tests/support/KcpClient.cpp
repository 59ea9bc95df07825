// Connections over KCP, which sends lost datagrams again.
#include <boost/asio/ip/udp.hpp>
#include <map>

#include "net/transport/KcpSession.h"
#include "tests/support/PackageClient.h"

namespace game_server {
namespace {

using boost::asio::ip::udp;
using Status = boost::system::error_code;
using std::chrono::steady_clock;

// Cut to 32 bits, so it starts again from 0 after about 49.7 days.
uint32_t Now() {
  using namespace std::chrono;
  return static_cast<uint32_t>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

// Larger than the client's window, as a server sends much more than it receives.
constexpr uint32_t kSendWindow = 128;

// Puts a KCP session between datagrams and packages. Datagrams pass the simulated link in both
// directions, so what the link loses is a loss for KCP as well.
class KcpClient final : public PackageClient {
 public:
  KcpClient(Hub& hub, udp::socket& socket, const udp::endpoint& peer, uint32_t conv)
      : PackageClient(hub),
        session_(
            conv,
            [this, &socket, peer](std::span<const uint8_t> datagram) {
              // The bytes are copied, as the link may send them long after the session's buffer
              // has changed.
              out_->CarryDatagram([&socket, peer, data = Data(datagram.begin(), datagram.end())] {
                Status ignored;
                socket.send_to(boost::asio::buffer(data), peer, 0, ignored);
              });
            },
            kSendWindow) {}

  void OnDatagram(Data datagram) {
    // Noted before the link can drop the datagram, and also when the connection is closed. A
    // closed client that goes on sending thus keeps its entry and isn't taken for a new one.
    heard_ = steady_clock::now();
    if (!IsOpen()) return;
    in_->CarryDatagram([this, datagram = std::move(datagram)] {
      // One datagram may complete nothing or several pieces of data, so all that is ready is
      // taken.
      session_.Input(datagram, Now());
      std::array<uint8_t, 4096> bytes;
      while (const size_t count = session_.Receive(bytes)) Take(std::span(bytes).first(count));
    });
  }
  void Update() {
    if (IsOpen()) session_.Update(Now());
  }
  // Nobody says goodbye over KCP.
  bool IsSilent() const { return steady_clock::now() - heard_ > std::chrono::seconds(30); }

 private:
  void Write(Data package) override { session_.Send(package, Now()); }
  // There is nothing to close, as the socket belongs to the listener and serves all clients.
  void Close() override {}

  PomeloNet::KcpSession session_;
  steady_clock::time_point heard_;
};

class KcpListener final : public Listener {
 public:
  explicit KcpListener(Hub& hub)
      : hub_(hub),
        socket_(hub.GetIo(), {boost::asio::ip::address_v4::loopback(), hub.GetOptions().kcpPort}),
        timer_(hub.GetIo()) {
    Read();
    Tick();
  }
  uint16_t GetPort() const override { return socket_.local_endpoint().port(); }

 private:
  void Read() {
    socket_.async_receive_from(
        boost::asio::buffer(datagram_), from_, [this](const Status& end, size_t count) {
          // The socket is closed and the listener may be gone, so no member may be used.
          if (end == boost::asio::error::operation_aborted) return;
          // The bytes are copied out, because the next `Read` uses `datagram_` and `from_` again.
          if (!end) OnDatagram({datagram_.begin(), datagram_.begin() + static_cast<std::ptrdiff_t>(count)});
          Read();
        });
  }
  void OnDatagram(std::vector<uint8_t> datagram) {
    std::span<const uint8_t> rest = datagram;
    PomeloNet::KcpSegment first;
    if (!first.Read(rest)) return;
    // All clients share one socket, so a connection is known by its sender and `conv` together.
    // Another `conv` from the same sender is a new connection.
    std::shared_ptr<KcpClient>& client = clients_[{from_, first.conv}];
    if (!client) {
      client = std::make_shared<KcpClient>(hub_, socket_, from_, first.conv);
      // Sets the link's conditions, so it comes before the first datagram is passed on.
      hub_.OnConnected(client);
    }
    client->OnDatagram(std::move(datagram));
  }
  void Tick() {
    timer_.expires_after(std::chrono::milliseconds(10));
    timer_.async_wait([this](const Status& end) {
      if (end) return;
      for (auto entry = clients_.begin(); entry != clients_.end();) {
        entry->second->Update();
        if (entry->second->IsSilent()) {
          // Others may still hold the client, so it is cut before the listener lets go of it.
          entry->second->Cut();
          entry = clients_.erase(entry);
        } else {
          ++entry;
        }
      }
      Tick();
    });
  }

  Hub& hub_;
  udp::socket socket_;
  boost::asio::steady_timer timer_;
  std::array<uint8_t, 2048> datagram_;
  udp::endpoint from_;
  // Declared after `socket_` and so destroyed before it, as the clients refer to the socket.
  std::map<std::pair<udp::endpoint, uint32_t>, std::shared_ptr<KcpClient>> clients_;
};

}  // namespace

std::unique_ptr<Listener> ListenKcp(Hub& hub) {
  return std::make_unique<KcpListener>(hub);
}

}  // namespace game_server

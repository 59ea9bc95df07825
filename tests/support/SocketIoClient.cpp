// Connections over socket.io (a websocket, version 4 of the engine protocol). The simulated network
// conditions (see Link.h) apply to whole messages; other data is only delayed.
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>

#include "engine/base/Log.h"
#include "tests/support/StreamListener.h"

namespace game_server {
namespace {

namespace beast = boost::beast;
using boost::asio::ip::tcp;
using engine::Json;
using Status = beast::error_code;

constexpr std::chrono::seconds kPingInterval(5);

// Each text begins with a digit of the engine protocol: 0 opens the session, 2 is a ping, 4 a
// message. After a 4 comes the digit of socket.io: 0 connects, 1 disconnects, 2 is an event.
// Received texts pass through in_ and sent ones through out_. Pending reads and writes hold a
// shared pointer, so the client outlives them.
class SocketIoClient final : public Client {
 public:
  SocketIoClient(Hub& hub, tcp::socket socket) : Client(hub), stream_(std::move(socket)), ping_(hub.GetIo()) {
    stream_.text(true);
  }

  void Open() {
    stream_.async_accept([self = Self()](const Status& end) {
      if (end) return self->Cut();
      const Json session = Json::Object({{"sid", engine::ToText(int64_t{self->number})},
                                         {"upgrades", Json::Array()},
                                         {"pingInterval", std::chrono::milliseconds(kPingInterval).count()},
                                         {"pingTimeout", std::chrono::milliseconds(kPingInterval).count()}});
      // The session has to be the first packet, so pinging and reading start after it.
      self->Write("0" + session.Write());
      self->Ping();
      self->Read();
    });
  }

  // The body goes out as a string that contains JSON, whereas Push embeds it as a value:
  // {"id":7,"body":"{\"n\":1}"}.
  void Respond(uint32_t id, const std::string&, const Json& body) override {
    Emit(Json::Object({{"id", id}, {"body", body.Write()}}));
  }
  void Push(const std::string& route, const Json& body) override {
    Emit(Json::Object({{"route", route}, {"body", body}}));
  }
  void Kick() override { Write("41"); }

 private:
  std::shared_ptr<SocketIoClient> Self() {
    return std::static_pointer_cast<SocketIoClient>(shared_from_this());
  }

  void Read() {
    stream_.async_read(buffer_, [self = Self()](const Status& end, size_t) {
      if (end) return self->Cut();
      const std::string text = beast::buffers_to_string(self->buffer_.data());
      // A read appends to the buffer; without this the next text would begin with the old one. The
      // text was copied before.
      self->buffer_.clear();
      self->in_->CarryStream([client = self.get(), text] { client->OnText(text); });
      if (self->IsOpen()) self->Read();
    });
  }
  // Other packets, such as the 3 that answers a ping, are ignored. An exception from parsing or
  // from the hub is logged and goes no further.
  void OnText(const std::string& text) {
    try {
      if (text == "40") Write("40" + Json::Object({{"sid", number}}).Write());
      if (text.starts_with("42")) OnEvent(Json::Parse(text.substr(2))[size_t{0}].String());
    } catch (const std::exception& error) {
      engine::Log::Error("Connection {0}: {1}", number, error.what());
    }
  }
  // The event's name is the whole message: id-length-route{...}
  void OnEvent(std::string_view text) {
    // Takes a number and the dash after it from the front of text. For 12-5-a.b.c{"x":1} the first
    // call returns 12, the second 5, and a.b.c{"x":1} remains.
    const auto takeNumber = [&text] {
      const size_t length = std::min(text.find('-'), text.size());
      const int32_t number = engine::ParseInt32(text.substr(0, length));
      text.remove_prefix(std::min(text.size(), length + 1));
      return static_cast<uint32_t>(number);
    };
    const uint32_t id = takeNumber();
    // takeNumber runs before substr looks at text, so the route is cut from what follows the
    // length.
    const std::string route(text.substr(0, takeNumber()));
    hub_.OnMessage(*this, id, route, Json::Parse(text.substr(route.size())));
  }

  void Emit(const Json& message) { Write("42" + Json::Array({"message", message}).Write()); }
  void Write(std::string text) {
    if (!IsOpen()) return;
    const auto write = [this, text = std::move(text)] {
      outgoing_.push_back(text);
      // Starts writing only if nothing else was queued, since a websocket stream allows one write
      // at a time. Otherwise WriteNext goes on by itself when the current write ends.
      if (outgoing_.size() == 1) WriteNext();
    };
    out_->CarryStream(write);
  }
  void WriteNext() {
    stream_.async_write(boost::asio::buffer(outgoing_.front()), [self = Self()](const Status& end, size_t) {
      if (end) return self->Cut();
      // Removed only now, because the write used the string's memory until it ended.
      self->outgoing_.pop_front();
      if (!self->outgoing_.empty()) self->WriteNext();
    });
  }
  void Ping() {
    ping_.expires_after(kPingInterval);
    // The timer holds a weak pointer, so that pinging alone doesn't keep a client alive.
    // Cancelling the timer sets end, which stops the chain.
    ping_.async_wait([weak = weak_from_this(), this](const Status& end) {
      const auto keep = weak.lock();
      if (!keep || end) return;
      Write("2");
      Ping();
    });
  }
  void Close() override {
    ping_.cancel();
    beast::get_lowest_layer(stream_).close();
  }

  beast::websocket::stream<beast::tcp_stream, false> stream_;
  boost::asio::steady_timer ping_;
  beast::flat_buffer buffer_;
  std::deque<std::string> outgoing_;  // the first one is being written
};

}  // namespace

std::unique_ptr<Listener> ListenSocketIo(Hub& hub) {
  return std::make_unique<StreamListener<SocketIoClient>>(hub, hub.GetOptions().socketIoPort);
}

}  // namespace game_server

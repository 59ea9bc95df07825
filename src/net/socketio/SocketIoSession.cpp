/*
 * Translates between the text packets of a websocket and a queue of events that TakeEvents
 * empties. The server's open packet supplies the time limits and is answered with a connect
 * packet; once the server confirms that, the packets held back by Emit are sent and "open" is
 * queued. Pings are answered directly, without an event. mutex_ guards the event queue, the early
 * packets and the connected flag, which the socket's handlers share with the callers of Emit and
 * TakeEvents.
 */
#include "net/socketio/SocketIoSession.h"

#include <algorithm>

#include "net/messages/ReceivedJson.h"

namespace net {
namespace {

using engine::Json;

// Limit of queued events, in case the program doesn't call Update.
constexpr size_t kMaxArrivedBytes = 64 << 20;
// Limits for one call of TakeEvents, so that many events can't block a frame.
constexpr size_t kMostTaken = 1000;
constexpr size_t kMostBytesTaken = 4 << 20;

// The first character of a received text tells the kind of engine packet. If that is a message, the second
// character tells the kind of socket.io packet.
enum EnginePacket : char { Open = '0', CloseByServer = '1', Ping = '2', Message = '4' };
enum SocketIoPacket : char { Connected = '0', Disconnect = '1', ServerEvent = '2', ConnectError = '4' };
constexpr const char* kPong = "3";
// Both digits of a message: '4' for the engine packet, then the kind of socket.io packet, here '0'
// to connect and below '2' for an event.
constexpr const char* kConnect = "40";
constexpr const char* kEvent = "42";

// These names are reserved for events that the session queues itself; a server event with such a
// name is skipped, or it would look like a change of the connection.
bool IsOwnEvent(const std::string& name) {
  return name == "open" || name == "error" || name == "close";
}

}  // namespace

std::shared_ptr<SocketIoSession> SocketIoSession::Create(const std::string& url) {
  const std::shared_ptr<SocketIoSession> client(new SocketIoSession);
  // The session owns the socket, so the socket's handlers hold only a weak reference. A shared one
  // would form a cycle and keep both alive.
  const std::weak_ptr<SocketIoSession> weak = client;
  client->socket_ =
      std::make_unique<WebSocket>(url, WebSocket::Handlers{.message =
                                                               [weak](const std::string& text) {
                                                                 if (const auto self = weak.lock())
                                                                   self->OnText(text);
                                                               },
                                                           .closed =
                                                               [weak](const std::string& reason) {
                                                                 if (const auto self = weak.lock())
                                                                   self->Queue("close", reason);
                                                               }});
  return client;
}

void SocketIoSession::Emit(const std::string& name) {
  std::string packet = kEvent + Json::Array({name}).Write();
  // Held while sending too, so that a new packet can't overtake the early ones that OnConnected
  // sends under the same mutex.
  const std::scoped_lock guard(mutex_);
  if (connected_) {
    socket_->Send(std::move(packet));
  } else {
    early_.push_back(std::move(packet));
  }
}

std::vector<SocketIoSession::Event> SocketIoSession::TakeEvents() {
  std::vector<Event> taken;
  const std::scoped_lock guard(mutex_);
  // The limits are tested before each event, so one larger than the byte limit is still taken. Of
  // three events of 3 MB, two are taken: the sum is 3 MB before the second and 6 MB before the
  // third.
  for (size_t bytes = 0; !arrived_.empty() && taken.size() < kMostTaken && bytes < kMostBytesTaken;) {
    bytes += arrived_.front().size;
    taken.push_back(std::move(arrived_.front()));
    arrived_.pop_front();
    arrivedBytes_ -= taken.back().size;
  }
  return taken;
}

void SocketIoSession::OnText(const std::string& text) {
  if (text.empty()) return;
  try {
    switch (text[0]) {
      case EnginePacket::Open:
        return OnOpenPacket(text);
      case EnginePacket::CloseByServer:
        return socket_->Close();
      case EnginePacket::Ping:
        // Returns the ping's payload: "2probe" is answered with "3probe".
        return socket_->Send(kPong + text.substr(1));
      case EnginePacket::Message:
        return OnSocketIoPacket(std::string_view(text).substr(1));
    }
  } catch (const std::exception& error) {
    // A packet that can't be handled becomes an event, and the session stays open.
    Queue("error", error.what());
  }
}

void SocketIoSession::OnOpenPacket(const std::string& text) {
  const Json session = PomeloNet::ParseReceived(text.substr(1));
  // The server pings in this interval and gives up after this time-out; use the same limits here.
  constexpr int64_t longest = 3'600'000;
  const auto part = [&](const char* name) {
    // Negative values count as 0 and large ones as an hour, so the sum can't overflow. 25000 and
    // 20000 give a limit of 45 seconds.
    return std::clamp<int64_t>(session[name].ToInt64(), 0, longest);
  };
  silenceLimit_ = std::chrono::milliseconds(part("pingInterval") + part("pingTimeout"));
  socket_->Send(kConnect);
}

void SocketIoSession::OnSocketIoPacket(std::string_view packet) {
  if (packet.empty()) return;
  switch (packet[0]) {
    case SocketIoPacket::Connected:
      return OnConnected();
    case SocketIoPacket::Disconnect:
      return socket_->Close();
    case SocketIoPacket::ServerEvent:
      return OnEvent(packet.substr(1));
    case SocketIoPacket::ConnectError:
      // Queued before closing, so that the error text comes ahead of "close".
      Queue("error", std::string(packet.substr(1)));
      return socket_->Close();
  }
}

void SocketIoSession::OnConnected() {
  {
    const std::scoped_lock guard(mutex_);
    // A repeated confirmation is ignored, so "open" is queued only once.
    if (std::exchange(connected_, true)) return;
    for (std::string& packet : early_) socket_->Send(std::move(packet));
    early_.clear();
  }
  socket_->SetSilenceLimit(silenceLimit_);
  Queue("open", nullptr);
}

void SocketIoSession::OnEvent(std::string_view packet) {
  // Skip an id before the arguments: it requests an acknowledgement, which this client doesn't send.
  packet.remove_prefix(std::min(packet.find('['), packet.size()));
  const Json arguments = PomeloNet::ParseReceived(packet);
  const std::string& name = arguments[size_t{0}].String();
  if (IsOwnEvent(name)) return;
  // Only the first argument is passed on, but the whole packet's size counts towards the limits.
  Queue(name, arguments.Elements().Size() > 1 ? arguments[1] : Json(), packet.size());
}

void SocketIoSession::Queue(std::string name, Json data, size_t size) {
  const std::scoped_lock guard(mutex_);
  // A full queue drops the event and ends the connection. "close" is still accepted, so that the
  // program learns of the end.
  if (arrivedBytes_ > kMaxArrivedBytes && name != "close") return socket_->Close();
  // Adds a fixed share, so that events with little or no data count too. The sum is stored with
  // the event, and TakeEvents subtracts the same amount.
  size += sizeof(Event);
  arrivedBytes_ += size;
  arrived_.push_back({std::move(name), std::move(data), size});
}

}  // namespace net

/*
 * Runs a websocket client on Boost.Beast as chains of asynchronous operations on the socket
 * thread. The public methods only post work there, where opening goes from resolving through
 * connecting and the handshake into a read loop, while writes form a chain of their own. A single
 * timer limits opening, then silence, then closing. Failures, timeouts and a requested close all
 * meet in End, which reports the reason once.
 */
#include "net/socketio/WebSocket.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "net/transport/SocketThread.h"

namespace net {
namespace {

namespace beast = boost::beast;
using boost::asio::ip::tcp;
using Status = beast::error_code;

// 16 MiB. A longer incoming message makes the read fail, which ends the connection.
constexpr size_t kMaxMessage = 16 << 20;
constexpr std::chrono::seconds kCloseLimit(5);

struct Url {
  std::string host;
  std::string port = "80";
  std::string target = "/";
};

Url ParseUrl(const std::string& url) {
  constexpr std::string_view scheme = "ws://";
  if (!url.starts_with(scheme)) throw std::invalid_argument("Not a websocket address: " + url);
  Url address;
  // Without a slash, find returns npos and the minimum is the length of the URL, so the host
  // reaches to the end and the target stays "/".
  const size_t end = std::min(url.find('/', scheme.size()), url.size());
  if (end < url.size()) address.target = url.substr(end);
  address.host = url.substr(scheme.size(), end - scheme.size());
  // A colon inside brackets belongs to an IPv6 address, not to the port.
  const size_t colon = address.host.rfind(':');
  // In "[::1]" a bracket follows the last colon, so the port stays "80"; in "[::1]:8080" none
  // does.
  if (colon != std::string::npos && address.host.find(']', colon) == std::string::npos) {
    address.port = address.host.substr(colon + 1);
    address.host.resize(colon);
  }
  // The resolver takes an IPv6 address without brackets; Upgrade adds them again.
  if (address.host.starts_with('[') && address.host.ends_with(']')) {
    address.host = address.host.substr(1, address.host.size() - 2);
  }
  if (address.host.empty() || address.port.empty())
    throw std::invalid_argument("Not a websocket address: " + url);
  return address;
}

}  // namespace

// The connection itself. It lives until its pending operations have ended, and is used only on the socket
// thread.
class WebSocket::Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(Url address, Handlers handlers)
      : address_(std::move(address)),
        handlers_(std::move(handlers)),
        resolver_(PomeloNet::SocketThread()),
        stream_(PomeloNet::SocketThread()),
        deadline_(PomeloNet::SocketThread()) {
    stream_.read_message_max(kMaxMessage);
    stream_.text(true);
  }

  // The shared pointer keeps the connection alive until the work has run, even if the WebSocket is
  // destroyed before. As post never runs the work inline, this may be called inside a handler.
  template <class Work>
  void Post(Work work) {
    boost::asio::post(stream_.get_executor(),
                      [self = shared_from_this(), work = std::move(work)]() mutable { work(*self); });
  }

  void Open() {
    // Covers the whole way to an established session, not just the handshake: WatchSilence leaves
    // this deadline alone until SetSilenceLimit has set a limit.
    EndAfter(openingLimit_, "the server did not open the session in time");
    resolver_.async_resolve(
        address_.host, address_.port,
        [self = shared_from_this()](const Status& status, const tcp::resolver::results_type& found) {
          if (self->Failed(status)) return;
          beast::get_lowest_layer(self->stream_)
              .async_connect(found, [self](const Status& end, const tcp::endpoint&) {
                if (!self->Failed(end)) self->Upgrade();
              });
        });
  }

  void Send(std::string text) {
    if (closing_ || ended_) return;
    outgoing_.push_back(std::move(text));
    // Beast allows one write at a time. A size of 1 means that none is running; otherwise the
    // running one continues with this text. Before the handshake texts only gather, and Upgrade
    // starts the first write.
    if (open_ && outgoing_.size() == 1) Write();
  }

  void Close() {
    if (std::exchange(closing_, true) || ended_) return;
    // Without a finished handshake there is no closing handshake either, so the connection ends at
    // once.
    if (!open_) {
      End("closed");
      return;
    }
    // Limits the time for sending what remains, in case the server doesn't read it.
    EndAfter(kCloseLimit, "closed");
    // If a text is still being written, Write says goodbye after the last one.
    if (outgoing_.empty()) SayGoodbye();
  }

  void SetSilenceLimit(std::chrono::milliseconds limit) {
    // Once closing has begun, the deadline belongs to Close and must not be moved.
    if (closing_ || ended_) return;
    silenceLimit_ = limit;
    // Removes the opening deadline. With a limit of 0 WatchSilence sets no new one.
    deadline_.cancel();
    WatchSilence();
  }

 private:
  void Upgrade() {
    // The brackets keep the address apart from the port in the Host header, as in "[::1]:80".
    const std::string host =
        address_.host.find(':') == std::string::npos ? address_.host : '[' + address_.host + ']';
    stream_.async_handshake(host + ':' + address_.port, address_.target,
                            [self = shared_from_this()](const Status& status) {
                              if (self->Failed(status)) return;
                              self->open_ = true;
                              if (!self->outgoing_.empty()) self->Write();
                              self->Read();
                            });
  }

  // Each completed read starts the next, until Failed stops the chain. While closing, messages are
  // still read but no longer passed on.
  void Read() {
    stream_.async_read(incoming_, [self = shared_from_this()](const Status& status, size_t) {
      if (self->Failed(status)) return;
      std::string text = beast::buffers_to_string(self->incoming_.data());
      self->incoming_.clear();
      // Binary messages count as a sign of life too, although only texts reach the handler.
      self->WatchSilence();
      if (!self->closing_ && self->stream_.got_text()) self->Call(self->handlers_.message, std::move(text));
      self->Read();
    });
  }

  void Write() {
    // The buffer only refers to the text, so it must stay in the queue until the write has ended.
    // Adding to the end of a deque doesn't move it.
    stream_.async_write(boost::asio::buffer(outgoing_.front()),
                        [self = shared_from_this()](const Status& status, size_t) {
                          if (self->Failed(status)) return;
                          self->outgoing_.pop_front();
                          if (!self->outgoing_.empty()) {
                            self->Write();
                          } else if (self->closing_) {
                            self->SayGoodbye();
                          }
                        });
  }

  void SayGoodbye() {
    stream_.async_close(beast::websocket::close_code::normal,
                        [self = shared_from_this()](const Status&) { self->End("closed"); });
  }

  void WatchSilence() {
    if (silenceLimit_.count() > 0 && !closing_) EndAfter(silenceLimit_, "the server fell silent");
  }

  // Ends the connection after `delay`, unless this function is called again before that.
  void EndAfter(std::chrono::milliseconds delay, const char* reason) {
    // Moving the expiry cancels the earlier wait, whose handler then gets an error and does
    // nothing.
    deadline_.expires_after(delay);
    deadline_.async_wait([self = shared_from_this(), reason](const Status& status) {
      // The wait may have ended just before the deadline was moved.
      if (!status && self->deadline_.expiry() <= std::chrono::steady_clock::now()) self->End(reason);
    });
  }

  bool Failed(const Status& status) {
    // An operation may have succeeded just before End cancelled the rest. Its chain must stop as
    // well.
    if (!status) return ended_;
    End(status == beast::websocket::error::closed ? "closed by the server" : status.message());
    return true;
  }

  void End(const std::string& reason) {
    // Several operations can fail after one cause, but only the first reason is reported.
    if (std::exchange(ended_, true)) return;
    resolver_.cancel();
    // Closing the socket cancels its pending operations, whose handlers then release their hold on
    // this object.
    beast::get_lowest_layer(stream_).close();
    deadline_.cancel();
    Call(handlers_.closed, reason);
  }

  template <class Handler, class... Args>
  void Call(const Handler& handler, Args&&... args) {
    // An exception from the message handler would otherwise keep Read from starting the next read.
    try {
      if (handler) handler(std::forward<Args>(args)...);
    } catch (const std::exception& error) {
      engine::Log::Error("Error in a websocket's handler: {0}", error.what());
    }
  }

  const Url address_;
  const Handlers handlers_;
  tcp::resolver resolver_;
  // Without compression, which the client never offers; its code takes long to compile.
  beast::websocket::stream<beast::tcp_stream, false> stream_;
  boost::asio::steady_timer deadline_;
  const std::chrono::milliseconds openingLimit_ = OpeningLimit;
  std::chrono::milliseconds silenceLimit_{0};
  beast::flat_buffer incoming_;
  std::deque<std::string> outgoing_;  // the first one is being written
  // These three flags only ever change from false to true.
  bool open_ = false;
  bool closing_ = false;
  bool ended_ = false;
};

// The URL is parsed on the caller's thread, so a malformed one throws here.
WebSocket::WebSocket(const std::string& url, Handlers handlers)
    : connection_(std::make_shared<Connection>(ParseUrl(url), std::move(handlers))) {}

void WebSocket::Open() {
  connection_->Post([](Connection& connection) { connection.Open(); });
}

// Doesn't wait: the connection says goodbye on its own, and its `closed` handler may run after
// this object is gone.
WebSocket::~WebSocket() {
  Close();
}

void WebSocket::Send(std::string text) {
  // Websocket text messages must be UTF-8, hence MendUtf8, which runs on the caller's thread.
  connection_->Post([text = engine::MendUtf8(std::move(text))](Connection& connection) mutable {
    connection.Send(std::move(text));
  });
}

void WebSocket::Close() {
  connection_->Post([](Connection& connection) { connection.Close(); });
}

void WebSocket::SetSilenceLimit(std::chrono::milliseconds limit) {
  connection_->Post([limit](Connection& connection) { connection.SetSilenceLimit(limit); });
}

}  // namespace net

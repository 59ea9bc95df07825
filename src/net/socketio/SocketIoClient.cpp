#include "net/socketio/SocketIoClient.h"

#include "engine/base/Log.h"

namespace net {

void SocketIoClient::Update() {
  // Keeps this object alive: a handler may release the last reference to it.
  const auto keep = shared_from_this();
  if (closed_) return;
  for (const auto& event : session_->TakeEvents()) Deliver(event);
}

void SocketIoClient::Deliver(const SocketIoSession::Event& event) {
  const auto handlers = handlers_;
  try {
    for (const auto& [name, handler] : handlers) {
      if (!closed_ && name == event.name) handler(event.name, event.data);
    }
  } catch (const std::exception& error) {
    engine::Log::Error("[SocketIO] error while handling the event {0}: {1}", event.name, error.what());
  }
}

void SocketIoClient::Close() {
  closed_ = true;
  session_->Close();
}

}  // namespace net

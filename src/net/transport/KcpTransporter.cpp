/*
 * Connects a KcpSession to a UDP socket and passes the received stream on to processBytes. Update
 * drives it: it reads datagrams into the session, hands over the bytes that are in order and lets
 * the session resend. The mutex guards the socket and session together and is released before
 * received bytes are processed.
 */
#include "net/transport/KcpTransporter.h"

#include <chrono>
#include <stdexcept>

#include "core/DispatcherEx.h"
#include "engine/base/Log.h"
#include "net/buffers/MemoryPool.h"
#include "net/transport/SocketHelper.h"

namespace PomeloNet {
namespace {

// Limits the work in a frame; further datagrams wait in the socket.
constexpr int kMaxDatagramsPerUpdate = 1000;

uint32_t NowMs() {
  using namespace std::chrono;
  // The 32 bits wrap after about 49 days, which KcpSession allows for.
  return static_cast<uint32_t>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

}  // namespace

KcpTransporter::UdpSession::UdpSession(const TransportAddress& address)
    : socket(address.host, address.port),
      kcp(address.conv, [this](std::span<const uint8_t> datagram) { socket.Send(datagram); }) {}

KcpTransporter::KcpTransporter(const TransportAddress& address, TransportHandlers handlers)
    : Transporter(std::move(handlers)), address_(address) {
  SocketHelper::ParseAddress(address.host);
}

void KcpTransporter::open() {
  try {
    auto session = std::make_unique<UdpSession>(address_);
    const std::scoped_lock guard(mutex_);
    // close() may have run while the socket was being made; the new session is then discarded.
    if (!Closed()) udpSession_ = std::move(session);
  } catch (const std::system_error& error) {
    engine::Log::Warning("unable to connect to server: {0}", error.what());
  }
  // The lock ended with the try block. The handler is called after a failure too;
  // IsSocketConnected tells the difference.
  Call(handlers_.connected);
}

void KcpTransporter::receive() {
  if (!IsSocketConnected()) throw std::runtime_error("The session is not open");
  ReceiveAll();
}

void KcpTransporter::ReceiveAll() {
  // A handler called in the loop below may call this function again. Return then, as the loop reads the rest.
  if (receiving_.exchange(true)) return;
  const auto keep = shared_from_this();
  int datagrams = kMaxDatagramsPerUpdate;
  const uint64_t last = core::DispatcherEx::CountQueued() + kMostWaiting;
  // Stops when the count has grown by kMostWaiting since the start. Unread bytes stay in the
  // session for the next call.
  while (core::DispatcherEx::CountQueued() < last) {
    const size_t count = ReceiveSome(datagrams);
    if (count == 0) break;
    processBytes(std::span(recvBuffer_).first(count));
  }
  receiving_ = false;
}

size_t KcpTransporter::ReceiveSome(int& datagrams) {
  const std::scoped_lock guard(mutex_);
  if (!udpSession_) return 0;
  size_t count = 0;
  // Takes bytes that are already in order before reading another datagram. One datagram may yield
  // none, for example if it only acknowledges, so the loop goes on until `datagrams` is used up.
  while ((count = udpSession_->kcp.Receive(recvBuffer_)) == 0 && datagrams-- > 0) {
    // One byte more than allowed, so that longer datagrams are recognised and dropped.
    std::array<uint8_t, KcpSession::kMaxReceived + 1> datagram;
    const auto length = udpSession_->socket.Receive(datagram);
    if (!length) break;
    // A datagram cut off at 1501 bytes exceeds kMaxReceived, so Input refuses it.
    udpSession_->kcp.Input(std::span(datagram).first(std::min(*length, datagram.size())), NowMs());
  }
  return count;
}

void KcpTransporter::Update() {
  // Keeps this object alive: a handler may release the last reference to it.
  const auto keep = shared_from_this();
  // Locks the mutex itself, so it must run before the lock below; a std::mutex can't be locked
  // twice.
  ReceiveAll();
  const std::scoped_lock guard(mutex_);
  if (udpSession_) udpSession_->kcp.Update(NowMs());
}

void KcpTransporter::send(const Pomelo::Common::BytesPtr& package) {
  Pomelo::Common::MemoryPool::Instance->LeakFromFrame(package);
  bool taken = true;
  {
    const std::scoped_lock guard(mutex_);
    if (udpSession_) taken = udpSession_->kcp.Send(package->Used(), NowMs());
  }
  if (!taken) engine::Log::Error("[Network] the server does not answer, a package is dropped");
  // The session has copied the bytes by now. The package is freed in every case, also if it was
  // refused or no session is open.
  Pomelo::Common::MemoryPool::Instance->Free(package);
}

bool KcpTransporter::IsSocketConnected() const {
  const std::scoped_lock guard(mutex_);
  return udpSession_ != nullptr;
}

void KcpTransporter::close() {
  // Runs before the lock, which must not be held while a handler runs.
  Transporter::close();
  const std::scoped_lock guard(mutex_);
  udpSession_.reset();
}

}  // namespace PomeloNet

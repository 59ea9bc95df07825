#include <stdexcept>

#include "net/transport/KcpTransporter.h"
#include "net/transport/TcpTransporter.h"

namespace PomeloNet {
namespace {

// Pending operations also hold the transport, so it would stay open when its owner releases it. The returned
// pointer therefore closes the transport on release.
template <class Kind>
std::shared_ptr<Transport> Make(const TransportAddress& address, TransportHandlers handlers) {
  auto transport = std::make_shared<Kind>(address, std::move(handlers));
  Transport* const pointer = transport.get();
  return {pointer, [transport = std::move(transport)](Transport*) { transport->close(); }};
}

}  // namespace

std::shared_ptr<Transport> MakeTransport(const TransportAddress& address, TransportHandlers handlers) {
  switch (address.protocol) {
    case NetworkProtocol::Tcp:
      return Make<TcpTransporter>(address, std::move(handlers));
    case NetworkProtocol::Kcp:
      return Make<KcpTransporter>(address, std::move(handlers));
    case NetworkProtocol::Udp:
      break;
  }
  throw std::invalid_argument("There is no such transport");
}

}  // namespace PomeloNet

// The thread that serves all TCP and websocket connections.
#pragma once

#include <boost/asio/io_context.hpp>

namespace PomeloNet {

// Returns the event loop of the thread. The first call starts the thread, which ends with the process.
// Handlers must not wait for another connection, as the same thread serves it.
boost::asio::io_context& SocketThread();

}  // namespace PomeloNet

// The thread that serves all TCP and websocket connections.
#pragma once

#include <boost/asio/io_context.hpp>

namespace PomeloNet {

// Starts the thread on first use; it ends with the process. Its handlers must not block on another
// connection.
boost::asio::io_context& SocketThread();

}  // namespace PomeloNet

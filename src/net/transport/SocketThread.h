// The one thread that serves all TCP and websocket connections.
#pragma once

#include <boost/asio/io_context.hpp>

namespace PomeloNet {

// Starts the thread at the first use; it ends with the process. What runs on it must not wait for another
// connection's work.
boost::asio::io_context& SocketThread();

}  // namespace PomeloNet

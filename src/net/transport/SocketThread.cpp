#include "net/transport/SocketThread.h"

#include <boost/asio/executor_work_guard.hpp>
#include <exception>
#include <thread>

#include "engine/base/Log.h"

namespace PomeloNet {
namespace {

void Run(boost::asio::io_context& context) {
  while (!context.stopped()) {
    try {
      context.run();
    } catch (const std::exception& error) {
      engine::Log::Error("Error on the socket thread: {0}", error.what());
    } catch (...) {
      engine::Log::Error("Unknown error on the socket thread");
    }
  }
}

class Runner {
 public:
  explicit Runner(boost::asio::io_context& context)
      : context_(context), keepRunning_(context.get_executor()), thread_([&context] { Run(context); }) {}
  ~Runner() {
    context_.stop();
    // The process may be ending inside a handler, on this very thread.
    if (thread_.get_id() == std::this_thread::get_id()) {
      thread_.detach();
    } else {
      thread_.join();
    }
  }

 private:
  boost::asio::io_context& context_;
  boost::asio::executor_work_guard<boost::asio::io_context::executor_type> keepRunning_;
  std::thread thread_;
};

}  // namespace

boost::asio::io_context& SocketThread() {
  // Never destroyed: connections may be closed after the thread has ended.
  static auto* const context = new boost::asio::io_context(1);
  static const Runner runner(*context);
  return *context;
}

}  // namespace PomeloNet

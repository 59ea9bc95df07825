#include "net/Callbacks.h"

#include "core/DispatcherEx.h"
#include "engine/base/Log.h"

namespace net {

using core::DispatcherEx;
using engine::Json;
using PomeloNet::ElapsedSince;
using PomeloNet::NetCallback;
using PomeloNet::ResponseTrace;
using PomeloNet::TrafficClock;

namespace {

// Keeps a callback so that it is destroyed on the main thread, whichever thread releases the last reference
// to it.
std::shared_ptr<const GameCallback> KeepForMainThread(GameCallback callback) {
  return {new GameCallback(std::move(callback)), [](const GameCallback* ended) {
            DispatcherEx::RunOnMainThread([last = std::shared_ptr<const GameCallback>(ended)] {});
          }};
}

class Receiver {
 public:
  Receiver(std::string route, GameCallback callback, CallbackThread thread, ResponseTrace* trace)
      : route_(std::make_shared<const std::string>(std::move(route))),
        callback_(KeepForMainThread(std::move(callback))),
        thread_(thread),
        trace_(trace) {}

  void Receive(const Json& message) const {
    const double network = ElapsedSince(startTime_);
    Hand([route = route_, trace = trace_, startTime = startTime_, network, message, callback = callback_] {
      trace(*route, startTime, network, message);
      Call(*callback, message, network);
    });
  }
  void Fail() const {
    Hand([route = route_, network = ElapsedSince(startTime_), callback = callback_] {
      if (PomeloNet::RouteFilterForLog(*route)) engine::Log::Info("[Pomelo]No answer:[{0}]", *route);
      Call(*callback, nullptr, network);
    });
  }

 private:
  template <class Action>
  void Hand(Action action) const {
    if (thread_ == CallbackThread::Decoding) return action();
    DispatcherEx::RunOnMainThread(std::move(action));
  }
  static void Call(const GameCallback& callback, const Json& message, double elapsed) {
    if (callback) callback(message, engine::TruncateTo<int32_t>(elapsed));
  }

  const std::shared_ptr<const std::string> route_;
  const std::shared_ptr<const GameCallback> callback_;
  const CallbackThread thread_;
  ResponseTrace* const trace_;
  const TrafficClock::time_point startTime_ = TrafficClock::now();
};

}  // namespace

NetCallback BuildCBFunc(std::string route, GameCallback callback, CallbackThread thread) {
  return [receiver = std::make_shared<const Receiver>(std::move(route), std::move(callback), thread,
                                                      PomeloNet::TracePush),
          thread](const Json& message, uint32_t) {
    // Cloned, as other handlers of the push may read or change the message on this thread.
    receiver->Receive(thread == CallbackThread::Main ? message.Clone() : message);
  };
}

// Reports a request that gets no answer. Owned by the callback that the connection stores for the request.
// When no answer can come any more, the connection releases that callback, and the destructor below makes the
// report.
struct OpenRequest::Ending {
  explicit Ending(Receiver to) : receiver(std::move(to)) {}
  ~Ending() {
    if (!waiting) return;
    try {
      receiver.Fail();
    } catch (const std::exception& error) {
      engine::Log::Error("{0}", error.what());
    }
  }
  const Receiver receiver;
  bool waiting = false;
};

OpenRequest::OpenRequest(std::string route, GameCallback callback, CallbackThread thread,
                         ResponseTrace* trace)
    : ending_(std::make_shared<Ending>(Receiver(std::move(route), std::move(callback), thread, trace))) {}

NetCallback OpenRequest::Begin() {
  ending_->waiting = true;
  return [ending = ending_](const Json& message, uint32_t) {
    ending->waiting = false;
    ending->receiver.Receive(message);
  };
}

void OpenRequest::Withdraw() {
  ending_->waiting = false;
}

}  // namespace net

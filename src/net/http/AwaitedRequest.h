// A request that a routine of the scripts waits for:
//
//   local request = HttpHelper.RequestUrl(url, 10)
//   coroutine.yield(request)
//   print(request.Result and request.Result.text)   -- nil after a failure
#pragma once

#include "engine/TypeBuilder.h"
#include "net/http/WebRequest.h"

namespace net {

// A script function that returns true when the request has ended. Script coroutines can wait for any such
// function by yielding it.
class AwaitedRequest : public engine::ScriptFunction {
 public:
  struct Answer {
    static void Describe(engine::TypeBuilder<Answer>& type);
    std::string text;
  };

  static void Describe(engine::TypeBuilder<AwaitedRequest>& type);
  AwaitedRequest() : AwaitedRequest(std::make_shared<State>()) {}
  // Ends the wait. `request` is null if the request failed.
  void End(const WebRequest* request) const;

 private:
  struct State {
    bool ended = false;
    std::shared_ptr<Answer> answer;
  };
  explicit AwaitedRequest(std::shared_ptr<State> state);
  std::shared_ptr<State> state_;
};

}  // namespace net

#include "net/http/AwaitedRequest.h"

#include "engine/ScriptTypes.h"

namespace net {

void AwaitedRequest::Answer::Describe(engine::TypeBuilder<Answer>& type) {
  type.Properties<&Answer::text>();
}

void AwaitedRequest::Describe(engine::TypeBuilder<AwaitedRequest>& type) {
  engine::Registry::Add<Answer>();
  type.Base<ScriptFunction>().Property("Result", [](AwaitedRequest& self) { return self.state_->answer; });
}

AwaitedRequest::AwaitedRequest(std::shared_ptr<State> state)
    : ScriptFunction(
          engine::Value::Of(engine::Delegate<bool()>([state] { return state->ended; })).As<ScriptFunction>()),
      state_(std::move(state)) {}

void AwaitedRequest::End(const WebRequest* request) const {
  state_->ended = true;
  if (request) state_->answer = std::make_shared<Answer>(Answer{request->Text()});
}

}  // namespace net

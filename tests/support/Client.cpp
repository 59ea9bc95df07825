/*
 * Ends a client's connection on demand or after a set time, closing both links and then the
 * transport.
 */
#include "tests/support/Client.h"

namespace game_server {

Client::Client(Hub& hub)
    : number(hub.NextNumber()),
      hub_(hub),
      in_(std::make_shared<Link>(hub.GetIo(), conditions_, static_cast<unsigned>(2 * number))),
      out_(std::make_shared<Link>(hub.GetIo(), conditions_, static_cast<unsigned>(2 * number + 1))),
      cut_(hub.GetIo()) {}

void Client::SetLink(const LinkConditions& conditions) {
  conditions_ = conditions;
  cut_.cancel();
  if (conditions.cutAfterMs == 0) return;
  cut_.expires_after(std::chrono::milliseconds(conditions.cutAfterMs));
  // The weak pointer keeps a waiting timer from prolonging the client's life.
  cut_.async_wait([weak = weak_from_this()](const boost::system::error_code& stopped) {
    if (const auto self = weak.lock(); self && !stopped) self->Cut();
  });
}

void Client::Cut() {
  // Later calls do nothing; `keep` holds the client until Close returns.
  if (!std::exchange(open_, false)) return;
  const auto keep = shared_from_this();
  cut_.cancel();
  in_->Close();
  out_->Close();
  Close();
}

}  // namespace game_server

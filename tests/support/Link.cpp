#include "tests/support/Link.h"

#include <stdexcept>

#include "engine/base/Convert.h"

namespace game_server {

using std::chrono::milliseconds;

LinkConditions LinkConditions::Parse(std::string_view text) {
  LinkConditions conditions;
  const std::pair<std::string_view, int*> fields[] = {{"delay", &conditions.delayMs},
                                                      {"jitter", &conditions.jitterMs},
                                                      {"loss", &conditions.lossPercent},
                                                      {"reorder", &conditions.reorderPercent},
                                                      {"cut", &conditions.cutAfterMs}};
  while (!text.empty()) {
    const std::string_view item = text.substr(0, text.find(','));
    text.remove_prefix(std::min(text.size(), item.size() + 1));
    const size_t equals = std::min(item.find('='), item.size());
    const auto* field =
        std::ranges::find(fields, item.substr(0, equals), &std::pair<std::string_view, int*>::first);
    if (field == std::end(fields) || equals == item.size())
      throw std::invalid_argument("not a condition: " + std::string(item));
    *field->second = std::max(0, engine::ParseInt32(item.substr(equals + 1)));
  }
  return conditions;
}

void Link::Carry(std::function<void()> arrive, bool sure) {
  constexpr milliseconds overtaken(30);
  if (!sure && Chance(conditions_.lossPercent)) return;
  const bool late = !sure && Chance(conditions_.reorderPercent);
  auto due = Clock::now() + milliseconds(conditions_.delayMs);
  if (conditions_.jitterMs > 0)
    due += milliseconds(random_() % static_cast<unsigned>(conditions_.jitterMs + 1));
  if (late) {
    due = std::max(due, last_) + overtaken;
  } else {
    due = last_ = std::max(due, last_);
  }
  if (onTheWay_.empty() && due <= Clock::now()) return arrive();
  const auto place = onTheWay_.emplace(due, std::move(arrive));
  if (place == onTheWay_.begin()) Deliver();
}

void Link::Deliver() {
  if (onTheWay_.empty()) return;
  timer_.expires_at(onTheWay_.begin()->first);
  timer_.async_wait([weak = weak_from_this()](const boost::system::error_code& stopped) {
    const auto self = weak.lock();
    if (!self || stopped) return;
    while (!self->onTheWay_.empty() && self->onTheWay_.begin()->first <= Clock::now())
      self->onTheWay_.extract(self->onTheWay_.begin()).mapped()();
    self->Deliver();
  });
}

}  // namespace game_server

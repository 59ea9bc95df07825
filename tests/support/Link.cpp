/*
 * Simulates the way of data by giving each piece a due time and keeping it in a queue sorted by
 * that time. One timer waits for the first entry, and its handler runs all that are due and sets
 * it again. `last_`, the latest regular due time, keeps later pieces from arriving earlier.
 */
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
    // Also removes the comma; the last item has none, hence the minimum.
    text.remove_prefix(std::min(text.size(), item.size() + 1));
    const size_t equals = std::min(item.find('='), item.size());
    const auto* field =
        std::ranges::find(fields, item.substr(0, equals), &std::pair<std::string_view, int*>::first);
    // An item without "=" has `equals` at its end and is refused like an unknown name.
    if (field == std::end(fields) || equals == item.size())
      throw std::invalid_argument("not a condition: " + std::string(item));
    *field->second = std::max(0, engine::ParseInt32(item.substr(equals + 1)));
  }
  return conditions;
}

milliseconds Link::MakeDelay() {
  const auto jitter = static_cast<unsigned>(conditions_.jitterMs);
  // A jitter of 10 adds 0 to 10 ms, both included.
  return milliseconds(conditions_.delayMs + static_cast<int>(random_() % (jitter + 1)));
}

void Link::CarryDatagram(std::function<void()> arrive) {
  constexpr milliseconds overtaken(30);
  if (Chance(conditions_.lossPercent)) return;
  const bool late = Chance(conditions_.reorderPercent);
  const auto due = std::max(Clock::now() + MakeDelay(), last_);
  // A late datagram leaves `last_` alone, so those sent in the next 30 ms can overtake it.
  if (!late) last_ = due;
  Put(late ? due + overtaken : due, std::move(arrive));
}

void Link::CarryStream(std::function<void()> arrive) {
  // The sender notices a loss after twice the way, at the soonest after this time.
  constexpr milliseconds soonest(200);
  auto due = Clock::now() + MakeDelay();
  // With a delay of 50 and no jitter, one loss makes 50 + 200 = 250 ms, and two make 50 + 200 +
  // 400 = 650 ms.
  for (auto wait = std::max(soonest, milliseconds(2 * conditions_.delayMs)); Chance(conditions_.lossPercent);
       wait *= 2) {
    due += wait;
  }
  last_ = std::max(due, last_);
  Put(last_, std::move(arrive));
}

void Link::Put(Clock::time_point due, std::function<void()> arrive) {
  // While others wait, even a piece that is due must queue, or it would overtake them.
  if (onTheWay_.empty() && due <= Clock::now()) return arrive();
  const auto place = onTheWay_.emplace(due, std::move(arrive));
  // Only a new first entry needs an earlier timer; setting it cancels the old wait.
  if (place == onTheWay_.begin()) Deliver();
}

void Link::Deliver() {
  if (onTheWay_.empty()) return;
  timer_.expires_at(onTheWay_.begin()->first);
  timer_.async_wait([weak = weak_from_this()](const boost::system::error_code& stopped) {
    const auto self = weak.lock();
    if (!self || stopped) return;
    // Each entry is taken out before its action runs, so the action may add entries or clear the
    // queue.
    while (!self->onTheWay_.empty() && self->onTheWay_.begin()->first <= Clock::now())
      self->onTheWay_.extract(self->onTheWay_.begin()).mapped()();
    self->Deliver();
  });
}

}  // namespace game_server

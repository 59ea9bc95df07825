// The orders that scripts give to fighters in a match, and the rules for them: an awaited walk lasts until
// the fighter has arrived, another order replaces it or the fighter dies; other orders are done once. Each
// fault is reported with all that has happened to the fighter since the order.
#pragma once

#include <deque>

#include "battle/fighters/FightableCharacter.h"
#include "battle/room/Room.h"

namespace battle {

struct Command {
  const char* state;
  bool isWalk;
  bool isAwaited;  // a script is called at the end

  bool Is(const BaseState* one) const { return one && one->name == state; }
};

struct GivenOrder {
  enum class Fate { Due, Maybe, Over };

  size_t number;
  const Command& command;
  engine::Ref<FightableCharacter> who;
  std::string place;  // the goal of a walk
  std::string given;  // when and how
  int32_t tick;
  Fate fate = Fate::Due;
  int32_t replacedIn = -1;  // tick
  int32_t heard = 0;
  int32_t begun = 0;
  int32_t mayBegin = 1;
  bool isBrokenOff = false;

  bool IsLost() const {
    return fate == Fate::Due && heard == 0 && (command.isWalk || begun == 0 || !isBrokenOff);
  }
  float GetWayLeft() const {
    const engine::Transform& place = Room::current->FindSceneObject(this->place)->GetTransform();
    engine::Vector3 way = place.GetPosition() - who->SimulatedPosition();
    way.y = 0;
    return way.Length();
  }
};

class OrderBook {
 public:
  int32_t tick = 0;
  int32_t lastJump =
      -1;  // the tick of the last transfer or teleport, which may part an arrived fighter from its goal
  std::vector<std::string> faults;

  // Call it before the fighter gets the order.
  GivenOrder& Add(FightableCharacter& fighter, const Command& command, const std::string& place,
                  const std::string& how) {
    const bool isStop = std::string_view(command.state) == "Idle";
    // A gesture during a lock, and an order that is refused, don't replace a walk.
    const bool mayGoOn = !command.isWalk && !isStop && (fighter.IsHeldIdle() || !command.isAwaited);
    for (GivenOrder& earlier : orders_) {
      if (earlier.who != &fighter || earlier.fate == GivenOrder::Fate::Over) continue;
      // Several scripts may await the same deed.
      const bool isSame = !command.isWalk && std::string_view(earlier.command.state) == command.state;
      earlier.fate = mayGoOn || isSame ? GivenOrder::Fate::Maybe : GivenOrder::Fate::Over;
      earlier.replacedIn = tick;
    }
    const std::string given = engine::Format("in tick {0} {1}", tick, how);
    GivenOrder& order =
        orders_.emplace_back(GivenOrder{orders_.size(), command, &fighter, place, given, tick});
    if (isStop) order.fate = GivenOrder::Fate::Over;
    return order;
  }

  void Hear(GivenOrder& order) {
    const bool isShared = !order.command.isWalk && order.replacedIn == tick;
    if (++order.heard > 1) Blame(order, "is heard of again");
    if (order.fate == GivenOrder::Fate::Over && !isShared) Blame(order, "is heard of after its end");
    if (order.who->isDead) Blame(order, "is done by the dead");
    if (order.command.isWalk && tick != lastJump && order.GetWayLeft() > 4)
      Blame(order, "is heard of too early");
    order.fate = GivenOrder::Fate::Over;
  }

  // `isArming`: a new weapon has changed the state, after which a deed begins again.
  void OnState(FightableCharacter& fighter, const BaseState* state, const BaseState* previous,
               bool isArming) {
    for (size_t i = orders_.size(); i-- > 0;) {
      GivenOrder& order = orders_[i];
      if (order.who != &fighter || order.command.isWalk || order.fate == GivenOrder::Fate::Over) continue;
      if (order.command.Is(previous) && order.heard == 0 && !isArming) order.isBrokenOff = true;
      if (!order.command.Is(state)) continue;
      order.isBrokenOff = false;
      if (++order.begun > order.mayBegin) Blame(order, "begins again");
      return;
    }
    // The order may have been replaced while the fighter was entering its state.
    const auto late = std::find_if(orders_.rbegin(), orders_.rend(), [&](const GivenOrder& one) {
      return one.who == &fighter && !one.command.isWalk && one.command.Is(state) && !state->IsNamedIdle();
    });
    if (late != orders_.rend() && late->replacedIn != tick) Blame(*late, "begins after its end");
  }

  // Something has happened to the fighter, or to all of them.
  void Note(FightableCharacter* fighter, std::string what) {
    events_.push_back({tick, fighter != nullptr, fighter, std::move(what)});
  }
  void NoteDeaths() {
    for (GivenOrder& order : orders_) {
      if (!order.who || order.who->isDead) order.fate = GivenOrder::Fate::Over;
    }
  }
  template <class Call>
  void ForEach(Call&& call) {
    for (GivenOrder& order : orders_) call(order);
  }
  GivenOrder& Get(int32_t number) { return orders_[static_cast<size_t>(number)]; }
  bool HasLost() const { return std::ranges::any_of(orders_, &GivenOrder::IsLost); }
  void BlameLost() {
    for (const GivenOrder& order : orders_) {
      if (order.IsLost()) Blame(order, "is lost");
    }
  }

 private:
  struct Event {
    int32_t tick;
    bool isOfOne;
    engine::Ref<FightableCharacter> who;
    std::string what;
  };

  void Blame(const GivenOrder& order, const char* fault) {
    std::string text =
        engine::Format("{0} of {1}", order.command.state, order.who->GetSceneObject().GetName());
    if (order.command.isWalk)
      text += engine::Format(" to {0}, still {1} m away,", order.place, order.GetWayLeft());
    text += engine::Format(" {0} in tick {1}, in state {2}. Given {3}; then", fault, tick,
                           order.who->GetCurrentStateName(), order.given);
    for (size_t i = order.number + 1; i < orders_.size(); ++i) {
      if (orders_[i].who == order.who)
        text += engine::Format(" [{0} {1}]", orders_[i].command.state, orders_[i].given);
    }
    for (const Event& event : events_) {
      const bool isHis = !event.isOfOne || event.who == order.who;
      if (event.tick >= order.tick && isHis) text += engine::Format(" {0}: {1}", event.tick, event.what);
    }
    faults.push_back(text);
  }

  std::deque<GivenOrder> orders_;  // keeps references valid
  std::vector<Event> events_;
};

}  // namespace battle

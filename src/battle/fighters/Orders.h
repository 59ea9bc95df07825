// Keeps what scripts have told a character to do until it is done. A walk whose end a script awaits lasts
// until the character has arrived, walks elsewhere or dies; everything else only interrupts it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace battle {

class BaseState;
class Character;

struct Order {
  std::string state;  // by name: new weapons bring states of their own
  // Called once, at the state's own end; empty if no script waits for it.
  std::function<void()> done = {};
  // Called each time before the state is entered. Such a state calls `Character::FinishOrder`, and its own
  // end doesn't count. Returns false if nothing is left to do.
  std::function<bool(Character&)> prepare = {};
};

class Orders {
 public:
  explicit Orders(Character& character) : character_(character) {}

  // Enters the state now or, while `Character::MustWaitFor` forbids it, later. Awaited orders also wait until
  // status effects allow the state. Replaces earlier orders, unless it is refused.
  void Give(Order order);
  // Forgets all orders; their `done` isn't called.
  void Drop();
  // Forgets all orders but the one that the character is following.
  void DropWaiting();
  // Forgets an awaited walk that has begun, and returns its `done`. Empty if there is none.
  std::function<void()> DropWalk();
  // The awaited walk; its `done` is empty if there is none.
  const Order& GetWalk() const { return walk_; }
  // Replaces the awaited walk by that of the player's earlier body. It goes on once this one is idle.
  void TakeOver(Order walk);
  // Call it in each tick before the state machine, whose triggers may lead an idle character elsewhere.
  void Step();
  // Whether the character is on the awaited walk at this moment.
  bool IsWalking() const { return IsUnderWay(walk_); }
  // Ends the order that the character is following.
  void Finish();
  // Lets an awaited deed begin again. Call it before a change of weapons breaks the deed off.
  void Repeat();

 private:
  struct Task : Order {
    uint32_t number = 0;  // 0 for none
    bool isBegun = false;
    bool isHeldUp = false;  // the walk could not begin when last tried
  };
  void EnterAtOnce(BaseState& state, bool isGesture);
  void Replace(bool isGesture);
  bool IsUnderWay(const Task& task) const;
  bool CanBegin(const Task& task) const;
  void Begin(Task& task);
  void Clear(Task& task);
  void StepDeed();
  void StepWalk();

  Character& character_;
  Task walk_;  // whose end a script awaits
  Task deed_;  // any other order
  uint32_t count_ = 0;
};

}  // namespace battle

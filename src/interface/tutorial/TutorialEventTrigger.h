// Tells the tutorial's scripts when something happens to its object, such as a click. Sends them the message
// "TutorialEvent".
#pragma once

#include <map>
#include <vector>

#include "engine/Component.h"

namespace interface {

class TutorialEventTrigger final : public engine::Component {
 public:
  enum class Condition : int32_t {
    OnCreated,
    OnShown,
    OnHidden,
    OnStart,
    OnRemoved,
    OnClick,
    OnDragStart,
    OnDragEnd,
    OnPress,
    OnRelease,
  };
  struct TriggerInfo {
    static void Describe(engine::TypeBuilder<TriggerInfo>& type);
    std::string eventID;
    Condition condition = Condition::OnClick;
  };
  static void Describe(engine::TypeBuilder<TutorialEventTrigger>& type);
  // Converts the name or number of a condition. Throws for any other text.
  static Condition ParseCondition(const std::string& name);

  std::vector<TriggerInfo> triggers;  // set by designers

  // Sends `eventID` from now on when the condition is met, instead of an id set before. Does nothing if
  // `eventID` is empty.
  void AddTrigger(Condition condition, const std::string& eventID);
  void RemoveTrigger(Condition condition);
  void TriggerIf(Condition condition);

  void OnCreated() override;
  void OnEnabled() override { TriggerIf(Condition::OnShown); }
  void OnStarted() override { TriggerIf(Condition::OnStart); }
  void OnDisabled() override { TriggerIf(Condition::OnHidden); }
  void OnDestroyed() override;
  void OnPress(bool pressed);
  void OnClick();

 private:
  // Takes over the designers' triggers. Scripts may replace them before the object is first shown.
  void Setup();

  bool isReady_ = false;
  int64_t press_ = 0;  // number of the press whose click this component awaits; 0 for none
  std::map<Condition, std::string> events_;
};

}  // namespace interface

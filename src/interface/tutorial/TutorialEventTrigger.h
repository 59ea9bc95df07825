// Reports events of its object to the tutorial's scripts, with the message "TutorialEvent".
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
  // Accepts the condition's name or number; throws for any other text.
  static Condition ParseCondition(const std::string& name);

  std::vector<TriggerInfo> triggers;  // set by designers

  // Replaces the id of that condition. An empty id changes nothing.
  void AddTrigger(Condition condition, const std::string& eventID);
  void RemoveTrigger(Condition condition) { events_.erase(condition); }
  void TriggerIf(Condition condition);

  void OnCreated() override;
  void OnEnabled() override { TriggerIf(Condition::OnShown); }
  void OnStarted() override { TriggerIf(Condition::OnStart); }
  void OnDisabled() override { TriggerIf(Condition::OnHidden); }
  void OnDestroyed() override { TriggerIf(Condition::OnRemoved); }

 private:
  std::map<Condition, std::string> events_;
};

}  // namespace interface

/*
 * Carries out timed state entries on a GameplayObject by registering named actions, unregistering
 * them, and adding or removing marks. A start wraps its effects and sounds in a RunningAction and
 * hands that to the object, keeping no handle itself. Ending an action therefore goes through the
 * object by name, and a stop must use the same name as the start.
 */
#include "battle/fighters/GlobalActions.h"

#include "lockstep/states/StateComponent.h"

namespace battle {
namespace {

// A running action. It copies its effects and sounds, since several objects may run one StartGlobalAction.
class RunningAction final : public GlobalAction {
 public:
  RunningAction(const StartGlobalAction& action, engine::SceneObject& object)
      : name_(action.actionName), fxs_(action.baseFXs), sounds_(action.audioInfos) {
    // Plays the copies, not the lists of the action, so that Stop passes on the same entries that
    // were started.
    StateComponent::PlayFX(object, fxs_);
    StateComponent::PlayAudio(object, sounds_);
  }
  const std::string& GetActionName() const override { return name_; }
  void Stop() override {
    StateComponent::StopFX(fxs_);
    StateComponent::StopAudio(sounds_);
  }

 private:
  std::string name_;
  std::vector<BaseFX> fxs_;
  std::vector<BaseAudioInfo> sounds_;
};

}  // namespace

void StartGlobalAction::Describe(engine::TypeBuilder<StartGlobalAction>& type) {
  using Self = StartGlobalAction;
  type.Fields<&Self::actionName, &Self::startFrame, &Self::startTime, &Self::lifecycle, &Self::baseFXs,
              &Self::audioInfos>();
}

void StartGlobalAction::Start(GameplayObject& object) const {
  // The test must precede make_shared, because constructing a RunningAction already plays it. A
  // second start under a registered name is ignored.
  if (actionName.empty() || object.ContainsStateGlobalAction(actionName)) return;
  object.RegisterStateGlobalAction(std::make_shared<RunningAction>(*this, object.GetSceneObject()));
}

void StartGlobalAction::OnSwitchToNewState(GameplayObject& object) const {
  // Goes by name alone, whichever start registered it. An action with Always stays registered
  // here.
  if (lifecycle == Lifecycle::StopOnSwitchToNewState) object.UnregisterStateGlobalAction(actionName);
}

void StopGlobalAction::Describe(engine::TypeBuilder<StopGlobalAction>& type) {
  using Self = StopGlobalAction;
  type.Fields<&Self::actionNames, &Self::stopAll, &Self::startFrame, &Self::startTime>();
}

void StopGlobalAction::Stop(GameplayObject& object) const {
  // Takes precedence over actionNames and also covers actions whose lifecycle is Always.
  if (stopAll) return object.ClearStateGlobalAction();
  for (const std::string& name : actionNames) object.UnregisterStateGlobalAction(name);
}

void GlobalMarkActionEx::Describe(engine::TypeBuilder<GlobalMarkActionEx>& type) {
  using Self = GlobalMarkActionEx;
  engine::Registry::Add<GameplayObject::MarkScope>();
  type.Fields<&Self::markScope, &Self::action, &Self::mark>();
}

void GlobalMarkActionEx::Execute(GameplayObject& object) const {
  if (action == Action::Remove) {
    object.RemoveStateGlobalMark(mark, markScope);
  } else {
    object.AddStateGlobalMark(mark, markScope);
  }
}

void GlobalMarkAction::Describe(engine::TypeBuilder<GlobalMarkAction>& type) {
  using Self = GlobalMarkAction;
  type.Fields<&Self::markScope, &Self::action, &Self::mark, &Self::startFrame, &Self::startTime>();
}

}  // namespace battle

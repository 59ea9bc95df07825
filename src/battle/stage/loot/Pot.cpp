/*
 * Reacts to the first touch by requesting the loot and switching to a random breaking state, which
 * OnFixedStep then steps.
 */
#include "battle/stage/loot/Pot.h"

#include "battle/stage/loot/RewardManager.h"
#include "engine/Random.h"
#include "engine/Service.h"

namespace battle {

void Pot::Describe(engine::TypeBuilder<Pot>& type) {
  type.Base<Component>().Base<engine::TriggerListener>();
  type.Fields<&Pot::potID, &Pot::breakStateNames>();
}

void Pot::OnTriggerEnter(engine::EngineCollider&) {
  if (isBroken_) return;
  isBroken_ = true;
  // Comes before the check below, so a pot without states to play still gives its loot.
  if (potID > 0) RewardManager::RequestPotReward(GetSceneObject(), potID);
  if (!fsm_ || breakStateNames.empty()) return;
  // With three names, the bounds of the draw are 0 and 2.
  const auto last = static_cast<int32_t>(breakStateNames.size()) - 1;
  const int32_t index = engine::Service<engine::Random>().Between(0, last);
  fsm_->ChangeInitState();
  fsm_->ChangeActiveStateByName(breakStateNames[static_cast<size_t>(index)], nullptr);
}

void Pot::OnFixedStep() {
  if (isBroken_ && fsm_ && fsm_->InitStated) fsm_->OnFixedUpdate();
}

void Pot::OnDestroyed() {
  RewardManager::Forget(GetSceneObject());
}

}  // namespace battle

#include "battle/stage/loot/Pot.h"

#include "battle/stage/loot/RewardManager.h"
#include "engine/Random.h"
#include "engine/Service.h"

namespace battle {

void Pot::OnTriggerEnter(engine::EngineCollider&) {
  if (isBroken) return;
  isBroken = true;
  if (potID > 0) RewardManager::RequestPotReward(GetSceneObject(), potID);
  if (!fsm || breakStateNames.empty()) return;
  const auto last = static_cast<int32_t>(breakStateNames.size()) - 1;
  const int32_t index = engine::Service<engine::Random>().Between(0, last);
  fsm->ChangeInitState();
  fsm->ChangeActiveStateByName(breakStateNames[static_cast<size_t>(index)], nullptr);
}

void Pot::OnFixedStep() {
  if (isBroken && fsm && fsm->InitStated) fsm->OnFixedUpdate();
}

void Pot::OnDestroyed() {
  RewardManager::Forget(GetSceneObject());
}

void Pot::Describe(engine::TypeBuilder<Pot>& type) {
  type.Name("Pot").Base<Component>().Base<engine::TriggerListener>();
  type.Field("potID", &Pot::potID).Field("breakStateNames", &Pot::breakStateNames);
}

}  // namespace battle

// Shows tips over creatures in scenes outside battles, such as an offer to level up.
#pragma once

#include <map>

#include "engine/SceneObject.h"

namespace interface {

class CreatureLandUI final : public engine::Component {
 public:
  using Transform = engine::Transform;
  static void Describe(engine::TypeBuilder<CreatureLandUI>& type);
  static inline engine::Ref<CreatureLandUI> Instance;

  engine::Ref<engine::SceneObject> tipTemplate;

  // Called by each creature with the places for its tips. Does nothing: tips are added by the next
  // functions.
  void InitCreatureTipsUI(int32_t /*treeID*/, int32_t /*creatureID*/, Transform* /*levelUptipTarget*/,
                          Transform* /*hangUptipTarget*/, Transform* /*followTarget*/) {}
  // Each of the next functions attaches a part of `root` to `followTarget`, if `root` has that part.
  void InitCreatureCardLevelUpTip(int32_t creatureID, engine::SceneObject* root, Transform* followTarget);
  void InitCreatureHangUpTip(int32_t creatureID, engine::SceneObject* root, Transform* followTarget);
  void InitTutorialFollowUI(engine::SceneObject* root, Transform* followTarget);

  // Calls `cb` with the creature's tip; not at all if it has none.
  using Found = engine::Delegate<void(Transform*)>;
  void GetTipUIRoot(int32_t treeID, int32_t creatureID, const Found& cb) const;

  void OnCreated() override;

 private:
  std::map<int32_t, std::map<int32_t, engine::Ref<engine::SceneObject>>> cachedTips_;  // by tree and creature
                                                                                       // id
};

}  // namespace interface

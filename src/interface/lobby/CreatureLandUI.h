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

  // Creatures call this with the places for their tips. It does nothing: the functions below make the tips.
  void InitCreatureTipsUI(int32_t /*treeID*/, int32_t /*creatureID*/, Transform* /*levelUptipTarget*/,
                          Transform* /*hangUptipTarget*/, Transform* /*followTarget*/) {}
  // Each of these three functions attaches one part of `root` to `followTarget`. They do nothing if `root`
  // lacks the part.
  void InitCreatureCardLevelUpTip(int32_t creatureID, engine::SceneObject* root, Transform* followTarget);
  void InitCreatureHangUpTip(int32_t creatureID, engine::SceneObject* root, Transform* followTarget);
  void InitTutorialFollowUI(engine::SceneObject* root, Transform* followTarget);

  // Calls `cb` with the creature's tip. Doesn't call it if the creature has no tip.
  using Found = engine::Delegate<void(Transform*)>;
  void GetTipUIRoot(int32_t treeID, int32_t creatureID, const Found& cb) const;

  void OnCreated() override;

 private:
  // Tips by `treeID` (a group of creatures) and `creatureID`. Always empty: nothing adds tips here.
  std::map<int32_t, std::map<int32_t, engine::Ref<engine::SceneObject>>> cachedTips_;
};

}  // namespace interface

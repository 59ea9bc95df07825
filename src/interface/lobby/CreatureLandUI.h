// The tips over the creatures of a land.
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

  // Every creature of the land says where its tips would stand; so far the land makes none by itself.
  void InitCreatureTipsUI(int32_t /*treeID*/, int32_t /*creatureID*/, Transform* /*levelUptipTarget*/,
                          Transform* /*hangUptipTarget*/, Transform* /*followTarget*/) {}
  // Each keeps one part of a tip over its target; without that part nothing happens.
  void InitCreatureCardLevelUpTip(int32_t creatureID, engine::SceneObject* root, Transform* followTarget);
  void InitCreatureHangUpTip(int32_t creatureID, engine::SceneObject* root, Transform* followTarget);
  void InitTutorialFollowUI(engine::SceneObject* root, Transform* followTarget);

  // Calls with the tip of that creature; not at all when it has none.
  using Found = engine::Delegate<void(Transform*)>;
  void GetTipUIRoot(int32_t treeID, int32_t creatureID, const Found& cb) const;

  void OnCreated() override;

 private:
  std::map<int32_t, std::map<int32_t, engine::Ref<engine::SceneObject>>> cachedTips_;  // by tree
};

}  // namespace interface

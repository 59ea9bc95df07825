// Shows on a character what the simulation doesn't need: glow, cloak, shadow and marks.
#pragma once

#include "battle/fighters/ports/CharacterView.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

class BattleLooks final : public CharacterView {
 public:
  // Calls the second argument when the player clicks the object. The interface sets this function, as it
  // handles clicks.
  static inline std::function<void(engine::SceneObject&, std::function<void()>)> OnListenClick;

  void OnDamaged(FightableCharacter& character) override;
  HeadEffects* GetHeadEffects(FightableCharacter& character, bool add) override;
  HeadInfo* GetLoadedHeadInfo(engine::SceneObject& object) override;
  std::shared_ptr<void> Cloak(engine::SceneObject& object, int32_t priority, const std::string& shader,
                              float alpha) override;
  void CastShadows(engine::SceneObject& object, bool active) override;
  void AddMiniMapMark(FightableCharacter& character) override;
  void ListenClick(engine::SceneObject& object, std::function<void()> clicked) override;

 protected:
  std::shared_ptr<void> UncoverMaterials(engine::SceneObject& object) override;

 private:
  struct MapMark {
    engine::Ref<FightableCharacter> character;
    engine::Ref<engine::MeshRenderer> renderer;
  };
  static void ColorMapMark(const MapMark& mark);
  std::vector<MapMark> mapMarks_;
};

}  // namespace battle

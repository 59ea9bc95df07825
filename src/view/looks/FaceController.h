// Animates a character's eyes and mouth: shows one cell after another of a texture with several pictures.
#pragma once

#include "battle/fighters/ports/CharacterView.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

class FaceController final : public FaceAnimation {
 public:
  // Cells are numbered from 1, from left to right and then down. 0 keeps the present cell.
  struct AnimData {
    static void Describe(engine::TypeBuilder<AnimData>& type);
    bool once = false;         // plays once and stays on the last cell
    int32_t customIndex = -1;  // number by which scripts play the animation; if negative, its index
    std::vector<int32_t> eyeFrames;
    std::vector<int32_t> mouthFrames;
  };

  static void Describe(engine::TypeBuilder<FaceController>& type);

  engine::Ref<engine::SceneObject> eye;
  engine::Ref<engine::SceneObject> mouth;
  // Number of columns and rows.
  engine::Vector2 gridEye{1, 1};
  engine::Vector2 gridMouth{1, 1};
  float fps = 10;
  std::vector<AnimData> animations;
  int32_t defaultAnimIndex = 0;

  void Play(int32_t index, bool playDefaultOnEnd) override;
  void PlayDefault() override { Play(defaultAnimIndex, false); }
  void Stop() { curAnim_ = nullptr; }
  void SetDefault(int32_t index) override { defaultAnimIndex = index; }
  void SetMouthAnimSpeed(float speed) override;

  void OnCreated() override;
  void OnFrame() override;

 private:
  struct Part {
    engine::Ref<engine::Material> material;
    engine::Vector2 grid;
    float interval = 0;  // seconds
    float timer = 0;
    size_t index = 0;

    void Take(const engine::Ref<engine::SceneObject>& object, engine::Vector2 cells);
    void Show(const std::vector<int32_t>& frames) const;
    // Whether the animation's last cell was reached.
    bool Step(const AnimData* anim, const std::vector<int32_t> AnimData::*frames);
  };
  const AnimData* GetAnim(int32_t index) const;
  void AfterStep(bool ended);

  Part eyes_;
  Part lips_;
  const AnimData* curAnim_ = nullptr;  // one of `animations`
  bool playDefaultOnEnd_ = false;
};

}  // namespace battle

// Animates a character's eyes and mouth. Their texture holds several pictures, which are shown one after the
// other.
#pragma once

#include "battle/fighters/ports/CharacterView.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

class FaceController final : public FaceAnimation {
 public:
  // The pictures of the texture are numbered from 1, row by row. 0 keeps the present picture.
  struct AnimData {
    static void Describe(engine::TypeBuilder<AnimData>& type);
    bool once = false;  // plays once and then keeps the last picture
    // Scripts play the animation by this number; if negative, by its index in `animations`.
    int32_t customIndex = -1;
    std::vector<int32_t> eyeFrames;
    std::vector<int32_t> mouthFrames;
  };

  static void Describe(engine::TypeBuilder<FaceController>& type);

  engine::Ref<engine::SceneObject> eye;
  engine::Ref<engine::SceneObject> mouth;
  // Number of columns and rows in the texture.
  engine::Vector2 gridEye{1, 1};
  engine::Vector2 gridMouth{1, 1};
  float fps = 10;
  std::vector<AnimData> animations;
  int32_t defaultAnimIndex = 0;

  void Play(int32_t index, bool playDefaultOnEnd) override;
  void PlayDefault() override { Play(defaultAnimIndex, false); }
  void Stop();
  void SetDefault(int32_t index) override { defaultAnimIndex = index; }
  void SetMouthAnimSpeed(float speed) override;

  void OnCreated() override;
  void OnFrame() override;

 private:
  struct Part {
    engine::Ref<engine::Material> material;
    engine::Vector2 grid;
    float interval = 0;  // seconds for each picture
    float timer = 0;
    size_t index = 0;

    void Take(const engine::Ref<engine::SceneObject>& object, engine::Vector2 cells);
    void Show(const std::vector<int32_t>& frames) const;
    // Shows the next picture when it is due. Returns whether the last one was reached.
    bool Step(const AnimData* anim, const std::vector<int32_t> AnimData::*frames);
  };
  const AnimData* GetAnim(int32_t index) const;
  // Shows the first pictures of the current animation.
  void Begin();
  void AfterStep(bool ended);

  Part eyes_;
  Part lips_;
  const AnimData* curAnim_ = nullptr;  // the animation that is playing, one of `animations`; null for none
  bool playDefaultOnEnd_ = false;
  bool isChosen_ = false;  // `Play` or `Stop` was called, perhaps before the face was first shown
};

}  // namespace battle

/*
 * Animates a face by moving the texture offset of the eye and mouth materials from cell to cell.
 * `OnCreated` takes the materials, `Play` chooses the animation and `OnFrame` steps both parts.
 * They share `curAnim_`, but each has its own timer and index, so the mouth can run at another
 * speed.
 */
#include "view/looks/FaceController.h"

#include <algorithm>
#include <cmath>

#include "battle/room/RoomStatic.h"
#include "engine/World.h"
#include "engine/base/Log.h"

namespace battle {
namespace {

constexpr const char* kMainTex = "_MainTex";

// The longer list decides, so the part with fewer pictures can't end the animation: with 3 eye and
// 5 mouth frames the last index is 4.
size_t GetLastIndex(const FaceController::AnimData& anim) {
  const size_t longest = std::max(anim.eyeFrames.size(), anim.mouthFrames.size());
  return longest == 0 ? 0 : longest - 1;
}

}  // namespace

void FaceController::AnimData::Describe(engine::TypeBuilder<AnimData>& type) {
  using Self = AnimData;
  type.Fields<&Self::once, &Self::customIndex, &Self::eyeFrames, &Self::mouthFrames>();
}

void FaceController::Describe(engine::TypeBuilder<FaceController>& type) {
  using F = FaceController;
  type.Base<FaceAnimation>()
      .Fields<&F::eye, &F::mouth, &F::gridEye, &F::gridMouth, &F::fps, &F::animations,
              &F::defaultAnimIndex>();
  type.Methods<&F::Play>().Method("Play", &F::PlayDefault).Methods<&F::Stop>();
  type.Properties<&F::defaultAnimIndex>();
  type.Methods<&F::SetMouthAnimSpeed>();
}

void FaceController::OnCreated() {
  eyes_.interval = fps > 0 ? 1 / fps : 0;
  // An interval that isn't 0 comes from `SetMouthAnimSpeed`, called before creation, and is kept.
  if (lips_.interval == 0) lips_.interval = eyes_.interval;
  eyes_.timer = eyes_.interval;
  lips_.timer = lips_.interval;
  eyes_.Take(eye, gridEye);
  lips_.Take(mouth, gridMouth);
  if (!eye && !mouth) {
    engine::Log::Error("There must be either a eye or a mouth for face controller of {0}.",
                       GetSceneObject().GetName());
  }
  // `Play` may have run before the materials were taken, so its first pictures are shown now.
  // After `Stop` there is no animation and `Begin` does nothing.
  if (!isChosen_) return PlayDefault();
  Begin();
}

void FaceController::Part::Take(const engine::Ref<engine::SceneObject>& object, engine::Vector2 cells) {
  grid = {std::max(cells.x, 1.0f), std::max(cells.y, 1.0f)};
  auto* const renderer = object ? object->GetComponent<engine::Renderer>() : nullptr;
  material = renderer ? renderer->GetMaterial() : nullptr;
  if (material) material->SetTextureScale(kMainTex, {1 / grid.x, 1 / grid.y});
}

void FaceController::Part::Show(const std::vector<int32_t>& frames) const {
  // Frames count from 1. A frame of 0 or an index past the end gives a negative cell, which keeps
  // the present picture.
  const int32_t cell = index < frames.size() ? frames[index] - 1 : -1;
  if (cell < 0 || !material) return;
  const auto n = static_cast<float>(cell);
  const float row = std::floor(n / grid.x);
  // Rows count from the top, but the offset counts from the bottom. Frame 6 in a grid of 4 by 4 is
  // cell 5, in column 1 and row 1, so the offset is (0.25, 0.5).
  material->SetTextureOffset(kMainTex, {std::fmod(n, grid.x) / grid.x, (grid.y - 1 - row) / grid.y});
}

const FaceController::AnimData* FaceController::GetAnim(int32_t index) const {
  // Custom numbers go first: 2 finds the animation whose `customIndex` is 2, even if another
  // stands at index 2.
  const auto custom = std::ranges::find_if(
      animations, [&](const AnimData& anim) { return anim.customIndex >= 0 && anim.customIndex == index; });
  if (custom != animations.end()) return &*custom;
  if (index >= 0 && index < static_cast<int32_t>(animations.size()))
    return &animations[static_cast<size_t>(index)];
  engine::Log::Error("Can not get face anim by animIndex:{0}", index);
  return nullptr;
}

void FaceController::Play(int32_t index, bool playDefaultOnEnd) {
  isChosen_ = true;
  curAnim_ = GetAnim(index);
  playDefaultOnEnd_ = playDefaultOnEnd && index != defaultAnimIndex;
  Begin();
}

void FaceController::Stop() {
  isChosen_ = true;
  curAnim_ = nullptr;
}

void FaceController::Begin() {
  if (!curAnim_) return;
  eyes_.index = lips_.index = 0;
  eyes_.Show(curAnim_->eyeFrames);
  lips_.Show(curAnim_->mouthFrames);
}

void FaceController::SetMouthAnimSpeed(float speed) {
  // With 10 fps and a speed of 2, each mouth picture lasts 0.05 seconds.
  if (speed > 0 && fps > 0) lips_.interval = 1 / (fps * speed);
}

// Counts the same time for each frame, however long the frame took.
bool FaceController::Part::Step(const AnimData* anim, const std::vector<int32_t> AnimData::*frames) {
  timer -= engine::Service<engine::World>().GetTime().fixedDelta;
  if (timer > 0) return false;
  // Adding the interval carries the overrun into the next picture. A backlog of more than one
  // interval is dropped.
  timer = std::max(0.0f, timer + interval);
  if (!anim) return false;
  const auto& cells = anim->*frames;
  if (index + 1 < cells.size()) {
    ++index;
  } else if (!anim->once || cells.empty()) {
    index = 0;
  }
  Show(cells);
  return index >= GetLastIndex(*anim);
}

void FaceController::AfterStep(bool ended) {
  if (ended && std::exchange(playDefaultOnEnd_, false)) PlayDefault();
}

void FaceController::OnFrame() {
  if (RoomStatic::status()->isWinCameraCompleted) return;
  // If this step starts the default animation, the lips below already step through that one, from
  // index 0.
  AfterStep(eyes_.Step(curAnim_, &AnimData::eyeFrames));
  AfterStep(lips_.Step(curAnim_, &AnimData::mouthFrames));
}

}  // namespace battle

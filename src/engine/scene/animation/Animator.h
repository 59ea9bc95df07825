// Moves the bones below its object. An AnimatorController decides how, or the LayeredAnimation on the same
// object.
#pragma once

#include <memory>

#include "engine/SceneObject.h"
#include "engine/scene/animation/ControllerPlayable.h"

namespace engine {

class Animator final : public Component {
 public:
  enum class UpdateMode : int32_t { Normal, AnimatePhysics, UnscaledTime };
  enum class CullingMode : int32_t { AlwaysAnimate, CullUpdateTransforms, CullCompletely };

  static void Describe(TypeBuilder<Animator>& type);
  static int32_t StringToHash(std::string_view name) { return ControllerPlayable::StringToHash(name); }

  float speed = 1;
  UpdateMode updateMode = UpdateMode::Normal;
  CullingMode cullingMode = CullingMode::AlwaysAnimate;

  AnimatorController* GetController() const { return controller_.Get(); }
  // Replaces the controller and resets all parameters.
  void SetController(AnimatorController* controller);
  // Null without a controller.
  ControllerPlayable* GetPlayable();

  // Without a controller and for unknown ids, getters return 0 and setters do nothing.
  bool GetBool(int32_t id) { return Get(id) != 0; }
  int32_t GetInteger(int32_t id) { return static_cast<int32_t>(Get(id)); }
  float GetFloat(int32_t id) { return static_cast<float>(Get(id)); }
  void Set(int32_t id, double value);
  void SetBool(int32_t id, bool value) { Set(id, value); }
  void SetInteger(int32_t id, int32_t value) { Set(id, value); }
  void SetFloat(int32_t id, float value) { Set(id, value); }
  void SetTrigger(int32_t id) { Set(id, 1); }
  void ResetTrigger(int32_t id) { Set(id, 0); }

  // A missing state is logged.
  void Play(std::string_view state, int32_t layer = -1, std::optional<float> normalizedTime = {});
  // `normalizedTransitionDuration` is relative to the length of the current state.
  void CrossFade(std::string_view state, float normalizedTransitionDuration, int32_t layer = -1);

  // Number of painters and of other objects that read the poses of bones. While it is 0, no poses are
  // computed.
  static inline int32_t viewerCount = 0;
  bool IsWatched() const;

  // Returns the seconds by which this animator advances in a frame, or in a fixed step if `fixed` is true. An
  // animator advances only in one of the two, as `updateMode` says, and gets 0 for the other.
  float GetStep(bool fixed) const;

  void OnAnimate() override { Advance(GetStep(false)); }
  void OnFixedStep() override { Advance(GetStep(true)); }
  // If the object was hidden, the controller and its parameters start anew when it is shown again.
  void OnDisabled() override;

 private:
  double Get(int32_t id);
  void Advance(float seconds);
  void Sample();

  Ref<AnimatorController> controller_;
  std::unique_ptr<ControllerPlayable> playable_;
  std::unique_ptr<PoseBlend> pose_;
  bool isPosed_ = false;  // whether the bones have had a pose of the controller since the object was shown
};

void DescribeType(TypeBuilder<Animator::UpdateMode>& type);
void DescribeType(TypeBuilder<Animator::CullingMode>& type);

// Calls the methods that the events name on the object's components.
void SendEvents(const SceneObject& object, std::span<const AnimationEvent> events);

}  // namespace engine

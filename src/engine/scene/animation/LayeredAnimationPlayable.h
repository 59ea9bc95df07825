// One layer of an animation. Its clips play as named states, once or in a loop, fade into each other and can
// be queued. An AnimatorController may play on the same layer.
#pragma once

#include <map>
#include <memory>

#include "engine/scene/animation/ControllerPlayable.h"

namespace engine {

enum class QueueMode : int32_t { CompleteOthers = 0, PlayNow = 2 };

class LayeredAnimationPlayable {
 public:
  struct StateInfo {
    Ref<AnimationClip> clip;  // null if this element of `states_` is unused
    uint32_t id = 0;          // never used twice
    bool enabled = false;
    bool fading = false;
    bool readyForCleanup = false;
    WrapMode wrapMode = WrapMode::Default;
    float speed = 1;
    float weight = 0;
    float endWeight =
        0;  // weight at the clip's end, until the next Advance: the end pose is still to be shown
    float targetWeight = 0;
    float fadeSpeed = 0;  // weight per second
    double time = 0;
    uint32_t cloneOf = 0;
    std::string name;

    bool IsClone() const { return cloneOf != 0; }
    float GetLength() const { return clip ? clip->length : 0; }
    bool Loops() const;
  };

  // The next functions act on the state `name`; without that state they log an error and return false.
  bool Play(std::string_view name);
  bool Crossfade(std::string_view name, float seconds);
  bool Stop(std::string_view name);
  // Whether the state plays, or one of the clones that were made to queue it.
  bool IsPlaying(std::string_view name) const;

  void StopAll();
  void Rewind();

  // A new state takes the first unused element of `states_`. All other states keep their places.
  bool AddClip(AnimationClip& clip, std::string_view name);
  bool RemoveClip(std::string_view name);
  // Null when there is none.
  StateInfo* FindState(std::string_view name);
  const StateInfo* FindState(std::string_view name) const;
  StateInfo* FindState(uint32_t id);
  // All elements, also the unused ones.
  std::span<const StateInfo> GetStates() const { return states_; }

  void AddController(std::string_view name, AnimatorController& controller);
  // Does nothing when there is no controller of that name.
  void EnableController(std::string_view name);
  // Null without an active controller.
  ControllerPlayable* GetController() const { return controller_; }

  // Advances one frame: starts queued plays that are due, fades, and ends clips.
  void Advance(float seconds, std::vector<AnimationEvent>& events);

  // Adds this layer to `pose`, on top of the layers that it has already. States count by their weights, and
  // an active controller as much as all states together. A clip that ended in the last Advance adds its end
  // pose. If nothing has any weight, the pose stays as it is.
  void AddTo(PoseBlend& pose, float weight, const AvatarMask* mask) const;

  // ---- Nothing in the program calls these.
  // The first four act on the state `name`, like Play.
  bool CrossfadeQueued(std::string_view name, float seconds, QueueMode mode);
  bool PlayQueued(std::string_view name, QueueMode mode);
  // Fades the state to `weight`, and leaves the weights of all other states unchanged.
  bool Blend(std::string_view name, float weight, float seconds);
  void Rewind(std::string_view name);
  bool IsPlaying() const;
  bool RemoveClip(const AnimationClip& clip);
  // Changes the state's time without sending the events that lie in between.
  static void SetTime(StateInfo& state, double seconds) { state.time = seconds; }

 private:
  struct QueuedState {
    uint32_t state;
    float fadeTime;
  };

  StateInfo* FindOrLog(std::string_view name, std::string_view error);
  StateInfo& Insert(AnimationClip& clip, std::string name);
  uint32_t Clone(const StateInfo& state);
  static void Enable(StateInfo& state);
  static void StopState(StateInfo& state);
  static void FadeTo(StateInfo& state, float weight, float seconds);
  void Play(uint32_t id);
  void Crossfade(uint32_t id, float seconds);
  void Queue(uint32_t clone, float seconds, QueueMode mode);
  // Stops `state` and all clones that were made to queue it, even those that still wait.
  void StopWithClones(StateInfo& state);
  void Remove(StateInfo& state);
  float GetRemainingTime() const;
  void StartQueued();
  static void UpdateFade(StateInfo& state, float seconds);

  std::vector<StateInfo> states_;
  std::vector<QueuedState> queue_;
  std::map<std::string, std::unique_ptr<ControllerPlayable>, std::less<>> controllers_;
  ControllerPlayable* controller_ = nullptr;
  uint32_t lastID_ = 0;
};

}  // namespace engine

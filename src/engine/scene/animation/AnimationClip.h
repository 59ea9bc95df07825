// An animation clip, shared by all objects that play it. The simulation reads its length and events, which
// are plain fields. Only drawing needs the curves, which `GetCurves` decodes on first use.
#pragma once

#include <memory>

#include "engine/TextAsset.h"
#include "engine/scene/animation/ClipCurves.h"

namespace engine {

// What a clip does when it reaches its end.
enum class WrapMode : int32_t { Default, Once, Loop, PingPong, ClampForever };

// Calls a method by name on the object that plays the clip.
struct AnimationEvent {
  static void Describe(TypeBuilder<AnimationEvent>& type);
  std::string functionName;
  std::string stringParameter;
  float time = 0;
};

class AnimationClip final : public Object {
 public:
  static void Describe(TypeBuilder<AnimationClip>& type);

  // Adds the events after `from` and up to `to`, both in seconds of play. A looping clip repeats its events
  // in each round.
  void CollectEvents(double from, double to, bool loops, std::vector<AnimationEvent>& found) const;
  // Adds an event for all objects that play the clip.
  void AddEvent(AnimationEvent event) { events.push_back(std::move(event)); }

  std::string name;
  float length = 0;  // seconds
  float frameRate = 30;
  bool isLooping = false;
  WrapMode wrapMode = WrapMode::Default;
  bool legacy = false;  // made for LegacyAnimation; LayeredAnimation refuses it
  std::vector<AnimationEvent> events;
  Ref<TextAsset> curves;

  // Decodes the curves at the first call. Damaged ones are logged and read as empty.
  const ClipCurves& GetCurves() const;
  // Sets the curves of a clip that is made by code.
  void SetCurves(ClipCurves made);

 private:
  mutable std::unique_ptr<ClipCurves> keys_;
};

}  // namespace engine

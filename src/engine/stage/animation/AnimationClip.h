// A recorded movement, shared by everybody who plays it. Its facts are plain fields, so that they are the
// same with pictures and without; the curves are read when somebody looks.
#pragma once

#include <memory>

#include "engine/TextAsset.h"
#include "engine/stage/animation/ClipCurves.h"

namespace engine {

// What happens at the end of a clip.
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

  // Between the times of two moments of a playing clip, the later one included. A looping clip meets its
  // events in each round.
  void CollectEvents(double from, double to, bool loops, std::vector<AnimationEvent>& found) const;
  // Reaches all objects that play the clip.
  void AddEvent(AnimationEvent event) { events.push_back(std::move(event)); }

  std::string name;
  float length = 0;  // seconds
  float frameRate = 30;
  bool isLooping = false;
  WrapMode wrapMode = WrapMode::Default;
  bool legacy = false;  // only for the plain player
  std::vector<AnimationEvent> events;
  Ref<TextAsset> curves;

  // Read at the first call. Damaged ones are logged and move nothing.
  const ClipCurves& GetCurves() const;
  // For clips that code makes.
  void SetCurves(ClipCurves made);

 private:
  mutable std::unique_ptr<ClipCurves> keys_;
};

}  // namespace engine

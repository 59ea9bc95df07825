// Interfaces of the animation players: the layered one of characters and the plain one of simple objects.
#pragma once

#include <optional>

#include "engine/Component.h"
#include "engine/scene/animation/AnimationClip.h"

namespace engine {

// Finds the clips of an object by name and layer, and sets their time and speed.
class AnimationClips : public Component {
 public:
  struct Clip {
    bool loops;
  };
  static void Describe(TypeBuilder<AnimationClips>& type);
  // Returns nothing when there is no such clip. The simulation uses the result, so it must be the same on
  // every client, even on one that draws nothing.
  virtual std::optional<Clip> FindClip(std::string_view name, int32_t layer) const = 0;
  // For a missing clip the setters do nothing and GetSpeed returns 0.
  virtual void SetTime(std::string_view name, int32_t layer, float seconds) = 0;
  virtual void SetSpeed(std::string_view name, int32_t layer, float speed) = 0;
  virtual float GetSpeed(std::string_view name, int32_t layer) const = 0;
};

class ClipPlayer : public Component {
 public:
  static void Describe(TypeBuilder<ClipPlayer>& type);
  virtual bool HasClip(std::string_view name) const = 0;
  // Makes `name` the default clip of the object, and plays it.
  virtual void PlayByDefault(std::string_view name) = 0;
  virtual void CrossFade(std::string_view name, WrapMode wrapMode, float speed) = 0;
};

}  // namespace engine

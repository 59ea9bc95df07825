// Interfaces to components of the user interface and the sound, for code that doesn't include those folders.
#pragma once

#include <cstdint>

#include "engine/TypeBuilder.h"

namespace engine {

class SceneObject;

// A camera that draws a part of the interface and passes touches to the objects it draws.
class EventCamera {
 public:
  static void Describe(TypeBuilder<EventCamera>& type) { type.In("Engine"); }
  virtual ~EventCamera() = default;
  virtual uint32_t GetCullingMask() const = 0;
  // The layers whose objects get touches.
  virtual void SetEventMask(uint32_t layers) = 0;
  virtual SceneObject& GetOwner() const = 0;
};

// A list that fingers can drag.
class DraggedView {
 public:
  static void Describe(TypeBuilder<DraggedView>& type) { type.In("Engine"); }
  virtual ~DraggedView() = default;
  virtual bool IsDragging() const = 0;
};
class ShownValue {
 public:
  static void Describe(TypeBuilder<ShownValue>& type) { type.In("Engine"); }
  virtual ~ShownValue() = default;
  virtual float GetValue() const = 0;  // position of a progress or scroll bar, from 0 to 1
};

class AudioListener {
 public:
  static void Describe(TypeBuilder<AudioListener>& type) { type.In("Engine"); }
  virtual ~AudioListener() = default;
  virtual void SetListening(bool listening) = 0;
};

}  // namespace engine

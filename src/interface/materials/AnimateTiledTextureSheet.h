// Animates its object's renderer by a texture that holds the pictures in rows and columns. Begins with the
// second row and ends with the first.
#pragma once

#include "engine/scene/rendering/Renderer.h"

namespace interface {

class AnimateTiledTextureSheet final : public engine::Component {
 public:
  using VoidEvent = engine::Delegate<void()>;
  static void Describe(engine::TypeBuilder<AnimateTiledTextureSheet>& type);

  int32_t _columns = 2;
  int32_t _rows = 2;
  engine::Vector2 _scale{1, 1};
  engine::Vector2 _offset;
  engine::Vector2 _buffer;  // margin that is cut off each picture
  float _framesPerSecond = 10;
  bool _playOnce = false;
  bool _disableUponCompletion = false;  // hides the renderer when the animation ends
  bool _enableEvents = false;
  bool _playWhenEnabled = true;
  bool _newMaterialInstance = false;

  void Play();
  bool IsPlaying() const { return playing_.IsRunning(); }
  // Adds a callback for the end of the animation. Only an animation with `_playOnce` ends.
  void RegisterCallback(const VoidEvent& callback);
  void UnRegisterCallback(const VoidEvent& callback);
  void ChangeMaterial(engine::Material* newMaterial, bool newInstance);

  void OnCreated() override;
  void OnEnabled() override;

 private:
  engine::Routine UpdateTiling();
  void CalcTextureSize();
  void ApplyOffset();
  engine::Material* GetMaterial() const;

  int32_t index_ = 0;
  engine::Vector2 textureSize_;
  std::unique_ptr<engine::Material> materialInstance_;
  engine::RoutineHandle playing_;
  engine::Event<> callbacks_;
};

}  // namespace interface

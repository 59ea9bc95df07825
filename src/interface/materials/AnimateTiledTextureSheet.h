// Plays the cells of a texture on its object's renderer, beginning with the second row and ending with the
// first.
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
  engine::Vector2 _buffer;  // margin cut off each cell
  float _framesPerSecond = 10;
  bool _playOnce = false;
  bool _disableUponCompletion = false;  // disables the renderer at the end
  bool _enableEvents = false;
  bool _playWhenEnabled = true;
  bool _newMaterialInstance = false;

  void Play();
  bool IsPlaying() const { return playing_.IsRunning(); }
  // Adds a callback for the end of an animation with `_playOnce`.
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

// A source of particles. This component holds only the settings and the time it has played; the painter makes
// and moves the particles.
#pragma once

#include "engine/scene/rendering/Renderer.h"

namespace engine {

class ParticleSystem final : public Renderer {
 public:
  enum class Shape : int32_t { Point, Sphere, Cone, Box };
  static void Describe(TypeBuilder<ParticleSystem>& type);

  float duration = 5;
  bool looping = true;
  bool playOnAwake = true;
  bool emission = true;
  float startDelay = 0;
  float rateOverTime = 10;  // particles per second
  int32_t burst = 0;        // particles that appear at once at the start of each loop
  int32_t maxParticles = 1000;
  float startLifetime = 5;
  float startSpeed = 5;
  float startSize = 1;
  Color startColor;
  float gravityModifier = 0;
  bool worldSpace = false;
  Shape shape = Shape::Cone;
  float shapeAngle = 25;
  float shapeRadius = 1;
  Curve sizeOverLifetime;  // size factor over a particle's life, from time 0 to 1; unused without keys
  Curve alphaOverLifetime;
  Vector2 sheet{1, 1};  // columns and rows of animation frames in the texture, shown over a particle's life

  // `withChildren` includes the systems on objects below.
  void Play(bool withChildren = true);
  void Pause(bool withChildren = true);
  void Stop(bool withChildren = true);
  bool IsPlaying() const { return state_ == State::Playing && !IsOver(); }
  bool IsPaused() const { return state_ == State::Paused; }
  // Seconds since the system began to play, without pauses.
  double GetTime() const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  enum class State { Stopped, Playing, Paused };
  template <class F>
  void ForEach(bool withChildren, F&& call);
  void Enter(State state);
  bool IsOver() const { return !looping && GetTime() >= startDelay + duration; }

  State state_ = State::Stopped;
  double began_ = 0;   // the world's time at the last start or resume
  double played_ = 0;  // seconds played before `began_`
};
void DescribeType(TypeBuilder<ParticleSystem::Shape>& type);

}  // namespace engine

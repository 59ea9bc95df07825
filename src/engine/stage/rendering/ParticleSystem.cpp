/*
 * Starts, pauses and stops particle systems, alone or with those below them, and tells how long
 * they have run. No time is counted up each frame: it follows from the world's clock and the
 * moment of the last change of state. Play, Pause and Stop therefore go through Enter, which saves
 * the time run so far.
 */
#include "engine/stage/rendering/ParticleSystem.h"

#include "engine/World.h"

namespace engine {

void DescribeType(TypeBuilder<ParticleSystem::Shape>& type) {
  using T = ParticleSystem::Shape;
  type.Name("Engine.ParticleShape").Enumerator("Point", T::Point).Enumerator("Sphere", T::Sphere);
  type.Enumerator("Cone", T::Cone).Enumerator("Box", T::Box);
}

void ParticleSystem::Describe(TypeBuilder<ParticleSystem>& type) {
  using Self = ParticleSystem;
  Registry::Add<Shape>();
  type.Name("Engine.ParticleSystem").Base<Renderer>();
  type.Field("duration", &Self::duration).Field("looping", &Self::looping);
  type.Field("playOnAwake", &Self::playOnAwake).Field("emission", &Self::emission);
  type.Field("startDelay", &Self::startDelay).Field("rateOverTime", &Self::rateOverTime);
  type.Field("burst", &Self::burst).Field("maxParticles", &Self::maxParticles);
  type.Field("startLifetime", &Self::startLifetime).Field("startSpeed", &Self::startSpeed);
  type.Field("startSize", &Self::startSize).Field("startColor", &Self::startColor);
  type.Field("gravityModifier", &Self::gravityModifier).Field("worldSpace", &Self::worldSpace);
  type.Field("shape", &Self::shape).Field("shapeAngle", &Self::shapeAngle);
  type.Field("shapeRadius", &Self::shapeRadius).Field("sizeOverLifetime", &Self::sizeOverLifetime);
  type.Field("alphaOverLifetime", &Self::alphaOverLifetime).Field("sheet", &Self::sheet);
  type.Property("duration", &Self::duration).Property("emission", &Self::emission);
  type.Property("isPlaying", &Self::IsPlaying).Property("isPaused", &Self::IsPaused);
  // A pointer to the member would demand `with_children`; the lambdas leave it at its default.
  type.Method(
      "Play", +[](Self& self) { self.Play(); });
  type.Method(
      "Pause", +[](Self& self) { self.Pause(); });
  type.Method(
      "Stop", +[](Self& self) { self.Stop(); });
}

template <class F>
void ParticleSystem::ForEach(bool with_children, F&& call) {
  if (!with_children) return call(*this);
  for (ParticleSystem* const system : GetSceneObject().GetComponentsInChildren<ParticleSystem>(true))
    call(*system);
}

void ParticleSystem::Play(bool with_children) {
  ForEach(with_children, [](ParticleSystem& system) {
    if (system.IsPlaying()) return;
    // A paused system goes on from its time, any other starts at 0. The state must be Stopped
    // before Enter, or GetTime would add the time since the last start to the 0.
    if (!system.IsPaused()) {
      system.state_ = State::Stopped;
      system.played_ = 0;
    }
    system.Enter(State::Playing);
  });
}

void ParticleSystem::Pause(bool with_children) {
  ForEach(with_children, [](ParticleSystem& system) {
    if (system.IsPlaying()) system.Enter(State::Paused);
  });
}

void ParticleSystem::Stop(bool with_children) {
  ForEach(with_children, [](ParticleSystem& system) { system.Enter(State::Stopped); });
}

void ParticleSystem::Enter(State state) {
  const double now = World::Get().GetTime().now;
  // Must come before the two assignments below, which GetTime reads. Started at 10 and paused at
  // 12, it keeps 2; resumed at 15, its time at 16 is 3.
  played_ = GetTime();
  began_ = now;
  // A second Stop leaves the moment as it was, so it doesn't prolong the life of the last
  // particles.
  if (state == State::Stopped && state_ != State::Stopped) stopped_ = now;
  state_ = state;
}

float ParticleSystem::GetTime() const {
  if (state_ != State::Playing) return played_;
  return played_ + static_cast<float>(World::Get().GetTime().now - began_);
}

bool ParticleSystem::IsAlive() const {
  if (IsPlaying() || IsPaused()) return true;
  // Emission has ended, but the last particles live on: delay 1, duration 5 and lifetime 2 make it
  // alive until 8.
  if (state_ == State::Playing) return GetTime() < startDelay + duration + startLifetime;
  return played_ > 0 && World::Get().GetTime().now - stopped_ < startLifetime;
}

void ParticleSystem::OnEnabled() {
  Renderer::OnEnabled();
  if (playOnAwake) Play(false);
}

// Doesn't go through Enter: with `played_` at 0 the system isn't alive at once, without waiting
// for its last particles.
void ParticleSystem::OnDisabled() {
  Renderer::OnDisabled();
  played_ = 0;
  state_ = State::Stopped;
}

}  // namespace engine

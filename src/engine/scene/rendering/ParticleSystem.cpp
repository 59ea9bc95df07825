/*
 * Keeps the state and the clock of a particle system. Nothing is counted per frame: `Enter` stores
 * the seconds played so far and the world's time at each change of state, and `GetTime` adds what
 * has passed since then while the system plays. Enabling can start only the system itself, not
 * those below it.
 */
#include "engine/scene/rendering/ParticleSystem.h"

#include "engine/World.h"

namespace engine {

void DescribeType(TypeBuilder<ParticleSystem::Shape>& type) {
  type.Name("Engine.ParticleShape");
}

void ParticleSystem::Describe(TypeBuilder<ParticleSystem>& type) {
  using Self = ParticleSystem;
  Registry::Add<Shape>();
  type.In("Engine").Base<Renderer>();
  type.Fields<&Self::duration, &Self::looping, &Self::playOnAwake, &Self::emission, &Self::startDelay,
              &Self::rateOverTime, &Self::burst, &Self::maxParticles, &Self::startLifetime, &Self::startSpeed,
              &Self::startSize, &Self::startColor, &Self::gravityModifier, &Self::worldSpace, &Self::shape,
              &Self::shapeAngle, &Self::shapeRadius, &Self::sizeOverLifetime, &Self::alphaOverLifetime,
              &Self::sheet>();
  type.Properties<&Self::duration, &Self::emission>();
  type.Property("isPlaying", &Self::IsPlaying).Property("isPaused", &Self::IsPaused);
  type.Method("Play", [](Self& self) { self.Play(); });
  type.Method("Pause", [](Self& self) { self.Pause(); });
  type.Method("Stop", [](Self& self) { self.Stop(); });
}

template <class F>
void ParticleSystem::ForEach(bool withChildren, F&& call) {
  if (!withChildren) return call(*this);
  for (ParticleSystem* const system : GetSceneObject().GetComponentsInChildren<ParticleSystem>(true))
    call(*system);
}

void ParticleSystem::Play(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& system) {
    // A system that is still playing goes on without a restart.
    if (system.IsPlaying()) return;
    if (!system.IsPaused()) {
      // A system that has run to its end still has the state Playing. Without this line `Enter`
      // would call `GetTime`, which would add the old run to the new one.
      system.state_ = State::Stopped;
      system.played_ = 0;
    }
    system.Enter(State::Playing);
  });
}

void ParticleSystem::Pause(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& system) {
    if (system.IsPlaying()) system.Enter(State::Paused);
  });
}

void ParticleSystem::Stop(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& system) { system.Enter(State::Stopped); });
}

void ParticleSystem::Enter(State state) {
  // The time must be read before `began_` and `state_` change, as it depends on both. With 2
  // seconds played, a start at 10 and a world time of 13, `played_` becomes 5.
  played_ = GetTime();
  began_ = Service<World>().GetTime().now;
  state_ = state;
}

double ParticleSystem::GetTime() const {
  if (state_ != State::Playing) return played_;
  return played_ + Service<World>().GetTime().now - began_;
}

void ParticleSystem::OnEnabled() {
  Renderer::OnEnabled();
  if (playOnAwake) Play(false);
}

void ParticleSystem::OnDisabled() {
  Renderer::OnDisabled();
  // Unlike `Stop`, which keeps the time reached, this sets it back to 0.
  played_ = 0;
  state_ = State::Stopped;
}

}  // namespace engine

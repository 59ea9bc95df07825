/*
 * Simulates particles on the processor and turns them, and lines, into corners of rectangles.
 * Advance goes first in a frame: for each particle system it finds the emitter by instance ID,
 * lets Emit add the particles born since the last call, then lets Move drop expired ones and place
 * the rest. GetBounds and AddCorners read what Advance left in the emitter. A particle stores how
 * it was born, and its place follows from its age, so the frame rate doesn't bend its path.
 */
#include "engine/draw/Particles.h"

#include <algorithm>
#include <cmath>

namespace engine::draw {
namespace {

constexpr float kGravity = -9.81f;

// A number from 0 to 1 that looks random, but is the same in every run.
float Random(uint32_t& state) {
  // The state steps on first, and its scrambled bits give the number. The last shift leaves 24
  // bits, which a float holds exactly, so the largest result is 16777215 / 16777216.
  state = state * 747796405u + 2891336453u;
  const uint32_t word = ((state >> ((state >> 28u) + 4u)) ^ state) * 277803737u;
  return static_cast<float>(((word >> 22u) ^ word) >> 8) * (1.0f / 16777216.0f);
}

Vector3 RandomDirection(uint32_t& state) {
  const float z = Random(state) * 2 - 1, angle = Random(state) * 2 * std::numbers::pi_v<float>;
  const float radius = std::sqrt(std::max(1 - z * z, 0.0f));
  return {radius * std::cos(angle), radius * std::sin(angle), z};
}

struct Throw {
  Vector3 origin;
  Vector3 direction;
};

Throw RandomThrow(const ParticleSystem& system, uint32_t& state) {
  using Shape = ParticleSystem::Shape;
  const float radius = system.shapeRadius;
  if (system.shape == Shape::Point) return {{}, RandomDirection(state)};
  if (system.shape == Shape::Sphere) {
    const Vector3 direction = RandomDirection(state);
    // Volume grows with the cube of the radius, so the cube root fills the ball evenly: 0.125
    // becomes half the radius.
    return {direction * (radius * std::cbrt(Random(state))), direction};
  }
  if (system.shape == Shape::Box) {
    const float x = Random(state) * 2 - 1, y = Random(state) * 2 - 1, z = Random(state) * 2 - 1;
    return {Vector3{x, y, z} * radius, Vector3::Forward()};
  }
  // Any other shape is a cone. The square root spreads the starts evenly over its disc. `tilt`
  // grows towards the rim: an angle of 30 with a share of 0.5 gives 15 degrees.
  const float angle = Random(state) * 2 * std::numbers::pi_v<float>, share = std::sqrt(Random(state));
  const Vector3 aside{std::cos(angle), std::sin(angle), 0};
  const float tilt = system.shapeAngle * share * kDegreesToRadians;
  return {aside * (radius * share), aside * std::sin(tilt) + Vector3::Forward() * std::cos(tilt)};
}

uint32_t Blend(Color a, Color b, float t) {
  return QuadBatch::Pack(Lerp(a, b, t));
}

}  // namespace

void Particles::Advance(double now) {
  const double passed = std::max(now - now_, 0.0);
  now_ = now;
  ++frame_;
  for (Renderer* const renderer : Renderer::Get()) {
    if (!renderer->GetType().Is(TypeOf<ParticleSystem>())) continue;
    const auto& system = static_cast<const ParticleSystem&>(*renderer);
    Emitter& emitter = emitters_[system.GetInstanceID()];
    // Frames count from 1, so 0 marks a new emitter. The odd factor gives each emitter number a
    // seed of its own.
    if (emitter.seenFrame == 0) emitter.random = ++made_ * 2654435761u;
    emitter.seenFrame = frame_;
    if (!system.IsPaused()) emitter.clock += passed;
    const double played = system.GetTime();
    // -1 lies before time 0, and Emit leaves out `from` itself, so births at time 0 count again.
    if (played < emitter.played) emitter.played = -1;  // the system was started again
    if (played > 0 || system.IsPlaying()) Emit(system, emitter, emitter.played, played);
    emitter.played = played;
    Move(system, system.GetTransform().GetLocalToWorld(), emitter);
  }
  std::erase_if(emitters_, [&](const auto& entry) { return entry.second.seenFrame != frame_; });
}

// Adds the particles that appear after `from` and up to `to`, both in seconds since the particle system began
// to play.
void Particles::Emit(const ParticleSystem& system, Emitter& emitter, double from, double to) {
  if (!system.emission || to <= from) return;
  const Matrix pose = system.GetTransform().GetLocalToWorld();
  // Leave out particles whose lifetime would be over already.
  const double delay = system.startDelay, duration = system.duration;
  const double begin = std::max(from, to - static_cast<double>(system.startLifetime));
  const double end = system.looping ? to : std::min(to, delay + duration);
  // A birth is dated back to its exact moment: with `to` 1.0, `time` 0.9 and a clock of 5.0 it is
  // 4.9, so Move starts the particle 0.1 seconds along its way.
  const auto add = [&](double time, int32_t count) {
    for (int32_t i = 0; i < count; ++i) Add(system, pose, emitter, emitter.clock - (to - time));
  };
  const auto each = [&](double period, double last, int32_t count) {
    if (!(period > 0) || count <= 0) return;
    // The first birth after `begin`: with no delay, a period of 0.1 and `begin` 0.25 it is number
    // 3, at 0.3. One exactly at `begin` was made by the last call, or its life is over.
    const double first = std::max(std::floor((begin - delay) / period) + 1, 0.0);
    for (double n = first;; ++n) {
      const double time = delay + n * period;
      if (time > end || time > last || emitter.particles.size() >= static_cast<size_t>(system.maxParticles))
        return;
      add(time, count);
    }
  };
  // Without looping, `last` is the delay, so just burst number 0 passes. With looping, a burst
  // comes every `duration` seconds.
  each(duration, system.looping ? end : delay, system.burst);
  each(system.rateOverTime > 0 ? 1 / static_cast<double>(system.rateOverTime) : 0, end, 1);
}

void Particles::Add(const ParticleSystem& system, const Matrix& pose, Emitter& emitter, double born) {
  // Checked here too, as one burst can add several particles. A negative limit would become huge
  // as size_t, hence the max.
  if (emitter.particles.size() >= static_cast<size_t>(std::max(system.maxParticles, 0))) return;
  Throw thrown = RandomThrow(system, emitter.random);
  Vector3 velocity = thrown.direction * system.startSpeed;
  // In world space the pose at birth is fixed into the particle. Otherwise Move applies the
  // present pose, and particles follow their system.
  if (system.worldSpace) {
    thrown.origin = pose.Point(thrown.origin);
    velocity = pose.Direction(velocity);
  }
  emitter.particles.push_back({thrown.origin, velocity, born, {}, 0, 0, 0});
}

void Particles::Move(const ParticleSystem& system, const Matrix& pose, Emitter& emitter) {
  const float life = std::max(system.startLifetime, 1e-3f);
  std::erase_if(emitter.particles,
                [&](const Particle& particle) { return emitter.clock - particle.born >= life; });
  const float scale = pose.x.Length();
  // The box starts at the system's origin, so without particles it is that single point.
  Vector3 low = pose.t, high = pose.t;
  for (Particle& particle : emitter.particles) {
    const auto age = static_cast<float>(emitter.clock - particle.born);
    particle.share = Clamp01(age / life);
    particle.place = particle.origin + particle.velocity * age;
    if (!system.worldSpace) particle.place = pose.Point(particle.place);
    // Added after the pose, so gravity pulls along the world's y however the system is turned.
    particle.place.y += 0.5f * kGravity * system.gravityModifier * age * age;
    const auto factor = [&](const Curve& curve) {
      return curve.GetKeys().empty() ? 1 : curve.Evaluate(particle.share);
    };
    particle.size = system.startSize * scale * factor(system.sizeOverLifetime);
    Color color = system.startColor;
    color.a *= factor(system.alphaOverLifetime);
    particle.color = QuadBatch::Pack(color);
    // Corners lie about 0.71 times the size from the centre, so the full size covers any turn
    // towards the camera.
    const Vector3 reach = Vector3::One() * particle.size;
    const Vector3 a = particle.place - reach, b = particle.place + reach;
    low = {std::min(low.x, a.x), std::min(low.y, a.y), std::min(low.z, a.z)};
    high = {std::max(high.x, b.x), std::max(high.y, b.y), std::max(high.z, b.z)};
  }
  emitter.bounds = Bounds::Between(low, high);
}

Bounds Particles::GetBounds(const ParticleSystem& system) const {
  const auto found = emitters_.find(system.GetInstanceID());
  return found == emitters_.end() ? system.GetBounds() : found->second.bounds;
}

void Particles::AddCorners(const ParticleSystem& system, Vector3 right, Vector3 up,
                           std::vector<QuadBatch::Corner>& corners) const {
  const auto found = emitters_.find(system.GetInstanceID());
  if (found == emitters_.end()) return;
  const float columns = std::max(system.sheet.x, 1.0f), rows = std::max(system.sheet.y, 1.0f);
  for (const Particle& particle : found->second.particles) {
    // The limit keeps the last cell in range: on a 4 by 4 sheet, share 1 gives cell 15. Rows count
    // from the top: share 0.5 gives cell 8, so row 2, column 0, and a height from 0.5 down to
    // 0.25.
    const float cell = std::floor(std::min(particle.share, 0.9999f) * columns * rows);
    const float row = std::floor(cell / columns), column = cell - row * columns;
    const float left = column / columns, top = 1 - row / rows;
    const float far = left + 1 / columns, bottom = top - 1 / rows;
    const Vector3 x = right * (particle.size / 2), y = up * (particle.size / 2);
    corners.push_back({particle.place - x - y, {left, bottom}, particle.color});
    corners.push_back({particle.place - x + y, {left, top}, particle.color});
    corners.push_back({particle.place + x + y, {far, top}, particle.color});
    corners.push_back({particle.place + x - y, {far, bottom}, particle.color});
  }
}

void AddLineCorners(const LineRenderer& line, Vector3 eye, std::vector<QuadBatch::Corner>& corners) {
  const size_t count = line.positions.size();
  if (count < 2) return;
  const Matrix pose = line.useWorldSpace ? Matrix() : line.GetTransform().GetLocalToWorld();
  const size_t stretches = line.loop ? count : count - 1;
  const auto at = [&](size_t i) { return pose.Point(line.positions[i % count]); };
  // Returns the way from point `i` of the line to its edge: half the line's width, at a right angle to both
  // the line and the view.
  const auto edge = [&](size_t i) {
    // The direction at a point runs from the neighbour before it to the one after, so two
    // stretches share one edge and leave no gap. Open ends use the point itself for the missing
    // neighbour. Adding `count` keeps the index from falling below 0.
    const bool ends = !line.loop && (i == 0 || i == count - 1);
    const Vector3 before = ends && i == 0 ? at(0) : at(i + count - 1);
    const Vector3 after = ends && i > 0 ? at(i) : at(i + 1);
    const float t = static_cast<float>(i) / static_cast<float>(stretches);
    const Vector3 across = (after - before).Cross(eye - at(i)).Normalized();
    return across * (Lerp(line.startWidth, line.endWidth, t) / 2);
  };
  for (size_t i = 0; i < stretches; ++i) {
    const float from = static_cast<float>(i) / static_cast<float>(stretches);
    const float to = static_cast<float>(i + 1) / static_cast<float>(stretches);
    const Vector3 near = edge(i), far = edge(i + 1);
    const uint32_t first = Blend(line.startColor, line.endColor, from);
    const uint32_t last = Blend(line.startColor, line.endColor, to);
    corners.push_back({at(i) - near, {from, 0}, first});
    corners.push_back({at(i) + near, {from, 1}, first});
    corners.push_back({at(i + 1) + far, {to, 1}, last});
    corners.push_back({at(i + 1) - far, {to, 0}, last});
  }
}

}  // namespace engine::draw

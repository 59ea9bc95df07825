// Makes, moves and holds the particles of all particle systems. Only the painter has them.
#pragma once

#include <unordered_map>

#include "engine/scene/rendering/ParticleSystem.h"
#include "engine/scene/rendering/QuadBatch.h"

namespace engine::draw {

class Particles {
 public:
  // Call it once a frame: moves the particles of all enabled systems. Disabled systems lose theirs.
  void Advance(double now);
  // Returns the box around the system's particles and its origin.
  Bounds GetBounds(const ParticleSystem& system) const;
  // Adds four corners for each particle: a rectangle that faces the camera. `right` and `up` are the camera's
  // directions.
  void AddCorners(const ParticleSystem& system, Vector3 right, Vector3 up,
                  std::vector<QuadBatch::Corner>& corners) const;

 private:
  struct Particle {
    Vector3 origin;
    Vector3 velocity;
    double born;
    // Present state of a particle; `place` is in the world.
    Vector3 place;
    float size;
    uint32_t color;
    float share;  // part of the particle's lifetime that is over, 0 to 1
  };
  struct Emitter {
    std::vector<Particle> particles;
    Bounds bounds;
    double clock = 0;    // seconds, without those in which the system was paused
    double played = -1;  // ParticleSystem::GetTime up to which particles were made; -1 before any
    uint32_t random = 0;
    uint64_t seenFrame = 0;
  };
  static void Emit(const ParticleSystem& system, Emitter& emitter, double from, double to);
  static void Add(const ParticleSystem& system, const Matrix& pose, Emitter& emitter, double born);
  static void Move(const ParticleSystem& system, const Matrix& pose, Emitter& emitter);

  std::unordered_map<int32_t, Emitter> emitters_;
  double now_ = 0;
  uint64_t frame_ = 0;
  uint32_t made_ = 0;
};

// Adds the corners of a line: one rectangle for each segment, turned towards the viewer at `eye`.
void AddLineCorners(const LineRenderer& line, Vector3 eye, std::vector<QuadBatch::Corner>& corners);

}  // namespace engine::draw

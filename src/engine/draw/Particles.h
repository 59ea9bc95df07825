// The small pictures that particle systems throw out. Nobody but the painter knows where they fly.
#pragma once

#include <unordered_map>

#include "engine/stage/rendering/ParticleSystem.h"
#include "engine/stage/rendering/QuadBatch.h"

namespace engine::draw {

class Particles {
 public:
  // Once a frame, for all systems that are enabled. Those that aren't lose theirs.
  void Advance(double now);
  // Around all that fly and their source.
  Bounds GetBounds(const ParticleSystem& system) const;
  // Facing a camera with these directions; four corners for each.
  void AddCorners(const ParticleSystem& system, Vector3 right, Vector3 up,
                  std::vector<QuadBatch::Corner>& corners) const;

 private:
  struct Particle {
    Vector3 origin;
    Vector3 velocity;
    double born;
    // In the world, now.
    Vector3 place;
    float size;
    uint32_t color;
    float share;  // of its life that is over
  };
  struct Emitter {
    std::vector<Particle> particles;
    Bounds bounds;
    double clock = 0;   // stands still while the system is paused
    float played = -1;  // up to where it has thrown out
    uint32_t random = 0;
    uint64_t seen = 0;
  };
  static void Emit(const ParticleSystem& system, Emitter& emitter, float from, float to);
  static void Add(const ParticleSystem& system, const Matrix& pose, Emitter& emitter, double born);
  static void Move(const ParticleSystem& system, const Matrix& pose, Emitter& emitter);

  std::unordered_map<int32_t, Emitter> emitters_;
  double now_ = 0;
  uint64_t frame_ = 0;
  uint32_t made_ = 0;
};

// The same for a line: one rectangle a stretch.
void AddLineCorners(const LineRenderer& line, Vector3 eye, std::vector<QuadBatch::Corner>& corners);

}  // namespace engine::draw

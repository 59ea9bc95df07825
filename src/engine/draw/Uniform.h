// A value of a shader program.
#pragma once

#include <GLES3/gl3.h>

#include <span>
#include <vector>

#include "engine/base/Geometry.h"

namespace engine::draw {

class Uniform {
 public:
  Uniform() = default;
  explicit Uniform(GLint location) : location_(location) {}
  // False if the program doesn't use the value.
  explicit operator bool() const { return location_ >= 0; }

  // Sends the value if it differs from the last one, which the program has kept. `numbers` holds one value or
  // an array of values with `parts` numbers each: 1, 2 or 4.
  void Send(size_t parts, std::span<const float> numbers);
  void Send(float number) { Send(1, {&number, 1}); }
  void Send(Vector4 vector) {
    const float parts[] = {vector.x, vector.y, vector.z, vector.w};
    Send(4, parts);
  }
  void SendCount(size_t count);

 private:
  // Remembers the value. Returns false if the program has it already.
  bool Changes(std::span<const float> numbers);

  GLint location_ = -1;
  std::vector<float> sent_;
};

}  // namespace engine::draw

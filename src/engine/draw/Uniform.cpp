/*
 * Sends uniform values to OpenGL, but skips the call when Changes finds the same bytes in sent_;
 * the program must be in use at that moment, as glUniform writes to the current one.
 */
#include "engine/draw/Uniform.h"

#include <cstring>

namespace engine::draw {

bool Uniform::Changes(std::span<const float> numbers) {
  if (location_ < 0) return false;
  // Compare bytes: -0 equals 0, but shaders can tell them apart.
  if (sent_.size() == numbers.size() && std::memcmp(sent_.data(), numbers.data(), numbers.size_bytes()) == 0)
    return false;
  sent_.assign(numbers.begin(), numbers.end());
  return true;
}

void Uniform::Send(size_t parts, std::span<const float> numbers) {
  if (!Changes(numbers)) return;
  const auto count = static_cast<GLsizei>(numbers.size() / parts);
  const auto send = parts == 1 ? glUniform1fv : parts == 2 ? glUniform2fv : glUniform4fv;
  send(location_, count, numbers.data());
}

void Uniform::SendCount(size_t count) {
  const auto number = static_cast<float>(count);
  // The count is remembered as a float to share sent_, but sent as an integer.
  if (Changes({&number, 1})) glUniform1i(location_, static_cast<GLint>(count));
}

}  // namespace engine::draw

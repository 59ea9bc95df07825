/*
 * Turns the accessors of a glTF model into plain lists of floats or indices. ReadNumbers and
 * ReadIndices both walk an accessor with ForEachNumber, which finds the bytes through ReadView and
 * hands out the address of each number, and they convert it by its component type. The bounds are
 * checked before the first number is read, and a mismatch ends in an exception.
 */
#include "packer/import/Accessor.h"

#include <tiny_gltf.h>

#include <cstring>

namespace packer {

// The result points into the model's buffer and is valid only as long as that buffer is.
std::string_view ReadView(const tinygltf::Model& model, int index) {
  const auto in = [](const auto& list, int i) { return i >= 0 && i < std::ssize(list); };
  if (in(model.bufferViews, index)) {
    const tinygltf::BufferView& view = model.bufferViews[static_cast<size_t>(index)];
    if (in(model.buffers, view.buffer)) {
      const auto& bytes = model.buffers[static_cast<size_t>(view.buffer)].data;
      // The length is compared with the rest after the offset, as the sum of offset and length
      // could overflow.
      if (view.byteOffset <= bytes.size() && view.byteLength <= bytes.size() - view.byteOffset)
        return {reinterpret_cast<const char*>(bytes.data()) + view.byteOffset, view.byteLength};
    }
  }
  throw std::runtime_error(engine::Format("a damaged model: part {0} of its numbers is missing", index));
}

namespace {

// Calls `take` for each number, in order.
template <class Take>
void ForEachNumber(const tinygltf::Model& model, int index, size_t width, Take&& take) {
  // Always throws, so the code after each check can rely on what was checked.
  const auto fail = [&](const char* what) {
    throw std::runtime_error(engine::Format("a damaged model: list {0} {1}", index, what));
  };
  if (index < 0 || index >= std::ssize(model.accessors)) fail("is missing");
  const tinygltf::Accessor& list = model.accessors[static_cast<size_t>(index)];
  if (list.sparse.isSparse) fail("is stored as differences, which cannot be used");
  const int components = tinygltf::GetNumComponentsInType(static_cast<uint32_t>(list.type));
  const int size = tinygltf::GetComponentSizeInBytes(static_cast<uint32_t>(list.componentType));
  // The library returns -1 for types it doesn't know, which both conditions refuse.
  if (components != static_cast<int>(width) || size <= 0) fail("holds something else");
  // Must come before the stride is read: it throws if the index of the view is out of range.
  const std::string_view bytes = ReadView(model, list.bufferView);
  const size_t entry = width * static_cast<size_t>(size);
  const size_t step = model.bufferViews[static_cast<size_t>(list.bufferView)].byteStride;
  // A stride of 0 means that entries follow each other directly: 12 bytes for three floats.
  const size_t stride = step == 0 ? entry : step;
  if (stride < entry || list.byteOffset > bytes.size()) fail("ends too early");
  const size_t room = bytes.size() - list.byteOffset;
  // The last entry needs no padding after it. Three entries of 12 bytes with stride 16 need 2 x 16
  // + 12 = 44 bytes: with 44, (44 - 12) / 16 gives 2 and passes; with 43 it gives 1 and fails.
  // Dividing avoids an overflow for a huge count.
  if (list.count > 0 && (room < entry || (list.count - 1) > (room - entry) / stride)) fail("ends too early");

  const auto* const start = reinterpret_cast<const unsigned char*>(bytes.data()) + list.byteOffset;
  for (size_t i = 0; i < list.count; ++i) {
    for (size_t k = 0; k < width; ++k) take(list, start + i * stride + k * static_cast<size_t>(size));
  }
}

template <class T>
T ReadAs(const unsigned char* at) {
  T value;
  // Copied bytewise, since the address may not be aligned for T.
  std::memcpy(&value, at, sizeof(T));
  return value;
}

template <class T>
float Number(const unsigned char* at, bool normalized) {
  const auto value = static_cast<float>(ReadAs<T>(at));
  // The largest value becomes 1, such as 255 for uint8_t. For int8_t, -128 / 127 is slightly below
  // -1 and is raised to -1.
  return normalized ? std::max(value / static_cast<float>(std::numeric_limits<T>::max()), -1.0f) : value;
}

}  // namespace

// 32-bit integers are refused here, though ReadIndices takes them. An empty list gives an empty
// result.
std::vector<float> ReadNumbers(const tinygltf::Model& model, int accessor, size_t width) {
  std::vector<float> numbers;
  ForEachNumber(model, accessor, width, [&](const tinygltf::Accessor& list, const unsigned char* at) {
    switch (list.componentType) {
      case TINYGLTF_COMPONENT_TYPE_FLOAT:
        return numbers.push_back(ReadAs<float>(at));
      case TINYGLTF_COMPONENT_TYPE_BYTE:
        return numbers.push_back(Number<int8_t>(at, list.normalized));
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
        return numbers.push_back(Number<uint8_t>(at, list.normalized));
      case TINYGLTF_COMPONENT_TYPE_SHORT:
        return numbers.push_back(Number<int16_t>(at, list.normalized));
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
        return numbers.push_back(Number<uint16_t>(at, list.normalized));
      default:
        throw std::runtime_error("a damaged model: numbers of an unknown kind");
    }
  });
  return numbers;
}

std::vector<uint32_t> ReadIndices(const tinygltf::Model& model, int accessor) {
  std::vector<uint32_t> indices;
  // Indices are single numbers, hence the width 1. Smaller types are widened to 32 bits, and
  // signed or floating-point ones are refused.
  ForEachNumber(model, accessor, 1, [&](const tinygltf::Accessor& list, const unsigned char* at) {
    switch (list.componentType) {
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
        return indices.push_back(*at);
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
        return indices.push_back(ReadAs<uint16_t>(at));
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
        return indices.push_back(ReadAs<uint32_t>(at));
      default:
        throw std::runtime_error("a damaged model: indices of an unknown kind");
    }
  });
  return indices;
}

}  // namespace packer

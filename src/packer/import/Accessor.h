// The lists of numbers in a glTF model, checked against the bytes that are there.
#pragma once

#include <cstdint>
#include <vector>

#include "packer/import/Imported.h"

namespace tinygltf {
class Model;
}

namespace packer {

std::string_view ReadView(const tinygltf::Model& model, int view);
// `width` numbers for each entry, one after another. Whole numbers that stand for parts of one are turned
// into these.
std::vector<float> ReadNumbers(const tinygltf::Model& model, int accessor, size_t width);
std::vector<uint32_t> ReadIndices(const tinygltf::Model& model, int accessor);

}  // namespace packer

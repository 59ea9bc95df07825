// Reads the number lists of a glTF model and checks that they are inside its data.
#pragma once

#include <cstdint>
#include <vector>

#include "packer/import/Imported.h"

namespace tinygltf {
class Model;
}

namespace packer {

std::string_view ReadView(const tinygltf::Model& model, int view);
// Returns all numbers of a list in one sequence. Each entry of the list has `width` numbers, such as 3 for
// positions. Normalized integers are converted to fractions.
std::vector<float> ReadNumbers(const tinygltf::Model& model, int accessor, size_t width);
std::vector<uint32_t> ReadIndices(const tinygltf::Model& model, int accessor);

}  // namespace packer

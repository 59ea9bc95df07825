/*
 * Converts lists of vectors between the simulation's fixed-point type and the engine's
 * floating-point one, element by element and in the same order; an empty list gives an empty
 * result.
 */
#include "math/LMathExtension.h"

namespace Lockstep::Math {

std::vector<engine::Vector3> LVectorExtension::ToVecArray(std::span<const LVector3> vectors) {
  std::vector<engine::Vector3> result;
  result.reserve(vectors.size());
  for (const LVector3& v : vectors) result.push_back(LMathExtension::ToVector3(v));
  return result;
}

std::vector<LVector3> LVectorExtension::ToLVecArray(std::span<const engine::Vector3> vectors) {
  std::vector<LVector3> result;
  result.reserve(vectors.size());
  for (engine::Vector3 v : vectors) result.push_back(LMathExtension::ToLVector3(v));
  return result;
}

}  // namespace Lockstep::Math

/*
 * Turns the text of a scene into checked mesh data. Read parses it, rejects invalid triangles,
 * merges equal corners and then derives the size; a failed check leaves by exception, so the
 * caller gets no partial result.
 */
#include "navigation/NavMeshData.h"

#include <map>
#include <stdexcept>
#include <tuple>

#include "core/JsonUtil.h"

namespace navigation {

void PathVertex::Describe(engine::TypeBuilder<PathVertex>& type) {
  using Self = PathVertex;
  type.Fields<&Self::_x, &Self::_y, &Self::_z>();
}

void NavMeshData::Describe(engine::TypeBuilder<NavMeshData>& type) {
  using Self = NavMeshData;
  engine::Registry::Add<PathVertex>();
  type.Name("TriangleData")
      .Fields<&Self::agentRadius, &Self::pathTriangles, &Self::pathVertices, &Self::startX, &Self::startZ,
              &Self::endX, &Self::endZ, &Self::mapID, &Self::width, &Self::height>();
}

NavMeshData NavMeshData::Read(std::string_view text) {
  engine::Registry::Add<NavMeshData>();
  auto data = Lockstep::Util::JsonUtil::ToObject<NavMeshData>(text);
  // Check must come first: MergeVertices uses the entries as indices without testing them.
  data.Check();
  data.MergeVertices();
  // Replaces any width and height from the text. The height is the extent along z.
  data.width = LMath::Abs(data.endX - data.startX);
  data.height = LMath::Abs(data.endZ - data.startZ);
  return data;
}

void NavMeshData::Check() const {
  const size_t count = pathTriangles.size();
  // A mesh without entries passes.
  if (count % 3 != 0 || count > kMaxPathTriangles) {
    throw std::runtime_error(engine::Format(
        "A navigation mesh has {0} entries in pathTriangles; it needs three for each triangle, {1} at most",
        count, kMaxPathTriangles));
  }
  for (const int32_t vertex : pathTriangles) {
    if (vertex >= 0 && static_cast<size_t>(vertex) < pathVertices.size()) continue;
    throw std::runtime_error(engine::Format("A navigation mesh names vertex {0} of {1} in pathTriangles",
                                            vertex, pathVertices.size()));
  }
}

// Merges equal corners, so that triangles which touch there become neighbours.
void NavMeshData::MergeVertices() {
  std::map<std::tuple<LFloat, LFloat, LFloat>, int32_t> firsts;
  std::vector<int32_t> merged;
  for (const PathVertex& vertex : pathVertices) {
    const auto next = static_cast<int32_t>(merged.size());
    // Maps each corner to the first one with exactly the same coordinates: corners A, B, A give 0,
    // 1, 0, so an entry 2 becomes 0. `pathVertices` itself keeps its duplicates.
    merged.push_back(firsts.try_emplace({vertex._x, vertex._y, vertex._z}, next).first->second);
  }
  for (int32_t& vertex : pathTriangles) vertex = merged[static_cast<size_t>(vertex)];
}

}  // namespace navigation

// Reads navigation meshes. A mesh that can be read must answer all path queries.
#include "core/Logging.h"
#include "navigation/TriangleNavMesh.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  using namespace navigation;
  Lockstep::Logging::Logger::LogSeverityLevel = 0;
  try {
    TriangleNavMesh mesh({reinterpret_cast<const char*>(data), size});
    TrianglePointPath path;
    std::vector<LVector3> places = {LVector3::zero, LVector3::FromRaw(INT64_MAX, 0, INT64_MIN)};
    for (const Triangle& triangle : mesh.GetGraph().GetTriangles()) {
      places.push_back((triangle.a + triangle.b + triangle.c) / LFloat::three);
    }
    // Every ordered pair is queried, so 20 places limit the work to 400 searches. The zero point
    // and the extreme one come first and survive the cut.
    if (places.size() > 20) places.resize(20);
    for (const LVector3& from : places) {
      for (const LVector3& to : places) {
        // Success must mean a path of at least two points and failure fewer than two, although
        // `path` is reused from query to query.
        if (mesh.FindPath(from, to, path) != (path.getSize() >= 2)) __builtin_trap();
      }
    }
  } catch (const std::runtime_error&) {
    return 0;
  }
  return 0;
}

// Reads packed meshes and curves. If the bytes can be read, writing the result must give the same bytes.
#include <cstdlib>

#include "engine/scene/animation/ClipCurves.h"
#include "engine/scene/rendering/Mesh.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* input, size_t size) {
  const std::string_view bytes(reinterpret_cast<const char*>(input), size);
  try {
    if (engine::WriteMesh(engine::ReadMesh(bytes)) != bytes) std::abort();
  } catch (const std::exception&) {
  }
  try {
    if (engine::WriteCurves(engine::ReadCurves(bytes)) != bytes) std::abort();
  } catch (const std::exception&) {
  }
  return 0;
}

// Reads templates. Each template that can be read is written, read and written again; both written texts
// must be equal.
#include <cstdlib>

#include "engine/ObjectFile.h"
#include "engine/base/Log.h"
#include "tests/support/ObjectWriter.h"

namespace {

using namespace engine;

// Has fields of several kinds, among them references to objects, to other guns and a list of
// these, so that inputs can reach the code that reads and writes each kind.
class Gun : public Component {
 public:
  static void Describe(TypeBuilder<Gun>& type) {
    type.Name("Fuzz.Gun").Base<Component>();
    type.Field("speed", &Gun::speed).Field("muzzle", &Gun::muzzle).Field("friends", &Gun::friends);
    type.Field("shot", &Gun::shot).Field("fade", &Gun::fade).Field("targets", &Gun::targets);
  }
  float speed = 1;
  Ref<SceneObject> muzzle;
  std::vector<Ref<Gun>> friends;
  Ref<Gun> shot;
  Curve fade;
  LayerMask targets;
};

// Finds nothing, so the result depends on the input alone and not on files.
struct NoAssets : Assets {
  Object* Find(std::string_view, const Type&) override { return nullptr; }
};

std::string Rewrite(World& world, std::string_view text) {
  NoAssets assets;
  SceneObject& root = ReadTemplate(text, "input", assets);
  std::string written = ObjectWriter::WriteTemplate(root);
  // Removes what was read before the next text is read into the same world.
  world.DestroyNow(root);
  world.Frame(0);
  return written;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* input, size_t size) {
  Registry::Add<Gun>();
  static const bool quiet = (Log::SetEnabled(false), true);
  static_cast<void>(quiet);
  World world;
  std::string first;
  try {
    first = Rewrite(world, {reinterpret_cast<const char*>(input), size});
  } catch (const FileError&) {
    return 0;
  }
  // Compares with the first written text and not with the input, which may be laid out
  // differently. This second reading is outside the try block: if our own text cannot be read, the
  // exception ends the run as a failure.
  if (Rewrite(world, first) != first) std::abort();
  return 0;
}

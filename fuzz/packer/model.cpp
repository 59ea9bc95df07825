// Imports model files. The client must be able to read what the packer makes of them.
#include "engine/scene/animation/ClipCurves.h"
#include "engine/scene/rendering/Mesh.h"
#include "packer/import/Imported.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* input, size_t size) {
  std::vector<packer::ImportedAsset> assets;
  try {
    assets = packer::ImportModel({reinterpret_cast<const char*>(input), size}, "/nowhere", "Model");
  } catch (const std::exception&) {
    return 0;
  }
  for (const packer::ImportedAsset& asset : assets) {
    if (asset.kind != engine::ContentKind::Text) engine::Json::Parse(asset.content);
    if (asset.content.starts_with("MSH1")) engine::ReadMesh(asset.content);
    if (asset.content.starts_with("CRV1")) engine::ReadCurves(asset.content);
  }
  return 0;
}

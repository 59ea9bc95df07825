/*
 * Converts files of other tools into assets, choosing the importer by the file's ending. Import
 * then looks for a settings file next to the source and writes its values over the fields of the
 * records made.
 */
#include <algorithm>

#include "engine/base/Files.h"
#include "engine/base/JsonText.h"
#include "packer/import/Imported.h"

namespace packer {

using engine::ContentKind;
using engine::Format;
using engine::Json;

namespace {

// Lowers only ASCII letters, so ".PNG" counts as ".png" whatever the locale.
std::string EndingOf(const std::filesystem::path& file) {
  std::string ending = file.extension().string();
  std::ranges::transform(ending, ending.begin(), [](char c) { return 'A' <= c && c <= 'Z' ? c + 32 : c; });
  return ending;
}

std::vector<ImportedAsset> ImportPlain(const std::filesystem::path& file, const std::string& name) {
  const std::string ending = EndingOf(file);
  const std::string bytes = engine::ReadFile(file);
  if (ending == ".gltf" || ending == ".glb") return ImportModel(bytes, file.parent_path(), name);
  if (ending == ".ttf" || ending == ".otf") return ImportFont(bytes, name);
  if (ending == ".wav" || ending == ".ogg") return ImportSound(bytes, name);
  // Any ending not named above is taken for a picture, so a new ending in IsImported needs its own
  // line here unless it is one.
  return ImportPicture(bytes, name);
}

void AddFields(std::vector<ImportedAsset>& assets, const std::string& name, const Json& settings) {
  for (const auto& [part, fields] : settings.Members()) {
    // For the asset "hero", the key "walk" sets fields of "hero/walk", and an empty key those of
    // "hero" itself. Only records can be changed, not texts.
    const std::string full = part.empty() ? name : name + "/" + part;
    const auto asset = std::ranges::find_if(
        assets, [&](const auto& a) { return a.name == full && a.kind == ContentKind::Record; });
    if (asset == assets.end()) throw std::runtime_error(Format("there is nothing named \"{0}\" in it", part));
    const Json record = Json::Parse(asset->content);
    // Replaces values that the importer has set and adds those it hasn't.
    for (const auto& [key, value] : fields.Members()) record["fields"].Members().Set(key, value);
    asset->content = record.Write();
    asset->settings = part;
  }
}

}  // namespace

bool IsImported(const std::filesystem::path& file) {
  constexpr std::string_view kEndings[] = {".gltf", ".glb", ".png", ".jpg", ".jpeg",
                                           ".ttf",  ".otf", ".wav", ".ogg"};
  return std::ranges::find(kEndings, EndingOf(file)) != std::end(kEndings);
}

std::vector<ImportedAsset> Import(const std::filesystem::path& file, const std::string& name) {
  std::vector<ImportedAsset> assets = ImportPlain(file, name);
  // The ending is added to the full file name, so "hero.png" and "hero.wav" have separate
  // settings.
  const std::filesystem::path settings = file.string() + std::string(kSettingsEnding);
  if (!std::filesystem::exists(settings)) return assets;
  try {
    AddFields(assets, name, engine::ParseReadable(engine::ReadFile(settings)));
  } catch (const std::exception& error) {
    // Names the settings file, as the mistake is there and not in the imported file.
    throw engine::FileError(Format("{0}: {1}", settings.string(), error.what()));
  }
  return assets;
}

// AddFields relies on this layout when it parses the text again to change "fields".
ImportedAsset MakeRecord(const engine::Type& type, const std::string& name, Json fields) {
  return {ContentKind::Record, name,
          Json::Object({{"type", type.GetName()}, {"fields", std::move(fields)}}).Write()};
}

Json ReferTo(const std::string& name) {
  return Json::Object({{"asset", name}});
}

}  // namespace packer

/*
 * Runs the whole packing of a content folder and compares the result with a target folder.
 * `Packer` builds the source folder, the assets and the bundler from one another, packs resources,
 * then tables and scripts, then manifests, and afterwards looks for files left out and applies the
 * game's rules. It is also the `Content` that the game's own checks query. `PackFolder` wraps this
 * with an `emit` that writes changed bundles and remembers all paths, so that it can delete stale
 * ones.
 */
#include "packer/Packer.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <set>

#include "VTPackSystem/AssetBundle.h"
#include "VTPackSystem/Types.h"
#include "engine/base/Files.h"
#include "engine/base/JsonText.h"
#include "engine/base/Names.h"
#include "engine/scene/SceneTypes.h"
#include "engine/sound/SoundBank.h"
#include "packer/AssetList.h"
#include "packer/Bundler.h"
#include "packer/Holder.h"
#include "packer/import/Imported.h"

namespace packer {
namespace {

namespace fs = std::filesystem;
using engine::ContentKind;
using engine::Format;
using engine::Json;
using namespace VTPackSystem;

class Packer final : public Content {
 public:
  Packer(const fs::path& source, const Bundler::Emit& emit)
      : source_(source, findings_), assets_(source_), bundler_(source_, assets_.Get(), emit) {
    VTPackSystem::OpenTypes(scripts_);
  }

  Findings Run(const GameRules* game) {
    // The order matters: the manifests need the entries of all bundles, and `CheckCovered` and
    // `Check` need to know which assets were packed. `Run` moves the findings out, so call it once
    // per object.
    bundler_.PackAssets();
    for (const ResourceConfigData& rule : source_.rules) {
      if (IsHolder(rule)) PackHolder(source_, rule, scripts_, bundler_);
    }
    bundler_.PackManifests();
    CheckCovered();
    if (game && findings_.errors.empty()) Check(*game);
    return std::move(findings_);
  }

 private:
  // Whether the JSON file is content of the game. The folder may also contain JSON files of other tools.
  bool IsOurs(const Asset& asset) const {
    if (asset.kind == ContentKind::Text) return false;
    const Json json = engine::ParseReadable(source_.Read(asset.file));
    // A record counts as ours if its type is registered. Other JSON files have to contain one of
    // the keys below.
    if (asset.kind == ContentKind::Record) return engine::Registry::Find(json["type"].String()) != nullptr;
    return std::ranges::any_of(std::array{"objects", "components", "children", "model"},
                               [&](const char* key) { return !json[key].IsNull(); });
  }

  // Reports files that are in no bundle. Scripts and tables refer to them by text, so the game itself would
  // only fail when it needs them.
  void CheckCovered() {
    // A bundle with a bad reference isn't written, so after errors its files would be reported
    // here as unused, although a rule selects them.
    if (!findings_.errors.empty()) return;
    for (const Asset& asset : assets_.Get()) {
      // `IsOurs` reads and parses the file, so it comes after the cheap tests.
      if (!asset.file.ends_with(".json") || bundler_.IsPacked(asset) || !IsOurs(asset)) continue;
      const std::string folder = fs::path(asset.file).parent_path().generic_string();
      findings_.Complain(
          Format("{0}: no player gets it, as nothing refers to it and {1} has no rule for it. Such a rule "
                 "has the path \"{2}\" and a resType{3}",
                 source_.Where(asset.file), source_.Where(kRules), folder,
                 engine::SuggestNames(folder, engine::TypeOf<ResourceType>().GetEnumNames())));
    }
  }

  // ---- Checks with the game's rules

  void Check(const GameRules& game) {
    source_.settings.Apply();
    std::vector<CheckedFile> files;
    for (const Asset& asset : assets_.Get()) {
      if (!bundler_.IsPacked(asset)) continue;
      // For JSON content other than plain text, the checks get both the file as written and the
      // content that was packed. A converted file has no readable source, so its source text stays
      // empty and isn't read.
      const bool isWritten = asset.file.ends_with(".json") && asset.kind != ContentKind::Text;
      const std::string text = isWritten || !asset.content ? source_.Read(asset.file) : "";
      files.push_back({asset.name, asset.kind, source_.Where(asset.file), isWritten ? text : "",
                       asset.content ? *asset.content : text});
      if (!asset.settings) continue;
      const std::string settings = asset.file + std::string(kSettingsEnding);
      // What can be edited for such an asset is its settings file, so path and source text are
      // replaced by those of that file.
      files.back().path = source_.Where(settings);
      files.back().written = source_.Read(settings);
      files.back().part = asset.settings;
    }
    // `FindTemplate`, `ForEachObject` and `Describe` use `check_` without testing it, so the
    // game's callbacks may run only after this line.
    check_.emplace(std::move(files), game.sceneSettings);
    findings_.Add(check_->Run());
    if (game.checkObject)
      ForEachObject([&](const engine::SceneObject& root) { game.checkObject(root, *this); });
    for (const GameRules::RequiredFile& need : game.needs) CheckNeed(need);
    // These are names as the bundle has them, so `game.scripts` must use the same form, such as
    // "ui.main" without an ending.
    const std::vector<File> scripts = GetScripts();
    for (const std::string& script : game.scripts) {
      if (std::ranges::find(scripts, script, &File::name) == scripts.end())
        findings_.Complain(Format("{0}: there is no script \"{1}\", without which no game starts",
                                  source_.path.string(), script));
    }
    // Skip `game.check` after errors: it would report missing files twice.
    if (game.check && findings_.errors.empty()) source_.Try(".", [&] { game.check(*this); });
    findings_.Sort();
  }

  void CheckNeed(const GameRules::RequiredFile& need) {
    // The name alone isn't enough: a required built-in file must lie below the built-in folder,
    // and any other must lie outside it.
    const bool isThere = std::ranges::any_of(assets_.Get(), [&](const Asset& asset) {
      return asset.name == need.name && IsBelow(asset.file, kBuiltIn) == need.isBuiltIn;
    });
    const engine::Object* const found = isThere ? check_->Find(need.name, *need.type) : nullptr;
    if (!found) {
      findings_.Complain(Format("{0}: there is no {1} \"{2}\", without which no game starts",
                                (need.isBuiltIn ? source_.path / kBuiltIn : source_.path).string(),
                                need.type->GetName(), need.name));
      return;
    }
    // A required record is no component, so the cast gives null and the test for being switched on
    // is skipped.
    const auto* const component = dynamic_cast<const engine::Component*>(found);
    if (component && !(component->IsEnabled() && component->GetSceneObject().IsActiveSelf()))
      findings_.Complain(check_->Describe(
          *component, Format("{0} is switched off, and no game starts without it", need.type->GetName())));
  }

  // ---- Functions that the game's own checks call

  std::vector<File> GetTables() const override { return ReadHeldFiles(source_, BuildBundleType::Config); }
  std::vector<File> GetScripts() const override { return ReadHeldFiles(source_, BuildBundleType::Lua); }
  engine::LuaState& GetLua() override { return scripts_; }

  std::vector<std::string> GetResources(ResourceType type) const override {
    std::vector<std::string> names;
    // Only the first rule for the type counts, and its bundle folder selects the assets. Without
    // such a rule the list is empty.
    const auto rule = std::ranges::find(source_.rules, type, &ResourceConfigData::resType);
    for (const Asset& asset : assets_.Get()) {
      if (rule != source_.rules.end() && !asset.bundle.empty() && asset.folder == rule->bundleFolder)
        names.push_back(asset.name);
    }
    return names;
  }
  bool IsBuiltIn(std::string_view name) const override {
    return std::ranges::any_of(assets_.Get(), [&](const Asset& asset) {
      return asset.name == name && IsBelow(asset.file, kBuiltIn);
    });
  }
  std::vector<std::string> GetSoundEvents() const override { return assets_.GetSoundEvents(); }
  const engine::SceneObject* FindTemplate(std::string_view name) const override {
    return dynamic_cast<engine::SceneObject*>(check_->Find(name, engine::TypeOf<engine::SceneObject>()));
  }
  void ForEachObject(const std::function<void(const engine::SceneObject& root)>& visit) const override {
    check_->ForEachObject(visit);
  }
  std::string Describe(const engine::Component& part, std::string_view what,
                       std::string_view field) const override {
    return check_->Describe(part, what, field);
  }

  // Keep the order of these members: `assets_` is built from `source_`, and `bundler_` from both,
  // and they hold references to what they were built from.
  const SourceFolder source_;
  const AssetList assets_;
  Bundler bundler_;
  engine::LuaState scripts_;
  mutable std::optional<ContentCheck> check_;  // created when first needed
};

bool IsBundle(const fs::path& path) {
  try {
    AssetBundle::Open(path);
    return true;
  } catch (const BundleError&) {
    // Only this error means that the file is no bundle. Others pass through, and `PackFolder` then
    // stops before it deletes anything.
    return false;
  }
}

// Writes without protection against crashes, as the next run repairs a damaged file.
void WriteQuickly(const fs::path& path, const std::string& bytes) {
  fs::create_directories(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  // Without the flush, an error such as a full disk could go unnoticed until the destructor, which
  // reports nothing.
  if (!(file << bytes).flush()) throw std::runtime_error("Could not write " + path.string());
}

bool HoldsBytes(const fs::path& path, const std::string& bytes) {
  std::error_code error;
  // The size is compared first, so a file of another length isn't read. For a missing file
  // `file_size` sets `error` instead of throwing, and the result is false.
  return fs::file_size(path, error) == bytes.size() && !error && engine::ReadFile(path) == bytes;
}

}  // namespace

Findings Pack(const fs::path& source,
              const std::function<void(const std::string& path, const std::string& bytes)>& emit,
              const GameRules* rules) {
  // The constructor of `Packer` already reads records, so the types have to be registered before
  // it runs.
  RegisterTypes();
  engine::RegisterSceneTypes();
  engine::AddTypes<engine::SoundBank, engine::SoundSettings>();
  return Packer(source, emit).Run(rules);
}

PackResult PackFolder(const fs::path& source, const fs::path& target, const GameRules* rules) {
  PackResult result;
  std::set<fs::path> made;
  // Assigns only the `Findings` part, so the counters that the lambda has raised during the call
  // are kept. With ten bundles of which two changed, `bundles` is 10 and `written` is 2.
  static_cast<Findings&>(result) = Pack(
      source,
      [&](const std::string& path, const std::string& bytes) {
        ++result.bundles;
        // Comes before the early return, as an unchanged bundle would otherwise be deleted as
        // stale.
        made.insert(target / path);
        if (HoldsBytes(target / path, bytes)) return;
        WriteQuickly(target / path, bytes);
        ++result.written;
      },
      rules);
  // After errors some bundles were skipped and are missing from `made`, so their earlier versions
  // must stay.
  if (!result.errors.empty() || !fs::exists(target / "android")) return result;
  std::vector<fs::path> old;
  for (const auto& entry : fs::recursive_directory_iterator(target / "android")) {
    if (entry.is_regular_file() && !made.contains(entry.path()) && IsBundle(entry.path()))
      old.push_back(entry.path());
  }
  // Removal waits until the iteration is over, because changing a directory while iterating over
  // it has unspecified effects.
  for (const fs::path& path : old) fs::remove(path);
  return result;
}

}  // namespace packer

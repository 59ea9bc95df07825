#include "packer/Packer.h"

#include <fnmatch.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <map>
#include <set>

#include "VTPackSystem/AssetBundle.h"
#include "VTPackSystem/CSVParser.h"
#include "VTPackSystem/ConfigHolder.h"
#include "VTPackSystem/ResourcePathUtil.h"
#include "VTPackSystem/Types.h"
#include "engine/ProjectSettings.h"
#include "engine/base/Files.h"
#include "engine/base/JsonText.h"
#include "engine/base/Names.h"
#include "engine/lua/LuaState.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/rendering/Shader.h"
#include "engine/scene/rendering/ShaderFile.h"
#include "engine/sound/SoundBank.h"
#include "packer/check/ContentCheck.h"
#include "packer/import/Imported.h"

namespace packer {
namespace {

namespace fs = std::filesystem;
using engine::ContentKind;
using engine::Format;
using engine::Json;
using namespace VTPackSystem;

constexpr std::string_view kBuiltIn = "Resources";
constexpr std::string_view kRules = "Resources/ResourceConfig.json";
constexpr std::string_view kSoundSettings = "Resources/SoundSettings.json";
constexpr std::string_view kSettings = "Resources/ProjectSettings.json";
constexpr std::string_view kShaderEnding = ".shader";

struct Reference {
  std::string name;
  std::string place;  // place of the reference in the JSON
};

// A file that can be referred to.
struct Asset {
  std::string file;  // path relative to the source folder
  std::string name;
  ContentKind kind = ContentKind::Text;
  std::vector<Reference> references;
  std::optional<std::string> content;   // converted content; empty if the file is packed unchanged
  std::optional<std::string> settings;  // key of its settings in the file "<name>.import.json"
  // Bundle folder and bundle name; not set if the asset isn't a resource.
  std::string folder;
  std::string bundle;
};

// The bundles of a bundle folder, each with its dependencies.
using Folder = std::map<std::string, std::vector<std::string>>;

// The path without its extension.
std::string Stem(const fs::path& path) {
  return (path.parent_path() / path.stem()).generic_string();
}

bool IsBelow(std::string_view file, std::string_view folder) {
  return folder.empty() || folder == "." ||
         (file.size() > folder.size() && file.starts_with(folder) && file[folder.size()] == '/');
}

void FindReferences(const Json& json, const std::string& place, std::vector<Reference>& found) {
  if (json.IsArray()) {
    for (size_t i = 0; i < json.Elements().Size(); ++i)
      FindReferences(json[i], Format("{0}/{1}", place, i), found);
  } else if (json.IsObject()) {
    if (json.Members().Size() == 1 && json["asset"].IsString())
      found.push_back({json["asset"].String(), place});
    for (const auto& [key, value] : json.Members()) FindReferences(value, place + "/" + key, found);
  }
}

class NoAssets final : public engine::Assets {
 public:
  engine::Object* Find(std::string_view, const engine::Type&) override { return nullptr; }
};

class Packer final : public Content {
 public:
  using Emit = std::function<void(const std::string& path, const std::string& bytes)>;
  Packer(fs::path source, const Emit& emit) : source_(std::move(source)), emit_(emit) {
    VTPackSystem::OpenTypes(scripts_);
  }

  Findings Run(const GameRules* game) {
    ReadRules();
    ListFiles();
    // Add files of other tools first: objects may contain models from them.
    for (const bool imported : {true, false}) {
      for (const std::string& file : files_) {
        if (IsImported(file) == imported) Try(file, [&] { AddAsset(file); });
      }
    }
    AddShaders();
    if (!soundNames_.Elements().Items().empty()) Try(std::string(kSoundSettings), [&] { AddSoundNames(); });
    CheckNames();
    PackBuiltIn();
    for (const Asset& asset : assets_) {
      if (!asset.bundle.empty()) PackResource(asset);
    }
    for (const ResourceConfigData& rule : rules_) {
      if (IsHolder(rule)) PackHolder(rule);
    }
    for (const auto& [name, folder] : folders_) PackManifest(name, folder);
    CheckCovered();
    if (game && findings_.errors.empty()) Check(*game);
    return std::move(findings_);
  }

 private:
  static bool IsHolder(const ResourceConfigData& rule) {
    return rule.bundleType == BuildBundleType::Lua || rule.bundleType == BuildBundleType::Config;
  }

  static bool Matches(const ResourceConfigData& rule, const std::string& file) {
    if (!IsBelow(file, rule.path)) return false;
    const fs::path below = fs::path(file).lexically_relative(rule.path.empty() ? "." : rule.path);
    if (rule.searchOption == SearchOption::TopDirectoryOnly && below.has_parent_path()) return false;
    return fnmatch(rule.filters.c_str(), below.filename().c_str(), 0) == 0;
  }

  std::string Where(const std::string& file) const { return (source_ / file).string(); }
  // Reads the file without its UTF-8 byte order mark.
  std::string Read(const std::string& file) const {
    constexpr std::string_view kMark = "\xEF\xBB\xBF";
    std::string bytes = engine::ReadFile(source_ / file);
    return bytes.starts_with(kMark) ? bytes.substr(kMark.size()) : bytes;
  }

  template <class F>
  void Try(const std::string& file, F&& work) {
    try {
      work();
    } catch (const engine::FileError& error) {
      findings_.Complain(error.what());
    } catch (const std::exception& error) {
      findings_.Complain(Format("{0}: {1}", Where(file), error.what()));
    }
  }

  void ReadRules() {
    const std::string file = Where(std::string(kRules));
    NoAssets none;
    const auto record = engine::ReadRecord(engine::ReadFile(file), file, none);
    const auto* config = dynamic_cast<const ResourceConfig*>(record.get());
    if (!config) throw engine::FileError(Format("{0} is no VTPackSystem.ResourceConfig", file));
    std::ranges::copy_if(config->configs, std::back_inserter(rules_), &ResourceConfigData::valid);
    if (fs::exists(source_ / kSettings)) {
      const std::string settings = Where(std::string(kSettings));
      const auto read = engine::ReadRecord(engine::ReadFile(settings), settings, none);
      if (const auto* const known = dynamic_cast<const engine::ProjectSettings*>(read.get())) {
        settings_.layers = known->layers;
        settings_.tags = known->tags;
        if (!settings_.tags.empty()) settings_.tags.push_back(engine::kUntagged);
      }
    }
    // Create a manifest for every folder, as the client expects one.
    for (const ResourceConfigData& rule : rules_) {
      folders_[rule.bundleFolder];
      if (!fs::is_directory(source_ / rule.path))
        findings_.Complain(Format("{0}: there is no folder \"{1}\"", file, rule.path));
    }
  }

  void ListFiles() {
    constexpr auto kLinks = fs::directory_options::follow_directory_symlink;
    for (auto at = fs::recursive_directory_iterator(source_, kLinks);
         at != fs::recursive_directory_iterator(); ++at) {
      if (at->path().filename().string().starts_with(".")) {
        at.disable_recursion_pending();
      } else if (at->is_regular_file()) {
        files_.push_back(at->path().lexically_relative(source_).generic_string());
      } else if (!at->exists()) {
        findings_.Complain(
            Format("{0}: this link leads nowhere; cp -rL copies what links stand for", at->path().string()));
      }
    }
    std::ranges::sort(files_);
  }

  void AddAsset(const std::string& file) {
    const auto rule = std::ranges::find_if(rules_, [&](const auto& r) { return Matches(r, file); });
    if (rule != rules_.end() && IsHolder(*rule)) return;
    if (file.ends_with(kSettingsEnding) || file.ends_with(kShaderEnding) || file.ends_with(".glsl") ||
        IsPartOfModel(file))
      return;
    Asset asset;
    asset.file = file;
    asset.name = fs::path(file).stem().string();
    if (IsBelow(file, kBuiltIn)) asset.name = Stem(fs::path(file).lexically_relative(kBuiltIn));
    if (rule != rules_.end() && rule->relativePath)
      asset.name = Stem(fs::path(file).lexically_relative(rule->path));
    std::vector<Asset> parts;
    if (IsImported(file)) parts = Import(asset);
    if (rule != rules_.end() && rule->resType == ResourceType::AudioBank) {
      MakeSoundBank(asset);
    } else if (file.ends_with(".json")) {
      ReadJson(asset);
    }
    if (rule != rules_.end()) {
      if ((asset.kind == ContentKind::Scene) != (rule->resType == ResourceType::Scene))
        throw std::runtime_error(asset.kind == ContentKind::Scene ? "a scene needs a rule for scenes"
                                                                  : "this is no scene");
      MakeResource(asset, rule->bundleFolder);
    }
    assets_.push_back(std::move(asset));
    std::ranges::move(parts, std::back_inserter(assets_));
  }

  static void MakeResource(Asset& asset, const std::string& folder) {
    asset.folder = folder;
    asset.bundle = ResourcePathUtil::GetResAssetBundleName(asset.name);
  }

  void MakeSoundBank(Asset& asset) {
    asset.content = engine::SoundBank::Pack(
        Read(asset.file), Where(asset.file), [&](const std::string& name) -> const std::string* {
          const auto sound = std::ranges::find(assets_, name + "/file", &Asset::name);
          return sound == assets_.end() ? nullptr : &*sound->content;
        });
    Json events = Json::Array();
    const auto bank = engine::SoundBank::Read(*asset.content);
    for (const engine::SoundEvent& event : bank->events) events.Elements().Add(event.path);
    soundNames_.Elements().Add(Json::Object({{"bank", asset.name}, {"events", events}}));
    asset.name = engine::SoundBank::GetResourceName(asset.name);
  }

  // Adds a second asset, "<name>.strings", for each master sound bank. It contains the names of all banks'
  // events.
  void AddSoundNames() {
    const std::string file = Where(std::string(kSoundSettings));
    NoAssets none;
    const auto record = engine::ReadRecord(engine::ReadFile(file), file, none);
    const auto* const settings = dynamic_cast<const engine::SoundSettings*>(record.get());
    if (!settings) throw std::runtime_error("this is no Engine.SoundSettings");
    const auto find = [&](const std::string& bank) -> const Asset& {
      const auto found = std::ranges::find(assets_, engine::SoundBank::GetResourceName(bank), &Asset::name);
      if (found == assets_.end()) throw std::runtime_error(Format("there is no sound bank \"{0}\"", bank));
      return *found;
    };
    for (const std::string& bank : settings->banks) find(bank);
    const Json names =
        Json::Object({{"type", "Engine.SoundBank"}, {"fields", Json::Object({{"names", soundNames_}})}});
    for (const std::string& master : settings->masterBanks) {
      Asset asset;
      asset.file = kSoundSettings;
      asset.name = find(master).name + ".strings";
      asset.content = engine::SoundBank::Pack(names.Write(), file, {});
      MakeResource(asset, find(master).folder);
      assets_.push_back(std::move(asset));
    }
  }

  // Whether the file contains the binary data of a .gltf model beside it.
  bool IsPartOfModel(const std::string& file) const {
    return file.ends_with(".bin") && std::ranges::binary_search(files_, Stem(file) + ".gltf");
  }

  // Converts the file, stores the main asset in `asset` and returns the others.
  std::vector<Asset> Import(Asset& asset) const {
    std::vector<Asset> parts;
    for (ImportedAsset& made : packer::Import(source_ / asset.file, asset.name)) {
      Asset part;
      part.file = asset.file;
      part.name = std::move(made.name);
      part.kind = made.kind;
      if (part.kind != ContentKind::Text) FindReferences(Json::Parse(made.content), "", part.references);
      part.content = std::move(made.content);
      part.settings = std::move(made.settings);
      parts.push_back(std::move(part));
    }
    asset = std::move(parts.front());
    parts.erase(parts.begin());
    return parts;
  }

  void ReadJson(Asset& asset) const {
    const std::string text = Read(asset.file);
    const Json json = engine::ParseReadable(text);
    if (!json.IsObject()) return;
    asset.kind = json["objects"].IsArray() ? ContentKind::Scene
                 : json["type"].IsString() ? ContentKind::Record
                                           : ContentKind::Template;
    if (asset.kind != ContentKind::Record) {
      const ObjectFile file{Where(asset.file), text};
      bool changed = false;
      if (asset.kind == ContentKind::Template) {
        changed = ReadObject(json, "", Json::Array(), file);
      } else {
        for (size_t i = 0; i < json["objects"].Elements().Size(); ++i)
          changed |= ReadObject(json["objects"][i], Format("/objects/{0}", i), Json::Array({i}), file);
      }
      if (changed) asset.content = json.Write();
    }
    FindReferences(json, "", asset.references);
  }

  struct ObjectFile {
    std::string name;
    const std::string& text;
  };

  // Checks the layer and tag of an object and of its children. If an object refers to a model, inserts the
  // objects of that model. `indices` lead from the file's root to the object, one child index for each level.
  // Returns whether anything was changed.
  bool ReadObject(const Json& object, const std::string& place, const Json& indices,
                  const ObjectFile& file) const {
    const auto check = [&](const char* key, const std::vector<std::string>& known) {
      const Json& value = object[key];
      if (!value.IsString() || known.empty() || std::ranges::find(known, value.String()) != known.end())
        return;
      throw engine::FileError(Format("{0}, line {1}: there is no {2} \"{3}\"{4}", file.name,
                                     engine::FindJsonLine(file.text, place + "/" + key), key, value.String(),
                                     engine::SuggestNames(value.String(), known)));
    };
    check("layer", settings_.layers);
    check("tag", settings_.tags);
    bool changed = false;
    const Json& children = object["children"];
    for (size_t i = 0; children.IsArray() && i < children.Elements().Size(); ++i) {
      Json below = indices.Clone();
      below.Elements().Add(i);
      changed |= ReadObject(children[i], Format("{0}/children/{1}", place, i), below, file);
    }
    if (!object["model"].IsString()) return changed;
    const std::string name = object["model"].String();
    const auto model = std::ranges::find_if(assets_, [&](const Asset& asset) {
      return asset.name == name && asset.kind == ContentKind::Template && asset.content;
    });
    if (model == assets_.end()) {
      std::vector<std::string> names;
      for (const Asset& asset : assets_) {
        if (asset.kind == ContentKind::Template && !asset.file.ends_with(".json"))
          names.push_back(asset.name);
      }
      throw engine::FileError(Format("{0}, line {1}: there is no model \"{2}\"{3}", file.name,
                                     engine::FindJsonLine(file.text, place + "/model"), name,
                                     engine::SuggestNames(name, names)));
    }
    PlaceModel(object.Members(), Json::Parse(*model->content)["children"], indices);
    return true;
  }

  static void PlaceModel(engine::JsonObject& object, const Json& parts, const Json& indices) {
    object.Remove("model");
    if (object.Get("children").IsNull()) object.Set("children", Json::Array());
    const Json children = object.Get("children");
    const size_t first = children.Elements().Size();
    MoveReferences(parts, indices, first);
    for (const Json& part : parts.Elements()) children.Elements().Add(part);
  }

  // Inside a model, references to objects are lists of child indices that begin at the model's root. Changes
  // them to begin at the root of the file into which the model is inserted.
  static void MoveReferences(const Json& json, const Json& indices, size_t first) {
    if (json.IsArray()) {
      for (const Json& element : json.Elements()) MoveReferences(element, indices, first);
    } else if (json.IsObject()) {
      if (const Json& place = json["object"]; place.IsArray()) {
        Json moved = indices.Clone();
        for (size_t i = 0; i < place.Elements().Size(); ++i)
          moved.Elements().Add(place[i].ToInt64() + (i == 0 ? static_cast<int64_t>(first) : 0));
        json.Members().Set("object", moved);
      } else {
        for (const auto& [key, value] : json.Members()) MoveReferences(value, indices, first);
      }
    }
  }

  // Puts all shaders into one built-in record, where materials find them by the names written in the shader
  // files.
  void AddShaders() {
    Json shaders = Json::Array();
    std::map<std::string, std::string> names;
    for (const std::string& file : files_) {
      if (!file.ends_with(kShaderEnding)) continue;
      Try(file, [&] {
        const std::string text = engine::ReadShaderText(source_ / file);
        const engine::ShaderFile shader = engine::ReadShaderFile(text);
        if (const auto [other, is_new] = names.try_emplace(shader.name, file); !is_new)
          throw std::runtime_error(Format("{0} has the same name", Where(other->second)));
        Json properties = Json::Array();
        for (const auto& property : shader.properties) {
          if (!property.isGlobal) properties.Elements().Add(property.name);
        }
        shaders.Elements().Add(Json::Object({{"name", shader.name},
                                             {"renderQueue", shader.renderQueue},
                                             {"properties", properties},
                                             {"text", text},
                                             {"file", file}}));
      });
    }
    if (names.empty()) return;
    Asset table;
    table.file = Format("{0}/Shaders", kBuiltIn);
    table.name = "Shaders";
    table.kind = ContentKind::Record;
    table.content = Json::Object({{"type", engine::TypeOf<engine::ShaderTable>().GetName()},
                                  {"fields", Json::Object({{"shaders", shaders}})}})
                        .Write();
    assets_.push_back(std::move(table));
  }

  void CheckNames() {
    std::map<std::string, const Asset*> bundles;
    for (const Asset& asset : assets_) {
      byName_[asset.name].push_back(&asset);
      if (asset.bundle.empty()) continue;
      const auto [other, is_new] = bundles.try_emplace(asset.bundle, &asset);
      if (!is_new) {
        findings_.Complain(Format("{0}: {1} makes the bundle {2} already", Where(asset.file),
                                  Where(other->second->file), asset.bundle));
      }
    }
  }

  // --- Bundles ---

  // The assets of a bundle: the initial ones and everything that they refer to.
  class Contents {
   public:
    std::vector<const Asset*> assets;
    std::vector<std::string> needed;  // dependencies in the same folder
    void Add(const Asset& asset) {
      if (std::ranges::find(assets, &asset) == assets.end()) assets.push_back(&asset);
    }
    void Need(const std::string& bundle) {
      if (std::ranges::find(needed, bundle) == needed.end()) needed.push_back(bundle);
    }
  };

  // Adds everything that the assets in `contents` refer to; false if a reference can't be resolved.
  bool Follow(Contents& contents, const std::string& folder, const std::string& ownBundle) {
    bool good = true;
    for (size_t i = 0; i < contents.assets.size(); ++i) {
      const Asset& asset = *contents.assets[i];
      for (const Reference& reference : asset.references) {
        const auto found = byName_.find(reference.name);
        if (found == byName_.end()) {
          good = false;
          std::vector<std::string> names;
          for (const auto& [name, ignored] : byName_) names.push_back(name);
          BlameReference(asset, reference, "there is no", engine::SuggestNames(reference.name, names));
          continue;
        }
        std::set<ContentKind> kinds;
        for (const Asset* target : found->second) {
          if (!kinds.insert(target->kind).second)
            BlameReference(asset, reference, "there are several files for");
          if (!folder.empty() && !target->bundle.empty() && target->folder == folder) {
            if (target->bundle != ownBundle) contents.Need(target->bundle);
          } else {
            contents.Add(*target);
          }
        }
      }
    }
    return good;
  }

  void BlameReference(const Asset& asset, const Reference& reference, std::string_view what,
                      std::string_view hint = {}) {
    const size_t line = engine::FindJsonLine(Read(asset.file), reference.place);
    // `line` is 0 for assets converted from files of other tools.
    const std::string error = Format("{0}{1}: {2} \"{3}\"{4}", Where(asset.file),
                                     line > 0 ? Format(", line {0}", line) : "", what, reference.name, hint);
    findings_.Complain(error);
  }

  void Write(const std::string& path, const Contents& contents) {
    packed_.insert(contents.assets.begin(), contents.assets.end());
    std::vector<BundleAsset> packed;
    for (const Asset* asset : contents.assets)
      packed.push_back({asset->kind, asset->name, asset->content ? *asset->content : Read(asset->file)});
    emit_(path, MakeBundle(packed));
  }

  void PackBuiltIn() {
    Contents contents;
    for (const Asset& asset : assets_) {
      if (IsBelow(asset.file, kBuiltIn)) contents.Add(asset);
    }
    if (Follow(contents, "", "")) Write("builtin.ab", contents);
  }

  void PackResource(const Asset& asset) {
    Contents contents;
    contents.Add(asset);
    if (!Follow(contents, asset.folder, asset.bundle)) return;
    Write(InFolder(asset.folder, asset.bundle), contents);
    folders_[asset.folder][asset.bundle] = contents.needed;
  }

  static std::string InFolder(const std::string& folder, const std::string& bundle) {
    return (fs::path("android") / folder / bundle).generic_string();
  }

  // Whether the JSON file is content of the game. The folder may also contain JSON files of other tools.
  bool IsOurs(const Asset& asset) const {
    if (asset.kind == ContentKind::Text) return false;
    const Json json = engine::ParseReadable(Read(asset.file));
    if (asset.kind == ContentKind::Record) return engine::Registry::Find(json["type"].String()) != nullptr;
    return std::ranges::any_of(std::array{"objects", "components", "children", "model"},
                               [&](const char* key) { return !json[key].IsNull(); });
  }

  // Reports files that are in no bundle. Scripts and tables refer to them by text, so the game itself would
  // only fail when it needs them.
  void CheckCovered() {
    if (!findings_.errors.empty()) return;
    for (const Asset& asset : assets_) {
      if (!asset.file.ends_with(".json") || packed_.contains(&asset) || !IsOurs(asset)) continue;
      const std::string folder = fs::path(asset.file).parent_path().generic_string();
      findings_.Complain(
          Format("{0}: no player gets it, as nothing refers to it and {1} has no rule for it. Such a rule "
                 "has the path \"{2}\" and a resType{3}",
                 Where(asset.file), Where(std::string(kRules)), folder,
                 engine::SuggestNames(folder, engine::TypeOf<ResourceType>().GetEnumNames())));
    }
  }

  void PackManifest(const std::string& name, const Folder& folder) {
    if (name.empty()) return;
    Json manifest = Json::Object();
    for (const auto& [bundle, direct] : folder) {
      std::vector<std::string> all = direct;
      for (size_t i = 0; i < all.size(); ++i) {
        const auto further = folder.find(all[i]);
        if (further == folder.end()) continue;
        for (const std::string& next : further->second) {
          if (next != bundle && std::ranges::find(all, next) == all.end()) all.push_back(next);
        }
      }
      Json list = Json::Array();
      for (const std::string& needed : all) list.Elements().Add(needed);
      manifest.Members().Set(bundle, list);
    }
    const BundleAsset asset{ContentKind::Text, "AssetBundleManifest", manifest.Write()};
    emit_(InFolder(name, name), MakeBundle({&asset, 1}));
  }

  // --- Tables and scripts ---

  void PackHolder(const ResourceConfigData& rule) {
    const bool isLua = rule.bundleType == BuildBundleType::Lua;
    // The bundle's name for clients on 64-bit processors.
    const std::string bundle = isLua ? "lua64" : "config";
    std::vector<BundleAsset> packed(1);
    std::map<std::string, std::string> names;
    Json infos = Json::Array();
    const size_t errorsBefore = findings_.errors.size();
    for (const std::string& file : files_) {
      if (!Matches(rule, file)) continue;
      Try(file, [&] {
        const std::string name = NameInHolder(rule, file);
        if (const auto [other, is_new] = names.try_emplace(name, file); !is_new)
          throw std::runtime_error(Format("{0} has the same name", Where(other->second)));
        std::string text = Read(file);
        Json info = Json::Object({{"fileName", name}});
        if (isLua) {
          CheckScript(file, text);
        } else {
          info.Members().Set("fileType", CheckTable(file, text));
          text = ConfigHolder::Scramble(text);
        }
        const std::string asset = bundle + "/" + name;
        info.Members().Set("content", Json::Object({{"asset", asset}}));
        infos.Elements().Add(info);
        packed.push_back({ContentKind::Text, asset, std::move(text)});
      });
    }
    if (findings_.errors.size() > errorsBefore) return;
    const engine::Type& type = isLua ? engine::TypeOf<LuaHolder>() : engine::TypeOf<ConfigHolder>();
    packed[0] = {
        ContentKind::Record, bundle,
        Json::Object({{"type", type.GetName()}, {"fields", Json::Object({{"fileInfos", infos}})}}).Write()};
    const std::string file = ResourcePathUtil::GetResAssetBundleName(bundle);
    emit_(InFolder(rule.bundleFolder, file), MakeBundle(packed));
    folders_[rule.bundleFolder][file];
  }

  std::string CheckTable(const std::string& file, const std::string& text) {
    if (file.ends_with(".csv")) {
      for (const std::string& warning : CSVParser::Check(text))
        findings_.Warn(Format("{0}: {1}", Where(file), warning));
      return "Csv";
    }
    if (file.ends_with(".json")) {
      Json::Parse(text);
      return "Json";
    }
    if (file.ends_with(".txt")) return "Txt";
    throw std::runtime_error("a table is a csv, json or txt file");
  }

  void CheckScript(const std::string& file, const std::string& text) {
    const engine::Value arguments[] = {engine::Value::Of(text), engine::Value::Of("@" + Where(file))};
    const auto results = scripts_.FindFunction("loadstring")(arguments);
    if (results.size() > 1) throw engine::FileError(results[1].ToText());
  }

  // --- Checks with the game's rules ---

  void Check(const GameRules& game) {
    settings_.Apply();
    std::vector<CheckedFile> files;
    for (const Asset& asset : assets_) {
      if (!packed_.contains(&asset)) continue;
      const bool isWritten = asset.file.ends_with(".json") && asset.kind != ContentKind::Text;
      const std::string text = isWritten || !asset.content ? Read(asset.file) : "";
      files.push_back({asset.name, asset.kind, Where(asset.file), isWritten ? text : "",
                       asset.content ? *asset.content : text});
      if (!asset.settings) continue;
      const std::string settings = asset.file + std::string(kSettingsEnding);
      files.back().path = Where(settings);
      files.back().written = Read(settings);
      files.back().part = asset.settings;
    }
    check_.emplace(std::move(files), game.sceneSettings);
    findings_.Add(check_->Run());
    if (game.checkObject)
      ForEachObject([&](const engine::SceneObject& root) { game.checkObject(root, *this); });
    for (const GameRules::RequiredFile& need : game.needs) CheckNeed(need);
    const std::vector<File> scripts = GetScripts();
    for (const std::string& script : game.scripts) {
      if (std::ranges::find(scripts, script, &File::name) == scripts.end())
        findings_.Complain(Format("{0}: there is no script \"{1}\", without which no game starts",
                                  source_.string(), script));
    }
    // Skip `game.check` after errors: it would report missing files twice.
    if (game.check && findings_.errors.empty()) Try(".", [&] { game.check(*this); });
    findings_.Sort();
  }

  void CheckNeed(const GameRules::RequiredFile& need) {
    const bool isThere = std::ranges::any_of(assets_, [&](const Asset& asset) {
      return asset.name == need.name && IsBelow(asset.file, kBuiltIn) == need.isBuiltIn;
    });
    const engine::Object* const found = isThere ? check_->Find(need.name, *need.type) : nullptr;
    if (!found) {
      findings_.Complain(Format("{0}: there is no {1} \"{2}\", without which no game starts",
                                (need.isBuiltIn ? source_ / kBuiltIn : source_).string(),
                                need.type->GetName(), need.name));
      return;
    }
    const auto* const component = dynamic_cast<const engine::Component*>(found);
    if (component && !(component->IsEnabled() && component->GetSceneObject().IsActiveSelf()))
      findings_.Complain(check_->Describe(
          *component, Format("{0} is switched off, and no game starts without it", need.type->GetName())));
  }

  // --- Functions that the game's own checks call ---

  std::vector<File> GetFiles(BuildBundleType type) const {
    std::vector<File> found;
    for (const ResourceConfigData& rule : rules_) {
      if (rule.bundleType != type) continue;
      for (const std::string& file : files_) {
        if (Matches(rule, file)) found.push_back({NameInHolder(rule, file), Where(file), Read(file)});
      }
    }
    return found;
  }
  std::vector<File> GetTables() const override { return GetFiles(BuildBundleType::Config); }
  std::vector<File> GetScripts() const override { return GetFiles(BuildBundleType::Lua); }
  engine::LuaState& GetLua() override { return scripts_; }

  std::vector<std::string> GetResources(ResourceType type) const override {
    std::vector<std::string> names;
    const auto rule = std::ranges::find(rules_, type, &ResourceConfigData::resType);
    for (const Asset& asset : assets_) {
      if (rule != rules_.end() && !asset.bundle.empty() && asset.folder == rule->bundleFolder)
        names.push_back(asset.name);
    }
    return names;
  }
  std::vector<std::string> GetSoundEvents() const override {
    std::vector<std::string> names;
    for (const Json& bank : soundNames_.Elements()) {
      for (const Json& event : bank["events"].Elements()) names.push_back(event.ToText());
    }
    return names;
  }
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

  static std::string NameInHolder(const ResourceConfigData& rule, const std::string& file) {
    std::string name = Stem(fs::path(file).lexically_relative(rule.path));
    std::ranges::replace(name, '/', '.');
    return name;
  }

  const fs::path source_;
  const Emit& emit_;
  engine::LuaState scripts_;
  std::vector<ResourceConfigData> rules_;
  engine::ProjectSettings settings_;
  std::vector<std::string> files_;
  std::vector<Asset> assets_;
  std::map<std::string, std::vector<const Asset*>> byName_;
  std::map<std::string, Folder> folders_;
  std::set<const Asset*> packed_;
  Json soundNames_ = Json::Array();
  mutable std::optional<ContentCheck> check_;  // created when first needed
};

bool IsBundle(const fs::path& path) {
  try {
    AssetBundle::Open(path);
    return true;
  } catch (const BundleError&) {
    return false;
  }
}

// Writes without protection against crashes, as the next run repairs a damaged file.
void WriteQuickly(const fs::path& path, const std::string& bytes) {
  fs::create_directories(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  if (!(file << bytes).flush()) throw std::runtime_error("Could not write " + path.string());
}

bool HoldsBytes(const fs::path& path, const std::string& bytes) {
  std::error_code error;
  return fs::file_size(path, error) == bytes.size() && !error && engine::ReadFile(path) == bytes;
}

}  // namespace

Findings Pack(const fs::path& source,
              const std::function<void(const std::string& path, const std::string& bytes)>& emit,
              const GameRules* rules) {
  RegisterTypes();
  engine::RegisterSceneTypes();
  engine::AddTypes<engine::SoundBank, engine::SoundSettings>();
  return Packer(source, emit).Run(rules);
}

PackResult PackFolder(const fs::path& source, const fs::path& target, const GameRules* rules) {
  PackResult result;
  std::set<fs::path> made;
  static_cast<Findings&>(result) = Pack(
      source,
      [&](const std::string& path, const std::string& bytes) {
        ++result.bundles;
        made.insert(target / path);
        if (HoldsBytes(target / path, bytes)) return;
        WriteQuickly(target / path, bytes);
        ++result.written;
      },
      rules);
  if (!result.errors.empty() || !fs::exists(target / "android")) return result;
  std::vector<fs::path> old;
  for (const auto& entry : fs::recursive_directory_iterator(target / "android")) {
    if (entry.is_regular_file() && !made.contains(entry.path()) && IsBundle(entry.path()))
      old.push_back(entry.path());
  }
  for (const fs::path& path : old) fs::remove(path);
  return result;
}

}  // namespace packer

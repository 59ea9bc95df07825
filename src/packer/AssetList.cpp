/*
 * Builds the list of assets to pack from the files of a source folder. The constructor drives it:
 * AddAsset names each file and converts it with Import, MakeSoundBank or ReadJson where needed,
 * then AddShaders and AddSoundNames add assets that combine data from several files. The steps
 * share assets_, in which models and sounds are looked up, so the order of adding matters.
 * MakeSoundBank fills soundNames_, which must be complete before AddSoundNames writes it out.
 * Objects that refer to a model get its parts inserted as children, with their object references
 * adjusted.
 */
#include "packer/AssetList.h"

#include <algorithm>
#include <map>

#include "VTPackSystem/ResourcePathUtil.h"
#include "engine/base/Files.h"
#include "engine/base/JsonText.h"
#include "engine/base/Names.h"
#include "engine/scene/rendering/Shader.h"
#include "engine/scene/rendering/ShaderFile.h"
#include "engine/sound/SoundBank.h"
#include "packer/import/Imported.h"

namespace packer {
namespace {

namespace fs = std::filesystem;
using engine::ContentKind;
using engine::Format;
using engine::Json;
using namespace VTPackSystem;

constexpr std::string_view kSoundSettings = "Resources/SoundSettings.json";
constexpr std::string_view kShaderEnding = ".shader";

void FindReferences(const Json& json, const std::string& place, std::vector<Asset::Reference>& found) {
  if (json.IsArray()) {
    for (size_t i = 0; i < json.Elements().Size(); ++i)
      FindReferences(json[i], Format("{0}/{1}", place, i), found);
  } else if (json.IsObject()) {
    // An object counts as a reference if "asset" is its single member: {"fields": {"icon":
    // {"asset": "a"}}} yields the name "a" at the place "/fields/icon". With other members beside
    // it, "asset" is ordinary data.
    if (json.Members().Size() == 1 && json["asset"].IsString())
      found.push_back({json["asset"].String(), place});
    for (const auto& [key, value] : json.Members()) FindReferences(value, place + "/" + key, found);
  }
}

// Derives the bundle from the asset's name, so the name must be final before this call.
void MakeResource(Asset& asset, const std::string& folder) {
  asset.folder = folder;
  asset.bundle = ResourcePathUtil::GetResAssetBundleName(asset.name);
}

// Inside a model, references to objects are lists of child indices that begin at the model's root. Changes
// them to begin at the root of the file into which the model is inserted.
void MoveReferences(const Json& json, const Json& indices, size_t first) {
  if (json.IsArray()) {
    for (const Json& element : json.Elements()) MoveReferences(element, indices, first);
  } else if (json.IsObject()) {
    // For example, with `indices` [1, 3] and `first` 4, the list [2, 0] becomes [1, 3, 6, 0]: the
    // model's third part is the seventh child of the object at [1, 3]. An empty list, the model's
    // root, becomes that object itself.
    if (const Json& place = json["object"]; place.IsArray()) {
      // Clone, because `indices` is used again for the other references.
      Json moved = indices.Clone();
      for (size_t i = 0; i < place.Elements().Size(); ++i)
        moved.Elements().Add(place[i].ToInt64() + (i == 0 ? static_cast<int64_t>(first) : 0));
      json.Members().Set("object", moved);
    } else {
      for (const auto& [key, value] : json.Members()) MoveReferences(value, indices, first);
    }
  }
}

// Overwrites the layer of each part and of all its descendants, whatever the model file has set.
void PutOnLayer(const Json& parts, const Json& layer) {
  for (const Json& part : parts.Elements()) {
    part.Members().Set("layer", layer);
    if (const Json& children = part["children"]; children.IsArray()) PutOnLayer(children, layer);
  }
}

void PlaceModel(engine::JsonObject& object, const Json& parts, const Json& indices) {
  object.Remove("model");
  // The cameras of pages draw only the layers of the interface.
  const Json layer = object.Get("layer");
  if (layer.IsString() && layer.String().starts_with("UI")) PutOnLayer(parts, layer);
  if (object.Get("children").IsNull()) object.Set("children", Json::Array());
  const Json children = object.Get("children");
  // The parts go behind the children that exist already, whose indices therefore stay valid. This
  // count is the shift for the parts' references.
  const size_t first = children.Elements().Size();
  // Must precede the insertion, so that references in the object's own children, which already
  // start at the file's root, aren't moved.
  MoveReferences(parts, indices, first);
  for (const Json& part : parts.Elements()) children.Elements().Add(part);
}

// The program finds events only through a master bank, and loads only the banks that the settings name.
void WarnOfSilentBanks(const engine::SoundSettings& settings, const Json& banks, const SourceFolder& source) {
  const std::string file = source.Where(kSoundSettings);
  // One warning is enough here: without a master bank, warnings for the single banks would add
  // nothing.
  if (settings.masterBanks.empty())
    return source.findings.Warn(
        Format("{0}: nobody hears any sound event, as \"masterBanks\" names no bank", file));
  for (const Json& entry : banks.Elements()) {
    const std::string bank = entry["bank"].ToText();
    // A bank counts as named if it is in either of the two lists.
    if (std::ranges::count(settings.banks, bank) + std::ranges::count(settings.masterBanks, bank) == 0)
      source.findings.Warn(
          Format("{0}: it doesn't name the bank \"{1}\", so nobody hears its events", file, bank));
  }
}

}  // namespace

AssetList::AssetList(const SourceFolder& source) : source_(source) {
  // Add files of other tools first: objects may contain models from them.
  for (const bool imported : {true, false}) {
    for (const std::string& file : source_.files) {
      // Each file belongs to exactly one of the two passes. FindModel and MakeSoundBank see just
      // what assets_ contains at that moment.
      if (IsImported(file) == imported) source_.Try(file, [&] { AddAsset(file); });
    }
  }
  AddShaders();
  // Without any sound bank the settings aren't read, so content without sound needs no settings
  // file.
  if (!soundNames_.Elements().Items().empty()) source_.Try(kSoundSettings, [&] { AddSoundNames(); });
}

// Lists the events of the banks added so far, in that order. An event that occurs in two banks is
// listed twice.
std::vector<std::string> AssetList::GetSoundEvents() const {
  std::vector<std::string> names;
  for (const Json& bank : soundNames_.Elements()) {
    for (const Json& event : bank["events"].Elements()) names.push_back(event.ToText());
  }
  return names;
}

void AssetList::AddAsset(const std::string& file) {
  // The first matching rule decides; later ones that match too have no effect.
  const auto rule = std::ranges::find_if(source_.rules, [&](const auto& r) { return Matches(r, file); });
  if (rule != source_.rules.end() && IsHolder(*rule)) return;
  // These files become no assets of their own. AddShaders reads the shader files, and the .bin
  // file of a model belongs to its .gltf file.
  if (file.ends_with(kSettingsEnding) || file.ends_with(kShaderEnding) || file.ends_with(".glsl") ||
      IsPartOfModel(file))
    return;
  Asset asset;
  asset.file = file;
  asset.name = fs::path(file).stem().string();
  // The plain file name is the default, and a path relative to the rule comes last and wins. With
  // the rule path "Resources/Icons", the file "Resources/Icons/a/b.png" is named "a/b" if the rule
  // asks for relative paths, otherwise "b".
  if (IsBelow(file, kBuiltIn)) asset.name = Stem(fs::path(file).lexically_relative(kBuiltIn));
  if (rule != source_.rules.end() && rule->relativePath)
    asset.name = Stem(fs::path(file).lexically_relative(rule->path));
  std::vector<Asset> parts;
  if (IsImported(file)) parts = Import(asset);
  // Test for banks first: a bank written as a .json file would otherwise be read as an ordinary
  // record and not be packed.
  if (rule != source_.rules.end() && rule->resType == ResourceType::AudioBank) {
    MakeSoundBank(asset);
  } else if (file.ends_with(".json")) {
    ReadJson(asset);
  }
  if (rule != source_.rules.end()) {
    // Either both are scenes or neither is. A file without a rule isn't checked and doesn't become
    // a resource.
    if ((asset.kind == ContentKind::Scene) != (rule->resType == ResourceType::Scene))
      throw std::runtime_error(asset.kind == ContentKind::Scene ? "a scene needs a rule for scenes"
                                                                : "this is no scene");
    // Import replaces the whole asset and MakeSoundBank renames it, so this has to come after
    // both. The other parts of an imported file get no folder or bundle.
    MakeResource(asset, rule->bundleFolder);
  }
  assets_.push_back(std::move(asset));
  std::ranges::move(parts, std::back_inserter(assets_));
}

// Whether the file contains the binary data of a .gltf model beside it.
bool AssetList::IsPartOfModel(const std::string& file) const {
  // The binary search requires source_.files to be sorted. For example, "ship.bin" is skipped if
  // "ship.gltf" is in the list.
  return file.ends_with(".bin") && std::ranges::binary_search(source_.files, Stem(file) + ".gltf");
}

// Converts the file, stores the main asset in `asset` and returns the others.
std::vector<Asset> AssetList::Import(Asset& asset) const {
  std::vector<Asset> parts;
  // The namespace is needed, as the plain name would find this member function.
  for (ImportedAsset& made : packer::Import(source_.path / asset.file, asset.name)) {
    Asset part;
    part.file = asset.file;
    part.name = std::move(made.name);
    part.kind = made.kind;
    // Content of the kind Text may be anything, so it isn't parsed as JSON.
    if (part.kind != ContentKind::Text) FindReferences(Json::Parse(made.content), "", part.references);
    part.content = std::move(made.content);
    part.settings = std::move(made.settings);
    parts.push_back(std::move(part));
  }
  // The first result is the main asset, so the importer must return at least one.
  asset = std::move(parts.front());
  parts.erase(parts.begin());
  return parts;
}

void AssetList::ReadJson(Asset& asset) const {
  const std::string text = source_.Read(asset.file);
  const Json json = engine::ParseReadable(text);
  // JSON without an object at its root, such as a list, stays plain text and has no references.
  if (!json.IsObject()) return;
  // The order of the tests matters: a file with a list "objects" is a scene even if it has a
  // "type" too.
  asset.kind = json["objects"].IsArray() ? ContentKind::Scene
               : json["type"].IsString() ? ContentKind::Record
                                         : ContentKind::Template;
  if (asset.kind != ContentKind::Record) {
    // Keeps the source text as well, because error messages look up their line numbers in it.
    const ObjectFile file{source_.Where(asset.file), text};
    bool changed = false;
    if (asset.kind == ContentKind::Template) {
      changed = ReadObject(json, "", Json::Array(), file);
    } else {
      // In a scene, the first index selects one of the root objects; in a template, the list
      // starts empty at the single root.
      for (size_t i = 0; i < json["objects"].Elements().Size(); ++i)
        changed |= ReadObject(json["objects"][i], Format("/objects/{0}", i), Json::Array({i}), file);
    }
    // Without an inserted model, `content` stays unset and the file is packed as it is.
    if (changed) asset.content = json.Write();
  }
  // Comes after the insertion, so that assets used by an inserted model count as references of
  // this file.
  FindReferences(json, "", asset.references);
}

// Checks the layer and tag of an object and of its children. If an object refers to a model, inserts the
// objects of that model. `indices` lead from the file's root to the object, one child index for each level.
// Returns whether anything was changed.
bool AssetList::ReadObject(const Json& object, const std::string& place, const Json& indices,
                           const ObjectFile& file) const {
  const auto check = [&](const char* key, const std::vector<std::string>& known) {
    const Json& value = object[key];
    // A missing name passes, and an empty list of known names turns the check off.
    if (!value.IsString() || known.empty() || std::ranges::find(known, value.String()) != known.end()) return;
    throw engine::FileError(Format("{0}, line {1}: there is no {2} \"{3}\"{4}", file.name,
                                   engine::FindJsonLine(file.text, place + "/" + key), key, value.String(),
                                   engine::SuggestNames(value.String(), known)));
  };
  check("layer", source_.settings.layers);
  check("tag", source_.settings.tags);
  bool changed = false;
  const Json& children = object["children"];
  // Children come before the object's own model. So their places still match the source text, and
  // the inserted parts aren't checked against the layers and tags.
  for (size_t i = 0; children.IsArray() && i < children.Elements().Size(); ++i) {
    Json below = indices.Clone();
    below.Elements().Add(i);
    changed |= ReadObject(children[i], Format("{0}/children/{1}", place, i), below, file);
  }
  if (!object["model"].IsString()) return changed;
  const Asset& model = FindModel(object["model"].String(), place, file);
  // Parsing the content anew gives each insertion its own copy, which PlaceModel may change
  // without affecting the model asset.
  PlaceModel(object.Members(), Json::Parse(*model.content)["children"], indices);
  return true;
}

const Asset& AssetList::FindModel(const std::string& name, const std::string& place,
                                  const ObjectFile& file) const {
  // Requires converted content, as the caller parses it to get the parts.
  const auto model = std::ranges::find_if(assets_, [&](const Asset& asset) {
    return asset.name == name && asset.kind == ContentKind::Template && asset.content;
  });
  if (model != assets_.end()) return *model;
  std::vector<std::string> names;
  for (const Asset& asset : assets_) {
    // Suggest imported models alone, not the templates written as .json files.
    if (asset.kind == ContentKind::Template && !asset.file.ends_with(".json")) names.push_back(asset.name);
  }
  throw engine::FileError(Format("{0}, line {1}: there is no model \"{2}\"{3}", file.name,
                                 engine::FindJsonLine(file.text, place + "/model"), name,
                                 engine::SuggestNames(name, names)));
}

void AssetList::MakeSoundBank(Asset& asset) {
  const std::string text = source_.Read(asset.file);
  asset.content = engine::SoundBank::Pack(
      text, source_.Where(asset.file), [&](const std::string& name) -> const std::string* {
        // The data of a sound is in the asset "<name>/file": for "steps", this finds "steps/file".
        // The pointer leads into assets_, which must not change while the bank is packed.
        const auto sound = std::ranges::find(assets_, name + "/file", &Asset::name);
        return sound == assets_.end() ? nullptr : &*sound->content;
      });
  Json events = Json::Array();
  const auto bank = engine::SoundBank::Read(*asset.content);
  // Starts with the events of earlier banks and grows in the loop, so duplicates are found both
  // between banks and within this one. They cause a warning but stay in the list.
  std::vector<std::string> known = GetSoundEvents();
  for (size_t i = 0; i < bank->events.size(); ++i) {
    const std::string& event = bank->events[i].path;
    if (std::ranges::count(known, event) > 0)
      source_.findings.Warn(
          Format("{0}, line {1}: there is another event \"{2}\", and only one is ever heard",
                 source_.Where(asset.file), engine::FindJsonLine(text, Format("/fields/events/{0}/path", i)),
                 event));
    known.push_back(event);
    events.Elements().Add(event);
  }
  // Store the bank's plain name before the next line changes it, because WarnOfSilentBanks
  // compares it with the names in the settings.
  soundNames_.Elements().Add(Json::Object({{"bank", asset.name}, {"events", events}}));
  asset.name = engine::SoundBank::GetResourceName(asset.name);
}

// Adds a second asset, "<name>.strings", for each master sound bank. It contains the names of all banks'
// events.
void AssetList::AddSoundNames() {
  const auto record = source_.ReadRecord(kSoundSettings);
  const auto* const settings = dynamic_cast<const engine::SoundSettings*>(record.get());
  if (!settings) throw std::runtime_error("this is no Engine.SoundSettings");
  // Translates the bank name in the same way as MakeSoundBank did when it renamed the asset.
  const auto find = [&](const std::string& bank) -> const Asset& {
    const auto found = std::ranges::find(assets_, engine::SoundBank::GetResourceName(bank), &Asset::name);
    if (found == assets_.end()) throw std::runtime_error(Format("there is no sound bank \"{0}\"", bank));
    return *found;
  };
  // Called just for its exception, which reports a bank that is named but doesn't exist. The loop
  // below does the same for master banks.
  for (const std::string& bank : settings->banks) find(bank);
  WarnOfSilentBanks(*settings, soundNames_, source_);
  const Json names =
      Json::Object({{"type", "Engine.SoundBank"}, {"fields", Json::Object({{"names", soundNames_}})}});
  for (const std::string& master : settings->masterBanks) {
    Asset asset;
    asset.file = kSoundSettings;
    asset.name = find(master).name + ".strings";
    asset.content = engine::SoundBank::Pack(names.Write(), source_.Where(kSoundSettings), {});
    // Uses the folder of the master bank, so both have the same one. find() must run again for
    // each bank, as push_back may move the elements of assets_.
    MakeResource(asset, find(master).folder);
    assets_.push_back(std::move(asset));
  }
}

// Puts all shaders into one built-in record, where materials find them by the names written in the shader
// files.
void AssetList::AddShaders() {
  Json shaders = Json::Array();
  std::map<std::string, std::string> names;
  for (const std::string& file : source_.files) {
    if (!file.ends_with(kShaderEnding)) continue;
    source_.Try(file, [&] {
      const std::string text = engine::ReadShaderText(source_.path / file);
      const engine::ShaderFile shader = engine::ReadShaderFile(text);
      // try_emplace keeps the first entry, so the message names the file that took the name
      // earlier. The exception comes before the shader is added, so the table has no two shaders
      // of one name.
      if (const auto [other, is_new] = names.try_emplace(shader.name, file); !is_new)
        throw std::runtime_error(Format("{0} has the same name", source_.Where(other->second)));
      Json properties = Json::Array();
      for (const auto& property : shader.properties) {
        // Properties marked as global are left out of the shader's list.
        if (!property.isGlobal) properties.Elements().Add(property.name);
      }
      shaders.Elements().Add(Json::Object({{"name", shader.name},
                                           {"renderQueue", shader.renderQueue},
                                           {"properties", properties},
                                           {"text", text},
                                           {"file", file}}));
    });
  }
  // Without a readable shader there is no table at all, rather than an empty one.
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

}  // namespace packer

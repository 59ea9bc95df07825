/*
 * Loads a content folder's templates, scenes and records as engine objects and collects what is
 * wrong with them. Run reads the files one by one; the engine's readers get this object as their
 * asset source, so a reference comes back through Find and reads the file it names first. After a
 * file is read, LookAt holds its JSON against the objects made from it and notes where each
 * component was written. Those places serve Describe later, so components can be described only
 * after Run. Lines are looked up in the source text, whose layout may differ from the text that
 * was read.
 */
#include "packer/check/ContentCheck.h"

#include <algorithm>
#include <cmath>

#include "engine/NoNames.h"
#include "engine/base/JsonText.h"
#include "engine/base/Log.h"
#include "engine/base/Names.h"
#include "engine/scene/rendering/Shader.h"

namespace packer {

using engine::ContentKind;
using engine::Format;
using engine::Json;

namespace {

constexpr std::string_view kSceneObjects = "/objects";
constexpr std::string_view kChildren = "/children";
constexpr std::string_view kFields = "/fields";

// A component has no file of its own: it is searched for on the root object of a template, so it
// leads to the same kind as an object.
ContentKind KindOf(const engine::Type& wanted) {
  if (wanted.Is(engine::TypeOf<engine::TextAsset>())) return ContentKind::Text;
  const bool isObject =
      wanted.Is(engine::TypeOf<engine::SceneObject>()) || wanted.Is(engine::TypeOf<engine::Component>());
  return isObject ? ContentKind::Template : ContentKind::Record;
}

// Turns the text of a scene into the text of a single object. Reading that doesn't start any components.
std::string JoinScene(const std::string& text) {
  // The scene's objects become children of one root, so places in this text begin with "/children"
  // where the source has "/objects". FindLineIn turns them back.
  return Json::Object({{"name", ""}, {"children", engine::ParseReadable(text)["objects"]}}).Write();
}

}  // namespace

ContentCheck::ContentCheck(std::vector<CheckedFile> files, const engine::Type* sceneSettings)
    : files_(std::move(files)), sceneSettings_(sceneSettings) {
  // The first of several files with the same kind and name wins. The map points into files_, and
  // read_ and places_ do too, so files_ must not change after this.
  for (const CheckedFile& file : files_) byName_.try_emplace({file.kind, file.name}, &file);
}

// Moves the findings out, so it is meant to be called once. The objects and their places stay, and
// ForEachObject and Describe can be used afterwards. Text files are not read here but only when
// something asks for them through Find.
Findings ContentCheck::Run() {
  const engine::LogCapture log;
  for (const CheckedFile& file : files_) {
    if (file.kind != ContentKind::Text) Read(file);
  }
  // The log is judged only after all files were read, because broken_ is complete only then. If
  // "ui/shop" is broken, a message that ends with "ui/shop" in quotes after a space is dropped.
  for (const auto& line : log.Lines()) {
    // Leave out errors which only say that a file refers to a broken file: that one was reported itself.
    const bool follows = std::ranges::any_of(
        broken_, [&](const std::string& name) { return line.text.ends_with(" \"" + name + "\""); });
    if (line.level != engine::LogLevel::Info && !follows) findings_.Complain(line.text);
  }
  return std::move(findings_);
}

void ContentCheck::ForEachObject(const std::function<void(const engine::SceneObject& root)>& visit) const {
  // The cast skips records and texts, and also the null entries of files that could not be read.
  for (const auto& [file, made] : read_) {
    if (const auto* const object = dynamic_cast<const engine::SceneObject*>(made.Get())) visit(*object);
  }
}

// Returns null if there is no such file, if reading it gave nothing, or if it holds another type.
// If a component type is wanted, the file gives a scene object whose type doesn't match, and the
// component is then taken from that root object.
engine::Object* ContentCheck::Find(std::string_view name, const engine::Type& wanted) {
  const auto file = byName_.find({KindOf(wanted), std::string(name)});
  engine::Object* const found = file == byName_.end() ? nullptr : Read(*file->second);
  if (!found || found->GetType().Is(wanted)) return found;
  const auto* const object = dynamic_cast<const engine::SceneObject*>(found);
  return object ? object->GetComponent(wanted) : nullptr;
}

// Reads a file at most once and returns null if no object came of it. Exceptions end here as
// findings, so one bad file doesn't stop the others.
engine::Object* ContentCheck::Read(const CheckedFile& file) {
  if (const auto known = read_.find(&file); known != read_.end()) return known->second.Get();
  // The entry must exist before reading starts. If A refers to B and B to A, the inner request for
  // A finds this entry and returns instead of recursing forever.
  read_[&file] = nullptr;
  // The readers get this callback to enter the object in read_ themselves. For templates and
  // scenes it is the only thing that fills the entry.
  const auto keep = [&](engine::Object& made) { read_[&file] = &made; };
  const auto own = [&](std::unique_ptr<engine::Object> made) {
    keep(*made);
    records_.push_back(std::move(made));
  };
  // Reads can be nested through Find, so the outer file is remembered and put back at the end.
  // Otherwise later errors of the outer file would get lines of the inner one.
  const CheckedFile* const before = std::exchange(reading_, &file);
  try {
    if (file.kind == ContentKind::Text) {
      own(std::make_unique<engine::TextAsset>(file.name, file.packed));
    } else if (file.kind == ContentKind::Record) {
      own(engine::ReadRecord(file.packed, file.path, *this, keep));
      // Runs only if reading succeeded, since it needs the finished object to compare with.
      LookAt(engine::ParseReadable(file.packed)["fields"], *read_[&file], std::string(kFields), file);
      if (const auto* const material = dynamic_cast<const engine::Material*>(read_[&file].Get()))
        CheckShader(*material, file);
      if (const auto* const atlas = dynamic_cast<const engine::Atlas*>(read_[&file].Get()))
        CheckAtlas(*atlas, file);
    } else {
      const std::string text = file.kind == ContentKind::Scene ? JoinScene(file.packed) : file.packed;
      const engine::SceneObject& made = engine::ReadTemplate(text, file.path, *this, keep);
      LookAt(engine::ParseReadable(text), made, "", file);
      if (file.kind == ContentKind::Scene) ReadSettings(file);
    }
  } catch (const std::exception& error) {
    findings_.Complain(error.what());
    // Lets Run drop the log messages that merely refer to this file.
    broken_.insert(file.name);
  }
  reading_ = before;
  return read_[&file].Get();
}

// The known shaders come from the record "Shaders", which is read on demand like any other
// reference. Without that record, or if the material names no shader, nothing is checked.
void ContentCheck::CheckShader(const engine::Material& material, const CheckedFile& file) {
  const auto* const table =
      dynamic_cast<const engine::ShaderTable*>(Find("Shaders", engine::TypeOf<engine::ShaderTable>()));
  const std::string& name = material.GetShaderName();
  if (!table || name.empty() ||
      std::ranges::count(table->shaders, name, &engine::ShaderTable::Entry::name) > 0)
    return;
  findings_.Complain(
      Describe(file, std::string(kFields) + "/shader",
               Format("there is no shader \"{0}\"{1}", name, engine::SuggestNames(name, table->shaders))));
}

void ContentCheck::CheckAtlas(const engine::Atlas& atlas, const CheckedFile& file) {
  const engine::Texture* const picture = atlas.GetTexture();
  if (!picture) return;
  for (size_t i = 0; i < atlas.sprites.size(); ++i) {
    const engine::Rect& rect = atlas.sprites[i].rect;
    // A sprite may touch the border but not cross it: in a picture 256 wide, x 192 with width 64
    // ends at 256 and passes, while x 200 ends at 264 and is reported.
    if (rect.x >= 0 && rect.y >= 0 && rect.x + rect.width <= static_cast<float>(picture->width) &&
        rect.y + rect.height <= static_cast<float>(picture->height))
      continue;
    findings_.Complain(Describe(file, Format("{0}/sprites/{1}/rect", kFields, i),
                                Format("\"{0}\" reaches beyond the picture, which has {1} x {2} pixels",
                                       atlas.sprites[i].name, picture->width, picture->height)));
  }
}

// Checks the fields of a scene file other than "objects".
void ContentCheck::ReadSettings(const CheckedFile& scene) {
  // Parses the scene's own text again, because the joined text holds nothing but the objects.
  const Json json = engine::ParseReadable(scene.packed);
  const std::vector<std::string> known{"objects", "settings"};
  for (const auto& [key, ignored] : json.Members()) {
    if (std::ranges::count(known, key) == 0)
      findings_.Complain(Describe(
          scene, "/" + key, Format("unknown member \"{0}\"{1}", key, engine::SuggestNames(key, known))));
  }
  if (!sceneSettings_ || json["settings"].IsNull()) return;
  // Wraps the settings as a record of the required type, so that they go through the same reader
  // and comparison as other records. Their places then begin with "/fields", which FindLineIn
  // turns into "/settings". An exception from here reaches Read, which marks the scene as broken.
  const Json record = Json::Object({{"type", sceneSettings_->GetName()}, {"fields", json["settings"]}});
  const auto settings = engine::ReadRecord(record.Write(), scene.path, *this);
  LookAt(json["settings"], *settings, std::string(kFields), scene);
}

// ---- Finding the lines of errors in the source files

size_t ContentCheck::FindLine(std::string_view text, std::string_view place) const {
  // While a file is being read, `text` may be the joined or converted form, so the line is taken
  // from the source of that file instead.
  return reading_ ? FindLineIn(*reading_, place) : engine::FindJsonLine(text, place);
}

// Translates a place in the text that was read into one in the source. In a scene,
// "/children/0/name" becomes "/objects/0/name"; for the part "walk", "/fields/loop" becomes
// "/walk/loop". A place must be empty or begin with a slash, as the loop below shortens it at its
// slashes.
size_t ContentCheck::FindLineIn(const CheckedFile& file, std::string_view place) {
  if (file.written.empty()) return engine::FindJsonLine(file.packed, place);
  std::string at(place);
  const auto move = [&](std::string_view from, std::string_view to) {
    if (place.starts_with(from)) at = std::string(to) + at.substr(from.size());
  };
  if (file.part) move(kFields, "/" + *file.part);
  if (file.kind == ContentKind::Scene) {
    move(kChildren, kSceneObjects);
    move(kFields, "/settings");
  }
  // For parts of a model, use the line at which the object refers to the model.
  for (; !at.empty(); at.resize(at.rfind('/'))) {
    // Zero means that the place isn't in the source. The last step is then cut off, as from
    // "/objects/0/name" to "/objects/0", until a line is found.
    if (const size_t line = engine::FindJsonLine(file.written, at); line > 0) return line;
  }
  return 1;
}

// Works only for components that LookAt has recorded; for others, at() throws.
std::string ContentCheck::Describe(const engine::Component& part, std::string_view what,
                                   std::string_view field) const {
  const auto& [file, place] = places_.at(&part);
  std::string path;
  // Climbs from the object to the root and puts each name in front: Hat, then Head/Hat, then
  // Hero/Head/Hat. Objects without a name are left out.
  for (const engine::Transform* at = &part.GetTransform(); at; at = at->GetParent()) {
    const std::string& name = at->GetSceneObject().GetName();
    if (!name.empty()) path = name + (path.empty() ? "" : "/") + path;
  }
  const std::string at = field.empty() ? place : Format("{0}{1}/{2}", place, kFields, field);
  return Format("{0}, line {1}: {2}: {3}", file->path, FindLineIn(*file, at), path, what);
}

std::string ContentCheck::Describe(const CheckedFile& file, const std::string& place, std::string_view what) {
  return Format("{0}, line {1}: {2}", file.path, FindLineIn(file, place), what);
}

// ---- Mistakes that reading ignores: unknown fields, fields without effect, and fractions in integer fields

void ContentCheck::LookAt(const Json& object, const engine::SceneObject& made, const std::string& place,
                          const CheckedFile& file) {
  // Counts the components of each type so far. The object may have components that the file
  // doesn't list, so the index in the file can't be used: the second entry of a type is matched
  // with the second component of that type.
  std::map<const engine::Type*, size_t> seen;
  const Json& components = object["components"];
  for (size_t i = 0; components.IsArray() && i < components.Elements().Size(); ++i) {
    const engine::Type* const type = engine::Registry::Find(components[i]["type"].ToText());
    size_t number = seen[type]++;
    for (const engine::Component* const component : made.GetComponents()) {
      // The count goes down only at components of the right type, since the first condition skips
      // the others.
      if (&component->GetType() != type || number-- > 0) continue;
      const std::string at = Format("{0}/components/{1}", place, i);
      places_[component] = {&file, at};
      LookAt(components[i]["fields"], *component, at + std::string(kFields), file);
      break;
    }
  }
  const Json& children = object["children"];
  // Children are matched by index alone, which relies on the reader making one child for each
  // entry, in order.
  for (size_t i = 0; children.IsArray() && i < children.Elements().Size(); ++i)
    LookAt(children[i], made.GetTransform().GetChild(i).GetSceneObject(),
           Format("{0}/children/{1}", place, i), file);
}

void ContentCheck::LookAt(const Json& fields, const engine::Object& made, const std::string& place,
                          const CheckedFile& file) {
  if (!fields.IsObject()) return;
  engine::NoNames names;  // ignores references to other assets, which were checked earlier
  const engine::Type& type = made.GetType();
  for (const engine::Field& field : type.GetAllFields()) {
    const Json* const written = fields.Members().Find(field.name);
    if (!written) continue;
    const void* const start = const_cast<engine::Object&>(made).GetStart();
    // Writes the field back from the object, which shows what the program took from the file.
    // Differences to the source are the mistakes to report.
    CompareField(field, *written, field.codec->write(field.In(const_cast<void*>(start)), names),
                 place + "/" + field.name, file);
  }
}

void ContentCheck::CompareField(const engine::Field& field, const Json& written, const Json& known,
                                const std::string& place, const CheckedFile& file) {
  // The contents of a field without effect are not compared, as the whole field should go.
  if (field.isInert) {
    findings_.Warn(Describe(file, place, Format("\"{0}\" has no effect: leave it out", field.name)));
  } else {
    Compare(written, known, field.element->GetAllFields(), place, file);
  }
}

// Compares a value as written with the value as the program has read it. `fields` are the fields of the
// value, or of each element if it is an array.
void ContentCheck::Compare(const Json& written, const Json& known, Fields fields, const std::string& place,
                           const CheckedFile& file) {
  if (written.IsArray() && known.IsArray()) {
    // If the lengths differ, only the elements that both sides have are compared.
    for (size_t i = 0; i < std::min(written.Elements().Size(), known.Elements().Size()); ++i)
      Compare(written[i], known[i], fields, Format("{0}/{1}", place, i), file);
  } else if (written.IsObject() && known.IsObject()) {
    for (const auto& [key, value] : written.Members()) {
      const std::string at = place + "/" + key;
      const auto field = std::ranges::find(fields, key, &engine::Field::name);
      const Json* const member = known.Members().Find(key);
      // A member that is written back but isn't among `fields` is still compared, only without
      // knowledge of its own fields. A key that isn't written back at all is unknown.
      if (member && field != fields.end()) {
        CompareField(*field, value, *member, at, file);
      } else if (member) {
        Compare(value, *member, {}, at, file);
      } else {
        std::vector<std::string> keys;
        for (const auto& [name, ignored] : known.Members()) keys.push_back(name);
        findings_.Complain(
            Describe(file, at, Format("unknown field \"{0}\"{1}", key, engine::SuggestNames(key, keys))));
      }
    }
  } else if (written.IsNumber() && known.Kind() == engine::JsonKind::Integer) {
    // 2.0 passes as a whole number. For 0.25 the message suggests 2500.
    const double number = written.ToDouble();
    if (number == std::floor(number)) return;
    findings_.Complain(
        Describe(file, place,
                 Format("\"{0}\" takes a whole number, not {1}. Lengths, times and speeds are stored x "
                        "10000: there {2} stands for it",
                        place.substr(place.rfind('/') + 1), written.Write(), std::llround(number * 10000))));
  }
}

}  // namespace packer

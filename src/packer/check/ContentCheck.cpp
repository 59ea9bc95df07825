#include "packer/check/ContentCheck.h"

#include <algorithm>
#include <cmath>

#include "engine/base/JsonText.h"
#include "engine/base/Log.h"
#include "engine/base/Names.h"

namespace packer {

using engine::ContentKind;
using engine::Format;
using engine::Json;

namespace {

constexpr std::string_view kSceneObjects = "/objects";
constexpr std::string_view kChildren = "/children";

// References are looked at when they are read.
class NoNames final : public engine::SaveContext {
 public:
  Json Name(const engine::RefBase&, const engine::Type&) override { return {}; }
};

ContentKind KindOf(const engine::Type& wanted) {
  if (wanted.Is(engine::TypeOf<engine::TextAsset>())) return ContentKind::Text;
  const bool isObject =
      wanted.Is(engine::TypeOf<engine::SceneObject>()) || wanted.Is(engine::TypeOf<engine::Component>());
  return isObject ? ContentKind::Template : ContentKind::Record;
}

// As one object, so that nothing in it begins to live.
std::string JoinScene(const std::string& text) {
  return Json::Object({{"name", ""}, {"children", engine::ParseReadable(text)["objects"]}}).Write();
}

}  // namespace

ContentCheck::ContentCheck(std::vector<CheckedFile> files) : files_(std::move(files)) {
  for (const CheckedFile& file : files_) byName_.try_emplace({file.kind, file.name}, &file);
}

std::vector<std::string> ContentCheck::Run(const LookOver& lookOver) {
  const engine::LogCapture log;
  const Tell tell = [this](const engine::Component& part, std::string_view what) {
    Complain(Describe(part, what));
  };
  for (const CheckedFile& file : files_) {
    if (file.kind == ContentKind::Text) continue;
    const auto* const made = dynamic_cast<const engine::SceneObject*>(Read(file));
    if (made && lookOver) lookOver(*made, tell);
  }
  for (const auto& line : log.Lines()) {
    // Who refers to a broken file has no fault of his own.
    const bool follows = std::ranges::any_of(
        broken_, [&](const std::string& name) { return line.text.ends_with(" \"" + name + "\""); });
    if (line.level != engine::LogLevel::Info && !follows) Complain(line.text);
  }
  std::ranges::sort(errors_);
  return std::move(errors_);
}

void ContentCheck::ForEachObject(const std::function<void(const engine::SceneObject& root)>& visit) const {
  for (const auto& [file, made] : read_) {
    if (const auto* const object = dynamic_cast<const engine::SceneObject*>(made.Get())) visit(*object);
  }
}

engine::Object* ContentCheck::Find(std::string_view name, const engine::Type& wanted) {
  const auto file = byName_.find({KindOf(wanted), std::string(name)});
  engine::Object* const found = file == byName_.end() ? nullptr : Read(*file->second);
  if (!found || found->GetType().Is(wanted)) return found;
  const auto* const object = dynamic_cast<const engine::SceneObject*>(found);
  return object ? object->GetComponent(wanted) : nullptr;
}

engine::Object* ContentCheck::Read(const CheckedFile& file) {
  if (const auto known = read_.find(&file); known != read_.end()) return known->second.Get();
  read_[&file] = nullptr;
  const auto keep = [&](engine::Object& made) { read_[&file] = &made; };
  const auto own = [&](std::unique_ptr<engine::Object> made) {
    keep(*made);
    records_.push_back(std::move(made));
  };
  const CheckedFile* const before = std::exchange(reading_, &file);
  try {
    if (file.kind == ContentKind::Text) {
      own(std::make_unique<engine::TextAsset>(file.name, ""));
    } else if (file.kind == ContentKind::Record) {
      own(engine::ReadRecord(file.packed, file.path, *this, keep));
      LookAt(engine::ParseReadable(file.packed)["fields"], *read_[&file], "/fields", file);
    } else {
      const std::string text = file.kind == ContentKind::Scene ? JoinScene(file.packed) : file.packed;
      const engine::SceneObject& made = engine::ReadTemplate(text, file.path, *this, keep);
      LookAt(engine::ParseReadable(text), made, "", file);
    }
  } catch (const std::exception& error) {
    Complain(error.what());
    broken_.insert(file.name);
  }
  reading_ = before;
  return read_[&file].Get();
}

// ---- Lines

size_t ContentCheck::FindLine(std::string_view text, std::string_view place) const {
  return reading_ ? FindLineIn(*reading_, place) : engine::FindJsonLine(text, place);
}

size_t ContentCheck::FindLineIn(const CheckedFile& file, std::string_view place) {
  if (file.written.empty()) return engine::FindJsonLine(file.packed, place);
  std::string at(place);
  if (file.kind == ContentKind::Scene && place.starts_with(kChildren))
    at = std::string(kSceneObjects) + at.substr(kChildren.size());
  // What a model brought stands where the object names the model.
  for (; !at.empty(); at.resize(at.rfind('/'))) {
    if (const size_t line = engine::FindJsonLine(file.written, at); line > 0) return line;
  }
  return 1;
}

std::string ContentCheck::Describe(const engine::Component& part, std::string_view what) const {
  const auto& [file, place] = places_.at(&part);
  std::string path;
  for (const engine::Transform* at = &part.GetTransform(); at; at = at->GetParent()) {
    const std::string& name = at->GetSceneObject().GetName();
    if (!name.empty()) path = name + (path.empty() ? "" : "/") + path;
  }
  return Format("{0}, line {1}: {2}: {3}", file->path, FindLineIn(*file, place), path, what);
}

void ContentCheck::Complain(const CheckedFile& file, const std::string& place, std::string_view what) {
  Complain(Format("{0}, line {1}: {2}", file.path, FindLineIn(file, place), what));
}

void ContentCheck::Complain(std::string error) {
  if (std::ranges::find(errors_, error) == errors_.end()) errors_.push_back(std::move(error));
}

// ---- What readers pass over: members that no field takes, and fractions where whole numbers are stored

void ContentCheck::LookAt(const Json& object, const engine::SceneObject& made, const std::string& place,
                          const CheckedFile& file) {
  std::map<const engine::Type*, size_t> seen;
  const Json& components = object["components"];
  for (size_t i = 0; components.IsArray() && i < components.Elements().Size(); ++i) {
    const engine::Type* const type = engine::Registry::Find(components[i]["type"].ToText());
    size_t number = seen[type]++;
    for (const engine::Component* const component : made.GetComponents()) {
      if (&component->GetType() != type || number-- > 0) continue;
      const std::string at = Format("{0}/components/{1}", place, i);
      places_[component] = {&file, at};
      LookAt(components[i]["fields"], *component, at + "/fields", file);
      break;
    }
  }
  const Json& children = object["children"];
  for (size_t i = 0; children.IsArray() && i < children.Elements().Size(); ++i)
    LookAt(children[i], made.GetTransform().GetChild(i).GetSceneObject(),
           Format("{0}/children/{1}", place, i), file);
}

void ContentCheck::LookAt(const Json& fields, const engine::Object& made, const std::string& place,
                          const CheckedFile& file) {
  if (!fields.IsObject()) return;
  NoNames names;
  const engine::Type& type = made.GetType();
  for (const engine::Field& field : type.GetAllFields()) {
    const Json* const written = fields.Members().Find(field.name);
    if (!written) continue;
    const void* const start = const_cast<engine::Object&>(made).GetStart();
    Compare(*written, field.codec->write(field.In(const_cast<void*>(start)), names), place + "/" + field.name,
            file);
  }
}

void ContentCheck::Compare(const Json& written, const Json& known, const std::string& place,
                           const CheckedFile& file) {
  if (written.IsArray() && known.IsArray()) {
    for (size_t i = 0; i < std::min(written.Elements().Size(), known.Elements().Size()); ++i)
      Compare(written[i], known[i], Format("{0}/{1}", place, i), file);
  } else if (written.IsObject() && known.IsObject()) {
    for (const auto& [key, value] : written.Members()) {
      const std::string at = place + "/" + key;
      if (const Json* const member = known.Members().Find(key)) {
        Compare(value, *member, at, file);
      } else {
        std::vector<std::string> keys;
        for (const auto& [name, ignored] : known.Members()) keys.push_back(name);
        Complain(file, at, Format("unknown field \"{0}\"{1}", key, engine::TellNames(key, keys)));
      }
    }
  } else if (written.IsNumber() && known.Kind() == engine::JsonKind::Integer) {
    const double number = written.ToDouble();
    if (number == std::floor(number)) return;
    Complain(file, place,
             Format("\"{0}\" takes a whole number, not {1}. Lengths, times and speeds are stored x "
                    "10000: there {2} stands for it",
                    place.substr(place.rfind('/') + 1), written.Write(), std::llround(number * 10000)));
  }
}

}  // namespace packer

// JSON files that people read and edit: templates and scenes, which hold trees of objects, and records, which
// hold the fields of one registered class.
//
//   {"name": "Goblin", "tag": "Monster", "layer": "Monster", "position": [0, 1, 0],
//    "components": [{"type": "Vantorel.Monster", "fields": {"head": "Body/Head", "blood": {"asset":
//    "Blood"}}}], "children": [{"name": "Body", "active": false, "children": [{"name": "Head"}]}]}
//
// What has its default value is left out. A text in a reference is a path from the root, "." for the root
// itself; it means the object there or its first component of the field's type. {"object": [0, 2],
// "component": 3} says the same by child indices and by the component's place, for what no path tells apart.
// {"asset": "Blood"} is other content. A scene is {"settings": {...}, "objects": [...]}; there paths begin
// with a root's name.
#pragma once

#include <stdexcept>

#include "engine/World.h"

namespace engine {

// A fault in an object file; the text names the file, the line and the path inside the tree.
class FileError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Other content that a file refers to by name.
class Assets {
 public:
  virtual ~Assets() = default;
  // The content called `name`; null when there is none. When `wanted` is a component type: that component on
  // the root of the template `name`.
  virtual Object* Find(std::string_view name, const Type& wanted) = 0;
  // The name of `asset`; empty when it has none.
  virtual std::string NameOf(const Object& asset) const = 0;
  // Line of the value at the JSON path `place`, for messages. Override it when `text` was generated from
  // files that people edit.
  virtual size_t FindLine(std::string_view text, std::string_view place) const;
};

// A fault in the file throws FileError; a missing asset is logged and leaves the reference empty, an unknown
// field is logged. `made` gets the template before its references are followed, so that files may refer to
// each other in a ring.
SceneObject& ReadTemplate(std::string_view text, std::string_view file, Assets& assets,
                          const std::function<void(SceneObject&)>& made = {});
// The text from which ReadTemplate makes the same tree. Throws FileError when the tree refers to something
// outside it that has no name.
std::string WriteTemplate(const SceneObject& root, const Assets& assets);

// Adds a scene beside those that are loaded. All its objects are there before the first created callback, and
// all are created before the first is enabled.
Scene& ReadScene(std::string name, std::string_view text, std::string_view file, Assets& assets);
std::string WriteScene(const Scene& scene, const Assets& assets);

// Reads an object of a registered class that isn't a component:
// {"type": "Vantorel.ResourceConfig", "fields": {...}}
std::unique_ptr<Object> ReadRecord(std::string_view text, std::string_view file, Assets& assets,
                                   const std::function<void(Object&)>& made = {});
std::string WriteRecord(const Object& record, const Assets& assets);

}  // namespace engine

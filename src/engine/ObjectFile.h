// JSON files that people read and edit: templates and scenes, which hold trees of objects, and records, which
// hold the fields of one registered class.
//
//   {"name": "Goblin", "tag": "Monster", "layer": "Monster", "position": [0, 1, 0],
//    "components": [{"type": "Vantorel.Monster", "fields": {"head": "Body/Head", "blood": {"asset":
//    "Blood"}}}], "children": [{"name": "Body", "active": false, "children": [{"name": "Head"}]}]}
//
// Members with their default value are left out. References have three forms:
//   - a path from the root, "." for the root itself: the object there, or its first component of the field's
//     type. In a scene the path begins with the name of a root.
//   - {"object": [0, 2], "component": 3}, child indices and the component's index: for objects and components
//     that share their path with others
//   - {"asset": "Blood"}: other content
// A scene is {"settings": {...}, "objects": [...]}.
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
  // Line of the value at the JSON path `place`, for messages. Override it when `text` was generated from
  // files that people edit.
  virtual size_t FindLine(std::string_view text, std::string_view place) const;
};

// Throws FileError for a fault in the file. A missing asset is logged and its reference stays empty; an
// unknown field is only logged. `made` is called with the template before its references are followed, so
// that two files may refer to each other.
SceneObject& ReadTemplate(std::string_view text, std::string_view file, Assets& assets,
                          const std::function<void(SceneObject&)>& made = {});

// Adds a scene to those that are loaded. All its objects exist before the first created callback runs, and
// all created callbacks run before the first enabled one.
Scene& ReadScene(std::string name, std::string_view text, std::string_view file, Assets& assets);

// Reads an object of a registered class that isn't a component:
// {"type": "Vantorel.ResourceConfig", "fields": {...}}
std::unique_ptr<Object> ReadRecord(std::string_view text, std::string_view file, Assets& assets,
                                   const std::function<void(Object&)>& made = {});

}  // namespace engine

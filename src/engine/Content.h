// Loads the game's content by name. Templates, texts and records are read once and kept; scenes are read at
// each load.
#pragma once

#include <map>
#include <optional>

#include "engine/ObjectFile.h"
#include "engine/TextAsset.h"

namespace engine {

enum class ContentKind { Template, Text, Record, Scene };

// Reads the files of the content.
class ContentSource {
 public:
  virtual ~ContentSource() = default;
  // None when there is no such file.
  virtual std::optional<std::string> Read(std::string_view name, ContentKind kind) = 0;
};

// Main thread only. Missing or broken content is logged and returned as null; the next request tries again.
class Content final : public Assets {
 public:
  explicit Content(ContentSource& source) : source_(source) {}

  // A template exists until the world ends or somebody destroys it, a text or record as long as this Content.
  // UnloadUnused may destroy both earlier.
  SceneObject* FindTemplate(std::string_view name);
  template <class T>
  T* Find(std::string_view name) {
    return static_cast<T*>(Find(name, TypeOf<T>()));
  }
  Object* Find(std::string_view name, const Type& wanted) override;

  // Adds the scene beside those that are loaded; World::UnloadScene takes it away.
  Scene* LoadScene(std::string_view name);

  // Destroys the loaded content that is no longer used: no handle outside the content leads to it, directly
  // or through other content.
  void UnloadUnused();
  size_t Size() const { return loaded_.size(); }

 private:
  using Key = std::pair<ContentKind, std::string>;
  // Returns the result of `use`, called with the file's text. Logs a missing or broken file and returns null.
  template <class F>
  auto Load(std::string_view name, ContentKind kind, F&& use) -> decltype(use(std::string_view()));

  ContentSource& source_;
  std::map<Key, Ref<Object>> loaded_;
  std::vector<std::unique_ptr<Object>> own_;
};

}  // namespace engine

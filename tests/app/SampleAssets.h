// Finds the sample's font and pictures by their names.
#pragma once

#include <map>

#include "engine/ObjectFile.h"
#include "engine/base/Files.h"
#include "engine/ui/Label.h"

namespace engine {

// `Find` fills a cache keyed by the name alone: the wanted type chooses the kind of file on the
// first request, and later requests for that name get the same object whatever they ask for.
class SampleAssets final : public Assets {
 public:
  Object* Find(std::string_view name, const Type& wanted) override {
    auto& made = made_[std::string(name)];
    if (made) return made.get();
    const std::string path = "sample/Resources/" + std::string(name);
    if (wanted.Is(TypeOf<Texture>())) {
      made = wanted.Create();
      auto& texture = static_cast<Texture&>(*made);
      texture.width = texture.height = 64;
      texture.image = Keep(path + ".png");
    } else if (wanted.Is(TypeOf<Font>())) {
      made = wanted.Create();
      static_cast<Font&>(*made).file = Keep(path + ".ttf");
    } else {
      // Receives `*this`, so that names inside the record can be found here too.
      auto record = ReadRecord(ReadFile(path + ".json"), path, *this);
      made_[std::string(name)] = std::move(record);
    }
    return made_[std::string(name)].get();
  }

 private:
  // Returns a pointer that `files_` owns. Growing the vector moves the unique_ptrs but not the
  // assets, so earlier pointers stay valid.
  TextAsset* Keep(const std::string& path) {
    return files_.emplace_back(std::make_unique<TextAsset>(path, ReadFile(path))).get();
  }
  std::vector<std::unique_ptr<TextAsset>> files_;
  std::map<std::string, std::unique_ptr<Object>> made_;
};

}  // namespace engine

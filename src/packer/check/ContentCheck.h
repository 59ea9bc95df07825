// Reads templates, scenes and records with the types that the program has registered, as the game will, and
// tells what is wrong in the files that people wrote.
#pragma once

#include <map>
#include <set>

#include "engine/Content.h"
#include "engine/World.h"

namespace packer {

struct CheckedFile {
  std::string name;
  engine::ContentKind kind = engine::ContentKind::Text;
  std::string path;     // for people
  std::string written;  // by people; empty for what was made of another tool's file
  std::string packed;   // what the client reads
};

// Names what is wrong with a part of what is looked over.
using Tell = std::function<void(const engine::Component& part, std::string_view what)>;
// Hears of each template, and of each whole scene as one object.
using LookOver = std::function<void(const engine::SceneObject& root, const Tell& tell)>;

class ContentCheck final : public engine::Assets {
 public:
  explicit ContentCheck(std::vector<CheckedFile> files);

  // All that is wrong, with file and line.
  std::vector<std::string> Run(const LookOver& lookOver);
  void ForEachObject(const std::function<void(const engine::SceneObject& root)>& visit) const;
  // The same for one part of something that was read.
  std::string Describe(const engine::Component& part, std::string_view what) const;

  engine::Object* Find(std::string_view name, const engine::Type& wanted) override;
  std::string NameOf(const engine::Object&) const override { return {}; }
  size_t FindLine(std::string_view text, std::string_view place) const override;

 private:
  struct Place {
    const CheckedFile* file;
    std::string json;
  };
  using Key = std::pair<engine::ContentKind, std::string>;
  engine::Object* Read(const CheckedFile& file);
  void LookAt(const engine::Json& object, const engine::SceneObject& made, const std::string& place,
              const CheckedFile& file);
  void LookAt(const engine::Json& fields, const engine::Object& made, const std::string& place,
              const CheckedFile& file);
  void Compare(const engine::Json& written, const engine::Json& known, const std::string& place,
               const CheckedFile& file);
  static size_t FindLineIn(const CheckedFile& file, std::string_view place);
  void Complain(const CheckedFile& file, const std::string& place, std::string_view what);
  void Complain(std::string error);

  std::vector<CheckedFile> files_;
  std::map<Key, const CheckedFile*> byName_;
  std::map<const CheckedFile*, engine::Ref<engine::Object>> read_;
  std::vector<std::unique_ptr<engine::Object>> records_;
  std::set<std::string> broken_;
  std::map<const engine::Component*, Place> places_;
  const CheckedFile* reading_ = nullptr;
  std::vector<std::string> errors_;
  engine::World world_;  // ends first, with all objects
};

}  // namespace packer

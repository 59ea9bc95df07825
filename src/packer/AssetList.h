// Makes assets out of the files of a content folder. Converts models, pictures, fonts and sounds, and inserts
// models into the objects that refer to them.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "packer/Asset.h"
#include "packer/SourceFolder.h"

namespace packer {

class AssetList {
 public:
  // Reports files with errors and skips them.
  explicit AssetList(const SourceFolder& source);

  const std::vector<Asset>& Get() const { return assets_; }
  // The paths of all events in the sound banks.
  std::vector<std::string> GetSoundEvents() const;

 private:
  struct ObjectFile {
    std::string name;
    const std::string& text;
  };
  void AddAsset(const std::string& file);
  bool IsPartOfModel(const std::string& file) const;
  std::vector<Asset> Import(Asset& asset) const;
  void ReadJson(Asset& asset) const;
  bool ReadObject(const engine::Json& object, const std::string& place, const engine::Json& indices,
                  const ObjectFile& file) const;
  const Asset& FindModel(const std::string& name, const std::string& place, const ObjectFile& file) const;
  void MakeSoundBank(Asset& asset);
  void AddShaders();
  void AddSoundNames();

  const SourceFolder& source_;
  std::vector<Asset> assets_;
  engine::Json soundNames_ = engine::Json::Array();  // the events of each sound bank
};

}  // namespace packer

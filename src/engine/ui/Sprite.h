// A widget that shows a picture of an atlas, found by its name.
#pragma once

#include "engine/scene/assets/Atlas.h"
#include "engine/ui/Image.h"

namespace engine::ui {

class Sprite final : public Image {
 public:
  static void Describe(TypeBuilder<Sprite>& type);

  Atlas* GetAtlas() const { return atlas_.Get(); }
  void SetAtlas(Atlas* atlas) { Change(atlas_, Ref<Atlas>(atlas)); }
  const std::string& GetSpriteName() const { return sprite_; }
  void SetSpriteName(std::string name) { Change(sprite_, std::move(name)); }
  // The picture in the atlas; null when the atlas has none of that name.
  const Atlas::Sprite* GetEntry() const { return atlas_ ? atlas_->Find(sprite_) : nullptr; }

  Material* GetMaterial() const override;
  Texture* GetMainTexture() const override;
  Vector4 GetBorder() const override;

 protected:
  Source GetSource() const override;

 private:
  Ref<Atlas> atlas_;
  std::string sprite_;
};

}  // namespace engine::ui

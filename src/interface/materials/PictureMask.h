// Base of components that mask a picture. While enabled, the component draws its object's widget with another
// material. When disabled, it restores the old one.
#pragma once

#include "engine/ui/Picture.h"

namespace interface {

class PictureMask : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<PictureMask>& type);

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  PictureMask() = default;
  virtual const char* GetShaderName() const = 0;
  virtual void Prepare(engine::Material& material) = 0;         // called each time the mask is enabled
  virtual void UpdateMaterial(engine::Material& material) = 0;  // called each time the widget is drawn
  engine::Material* GetMaskMaterial() const { return colorMaskMaterial_.get(); }
  bool isGray_ = false;  // the widget's own shader draws the picture in grey

 private:
  void OnRender(engine::Material& drawn);

  std::unique_ptr<engine::Material> colorMaskMaterial_;
  engine::Ref<engine::ui::Picture> texure_;
  std::string uiTexShader_;
  bool renderHandled_ = false;
};

// Returns true for the shader that draws pictures in grey, false for the ordinary one, null for any other.
std::optional<bool> FindGrayness(const engine::Shader* shader);

}  // namespace interface

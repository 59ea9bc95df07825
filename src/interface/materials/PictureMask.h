// Base of the masks over a picture: draws its object's widget with another material while enabled, and
// restores the old one afterwards.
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
  bool isGray_ = false;  // whether the widget's own shader is the grey one

 private:
  void OnRender(engine::Material& drawn);

  std::unique_ptr<engine::Material> colorMaskMaterial_;
  engine::Ref<engine::ui::Picture> texure_;
  std::string uiTexShader_;
  bool renderHandled_ = false;
};

// True for the grey shader, false for the ordinary one, null for any other.
std::optional<bool> FindGrayness(const engine::Shader* shader);

}  // namespace interface

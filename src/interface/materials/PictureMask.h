// What the masks over a picture have in common: they draw the widget of their object with a material of their
// own while they are enabled, and give its own look back afterwards.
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
  virtual void Prepare(engine::Material& material) = 0;         // once for each showing
  virtual void UpdateMaterial(engine::Material& material) = 0;  // each time the widget is drawn
  engine::Material* GetMaskMaterial() const { return colorMaskMaterial_.get(); }
  bool isGray_ = false;  // as the widget was before

 private:
  void OnRender(engine::Material& drawn);

  std::unique_ptr<engine::Material> colorMaskMaterial_;
  engine::Ref<engine::ui::Picture> texure_;
  std::string uiTexShader_;
  bool renderHandled_ = false;
};

// Whether a widget's shader is the gray one; none where it is neither that nor the ordinary one.
std::optional<bool> IsGrayShader(const engine::Shader* shader);

}  // namespace interface

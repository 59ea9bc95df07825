/*
 * Builds an atlas with the texture and sprites of another one, but with a material of its own that
 * draws in grey.
 */
#include "interface/GrayAtlas.h"

#include "engine/scene/assets/Atlas.h"

namespace interface {

std::unique_ptr<engine::Object> MakeGrayAtlas(const std::string& name, engine::Object* atlas) {
  using engine::Atlas;
  std::unique_ptr<engine::Object> made = engine::TypeOf<Atlas>().Create();
  if (!atlas || !atlas->GetType().Is(engine::TypeOf<Atlas>())) return made;
  const auto& raw = static_cast<const Atlas&>(*atlas);
  auto& gray = static_cast<Atlas&>(*made);
  gray.name = name;
  gray.texture = raw.GetTexture();
  gray.sprites = raw.sprites;
  // Changing the shader of the shared material would turn the source grey too. ownMaterial holds
  // the copy, and material points to it.
  gray.ownMaterial = raw.material ? raw.material->Copy() : engine::Material::Make(nullptr);
  gray.ownMaterial->SetShader(engine::Shader::Find("Unlit/Transparent Colored Gray"));
  gray.material = gray.ownMaterial.get();
  return made;
}

}  // namespace interface

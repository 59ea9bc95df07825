/*
 * Checks that a sprite can be drawn with a given shader, then builds and fills the material for
 * it. Call `FindSprite` first: the other two methods use the atlas, its texture and the sprite's
 * entry without checking them again.
 */
#include "interface/hud/sprites/SpriteMaterial.h"

#include "engine/SceneObject.h"
#include "engine/base/Log.h"

namespace interface {

using engine::Log;
using engine::ui::Sprite;

Sprite* SpriteMaterial::FindSprite(const engine::Component& component, const std::string& shader) {
  const std::string& object = component.GetSceneObject().GetName();
  auto* const sprite = component.GetComponent<Sprite>();
  // The order matters, as each test relies on the ones before it; the atlas, for example, is asked
  // for only once the sprite is known to exist. The first failure is the one logged.
  if (!component.GetComponent<engine::ui::Widget>()) {
    Log::Error("[{0}] have no UIWidget", object);
  } else if (!sprite) {
    Log::Error("[{0}] have no sprite", object);
  } else if (!sprite->GetAtlas()) {
    Log::Error("[{0}] have no atlas", sprite->GetSpriteName());
  } else if (!sprite->GetEntry()) {
    Log::Error("[{0}] have no atlasSprite", sprite->GetSpriteName());
  } else if (!sprite->GetAtlas()->GetTexture()) {
    Log::Error("[{0}]'s Atlas have no mainTexture", sprite->GetSpriteName());
  } else if (!engine::Shader::Find(shader)) {
    Log::Error("[{0}]'s shader is missing", sprite->GetSpriteName());
  } else {
    return sprite;
  }
  return nullptr;
}

// The caller owns the result and must keep it alive while a sprite draws with it.
std::unique_ptr<engine::Material> SpriteMaterial::Make(const Sprite& sprite, const std::string& shader) {
  auto material = engine::Material::Make(engine::Shader::Find(shader));
  material->SetTexture("_MainTex", sprite.GetAtlas()->GetTexture());
  return material;
}

bool SpriteMaterial::WriteRectangle(const Sprite& sprite, engine::Material& material) {
  const engine::Atlas& atlas = *sprite.GetAtlas();
  const engine::Rect part = atlas.GetUv(sprite.GetEntry()->rect);
  // Nothing has been written yet when this fails.
  if (part.width <= 0 || part.height <= 0) return false;
  material.SetFloat("_WidthRate", part.width);
  material.SetFloat("_HeightRate", part.height);
  material.SetFloat("_XOffset", part.x);
  material.SetFloat("_YOffset", part.y);
  return true;
}

}  // namespace interface

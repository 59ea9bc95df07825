/*
 * Draws with a camera of its own, which is made on first use and stays disabled. `Render` copies
 * the other camera's settings, replaces those that must differ, and keeps the picture until the
 * next drawing or `Clear`. `Clear` also destroys the camera's object; a later `Render` makes a new
 * one.
 */
#include "view/screen/SelectiveCamera.h"

#include <algorithm>

#include "engine/World.h"

namespace battle {

engine::Camera& SelectiveCamera::GetCamera() {
  if (!camera_) {
    engine::SceneObject& object = engine::Service<engine::World>().CreateObject(name_);
    camera_ = &object.AddComponent<engine::Camera>();
    camera_->SetEnabled(false);  // only `Render` draws with it
  }
  return *camera_;
}

void SelectiveCamera::Render(engine::Graphics& graphics, const engine::Camera& like, int32_t divisor,
                             engine::LayerMask layers) {
  const engine::Shader* const shader = engine::Shader::Find(shader_);
  // Without the shader, the last picture and `isEmpty_` stay as they were.
  if (!shader) return;
  const engine::Rect area = like.GetPixelRect();
  const auto part = [&](float size) {
    return std::max(static_cast<int32_t>(size) / std::max(divisor, 1), 1);
  };
  // Give the old texture back before taking the new one, so that two are never held at once.
  picture_.reset();
  picture_.emplace(graphics, engine::Graphics::TargetFormat{part(area.width), part(area.height)});
  engine::Camera& camera = GetCamera();
  // Copy first: the lines below replace some of the copied settings.
  camera.CopyFrom(like);
  camera.GetTransform().SetPosition(like.GetTransform().GetPosition());
  camera.GetTransform().SetRotation(like.GetTransform().GetRotation());
  camera.settings.depthTextureMode = engine::Camera::DepthTextureMode::None;
  camera.settings.renderingPath = engine::Camera::RenderingPath::VertexLit;
  camera.settings.targetTexture = &**picture_;
  camera.settings.clearFlags = engine::Camera::ClearFlags::SolidColor;
  camera.settings.backgroundColor = {0, 0, 0, 0};
  camera.settings.rect = {0, 0, 1, 1};
  camera.settings.cullingMask = layers;
  // While the graphics system is still preparing, a drawing without objects doesn't count as
  // empty.
  isEmpty_ = !graphics.RenderWith(camera, *shader, "RenderType") && !graphics.IsPreparing();
}

void SelectiveCamera::Clear() {
  picture_.reset();
  if (camera_) engine::Service<engine::World>().Destroy(camera_->GetSceneObject());
  camera_ = nullptr;
}

}  // namespace battle

// Script functions for transforms, cameras and textures.
#include "core/SceneOperations.h"
#include "engine/ScriptedPose.h"
#include "engine/Service.h"
#include "engine/scene/rendering/Graphics.h"
#include "engine/ui/input/Pointers.h"
#include "interface/followers/Follower.h"
#include "interface/scripts/UILuaHelper.h"

namespace interface {

using engine::Graphics;
using engine::SceneObject;
using engine::Transform;
using engine::Vector3;
using scripts::On;

namespace {

// Resets position and rotation and takes the scale from `scaleMode`, which is the number of a
// core::AttachScaleMode value. Nothing happens if either transform is missing.
void AttachToParent(Transform* self, Transform* parent, int32_t scaleMode) {
  if (!self || !parent) return;
  const auto mode = static_cast<core::AttachScaleMode>(scaleMode);
  // Place the object first, as `CommonExtern::AttachToParent` does.
  PlaceByScript(*self, {.position = Vector3(),
                        .rotation = engine::Quaternion(),
                        .scale = CommonExtern::GetAttachedScale(*self, *parent, mode)});
  SetParentByScript(*self, parent, false);
}

// Uses the Follower that is already on the object, if there is one. That one may have been turned
// off by DisableFollower, so it has to be enabled again.
void AddFollower(Transform* self, Transform* target, Vector3 uiOffset) {
  if (!self) return;
  auto& follower = self->GetSceneObject().GetOrAddComponent<Follower>();
  follower.SetEnabled(true);
  // `uiOffset` is given along the object's own axes and is turned into world axes here. This
  // happens once per call: if the object is rotated later, the script must call again to get a
  // matching offset.
  follower.ResetTarget(target, self->GetLocalToWorld().Direction(uiOffset));
}

// Returns the camera of the pointer that is being handled now. The result is null if there is no
// such pointer or it has no camera, so scripts should expect null outside of input events.
Transform* GetUICameraTransform() {
  const auto* const pointer = engine::Service<engine::ui::Pointers>().GetCurrent();
  return pointer && pointer->camera ? &pointer->camera->GetTransform() : nullptr;
}

// The texture is a temporary one: the script has to give it back through ReleaseRenderTexture. A
// size that isn't positive gives null.
engine::RenderTexture* CreateRenderTexture(int32_t width, int32_t height, int32_t antiAliasing) {
  if (!Graphics::current || width <= 0 || height <= 0) return nullptr;
  // Raises the number of samples to at least 1: 0 becomes 1, while 4 stays 4.
  return &Graphics::current->TakeTemporary(
      {.width = width, .height = height, .depthBits = 16, .antiAliasing = std::max(antiAliasing, 1)});
}

}  // namespace

void UILuaHelper::DescribeTransforms(Builder& type) {
  // A missing object gives the zero vector, which a script can't tell from an object that is at
  // the origin.
  type.StaticMethod("GetUIObjectLocalPosition", [](SceneObject* uiObj) {
    return uiObj ? CommonExtern::GetLocalPositionByWorld(uiObj->GetTransform()) : Vector3();
  });
  type.StaticMethod("MatrixMultiplyVector",
                    [](engine::Matrix mat, Vector3 vec) { return mat.Direction(vec); });
  type.StaticMethod("SyncTransform", [](Transform* src, Transform* dest) {
    if (!src || !dest) return;
    // Position and rotation are taken in world space, but the scale is the local one of `src`,
    // without the scale of its parents. If the parents are scaled differently, the two objects may
    // differ in size.
    const engine::WorldPose pose = GetPoseForScripts(*src);
    PlaceByScript(*dest, {.inWorld = true,
                          .position = pose.toWorld.t,
                          .rotation = pose.rotation,
                          .scale = GetLocalPoseForScripts(*src).scale});
  });
  type.StaticMethod("SyncLayer", [](Transform* src, Transform* dest) {
    if (src && dest)
      CommonExtern::SetLayerIncludeChildren(dest->GetSceneObject(), src->GetSceneObject().GetLayer());
  });
  type.StaticMethods<&AttachToParent, &AddFollower>();
  // Turns the component off but leaves it on the object, where AddFollower finds it again.
  type.StaticMethod("DisableFollower", [](Transform* self) {
    if (auto* const follower = On<Follower>(self)) follower->SetEnabled(false);
  });
  type.StaticMethods<&GetUICameraTransform, &CreateRenderTexture>();
  type.StaticMethod("ReleaseRenderTexture", [](engine::RenderTexture* tex) {
    if (tex && Graphics::current) Graphics::current->ReleaseTemporary(*tex);
  });
}

}  // namespace interface

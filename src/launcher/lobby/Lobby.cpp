/*
 * Shows one point of the lobby at a time and puts the avatar there. EnablePoint activates the
 * wanted child of pointRoot, hides its siblings, looks up the camera again and returns the place
 * for an avatar; ShowAvatar builds on it. Other code reaches the lobby through `current`, which is
 * set on creation, when the default point is shown too.
 */
#include "launcher/lobby/Lobby.h"

#include "engine/SceneObject.h"
#include "engine/base/Log.h"

namespace launcher {

using engine::Log;
using engine::SceneObject;
using engine::Transform;

namespace {

const std::string kDefaultPoint = "Default";

}  // namespace

void Lobby::Describe(engine::TypeBuilder<Lobby>& type) {
  engine::Registry::Add<core::AttachScaleMode>();
  type.Base<Component>().Fields<&Lobby::pointRoot, &Lobby::avatarScaleMode>();
}

void Lobby::OnCreated() {
  current = this;
  EnablePoint(kDefaultPoint);
}

void Lobby::OnDestroyed() {
  // When scenes change, the next scene's lobby may have been created before this one is destroyed.
  if (current == this) current = nullptr;
}

// Visits all children even after a match, because the others must be hidden. An unknown name
// therefore hides every point, and of several points with the same name the last is returned.
Transform* Lobby::ShowOnly(const std::string& name) const {
  Transform* found = nullptr;
  if (!pointRoot) return found;
  for (Transform* const point : pointRoot->GetChildren()) {
    const bool wanted = point->GetSceneObject().GetName() == name;
    point->GetSceneObject().SetActive(wanted);
    if (wanted) found = point;
  }
  return found;
}

Transform* Lobby::EnablePoint(const std::string& name) {
  Transform* const point = ShowOnly(name);
  if (!point) {
    Log::Error("Cannot find lobby point with name: {0}", name);
    // The comparison ends the recursion: if "Default" itself is missing, the result is null.
    return name == kDefaultPoint ? nullptr : EnablePoint(kDefaultPoint);
  }
  // Has to follow ShowOnly, which decides which point is active.
  UseCamera();
  Transform* const place = point->Find("AvatarPos");
  if (!place) Log::Error("No 'AvatarPos' is found under point: {0}", name);
  return place;
}

void Lobby::UseCamera() {
  lobbyCam_ = GetSceneObject().GetComponentInChildren<engine::Camera>();
  // The controller turns the camera when the phone is tilted; not every program has it.
  const engine::Type* const controller = engine::Registry::Find("CameraGyroController");
  if (!lobbyCam_ || !controller) return;
  SceneObject& object = lobbyCam_->GetSceneObject();
  // Points are shown repeatedly, so a controller is added only to a camera without one.
  if (!object.GetComponent(*controller)) object.AddComponent(*controller);
}

void Lobby::ShowAvatar(SceneObject* avatar, const std::string& pointName) {
  if (!avatar) return Log::Error("No avatar to show");
  Transform* const place = EnablePoint(pointName);
  Transform& parent = place ? *place : GetTransform();
  CommonExtern::AttachToParent(avatar->GetTransform(), parent, avatarScaleMode);
  // The avatar takes over the layer of the object it now hangs from, whichever of the two that is.
  CommonExtern::SetLayerIncludeChildren(*avatar, parent.GetSceneObject().GetLayer());
}

Transform* Lobby::GetCameraRoot() const {
  return lobbyCam_ ? &lobbyCam_->GetTransform() : nullptr;
}

}  // namespace launcher

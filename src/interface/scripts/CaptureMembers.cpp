// Script functions that take screenshots, find the player whom a finger touches, and tell facts about the
// device.
#include <random>

#include "battle/data/GameLayer.h"
#include "battle/fighters/Player.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/scene/rendering/Graphics.h"
#include "engine/ui/input/Pointers.h"
#include "interface/scripts/UILuaHelper.h"
#include "launcher/GameManager.h"
#include "launcher/HostServices.h"
#include "view/camera/GameMainCamera.h"

namespace interface {

using engine::Camera;
using engine::Graphics;
using engine::SceneObject;
using engine::Transform;
using scripts::Action;

namespace {

// Renders the camera once into a temporary texture and encodes that as JPEG. An empty string means
// that nothing was drawn: there was no camera or no graphics, or a side was zero or negative.
std::string TakePicture(Camera* camera, int32_t imgWidth, int32_t imgHeight, bool saveToFile) {
  if (!camera || !Graphics::current || imgWidth <= 0 || imgHeight <= 0) return {};
  engine::RenderTexture& target =
      Graphics::current->TakeTemporary({.width = imgWidth, .height = imgHeight, .depthBits = 24});
  // Restore the camera's render target afterwards: the camera may be drawing a preview into a texture.
  const auto before = std::exchange(camera->settings.targetTexture, engine::Ref(&target));
  // The order of the next steps matters. The JPEG has to be made while the texture is still ours,
  // and the camera must have its old target back before the texture is released, or it would go on
  // pointing to a texture that others may take.
  Graphics::current->Render(*camera);
  const std::string bytes = Graphics::current->MakeJpeg(target, camera->GetPixelRect());
  camera->settings.targetTexture = before;
  Graphics::current->ReleaseTemporary(target);
  // The path that the save returns is dropped here, since callers of this function want the bytes.
  if (saveToFile) UILuaHelper::SaveScreenShotFile(bytes);
  return bytes;
}

// Takes a picture that is `imgWidth` pixels wide. Its height follows from the camera's aspect ratio.
std::string TakePictureOfWidth(Camera* camera, int32_t imgWidth, bool saveToFile) {
  if (!camera) return {};
  const engine::Rect pixels = camera->GetPixelRect();
  const auto width = static_cast<int32_t>(pixels.width), height = static_cast<int32_t>(pixels.height);
  // Multiplies before it divides, in 64 bits, so that the product can't overflow. A camera of 1920
  // x 1080 and an `imgWidth` of 640 give 640 * 1080 / 1920 = 360. A camera without width gives
  // height 0, which TakePicture refuses with an empty string.
  const int64_t imgHeight = width > 0 ? int64_t{imgWidth} * height / width : 0;
  return TakePicture(camera, imgWidth, static_cast<int32_t>(imgHeight), saveToFile);
}

// Sends a ray from the pointer's place on the screen into the scene and returns the Lua table of
// the player that it hits. Without a camera, a hit or a Player component on the collider, the
// script gets a default table.
engine::ScriptTable PickPlayer() {
  const Camera* const camera = battle::GameMainCamera::Instance->camera();
  if (!camera) return {};
  const auto touch = engine::Service<engine::ui::Pointers>().GetPosition();
  using Layer = battle::GameLayer;
  // The mask joins the layer of the own player with that of the other players, so either can be
  // picked.
  const engine::LayerMask players{Layer::MB(Layer::ID::Player()) | Layer::MB(Layer::ID::SelfPlayer())};
  const auto hit =
      engine::Physics::Raycast(camera->ScreenPointToRay(touch), UILuaHelper::PickingRayLength, players);
  const auto* const player = hit && hit->collider ? hit->collider->GetComponent<battle::Player>() : nullptr;
  return player ? player->playerData.luaData : engine::ScriptTable();
}

// Asks for the state in the hierarchy, so a hidden parent of the interface object also gives
// false.
bool IsGUIVisible() {
  const auto* const game = Vantorel::GameManager::Instance.Get();
  return game && game->GUIObj && game->GUIObj->IsActiveInHierarchy();
}

// Returns 0 if the application that runs the game doesn't know the level.
float GetBatteryLevel() {
  const std::string level = launcher::HostServices::current->CallSDK("getBatteryLevel", "");
  try {
    // Text that isn't a number ends in the handler below, so the script gets 0 instead of an
    // exception.
    return engine::ParseFloat(level);
  } catch (const engine::ConversionError&) {
    return 0;
  }
}

// Builds 32 lowercase hexadecimal digits without dashes. Each digit comes from its own random
// number: a remainder of 10, for example, gives "a".
std::string GenerateGuid() {
  std::random_device random;
  std::string guid;
  while (guid.size() < 32) guid += "0123456789abcdef"[random() % 16];
  return guid;
}

}  // namespace

// The file name is fixed, so successive screenshots share one path. A caller that wants to keep a
// picture must copy it before the next one is saved.
std::string UILuaHelper::SaveScreenShotFile(const std::string& bytes) {
  const std::string path = (engine::Service<engine::Folders>().persistentData / "ScreenShot.jpg").string();
  engine::WriteFile(path, bytes);
  engine::Log::Info("New screenshot: {0}, size : {1} bytes", path, bytes.size());
  return path;
}

void UILuaHelper::DescribeCapture(Builder& type) {
  type.StaticMethod("BuildScreenShotImageBytes", [](Camera* camera, int32_t imgWidth, bool saveToFile) {
    return engine::TextOrNone(TakePictureOfWidth(camera, imgWidth, saveToFile));
  });
  // Has the same name as the function above but takes the height as well, so the picture needn't
  // keep the camera's aspect ratio.
  type.StaticMethod("BuildScreenShotImageBytes",
                    [](Camera* camera, int32_t imgWidth, int32_t imgHeight, bool saveToFile) {
                      return engine::TextOrNone(TakePicture(camera, imgWidth, imgHeight, saveToFile));
                    });
  type.StaticMethod("BuildScreenShotImagePath", [](Camera* camera, int32_t imgWidth) {
    const std::string bytes = TakePictureOfWidth(camera, imgWidth, false);
    // A failed picture is not saved, so it doesn't touch the file of an earlier one.
    // TakePictureOfWidth gets false above because the saving happens here, where the path is
    // needed.
    return engine::TextOrNone(bytes.empty() ? bytes : SaveScreenShotFile(bytes));
  });
  type.StaticMethods<&PickPlayer, &IsGUIVisible, &GetBatteryLevel, &GenerateGuid>();
  // These functions do nothing. Only older versions of the scripts call them.
  type.StaticMethod("RestartSimpleTimer", [](SceneObject*, float, Action) {});
  type.StaticMethod("PlayRollingMessage", [](Transform*, std::string, Action) {});
  type.StaticMethod("ResetAllProfilers", [] {}).StaticMethod("DumpProfilersAndReset", [] {});
}

}  // namespace interface

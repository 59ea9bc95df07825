/*
 * Puts a sprite larger than the screen under its own object and turns clicks on it into the
 * closing of a panel. `OnCreated` settles which kind of panel this is; tint, sounds and the way of
 * closing depend on that. A click leads through `OnMaskClicked` to `Close`, which scripts can also
 * call directly, and the closing sound waits until `OnDisabled`. The masks share one count of
 * those shown with `colorEnabled`, which drives the darkening of the scene.
 */
#include "interface/masks/UICloseMask.h"

#include "VTPackSystem/ResourceManager.h"
#include "core/UtilExTools.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/ui/Root.h"
#include "engine/ui/input/EventListener.h"
#include "engine/ui/input/FlatBoxCollider.h"
#include "engine/ui/input/PointerCamera.h"
#include "interface/settings/UIGlobalSettings.h"
#include "interface/toolkit/AssetAs.h"
#include "interface/toolkit/UIUtils.h"
#include "script_slots/LuaFunctionHelper.h"
#include "view/scene/ShaderController.h"
#include "view/sound/SoundManager.h"

namespace interface {

using engine::SceneObject;
using engine::ui::PointerCamera;
using engine::ui::Sprite;

namespace {

// Reads one option of the mask. Without global settings the result is the default value of `T`, so
// a mask can still be made.
template <class T>
T SettingOf(T UIOptions::CloseMask::*field) {
  const auto* const settings = UIGlobalSettings::Instance.Get();
  return settings ? settings->uiOptions.closeMask.*field : T();
}

// Adds a collider, so that the mask can be touched. Its type depends on how the mask's camera looks for
// touched objects.
void AddMaskCollider(SceneObject& mask) {
  const engine::Camera* const seenBy = UIUtils::GetCamera(mask);
  const auto* const touched = seenBy ? seenBy->GetComponent<PointerCamera>() : nullptr;
  using enum PointerCamera::EventMode;
  if (touched && (touched->eventMode == FlatWorld || touched->eventMode == FlatInterface)) {
    mask.AddComponent<engine::ui::FlatBoxCollider>();
  } else {
    mask.AddComponent<engine::BoxCollider>();
  }
}

}  // namespace

void UICloseMask::Describe(engine::TypeBuilder<UICloseMask>& type) {
  using Self = UICloseMask;
  engine::Registry::Add<UIType>();
  type.Base<Component>()
      .Fields<&Self::depth, &Self::closeTarget, &Self::closeOnButton, &Self::closeOnClick,
              &Self::soundEnabled, &Self::colorEnabled, &Self::validationDelay>()
      .Properties<&Self::depth, &Self::closeTarget, &Self::closeOnButton, &Self::closeOnClick,
                  &Self::soundEnabled, &Self::colorEnabled, &Self::validationDelay, &Self::onClose,
                  &Self::uiType, &Self::uiName>()
      .Methods<&Self::Close>();
}

// ---- Creation

void UICloseMask::OnCreated() {
  // Keep this order: the name comes from `closeTarget`, and `MakeMask` needs the type for the
  // colour.
  uiType_ = GetComponent<engine::ui::Root>() ? UIType::UI : UIType::SecondaryUI;
  if (!closeTarget) closeTarget = &GetSceneObject();
  uiName_ = UtilEx::RemoveClonePostfix(closeTarget->GetName());
  MakeMask();
}

void UICloseMask::MakeMask() {
  SceneObject& object =
      engine::Service<engine::World>().CreateObject(SettingOf(&UIOptions::CloseMask::name), &GetTransform());
  object.SetLayer(GetSceneObject().GetLayer());
  auto& mask = object.AddComponent<Sprite>();
  AddMaskCollider(object);
  const engine::Vector2Int screen = engine::Service<engine::Screen>().resolution;
  mask.autoResizeBoxCollider = true;
  mask.touchableWhenInvisible = true;
  mask.SetDepth(depth);
  mask.SetColor(GetMaskColor());
  mask.SetSize(screen.x * 2, screen.y * 2);
  mask.ResizeCollider();
  if (const std::string atlas = SettingOf(&UIOptions::CloseMask::atlas); !atlas.empty()) {
    // The atlas may arrive after the mask is gone, so the callback holds a `Ref` and checks it.
    const VTPackSystem::ObjectLoaded loaded = [sprite = engine::Ref(&mask)](engine::Object* asset) {
      if (!sprite || !asset) return;
      sprite->SetAtlas(AssetAs<engine::Atlas>(asset));
      sprite->SetSpriteName(SettingOf(&UIOptions::CloseMask::sprite));
    };
    loadedRes_ = VTPackSystem::ResourceManager::Instance->LoadAtlas(atlas, loaded);
  }
  // If this is off, the mask keeps its collider but gets no click handler.
  if (closeOnClick) ListenTo(object);
  if (closeOnButton) ListenTo(*closeOnButton);
}

engine::Color UICloseMask::GetMaskColor() const {
  if (colorEnabled && uiType_ == UIType::UI) return SettingOf(&UIOptions::CloseMask::colorForUI);
  if (colorEnabled && uiType_ == UIType::SecondaryUI)
    return SettingOf(&UIOptions::CloseMask::colorForSecondaryUI);
  return SettingOf(&UIOptions::CloseMask::defaultColor);
}

// ---- Shown and hidden

void UICloseMask::OnStarted() {
  // At the first showing `OnEnabled` runs before this and stays silent, so the sound is played
  // here. Later showings play it in `OnEnabled`, which makes one sound per showing.
  started_ = true;
  PlayOpenSound();
}

void UICloseMask::OnEnabled() {
  if (started_) PlayOpenSound();
  closeByClick_ = false;
  // Measure the delay in real time: the game may be paused.
  validationTime_ = engine::Service<engine::World>().GetTime().realNow + static_cast<double>(validationDelay);
  // Remember whether this mask was counted: `colorEnabled` may change while the mask is shown, and
  // `OnDisabled` must take back exactly what was added.
  counted_ = colorEnabled;
  if (counted_) Count(1);
}

void UICloseMask::OnDisabled() {
  const auto* const settings = UIGlobalSettings::Instance.Get();
  // Without a click on the mask or its button, the panel closes silently.
  if (closeByClick_ && settings)
    PlaySound(settings->soundOptions.closeMask.closeUI, settings->soundOptions.closeMask.closeSecondaryUI);
  if (std::exchange(counted_, false)) Count(-1);
}

void UICloseMask::OnDestroyed() {
  closeTarget = nullptr;
  closeOnButton = nullptr;
}

void UICloseMask::Count(int32_t change) {
  // With two masks shown the count is 2. Hiding one leaves 1 and the scene stays dark; hiding the
  // other gives 0 and ends the darkening.
  enabledTimes_ += change;
  if (enabledTimes_ < 0) engine::Log::Error("Mismatched enable/disable call of UICloseMask");
  battle::ShaderController::SetLowerBright(enabledTimes_ > 0);
}

// ---- Closing

void UICloseMask::ListenTo(SceneObject& clicked) {
  engine::ui::EventListener::Of(clicked).onClick = {this, &UICloseMask::OnMaskClicked};
}

void UICloseMask::OnMaskClicked(SceneObject*) {
  // Set the flag before the call, as `Close` may hide this object at once, and `OnDisabled` then
  // reads the flag.
  closeByClick_ = true;
  Close();
}

void UICloseMask::Close() {
  // The delay also holds for calls from scripts and for `onClose`. A mask shown at 100 with a
  // delay of 0.5 ignores calls before 100.5.
  if (engine::Service<engine::World>().GetTime().realNow < validationTime_) return;
  // Call a copy, since the handler may change `onClose` while it runs.
  if (const auto close = onClose) return close();
  // A panel of type `UI` is closed by scripts, which get its name; a secondary one is only hidden
  // and can be shown again.
  if (uiType_ == UIType::UI) {
    if (script_slots::LuaFunctionHelper::CloseUI) script_slots::LuaFunctionHelper::CloseUI(uiName_);
  } else if (closeTarget && closeTarget->IsActiveSelf()) {
    closeTarget->SetActive(false);
  }
}

// ---- Sounds

void UICloseMask::PlaySound(const battle::AudioEventClip& forUI,
                            const battle::AudioEventClip& forSecondaryUI) const {
  if (!soundEnabled || uiType_ == UIType::None || !battle::SoundManager::Instance) return;
  const battle::AudioEventClip& clip = uiType_ == UIType::UI ? forUI : forSecondaryUI;
  if (!clip.isValid()) return;
  if (battle::SoundManager::IsDebug())
    engine::Log::Info("[Audio] CloseMask is playing sound: {0}", clip.eventName);
  battle::SoundManager::Instance->PlayUISound(clip, 1);
}

void UICloseMask::PlayOpenSound() const {
  const auto* const settings = UIGlobalSettings::Instance.Get();
  if (settings)
    PlaySound(settings->soundOptions.closeMask.openUI, settings->soundOptions.closeMask.openSecondaryUI);
}

}  // namespace interface

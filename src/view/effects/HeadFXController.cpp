/*
 * Keeps a row of effects on a pivot over the character. Play takes a slot, numbers it and asks the
 * EffectPlayer for the effect, whose handle may arrive later through the callback. Stop frees the
 * slot, and both rearrange the row. OnFrame turns the pivot, and so the whole row, to the camera.
 */
#include "view/effects/HeadFXController.h"

#include <algorithm>

#include "battle/data/GameGlobalSettings.h"
#include "collision/ColliderLookup.h"
#include "engine/World.h"
#include "view/camera/GameMainCamera.h"

namespace battle {

void HeadFXController::OnCreated() {
  // Without settings, the pivot gets height 0 and the effects share one point, as `fxSpace_` stays
  // 0.
  float height = 0;
  if (const auto* const settings = GameGlobalSettings::Instance.Get()) {
    height = settings->characterOptions.headFXArgs.heightOffset;
    fxSpace_ = settings->characterOptions.headFXArgs.fxSpace;
  }
  root_ = &UtilEx::GetFloatingPivot(GetTransform(), "HeadFXPivot", height);
}

void HeadFXController::OnFrame() {
  const engine::Camera* const camera = GameMainCamera::Instance->camera();
  if (camera && root_) root_->LookAt(camera->GetTransform().GetPosition());
}

HeadFXController::Slot& HeadFXController::TakeSlot() {
  // A free slot is reused with its object, so the list grows only when all slots are playing.
  const auto idle = std::ranges::find_if(slots_, [](const Slot& slot) { return !slot.fx.isPlaying; });
  Slot& slot = idle != slots_.end() ? *idle : slots_.emplace_back();
  if (!slot.slotGo) slot.slotGo = &engine::Service<engine::World>().CreateObject("Slot", root_.Get());
  slot.slotIndex = nextSlotIndex_++;
  return slot;
}

void HeadFXController::Play(const std::string& effectName) {
  if (effectName.empty()) return;
  Slot& slot = TakeSlot();
  slot.fx = {};
  slot.fx.stateFXName = effectName;
  slot.fx.isPlaying = true;
  // The number is copied for the callback, because a reference to the slot wouldn't survive growth
  // of `slots_`.
  const int32_t turn = slot.slotIndex;
  const BaseFX fx = slot.fx;
  engine::SceneObject& place = *slot.slotGo;
  SortSlots();
  if (!EffectPlayer::current) return;
  EffectPlayer::current->Play(fx, place, [self = engine::Ref(this), turn](const PlayedFX& played) {
    if (self) {
      // When the effect is loaded, find its slot by number: the slot may be showing another effect by now.
      const auto wanted = std::ranges::find(self->slots_, turn, &Slot::slotIndex);
      // Stop leaves the number in the slot, so the number alone would also match a slot that was
      // stopped during loading.
      if (wanted != self->slots_.end() && wanted->fx.isPlaying) {
        wanted->played = played;
        return;
      }
    }
    // The controller is gone, or the slot was stopped or reused. Nothing else holds this effect's
    // handle here, so end it now.
    if (EffectPlayer::current) EffectPlayer::current->Stop(played);
  });
}

void HeadFXController::Stop(const std::string& effectName) {
  const auto found = std::ranges::find_if(
      slots_, [&](const Slot& slot) { return slot.fx.isPlaying && slot.fx.stateFXName == effectName; });
  if (found == slots_.end()) return;
  // Clearing the record also covers an effect that is still loading: its handle is empty now, and
  // the callback will stop it.
  found->fx = {};
  const PlayedFX played = std::exchange(found->played, {});
  if (EffectPlayer::current) EffectPlayer::current->Stop(played);
  SortSlots();
}

// Arranges the effects in a row that is centred over the head. The oldest effect is at the right.
void HeadFXController::SortSlots() {
  std::vector<const Slot*> playing;
  for (const Slot& slot : slots_) {
    if (slot.fx.isPlaying && slot.slotGo) playing.push_back(&slot);
  }
  // Reused slots break the order of the list, so sort by number to get the order of starting.
  std::ranges::sort(playing, {}, &Slot::slotIndex);
  // Three effects give a middle of 1 and places of 1, 0 and -1 times the spacing; two give 0.5 and
  // -0.5.
  const float middle = static_cast<float>(playing.size()) * 0.5f - 0.5f;
  for (size_t i = 0; i < playing.size(); ++i) {
    playing[i]->slotGo->GetTransform().SetLocalPosition({(middle - static_cast<float>(i)) * fxSpace_, 0, 0});
  }
}

}  // namespace battle

/*
 * Keeps a hole in a dark cover over one control, passes on the touches in it and places a tip
 * nearby. `Setup` finds the parts, `Open` stores the references and draws once, and `OnFrame`
 * repeats the update so that the hole follows a moving control. The order within an update
 * matters, because later steps read fields that earlier ones set: sprite data, size of the
 * reference, edges of the hole, material. `status_` passes through Closing on its way to Closed if
 * a finger is still down, so that the control can hear the release.
 */
#include "interface/tutorial/TutorialMask.h"

#include "core/Messenger.h"
#include "core/MessengerEvents.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/ui/Root.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/input/EventListener.h"
#include "interface/heads/BarValues.h"
#include "interface/toolkit/UIUtils.h"
#include "interface/tutorial/GamePause.h"

namespace interface {

using engine::SceneObject;
using engine::Transform;
using engine::Vector3;
using engine::ui::Image;
using engine::ui::Picture;
using engine::ui::Sprite;
using engine::ui::Widget;

namespace {

template <class T>
T* PartOf(const Transform* part) {
  return part ? part->GetComponent<T>() : nullptr;
}

void ShowWidget(const engine::Component* part, bool shown) {
  if (part) part->GetSceneObject().SetActive(shown);
}

}  // namespace

void TutorialMaskTrigger::Describe(engine::TypeBuilder<TutorialMaskTrigger>& type) {
  using Self = TutorialMaskTrigger;
  type.Base<Component>().Properties<&Self::pressed>();
  type.Methods<&Self::OnPress>();
}

void TutorialMaskTrigger::OnPress(bool on) {
  pressed = on;
  if (!on) releaseFrame_ = engine::Service<engine::World>().GetTime().frame;
}

bool TutorialMaskTrigger::WasReleasedNow() const {
  // A new press in the same frame counts as pressed, not as released.
  return !pressed && releaseFrame_ == engine::Service<engine::World>().GetTime().frame;
}

void TutorialMask::Offset::Describe(engine::TypeBuilder<Offset>& type) {
  type.Fields<&Offset::left, &Offset::right, &Offset::top>().InertFields<&Offset::bottom>();
}

void TutorialMask::Describe(engine::TypeBuilder<TutorialMask>& type) {
  using Self = TutorialMask;
  engine::Registry::Add<MaskType>();
  type.Base<Component>().Fields<&Self::tipSpacing, &Self::offset>();
}

// ---- Parts

void TutorialMask::Setup() {
  panel_ = GetSceneObject().GetComponentInParent<engine::ui::Panel>(true);
  const Transform& root = GetTransform();
  const Transform *const block = root.Find("Block"), *const trigger = root.Find("Trigger"),
                         *const tip = root.Find("Tip");
  wiBlo_ = PartOf<Widget>(block);
  if (auto* const picture = PartOf<Picture>(block)) {
    // The hole's values are written into a copy owned by this mask, so other users of the original
    // material don't get a hole too.
    matBlo_ = picture->GetDrawnMaterial().Copy();
    matBlo_->name = picture->GetDrawnMaterial().name + "(Clone)";
    picture->SetMaterial(matBlo_.get());
  }
  wiTri_ = PartOf<Widget>(trigger);
  for (const auto& part : {wiBlo_, wiTri_})
    if (part) part->touchableWhenInvisible = true;
  if (trigger) triEvents_ = &trigger->GetSceneObject().GetOrAddComponent<UIForwardAllEvents>();
  // Forward touches to the control, but not that the mask is shown or hidden: the control itself stays
  // visible.
  if (triEvents_) triEvents_->tellsOfItself = false;
  triCom_ = PartOf<TutorialMaskTrigger>(trigger);
  labTip_ = PartOf<engine::ui::Label>(tip);
  const Transform* const box = tip ? tip->Find("Box") : nullptr;
  tipBox_ = PartOf<Sprite>(box);
  if (!tipBox_) tipBox_ = PartOf<Picture>(box);
  if (tipBox_ && !tipBox_->GetSceneObject().IsActiveSelf()) tipBox_->SetSize(0, 0);
}

// ---- Opening and closing

void TutorialMask::Open(Widget* reference, Widget* maskReference, const Opening& opening) {
  if (!reference || !wiBlo_ || !wiTri_) return;
  // The handler is replaced at each opening and holds its own copy of the id. It reads
  // `isOldTouch_` only when the click arrives, so a click left over from the previous mask sends
  // nothing.
  engine::ui::EventListener::Of(wiTri_->GetSceneObject()).onClick = {
      this, [this, id = opening.maskEventID](SceneObject*) {
        if (!isOldTouch_ && !id.empty()) core::Messenger::Broadcast(MessengerEvents::TUTORIAL_EVENT, id);
      }};
  hears_ = opening.fullScreenClick ? nullptr : &reference->GetSceneObject();
  const bool isSame = hears_ && triEvents_->target == hears_;
  // A finger that is still down belongs to the old mask unless both masks lead to the same
  // control. A finger lifted in this very frame counts as old in any case, since its click may
  // still follow.
  isOldTouch_ = triCom_ && (triCom_->pressed ? !isSame : triCom_->WasReleasedNow());
  // During an old touch the former target stays, so that it gets the release; `OnFrame` switches
  // to `hears_` afterwards.
  if (!isOldTouch_) triEvents_->target = hears_;
  opening_ = opening;
  status_ = Status::Started;
  // An earlier `Close` may still be waiting for the finger with the tip's alpha at 0.
  GiveTipBack();
  corner_ = MAX_CORNER;
  target_ = reference;
  wiRef_ = maskReference ? maskReference : reference;
  bcRef_ = wiRef_->GetComponent<engine::ui::FlatBoxCollider>();
  GetSceneObject().SetActive(true);
  ShowWidget(wiBlo_.Get(), true);
  // `ShapeHole` divides by the block's size, so the anchors must be up to date before the content
  // is.
  wiBlo_->UpdateAnchors();
  UpdateContent();
  // This comes after the object is activated, because an inactive mask doesn't pause.
  UpdatePause();
}

// Pauses the game only while a camera draws the mask. The player could not close an invisible one, so the
// pause would never end.
void TutorialMask::UpdatePause() {
  const bool isSeen = IsActiveAndEnabled() && engine::Camera::FindForLayer(GetSceneObject().GetLayer());
  if (!opening_.pause || !isSeen) {
    paused_.reset();
  } else if (!paused_) {
    paused_ = PauseGameTime();
  }
}

void TutorialMask::Close() {
  wiRef_ = nullptr;
  bcRef_ = nullptr;
  paused_.reset();
  // While the finger is down, only the block and the tip disappear. The object itself must stay
  // active, or the trigger would miss the release; `OnFrame` calls `End` after it.
  if (triCom_ && triCom_->pressed) {
    status_ = Status::Closing;
    ShowWidget(wiBlo_.Get(), false);
    HideTip();
  } else {
    End();
  }
}

void TutorialMask::HideTip() {
  // If the tip is already hidden, its alpha now is 0, and saving that would lose the value to
  // restore.
  if (!labTip_ || tipAlpha_) return;
  tipAlpha_ = labTip_->GetAlpha();
  labTip_->SetAlpha(0);
}

void TutorialMask::GiveTipBack() {
  const auto alpha = std::exchange(tipAlpha_, std::nullopt);
  if (alpha && labTip_) labTip_->SetAlpha(*alpha);
}

void TutorialMask::End() {
  // Set the status before deactivating the object: `OnDisabled` calls `End` if it finds Closing.
  status_ = Status::Closed;
  GetSceneObject().SetActive(false);
  GiveTipBack();
  isOldTouch_ = false;
  if (!triEvents_) return;
  // The mask may be hidden before its trigger, which is still pressed then.
  triEvents_->CancelPress();
  triEvents_->target = nullptr;
}

void TutorialMask::OnFrame() {
  if (status_ == Status::Closing && !(triCom_ && triCom_->pressed)) return End();
  if (status_ != Status::Started) return;
  // An old touch lasts through the whole frame of its release, so that its click still goes to the
  // former target.
  if (isOldTouch_ && !(triCom_ && (triCom_->pressed || triCom_->WasReleasedNow()))) {
    isOldTouch_ = false;
    triEvents_->target = hears_;
  }
  // With `disableWithTarget`, the visibility of `wiRef_` counts, which is the mask reference if
  // one was given.
  const bool isGone =
      !target_ || !wiRef_ || (opening_.disableWithTarget && !wiRef_->GetSceneObject().IsActiveInHierarchy());
  if (isGone) return Close();
  UpdatePause();
  UpdateContent();
}

void TutorialMask::OnDisabled() {
  // A mask that is merely hidden stays Started, and `OnFrame` takes up the pause again once it is
  // seen.
  paused_.reset();
  // Close the mask completely: it would otherwise wait for the finger's release, of which a hidden mask
  // doesn't learn.
  if (status_ == Status::Closing) End();
}

// ---- The hole

void TutorialMask::UpdateContent() {
  const Transform& from = labTip_ ? labTip_->GetTransform() : GetTransform();
  const Vector3 place = UIUtils::CalcPosAtSameCameraSpace(wiRef_->GetTransform(), from);
  const engine::Type& type = wiRef_->GetType();
  isSprite_ = type.Is(engine::TypeOf<Sprite>());
  if (type.Is(engine::TypeOf<Image>())) {
    const Image::Kind kind = static_cast<const Image&>(*wiRef_).GetKind();
    isSimpleOrFilledType_ = kind == Image::Kind::Simple || kind == Image::Kind::Filled;
  }
  // Without the sprite's data, the hole and the tip keep their last state.
  if (isSprite_ && !ReadSprite(static_cast<const Sprite&>(*wiRef_))) return;
  UpdateHole(place);
  UpdateTip(place);
}

bool TutorialMask::ReadSprite(const Sprite& sprite) {
  const engine::Atlas::Sprite* const entry = sprite.GetEntry();
  if (!entry) {
    engine::Log::Error("Mask sprite not be found，please check if it exists");
    return false;
  }
  const engine::Texture* const texture = sprite.GetAtlas()->GetTexture();
  if (!texture) {
    engine::Log::Error("Mask Atals not be found，please check if it exists");
    return false;
  }
  // For example, an entry of 128 x 64 at (256, 128) in a texture of 1024 x 512 gives `wr_` 0.125,
  // `offX_` 0.25 and `hr_` 0.125. The vertical offset is measured from the opposite side: 1 - 192
  // / 512 = 0.625.
  const auto width = static_cast<float>(texture->width), height = static_cast<float>(texture->height);
  wr_ = heads::GetFraction(entry->rect.width, width);
  offX_ = heads::GetFraction(entry->rect.x, width);
  hr_ = heads::GetFraction(entry->rect.height, height);
  offY_ = 1 - heads::GetFraction(entry->rect.y + entry->rect.height, height);
  return true;
}

void TutorialMask::UpdateHole(Vector3 place) {
  refWidth_ = bcRef_ ? engine::TruncateTo<int32_t>(std::floor(bcRef_->size.x)) : wiRef_->GetWidth();
  refHeight_ = bcRef_ ? engine::TruncateTo<int32_t>(std::floor(bcRef_->size.y)) : wiRef_->GetHeight();
  PlaceTrigger(place);
  ShapeHole(wiTri_->GetTransform().GetWorldToLocal().Direction(place));
  if (matBlo_) ShowHole();
  if (panel_) panel_->Refresh();
}

void TutorialMask::PlaceTrigger(Vector3 place) {
  // A full-screen trigger changes only where clicks are caught; the hole still gets its size from
  // `refWidth_` and `refHeight_`.
  if (!opening_.fullScreenClick) {
    wiTri_->GetTransform().SetPosition(place);
    return wiTri_->SetSize(refWidth_, refHeight_);
  }
  wiTri_->GetTransform().SetPosition({});
  if (const auto* const root = GetSceneObject().GetComponentInParent<engine::ui::Root>(true))
    wiTri_->SetSize(root->manualWidth, root->GetActiveHeight());
}

void TutorialMask::ShapeHole(Vector3 place) {
  const auto width = static_cast<float>(wiBlo_->GetWidth()), height = static_cast<float>(wiBlo_->GetHeight());
  const auto refWidth = static_cast<float>(refWidth_), refHeight = static_cast<float>(refHeight_);
  // A `place` of (0, 0) is the middle of the block. With a block of 1000 x 500, a place of (100,
  // -50) and a reference of 200 x 100, x is 600 and y is 200. The edges are then left 0.5, right
  // 0.7, top 0.3 and bottom 0.5, so `bottom_` holds the larger y.
  const float x = width / 2 + place.x, y = height / 2 + place.y;
  if (opening_.mt == MaskType::Circle) {
    left_ = heads::GetFraction(x, width);
    right_ = heads::GetFraction(y, height);
    // This replaces the atlas offset that `ReadSprite` may have stored. The longer side sets the
    // radius, as a fraction of the block's side in the same direction.
    offX_ =
        refWidth > refHeight ? heads::GetFraction(refWidth, width) : heads::GetFraction(refHeight, height);
    return;
  }
  left_ = heads::GetFraction(x - refWidth / 2, width);
  right_ = heads::GetFraction(x + refWidth / 2, width);
  bottom_ = heads::GetFraction(y + refHeight / 2, height);
  top_ = heads::GetFraction(y - refHeight / 2, height);
}

void TutorialMask::ShowHole() {
  engine::Material& material = *matBlo_;
  const bool isCircle = opening_.mt == MaskType::Circle;
  engine::Texture* const image = wiRef_->GetMainTexture();
  if (image) material.SetTexture("_ImageMask", image);
  material.SetFloat("_HaveImageMask", image ? 1 : 0);
  if (!isSimpleOrFilledType_) ShowBorders();
  material.SetFloat("_IsCircle", isCircle ? 1 : 0);
  material.SetFloat("_IsSimpleOrFilledType", isSimpleOrFilledType_ ? 1 : 0);
  material.SetFloat("_left", left_);
  material.SetFloat("_right", right_);
  material.SetFloat("_top", top_);
  material.SetFloat("_bottom", bottom_);
  material.SetFloat("_WidthRate", wr_);
  material.SetFloat("_HeightRate", hr_);
  // The first update passes 0.19. With a final radius of 0.155, the next ones pass 0.18, 0.17 and
  // 0.16; then the material keeps 0.16.
  if (isCircle) corner_ -= speed;
  if (!isCircle || corner_ > offX_) material.SetFloat("_XOffset", isCircle ? corner_ : offX_);
  material.SetFloat("_YOffset", offY_);
  material.SetFloat("_IsSprite", isSprite_ ? 1 : 0);
}

void TutorialMask::ShowBorders() {
  if (!wiRef_->GetType().Is(engine::TypeOf<Image>())) return;
  const auto& image = static_cast<const Image&>(*wiRef_);
  engine::Vector2 source{static_cast<float>(image.GetWidth()), static_cast<float>(image.GetHeight())};
  if (isSprite_) {
    // The entry can't be null here: `UpdateContent` stops earlier if `ReadSprite` finds none.
    const engine::Rect& rect = static_cast<const Sprite&>(image).GetEntry()->rect;
    source = {rect.width, rect.height};
  }
  // The widths of the image's borders at the left, bottom, right and top.
  const engine::Vector4 border = image.GetBorder();
  // The result is ordered left, right, top, bottom, unlike `border`. A left border of 10 in a
  // source 40 wide and a hole 200 wide gives the rates 0.25 and 0.05.
  const auto rates = [&](float width, float height) {
    return engine::Vector4{heads::GetFraction(border.x, width), heads::GetFraction(border.z, width),
                           heads::GetFraction(border.w, height), heads::GetFraction(border.y, height)};
  };
  matBlo_->SetVector("_BorderSourceRate", rates(source.x, source.y));
  matBlo_->SetVector("_BorderTargetRate",
                     rates(static_cast<float>(refWidth_), static_cast<float>(refHeight_)));
}

// ---- The tip

// Places the tip beside the hole, within the screen.
void TutorialMask::UpdateTip(Vector3 place) {
  if (!labTip_ || !labTip_->GetSceneObject().IsActiveSelf()) return;
  Transform& tip = labTip_->GetTransform();
  const auto half = [](int32_t length) { return static_cast<float>(length / 2); };
  const float high = half(wiRef_->GetHeight());
  const float labelWidth = half(labTip_->GetWidth()), labelHeight = half(labTip_->GetHeight());
  const Vector3 local = tip.GetWorldToLocal().Direction(place);
  const float limitX = half(wiBlo_->GetWidth()) - static_cast<float>(tipSpacing);
  const float limitY = half(wiBlo_->GetHeight()) - static_cast<float>(tipSpacing);

  float x = local.x + offset.right;
  if (local.x > 0) {
    // With a limit of 450, half a label of 100 and `offset.right` 20, a hole at 400 would put the
    // label's edge at 520, so x becomes 330. A hole at 300 leaves x at 320.
    if (x + labelWidth >= limitX) x = limitX - labelWidth - offset.right;
  } else {
    x = local.x - offset.right;
    // The mirrored case: a hole at -400 with `offset.left` 20 reaches -520, beyond -450, so x
    // becomes -330.
    if (local.x - labelWidth - offset.left <= -limitX) x = labelWidth - limitX + offset.left;
  }
  float y = local.y + high + offset.top;
  // The tip goes above the hole, so only the upper limit is tested.
  if (y + labelHeight >= limitY) y = limitY - labelHeight - high - offset.top;
  // A given target overrides the computed place, including its limits.
  if (opening_.tipTarget) {
    tip.SetPosition(opening_.tipTarget->GetPosition());
  } else {
    tip.SetLocalPosition({x, y, local.z});
  }
  if (panel_) panel_->Refresh();
}

}  // namespace interface

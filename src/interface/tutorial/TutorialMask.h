// Darkens the whole interface except for a hole over one control, and shows a tip beside the hole. Touches in
// the hole reach the control. The mask can also pause the game while it is shown.
#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/input/FlatBoxCollider.h"
#include "interface/widgets/UIForwardAllEvents.h"

namespace interface {

// Knows whether a finger is pressing the hole in the mask.
class TutorialMaskTrigger final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TutorialMaskTrigger>& type);
  bool pressed = false;
  // Returns whether the finger was lifted in this frame. The click that follows may not have been handled
  // yet.
  bool WasReleasedNow() const;
  // Clears `pressed`: a hidden object doesn't learn that the finger was lifted.
  void OnDisabled() override { pressed = false; }

 private:
  void OnPress(bool on);
  int64_t releaseFrame_ = -1;  // number of the frame in which the finger was lifted last
};

class TutorialMask final : public engine::Component {
 public:
  enum class MaskType : int32_t { Default, Circle };
  struct Offset {
    static void Describe(engine::TypeBuilder<Offset>& type);
    float left = 0, right = 0, top = 0, bottom = 0;
  };
  static void Describe(engine::TypeBuilder<TutorialMask>& type);

  // A round hole starts with this radius and shrinks by `speed` in each frame. Both are fractions of the
  // screen's size.
  static constexpr float MAX_CORNER = 0.2f;
  static constexpr float speed = 0.01f;

  // Set by designers.
  int32_t tipSpacing = 50;  // smallest distance of the tip's text box from the screen's edges
  Offset offset;            // distance of the tip's text box from the hole in the mask

  // Finds the mask's parts. Call it before all other functions.
  void Setup();
  struct Opening {
    engine::Ref<engine::Transform> tipTarget;  // the tip is shown here; if unset, beside the hole
    std::string maskEventID;                   // id of the event that is sent when the player clicks the hole
    bool disableWithTarget = false;            // closes the mask when the control below the hole is hidden
    bool pause = false;
    bool fullScreenClick = false;  // the player may click anywhere, but the click doesn't reach the control
    MaskType mt = MaskType::Default;
  };
  // Shows the mask with a hole over `reference`, which gets the touches. The hole has the shape of
  // `maskReference`; if that is null, the shape of `reference`.
  void Open(engine::ui::Widget* reference, engine::ui::Widget* maskReference, const Opening& opening);
  // Hides the mask. If a finger is pressing the hole, the control still learns when it is lifted.
  void Close();

  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override { matBlo_.reset(); }

 private:
  enum class Status { Started, Closing, Closed };
  void HideTip();
  void GiveTipBack();
  void End();
  void UpdatePause();
  void UpdateContent();
  // Reads where the sprite lies in its atlas. Returns false if the sprite or its texture is missing.
  bool ReadSprite(const engine::ui::Sprite& sprite);
  void UpdateHole(engine::Vector3 place);
  void PlaceTrigger(engine::Vector3 place);
  void ShapeHole(engine::Vector3 place);
  void ShowHole();
  void ShowBorders();
  void UpdateTip(engine::Vector3 place);

  engine::Ref<engine::ui::Panel> panel_;
  engine::Ref<engine::ui::Widget> wiBlo_, wiTri_, tipBox_;
  engine::Ref<engine::ui::Label> labTip_;
  engine::Ref<UIForwardAllEvents> triEvents_;
  engine::Ref<TutorialMaskTrigger> triCom_;
  std::unique_ptr<engine::Material> matBlo_;

  Opening opening_;
  engine::Ref<engine::ui::Widget> target_;
  engine::Ref<engine::ui::Widget> wiRef_;  // the hole has the shape of this widget
  // Collider of `wiRef_`; if there is one, the hole has its size.
  engine::Ref<engine::ui::FlatBoxCollider> bcRef_;
  Status status_ = Status::Closed;
  // Alpha of "Tip" while `Close` hides it until the finger is lifted. Its object belongs to the scripts,
  // which switch it on and off for the next step meanwhile.
  std::optional<float> tipAlpha_;
  std::shared_ptr<void> paused_;
  engine::Ref<engine::SceneObject> hears_;  // the object that gets the touches in the hole
  // The finger went down before the mask was opened: its touch belongs to the mask shown before.
  bool isOldTouch_ = false;

  // Edges of the hole as fractions of the screen's size. For a round hole, `left_` and `right_` are the x and
  // y of its centre.
  float left_ = 0, right_ = 0, bottom_ = 0, top_ = 0;
  // Size and position of the sprite in its atlas, as fractions. For a round hole `offX_` is its final radius.
  float wr_ = 0, hr_ = 0, offX_ = 0, offY_ = 0;
  bool isSprite_ = false;
  bool isSimpleOrFilledType_ = true;
  int32_t refWidth_ = 0, refHeight_ = 0;
  float corner_ = 0;  // present radius of a round hole, which shrinks
};

}  // namespace interface

// Darkens the whole interface except for a hole over one control, with a tip beside it. Touches in the hole
// reach the control. Can pause the game until the mask ends in any way.
#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/input/FlatBoxCollider.h"
#include "interface/widgets/UIForwardAllEvents.h"

namespace interface {

// Tells whether a finger is on the hole.
class TutorialMaskTrigger final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TutorialMaskTrigger>& type);
  bool pressed = false;
  // True in the frame of the release, whose click may still come.
  bool WasReleasedNow() const;
  // Clear `pressed`, as a hidden object gets no release.
  void OnDisabled() override { pressed = false; }

 private:
  void OnPress(bool on);
  int64_t releaseFrame_ = -1;  // frame number
};

class TutorialMask final : public engine::Component {
 public:
  enum class MaskType : int32_t { Default, Circle };
  struct Offset {
    static void Describe(engine::TypeBuilder<Offset>& type);
    float left = 0, right = 0, top = 0, bottom = 0;
  };
  static void Describe(engine::TypeBuilder<TutorialMask>& type);

  // Radius at which a round hole starts, as a part of the screen, and how much it shrinks per frame.
  static constexpr float MAX_CORNER = 0.2f;
  static constexpr float speed = 0.01f;

  // Set by designers.
  int32_t tipSpacing = 50;  // distance of the tip from the screen's edges
  Offset offset;            // offset of the tip

  // Finds the parts. Call it once before anything else.
  void Setup();
  struct Opening {
    engine::Ref<engine::Transform> tipTarget;  // position of the tip; if unset, beside the hole
    std::string maskEventID;                   // sent when the hole is clicked
    bool disableWithTarget = false;            // closes the mask when the control is hidden
    bool pause = false;
    bool fullScreenClick = false;  // a touch anywhere counts, and none reaches the control
    MaskType mt = MaskType::Default;
  };
  // The hole has the shape of `maskReference`, or of `reference` if that is null.
  void Open(engine::ui::Widget* reference, engine::ui::Widget* maskReference, const Opening& opening);
  // Closes at once, but a finger that is on the hole still reaches the control until its release.
  void Close();

  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override { matBlo_.reset(); }

 private:
  enum class Status { Started, Closing, Closed };
  void End();
  void UpdatePause();
  void UpdateContent();
  // False if the sprite can't be shown yet.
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
  engine::Ref<engine::ui::Widget> wiRef_;           // gives the hole its shape
  engine::Ref<engine::ui::FlatBoxCollider> bcRef_;  // if there is one, its size is used instead of the
                                                    // widget's
  Status status_ = Status::Closed;
  std::shared_ptr<void> paused_;
  engine::Ref<engine::SceneObject> hears_;  // gets the touches in the hole
  bool isOldTouch_ = false;                 // the present touch began before this opening and belongs to the
                                            // last one

  // The hole's edges, or the centre of a circle, as parts of the screen.
  float left_ = 0, right_ = 0, bottom_ = 0, top_ = 0;
  // Size and position of the sprite in its atlas. For a circle `offX_` is the radius.
  float wr_ = 0, hr_ = 0, offX_ = 0, offY_ = 0;
  bool isSprite_ = false;
  bool isSimpleOrFilledType_ = true;
  int32_t refWidth_ = 0, refHeight_ = 0;
  float corner_ = 0;  // present radius of the shrinking circle
};

}  // namespace interface

// Darkens the whole interface but for a hole over one control, with a tip beside it. Touches in the hole
// reach that control. It can let the game stand still meanwhile; whatever ends it lets the game go on.
#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/input/FlatBoxCollider.h"
#include "interface/widgets/UIForwardAllEvents.h"

namespace interface {

// Whether a finger is on the hole.
class TutorialMaskTrigger final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TutorialMaskTrigger>& type);
  bool pressed = false;
  // It has just let go, and its click may still come.
  bool WasReleasedNow() const;
  // Whoever is hidden hears of no release.
  void OnDisabled() override { pressed = false; }

 private:
  void OnPress(bool on);
  int64_t releasedIn_ = -1;  // the frame
};

class TutorialMask final : public engine::Component {
 public:
  enum class MaskType : int32_t { Default, Circle };
  struct Offset {
    static void Describe(engine::TypeBuilder<Offset>& type);
    float left = 0, right = 0, top = 0, bottom = 0;
  };
  static void Describe(engine::TypeBuilder<TutorialMask>& type);

  // A round hole shrinks from this part of the screen, by so much in each frame.
  static constexpr float MAX_CORNER = 0.2f;
  static constexpr float speed = 0.01f;

  // Set by designers.
  int32_t tipSpacing = 50;  // from the tip to the screen's edges
  Offset offset;            // of the tip

  // Finds its parts; needed once before the rest.
  void Setup();
  struct Opening {
    engine::Ref<engine::Transform> tipTarget;  // where the tip stands; else beside the hole
    std::string maskEventID;                   // told when the hole is clicked
    bool disableWithTarget = false;            // closes when the control is hidden
    bool pause = false;
    bool fullScreenClick = false;  // any touch counts, and none reaches the control
    MaskType mt = MaskType::Default;
  };
  // The hole has the shape of `maskReference`, where there is one.
  void Open(engine::ui::Widget* reference, engine::ui::Widget* maskReference, const Opening& opening);
  // At once, but a finger in the hole keeps reaching the control until it lets go.
  void Close();
  bool IsOpen() const { return status_ == Status::Started; }

  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override { matBlo_.reset(); }

 private:
  enum class Status { Started, Closing, Closed };
  void End();
  void UpdateContent();
  // False when there is nothing to show yet.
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
  engine::Ref<engine::ui::Widget> wiRef_;           // whose shape the hole has
  engine::Ref<engine::ui::FlatBoxCollider> bcRef_;  // its size goes before the widget's
  Status status_ = Status::Closed;
  std::shared_ptr<void> paused_;
  engine::Ref<engine::SceneObject> hears_;  // of touches in the hole
  bool isOldTouch_ = false;                 // a finger came before this opening, and is its predecessor's

  // The hole: its sides as parts of the screen, or the middle of a circle.
  float left_ = 0, right_ = 0, buttom_ = 0, top_ = 0;
  // Size and place of the sprite in its atlas, or `offX_` as the radius of a circle.
  float wr_ = 0, hr_ = 0, offX_ = 0, offY_ = 0;
  bool isSprite_ = false;
  bool isSimpleOrFilledType_ = true;
  int32_t refWidth_ = 0, refHeight_ = 0;
  float corner_ = 0;  // the radius that the circle has shrunk to
};

}  // namespace interface

// Base of the bars over heads: health, two layers of shield, ammunition. A bar is a single piece (use
// `NewUpdate`) or a table of pieces (use `Update`).
#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/input/ProgressBar.h"
#include "engine/ui/layout/Table.h"
#include "engine/ui/tween/Tweens.h"
#include "interface/heads/BarValues.h"

namespace interface {

class SliderTable {
 public:
  // Names of the child objects that make up the bar.
  struct Names {
    const char* table;    // the bar divided into pieces, for `Update`
    const char* control;  // template of a piece
    const char* mask;     // child of each piece that shows what was just lost
    const char* bar;      // the undivided bar, for `NewUpdate`; may be null
  };

  // Shows the value in the undivided bar. `lowHighLight` also colours the bar when the value is low; used for
  // this device's player.
  void NewUpdate(double cur, double max, bool lowHighLight);
  void Update(double cur, double max);
  void UpdateSprite(engine::Color color);
  void UpdateSpriteAlpha(float value);

  engine::SceneObject* GetRoot() const { return root_.Get(); }

 protected:
  SliderTable(engine::SceneObject& go, const Names& names, int32_t perGrid);
  ~SliderTable() = default;

  struct Control {
    engine::Ref<engine::SceneObject> object;
    engine::Ref<engine::ui::Sprite> sprite;
    engine::Ref<engine::ui::ProgressBar> slider;
    void Show(std::optional<float> fill) const;
  };
  // Returns a hidden copy of `original`, with the same parent.
  static Control Copy(const engine::SceneObject& original);
  // Arranges the table now, and again at the end of the frame, as the sizes of its pieces may still change.
  static void Reposition(engine::ui::Table* table, engine::RoutineHandle& later);

  engine::SceneObject* GetTable() const { return tableGO_.Get(); }

  int32_t valuePerGrid = 1;

 private:
  struct Segment {
    Control control;
    Control mask;
    engine::Ref<engine::ui::TweenAlpha> fade;
    void Show(const heads::SegmentedValue::Segment& shown) const;
  };
  void FindBar(engine::SceneObject& bar);
  void ShowAlarm(float fraction);
  Segment CopySegment() const;
  void ShowSegments(size_t count);

  engine::Ref<engine::SceneObject> root_;
  engine::Ref<engine::SceneObject> tableGO_;
  engine::Ref<engine::SceneObject> ctrlTemplate_;
  engine::Ref<engine::ui::Table> uiTable_;
  engine::Ref<engine::ui::Sprite> shadowSprite_;
  const char* maskCtrlName_;
  std::vector<Segment> ctrlList_;
  size_t maxCtrlCount_ = 0;  // number of visible pieces
  heads::SegmentedValue segments_;
  engine::RoutineHandle later_;

  // Value and widgets of a bar made of one piece; see `NewUpdate`.
  heads::ContinuousValue value_;
  engine::Ref<engine::ui::ProgressBar> slider_;
  engine::Ref<engine::ui::Sprite> current_;
  std::optional<engine::Color> color_;  // set last by `UpdateSprite`; shown unless the value is low
  engine::Ref<engine::ui::TweenAlpha> blink_;
  engine::Ref<engine::ui::TweenColor> alarm_;
  engine::Ref<engine::ui::TweenWidth> oldMask_;
  engine::Ref<engine::ui::Label> text_;
};

class HPTable final : public SliderTable {
 public:
  explicit HPTable(engine::SceneObject& go);
  void UpdateHpSprite(engine::Color hpColor) { UpdateSprite(hpColor); }
};

class ShieldTable final : public SliderTable {
 public:
  explicit ShieldTable(engine::SceneObject& go);
};

}  // namespace interface

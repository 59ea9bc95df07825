/*
 * Shows values in two independent ways: as one undivided bar through `NewUpdate`, or as a table of
 * pieces through `Update`. The constructor finds the widgets under the child names that a derived
 * class passes in. Each way keeps its own calculator, `value_` or `segments_`, which turns a value
 * and a maximum into what the widgets must show, so an update of one does not affect the other.
 * Pieces are copied from a hidden template; surplus ones are hidden and used again later. Widgets
 * that were not found stay null, and the steps that need them are skipped.
 */
#include "interface/heads/SliderTable.h"

#include "engine/base/Log.h"
#include "interface/controls/FindPart.h"
#include "interface/settings/UIGlobalSettings.h"
#include "interface/toolkit/UIHelper.h"

namespace interface {

using engine::SceneObject;
using engine::ui::Table;

namespace {

// A bar of up to ten pieces needs no further copies after construction. `ShowSegments` adds the
// rest on demand.
constexpr size_t kMadeAhead = 10;

// Falls back to 100 while no settings object exists. The constructors read the result once, so a
// later change of the settings does not reach a bar that already exists.
int32_t GetHpPerGrid() {
  const auto* const settings = UIGlobalSettings::Instance.Get();
  return settings ? settings->uiOptions.commonBattleUISetting.hpValuePerGrid : 100;
}

// Plays the tween back and forth until it is disabled.
void Pulse(engine::ui::Tweener& tween) {
  using engine::ui::Tweener;
  // A finished reverse run is followed by a forward one, and the other way round. A tween without
  // a duration is not restarted, as it could finish again at once, without end.
  tween.SetOnFinished({&tween, [](Tweener* one) {
                         if (one->duration > 0) one->Play(one->GetDirection() == Tweener::Direction::Reverse);
                       }});
  tween.PlayForward();
}

// The table may be destroyed during the wait, so it is held by a reference and checked afterwards.
engine::Routine RepositionAtEnd(engine::Ref<Table> table) {
  co_await engine::EndOfFrame();
  if (table) table->Reposition();
}

}  // namespace

// ---- The parts

SliderTable::SliderTable(SceneObject& go, const Names& names, int32_t perGrid)
    : valuePerGrid(perGrid), root_(&go), maskCtrlName_(names.mask) {
  shadowSprite_ = FindPart<engine::ui::Sprite>(&go, "Shadow");
  if (SceneObject* const bar = names.bar ? CommonExtern::FindChild(&go, names.bar) : nullptr) FindBar(*bar);
  tableGO_ = CommonExtern::FindChild(&go, names.table);
  // The undivided bar was already found above, so `NewUpdate` works without a table. `Update` then
  // returns at once because `ctrlTemplate_` is null.
  if (!tableGO_) return;
  uiTable_ = tableGO_->GetComponent<Table>();
  ctrlTemplate_ = CommonExtern::FindChild(tableGO_.Get(), names.control);
  if (!ctrlTemplate_) return;
  ctrlTemplate_->SetActive(false);
  while (ctrlList_.size() < kMadeAhead) ctrlList_.push_back(CopySegment());
}

void SliderTable::FindBar(SceneObject& bar) {
  if (SceneObject* const current = CommonExtern::FindChild(&bar, "Current")) {
    slider_ = current->GetComponent<engine::ui::ProgressBar>();
    current_ = current->GetComponent<engine::ui::Sprite>();
    blink_ = current->GetComponent<engine::ui::TweenAlpha>();
    alarm_ = current->GetComponent<engine::ui::TweenColor>();
  }
  oldMask_ = FindPart<engine::ui::TweenWidth>(&bar, "OldMask");
  text_ = FindPart<engine::ui::Label>(&bar, "Value");
}

SliderTable::Control SliderTable::Copy(const SceneObject& original) {
  SceneObject& copy = UIHelper::Clone(original.GetTransform()).GetSceneObject();
  copy.SetActive(false);
  return {&copy, copy.GetComponent<engine::ui::Sprite>(), copy.GetComponent<engine::ui::ProgressBar>()};
}

SliderTable::Segment SliderTable::CopySegment() const {
  Segment segment{Copy(*ctrlTemplate_), {}, {}};
  // The mask is optional. Without it the piece still shows its fill, and the empty `mask` and
  // `fade` are skipped in `Segment::Show`.
  const engine::Transform* const found = segment.control.object->GetTransform().Find(maskCtrlName_);
  if (!found) return segment;
  const SceneObject& mask = found->GetSceneObject();
  auto* const sprite = mask.GetComponent<engine::ui::Sprite>();
  segment.mask = {&found->GetSceneObject(), sprite, mask.GetComponent<engine::ui::ProgressBar>()};
  segment.fade = mask.GetComponent<engine::ui::TweenAlpha>();
  if (sprite) sprite->SetEnabled(false);
  if (segment.fade && sprite)
    segment.fade->SetOnFinished({sprite, [sprite](engine::ui::Tweener*) { sprite->SetEnabled(false); }});
  return segment;
}

// `later` limits the waiting routines to one per bar: several updates within a frame share the
// same second arrangement.
void SliderTable::Reposition(Table* table, engine::RoutineHandle& later) {
  if (!table) return;
  table->Reposition();
  // Arrange the table again at the end of the frame. `UIGlobalSettings` runs the routine, as hidden objects
  // like this widget may not run any.
  if (UIGlobalSettings::Instance && !later.IsRunning())
    later = UIGlobalSettings::Instance->StartRoutine(RepositionAtEnd(table));
}

// ---- Bars of one piece

void SliderTable::NewUpdate(double cur, double max, bool lowHighLight) {
  const auto shown = value_.Update(cur, max, current_ ? current_->GetWidth() : 0);
  if (text_) text_->SetText(engine::ToText(cur));
  if (slider_) slider_->SetValue(shown.fraction);
  if (oldMask_) {
    // The range is set before the restart, so a tween still running from the last change begins
    // anew with the new widths.
    oldMask_->from = shown.maskFrom;
    oldMask_->to = shown.maskTo;
    oldMask_->ResetToBeginning();
    oldMask_->PlayForward();
  }
  if (lowHighLight) ShowAlarm(shown.fraction);
}

void SliderTable::ShowAlarm(float fraction) {
  if (!UIGlobalSettings::Instance) return;
  const UIOptions& options = UIGlobalSettings::Instance->uiOptions;
  const auto& levels = options.selfBattleUIHPSetting.lowHpSetting;
  std::vector<float> ratios;
  for (const auto& level : levels) ratios.push_back(level.lowHpRatio);
  // The result is an index into `ratios` and therefore also into `levels`, as both have the same
  // order. `ratios[0]` below is read only after an alarm was found.
  const auto alarm = heads::FindAlarm(fraction, ratios);
  if (current_ && (!alarm || fraction == ratios[0]))
    current_->SetColor(color_.value_or(options.singleModeBattleUISetting.selfHPColor));
  if (!alarm) {
    // Disabling the tweens also ends the endless play that `Pulse` started.
    if (blink_) blink_->SetEnabled(false);
    if (alarm_) alarm_->SetEnabled(false);
    return;
  }
  if (alarm_) {
    alarm_->to = levels[*alarm].lowHpChangeColor;
    alarm_->duration = levels[*alarm].changeSpeed;
    Pulse(*alarm_);
  }
  if (blink_) Pulse(*blink_);
}

void SliderTable::UpdateSprite(engine::Color color) {
  if (!root_) return engine::Log::Error("WrongTime To Set Sprite, Should Set It In Init Method!");
  color_ = color;
  if (current_) current_->SetColor(color);
}

void SliderTable::UpdateSpriteAlpha(float value) {
  if (current_) current_->SetAlpha(value);
}

// ---- Bars of many pieces

void SliderTable::Control::Show(std::optional<float> fill) const {
  // Without a fill only the sprite is switched off; the slider keeps its last value.
  if (sprite) sprite->SetEnabled(fill.has_value());
  if (slider && fill) slider->SetValue(*fill);
}

void SliderTable::Segment::Show(const heads::SegmentedValue::Segment& shown) const {
  control.Show(shown.fill);
  mask.Show(shown.lost);
  if (!fade) return;
  if (shown.lost) {
    fade->ResetToBeginning();
    fade->PlayForward();
  } else if (shown.fill) {
    fade->SetEnabled(false);
  }
}

// `maxCtrlCount_` holds the old count until the end, so only the pieces that differ are switched.
// Going from 5 to 3 hides the pieces 3 and 4; going back shows them again.
void SliderTable::ShowSegments(size_t count) {
  while (ctrlList_.size() < count) ctrlList_.push_back(CopySegment());
  for (size_t i = maxCtrlCount_; i < count; ++i) ctrlList_[i].control.object->SetActive(true);
  for (size_t i = count; i < maxCtrlCount_; ++i) ctrlList_[i].control.object->SetActive(false);
  maxCtrlCount_ = count;
}

void SliderTable::Update(double cur, double max) {
  if (!ctrlTemplate_) return;
  const auto& segments = segments_.Update(cur, max, valuePerGrid);
  ShowSegments(segments.size());
  for (size_t i = 0; i < segments.size(); ++i) ctrlList_[i].Show(segments[i]);
  if (shadowSprite_ && uiTable_) {
    const auto* const last = segments.empty() ? nullptr : ctrlList_[segments.size() - 1].control.sprite.Get();
    const int32_t width = last ? last->GetWidth() : 0;
    // With 5 pieces of width 10 and a padding of 1, this is (2 + 10) * 5 = 60, and the shadow
    // becomes 10 + 60 + 5 = 75 wide.
    const float all =
        (2 * uiTable_->padding.x + static_cast<float>(width)) * static_cast<float>(maxCtrlCount_);
    shadowSprite_->SetWidth(width + engine::TruncateTo<int32_t>(all) + 5);
  }
  Reposition(uiTable_.Get(), later_);
}

// ---- Derived classes

HPTable::HPTable(SceneObject& go)
    : SliderTable(go, {"HPTable", "HPCtrl", "HPMaskCtrl", "NewHP"}, GetHpPerGrid()) {}

// Takes the same points per piece as the health bar, so pieces of both stand for equal amounts.
ShieldTable::ShieldTable(SceneObject& go)
    : SliderTable(go, {"ShieldTable", "ShieldCtrl", "ShieldMaskCtrl", "NewShield"}, GetHpPerGrid()) {}

}  // namespace interface

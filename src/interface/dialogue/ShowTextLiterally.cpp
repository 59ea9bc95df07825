/*
 * The label holds a growing prefix of `originalText_`, and `shownText_` remembers what was last
 * put there. A label text that differs from `shownText_` was therefore set by other code and
 * starts a new reveal. `OnLateFrame` counts down to the next letter and switches the object off
 * when its time is up.
 */
#include "interface/dialogue/ShowTextLiterally.h"

#include <algorithm>

#include "engine/World.h"

namespace interface {

void ShowTextLiterally::ShowInfo::Describe(engine::TypeBuilder<ShowInfo>& type) {
  type.Fields<&ShowInfo::charIndexBegin, &ShowInfo::charIndexEnd, &ShowInfo::duration>();
}

void ShowTextLiterally::Describe(engine::TypeBuilder<ShowTextLiterally>& type) {
  using Self = ShowTextLiterally;
  type.Base<Component>();
  type.Fields<&Self::delayTime, &Self::lifeTime, &Self::showInterval, &Self::useAdvancedMode,
              &Self::advanedShowInfos>();
}

const ShowTextLiterally::ShowInfo* ShowTextLiterally::GetShowInfo(int32_t charIdx) const {
  const auto found = std::ranges::find_if(advanedShowInfos, [=](const ShowInfo& info) {
    return info.charIndexBegin <= charIdx && charIdx <= info.charIndexEnd;
  });
  return found == advanedShowInfos.end() ? nullptr : &*found;
}

void ShowTextLiterally::OnCreated() {
  label_ = GetComponent<engine::ui::Label>();
  if (label_) originalText_ = shownText_ = label_->GetText();
}

void ShowTextLiterally::OnEnabled() {
  if (!label_) return;
  // A text set while the object was off is taken over here; an unfinished prefix is not mistaken
  // for a new text.
  if (label_->GetText() != shownText_) originalText_ = label_->GetText();
  Restart();
}

void ShowTextLiterally::Restart() {
  runningTime_ = 0;
  curLength_ = 0;
  curBytes_ = 0;
  nextShowTime_ = delayTime;
  Show(useAdvancedMode || showInterval > 0 ? std::string() : originalText_);
}

void ShowTextLiterally::Show(std::string text) {
  shownText_ = std::move(text);
  label_->SetText(shownText_);
}

void ShowTextLiterally::OnLateFrame() {
  if (!label_ || !(useAdvancedMode || showInterval > 0)) return;
  if (label_->GetText() != shownText_) {
    originalText_ = label_->GetText();
    Restart();
  }
  const float delta = engine::Service<engine::World>().GetTime().delta;
  runningTime_ += delta;
  // Counts from the restart, whatever the text's length: with 2 seconds at 0.1 per letter, only
  // about 20 letters appear.
  if (runningTime_ > delayTime + lifeTime) return GetSceneObject().SetActive(false);
  nextShowTime_ -= delta;
  if (nextShowTime_ > 0) return;
  ShowNext();
  if (!useAdvancedMode) {
    nextShowTime_ += showInterval;
  } else if (const ShowInfo* const info = GetShowInfo(curLength_ - 1)) {
    // Indices start at 0, so `curLength_ - 1` is the letter just shown. A letter outside all parts
    // adds no wait, and the next one follows in the next frame.
    nextShowTime_ += info->duration;
  }
}

void ShowTextLiterally::ShowNext() {
  if (curBytes_ >= originalText_.size()) return;
  ++curLength_;
  // Skip to the start of the next UTF-8 character.
  do {
    // A two-byte character such as é adds 2 to `curBytes_` but 1 to `curLength_`.
    ++curBytes_;
  } while (curBytes_ < originalText_.size() && (originalText_[curBytes_] & 0xC0) == 0x80);
  Show(originalText_.substr(0, curBytes_));
}

}  // namespace interface

#include "interface/debug/ScreenDebug.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/RecentLog.h"

namespace interface {

using engine::ui::Label;

void ScreenDebug::Describe(engine::TypeBuilder<ScreenDebug>& type) {
  type.Base<Component>().Fields<&ScreenDebug::showLog>().InertFields<&ScreenDebug::showWarning>();
}

void ScreenDebug::OnStarted() {
  label_ = GetComponent<Label>();
  if (!label_) return engine::Log::Error("There is no label to show errors in");
  before_ = errorsSeen_ = engine::Log::ErrorCount();
  label_->SetMarkup(false);
  label_->SetColor({1, 0, 0, 1});
  label_->SetText({});
  // Let the label grow upwards, so that a new error moves the older ones up.
  label_->SetPivot(Label::Pivot::BottomLeft);
  label_->SetOverflow(Label::Overflow::ResizeHeight);
}

void ScreenDebug::OnFrame() {
  const int64_t count = engine::Log::ErrorCount();
  if (!showLog || !label_ || count == errorsSeen_) return;
  errorsSeen_ = count;
  constexpr int64_t kMost = 20;  // errors shown at once; enough to fill the screen
  const std::vector<std::string> errors = engine::RecentLog::GetErrors();
  const auto kept = static_cast<int64_t>(errors.size());
  std::string text;
  for (int64_t i = kept - std::min({kept, count - before_, kMost}); i < kept; ++i)
    text += errors[static_cast<size_t>(i)] + '\n';
  label_->SetText(text);
}

}  // namespace interface

/*
 * Polls the recent log a few times a second and rebuilds the label's text from the log's end only
 * when the log has changed.
 */
#include "interface/debug/LogViewer.h"

#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/base/RecentLog.h"

namespace interface {

using engine::ui::Label;

namespace {

constexpr double kSecondsBetweenLooks = 0.25;

// Cuts a log line, which may hold a server's whole answer, to 160 bytes of UTF-8.
std::string_view Shorten(std::string_view line) {
  // If byte 160 lies inside a character, the cut moves back to that character's first byte, so no
  // character is split.
  size_t length = 160;
  if (line.size() <= length) return line;
  while ((static_cast<uint8_t>(line[length]) & 0xC0) == 0x80) --length;
  return line.substr(0, length);
}

std::string GetLastLines(std::string_view log, int32_t lines) {
  std::string text;
  while (lines-- > 0 && !log.empty()) {
    // Drops the newline that ends the last line, so that `rfind` finds the one before. "a\nb\n"
    // yields "b" and leaves "a\n".
    log.remove_suffix(1);
    // On the first line of the log `rfind` returns npos, and adding 1 wraps to 0.
    const size_t start = log.rfind('\n') + 1;
    text = std::string(Shorten(log.substr(start))) + (text.empty() ? "" : "\n") + text;
    log = log.substr(0, start);
  }
  return text;
}

}  // namespace

void LogViewer::Describe(engine::TypeBuilder<LogViewer>& type) {
  type.Base<Component>().Fields<&LogViewer::lines>();
}

void LogViewer::OnCreated() {
  label_ = GetComponent<Label>();
  if (!label_) return engine::Log::Error("There is no label to show the log in");
  label_->SetMarkup(false);
}

void LogViewer::OnFrame() {
  const double now = engine::Service<engine::World>().GetTime().realNow;
  if (!label_ || now < nextTime_) return;
  nextTime_ = now + kSecondsBetweenLooks;
  std::string log = engine::RecentLog::Get();
  if (log == shown_) return;
  shown_ = std::move(log);
  label_->SetText(GetLastLines(shown_, lines));
}

}  // namespace interface

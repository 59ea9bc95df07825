// Reveals the text of a label letter by letter, and hides the label some time later. A new text set in the
// label is revealed from its first letter.
#pragma once

#include "engine/ui/Label.h"

namespace interface {

class ShowTextLiterally final : public engine::Component {
 public:
  // How long each letter takes in one part of the text.
  struct ShowInfo {
    static void Describe(engine::TypeBuilder<ShowInfo>& type);
    int32_t charIndexBegin = 0;
    int32_t charIndexEnd = 0;  // index of the part's last letter
    float duration = 0;        // seconds per letter
  };
  static void Describe(engine::TypeBuilder<ShowTextLiterally>& type);

  // The first letter appears after `delayTime` seconds. `lifeTime` seconds later the label is hidden.
  float delayTime = 0;
  float lifeTime = 2;
  float showInterval = 0.1f;  // seconds per letter; 0 shows the whole text at once
  bool useAdvancedMode = false;
  std::vector<ShowInfo> advanedShowInfos;

  // The first entry of `advanedShowInfos` whose part of the text contains the letter; null if none does.
  const ShowInfo* GetShowInfo(int32_t charIdx) const;

  void OnCreated() override;
  void OnEnabled() override;
  // Runs late in the frame: a new text set in this frame must not be drawn as a whole.
  void OnLateFrame() override;

 private:
  void Restart();
  void Show(std::string text);
  void ShowNext();

  engine::Ref<engine::ui::Label> label_;
  std::string originalText_;
  std::string shownText_;
  float runningTime_ = 0;
  int32_t curLength_ = 0;
  size_t curBytes_ = 0;
  float nextShowTime_ = 0;
};

}  // namespace interface

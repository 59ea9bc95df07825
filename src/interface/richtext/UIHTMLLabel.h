// Shows an HTML text (see HTMLCompiler.h) by labels and sprites below its object. The object is the upper
// left corner of the text.
#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Root.h"
#include "interface/richtext/HTMLCompiler.h"

namespace interface {

class UIHTMLLabel final : public engine::Component {
 public:
  enum class AutoScrollType : int32_t { MANUAL = 0, AUTO_TOP = 1, AUTO_BOTTOM = 2 };
  enum class OffsetMode : int32_t { AUTO = 0, NONE = 1 };
  enum class LinkMode : int32_t { Normal = 0, Ignore = 1 };
  static void Describe(engine::TypeBuilder<UIHTMLLabel>& type);

  const std::string& GetHtml() const { return html_; }
  // Sets the text. The next update draws it, even if it hasn't changed.
  void SetHtml(std::string html) {
    html_ = std::move(html);
    changed_ = true;
  }
  void UpdateHTML();
  engine::Vector2 GetTextSize();
  void Execute() {}

  // Copies of the settings below, from the label that is being laid out or drawn now.
  static inline engine::Ref<engine::ui::Root> currentRoot;
  static inline int32_t currentDepth = 0;
  static inline engine::ui::Label::Overflow currentLabelOverflow{};
  static inline engine::ui::Label::Crispness currentLabelCrispness{};
  static inline engine::Ref<engine::Font> currentDefaultFont;
  static inline int32_t currentFontSize = 0;
  static inline OffsetMode currentOffsetMode{};
  static inline LinkMode currentLinkMode{};

  int32_t maxLineWidth = 0;  // 0 for the screen's width
  AutoScrollType autoScroll = AutoScrollType::MANUAL;
  int32_t depth = 0;
  engine::ui::Label::Overflow labelOverflow = engine::ui::Label::Overflow::ShrinkContent;
  engine::ui::Label::Crispness labelCrispness = engine::ui::Label::Crispness::OnDesktop;
  engine::Ref<engine::Font> defaultFont;
  int32_t fontSize = 0;  // 0 for the default size of HTML texts
  OffsetMode offsetMode = OffsetMode::AUTO;
  LinkMode linkMode = LinkMode::Normal;
  engine::Ref<Component> linkReceiver;
  engine::Event<> onUpdated;
  engine::Delegate<void()> onUpdatedForScripts;  // like `onUpdated`, for a single listener

  void OnCreated() override { changed_ = !html_.empty(); }
  void OnFrame() override;
  void OnDestroyed() override { HTMLCompiler::Return(std::move(compiler_)); }

 private:
  bool TakeCompiler();
  void Draw();
  engine::SceneObject& AddPiece(const HTMLCompiler::Piece& piece);
  void AddLink(engine::SceneObject& object, const HTMLCompiler::Piece& piece);
  engine::Routine ScrollAtEndOfFrame();

  std::string html_;
  bool changed_ = false;
  std::unique_ptr<HTMLCompiler> compiler_;
  int32_t atlasesWhenCompiled_ = 0;  // value of `HTMLLayout::atlasesLoaded` when the text was laid out
};

}  // namespace interface

// Resizes its object's widget to the size of an HTML text plus a margin.
#pragma once

#include "interface/richtext/UIHTMLLabel.h"

namespace interface {

// Listens to the text's updates and sets the widget's size again after each of them.
class AutoSizeByHTML final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AutoSizeByHTML>& type) {
    using Self = AutoSizeByHTML;
    type.Base<Component>().Fields<&Self::html, &Self::paddingWidth, &Self::paddingHeight>();
  }

  engine::Ref<UIHTMLLabel> html;
  // The margin of both sides together: a text 100 wide gives a widget 120 wide.
  int32_t paddingWidth = 20;
  int32_t paddingHeight = 20;

  void OnCreated() override {
    widget_ = GetComponent<engine::ui::Widget>();
    // Both must be there at creation, otherwise nothing is listened to.
    if (widget_ && html) Listen(html->onUpdated, &AutoSizeByHTML::OnUpdated);
  }

 private:
  void OnUpdated() {
    if (!widget_ || !html) return;
    const engine::Vector2 size = html->GetTextSize();
    // The cast drops fractions: a width of 100.7 counts as 100.
    widget_->SetSize(paddingWidth + static_cast<int32_t>(size.x),
                     paddingHeight + static_cast<int32_t>(size.y));
  }
  engine::Ref<engine::ui::Widget> widget_;
};

}  // namespace interface

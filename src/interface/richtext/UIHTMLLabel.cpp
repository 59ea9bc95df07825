/*
 * Turns an HTML text into child objects, one for each piece that the compiler returns. SetHtml
 * only marks the text as changed; OnFrame then calls UpdateHTML, which compiles the text, destroys
 * the old children and draws the new ones. The static `current...` members carry this label's
 * settings through layout and drawing, so they must be set before the step that reads them. Link
 * pieces also get a collider and a button, and a click sends the piece's object to `linkReceiver`.
 */
#include "interface/richtext/UIHTMLLabel.h"

#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/physics/EngineCollider.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/input/Button.h"
#include "engine/ui/layout/ScrollDrag.h"
#include "interface/richtext/HTMLLayout.h"
#include "interface/richtext/HTMLLink.h"

namespace interface {

using engine::Color;
using engine::SceneObject;
using engine::ui::Label;
using engine::ui::Widget;

void UIHTMLLabel::Describe(engine::TypeBuilder<UIHTMLLabel>& type) {
  using Self = UIHTMLLabel;
  type.Base<Component>().Property("html", &Self::GetHtml, &Self::SetHtml);
  // `_html` writes the field without marking the text as changed; OnCreated makes up for this if
  // the text isn't empty.
  type.Methods<&Self::UpdateHTML, &Self::GetTextSize, &Self::Execute>().Field("_html", &Self::html_);
  type.Property("onUpdated", &Self::onUpdatedForScripts);
  const auto add = [&](const char* name, auto member) { type.Field(name, member).Property(name, member); };
  add("maxLineWidth", &Self::maxLineWidth);
  add("autoScroll", &Self::autoScroll);
  add("depth", &Self::depth);
  add("labelOverflow", &Self::labelOverflow);
  add("labelCrispness", &Self::labelCrispness);
  add("defaultFont", &Self::defaultFont);
  add("fontSize", &Self::fontSize);
  add("offsetMode", &Self::offsetMode);
  add("linkMode", &Self::linkMode);
  add("linkReceiver", &Self::linkReceiver);
}

// The compiler is taken at first use and kept, since it holds the pieces and the size of the text,
// until OnDestroyed returns it to the pool.
bool UIHTMLLabel::TakeCompiler() {
  if (!compiler_) compiler_ = HTMLCompiler::Take();
  return compiler_ != nullptr;
}

// The size is that of the last layout. After SetHtml, call UpdateHTML first to get the new one.
engine::Vector2 UIHTMLLabel::GetTextSize() {
  if (!TakeCompiler()) return {};
  return {static_cast<float>(compiler_->GetWidth()), static_cast<float>(compiler_->GetHeight())};
}

void UIHTMLLabel::OnFrame() {
  // Lay out the text again when another atlas has been loaded: it may contain the missing pictures.
  if (compiler_ && compiler_->LacksPictures() && atlasesWhenCompiled_ != HTMLLayout::atlasesLoaded)
    changed_ = true;
  UpdateHTML();
}

void UIHTMLLabel::UpdateHTML() {
  if (!std::exchange(changed_, false) || !TakeCompiler()) return;
  currentRoot = GetSceneObject().GetComponentInParent<engine::ui::Root>(true);
  currentDefaultFont = defaultFont;
  // Must be set before Compile, because `HTMLLayout::getFontSize` reads it.
  currentFontSize = fontSize;
  currentOffsetMode = offsetMode;
  currentLinkMode = linkMode;
  // Noted before Compile, so an atlas that arrives during the layout still makes the counts differ
  // and causes another one.
  atlasesWhenCompiled_ = HTMLLayout::atlasesLoaded;
  compiler_->Compile(html_, maxLineWidth > 0 ? maxLineWidth : engine::Service<engine::Screen>().width,
                     currentDefaultFont.Get(), linkMode == LinkMode::Normal);

  const auto oldPieces = GetTransform().GetChildren();
  // Goes through a copy of the list, as destroying objects may change the original. Any child is
  // removed, not just pieces, so nothing else should be put below this object.
  for (engine::Transform* const piece : std::vector(oldPieces.begin(), oldPieces.end()))
    engine::Service<engine::World>().Destroy(piece->GetSceneObject());
  currentDepth = depth;
  currentLabelOverflow = labelOverflow;
  currentLabelCrispness = labelCrispness;
  Draw();

  if (autoScroll != AutoScrollType::MANUAL && GetSceneObject().IsActiveInHierarchy())
    StartRoutine(ScrollAtEndOfFrame());
  // Listeners run after drawing, so GetTextSize already gives them the new size.
  onUpdated();
  // Call a copy of the callback, as the callback may replace the member.
  if (const auto updated = onUpdatedForScripts) updated();
}

engine::Routine UIHTMLLabel::ScrollAtEndOfFrame() {
  co_await engine::EndOfFrame();
  auto* const view = GetSceneObject().GetComponentInParent<engine::ui::ScrollView>();
  if (!view) co_return;
  // `autoScroll` is read after the wait, so a value set later in the same frame counts.
  view->contentPivot =
      autoScroll == AutoScrollType::AUTO_BOTTOM ? Widget::Pivot::BottomLeft : Widget::Pivot::TopLeft;
  view->ResetPosition();
}

// ---- Pieces

void UIHTMLLabel::Draw() {
  for (const HTMLCompiler::Piece& piece : compiler_->GetPieces()) {
    SceneObject& object = AddPiece(piece);
    if (piece.style.isLink) AddLink(object, piece);
  }
}

SceneObject& UIHTMLLabel::AddPiece(const HTMLCompiler::Piece& piece) {
  SceneObject& object =
      engine::Service<engine::World>().CreateObject(piece.atlas ? "Picture" : "Text", &GetTransform());
  object.SetLayer(GetSceneObject().GetLayer());
  // `more` widens labels only. A text 200 wide gets 200 + 2 + 200 / 50 = 206, while a picture
  // keeps its exact size.
  const auto place = [&](Widget& widget, int32_t more) {
    widget.SetPivot(Widget::Pivot::TopLeft);
    widget.SetDepth(currentDepth);
    widget.SetSize(static_cast<int32_t>(piece.place.width) + more, static_cast<int32_t>(piece.place.height));
    // Places count y downwards but the scene counts it upwards: a piece at y 30 goes to -30.
    object.GetTransform().SetLocalPosition({piece.place.x, -piece.place.y, 0});
  };
  if (piece.atlas) {
    auto& sprite = object.AddComponent<engine::ui::Sprite>();
    sprite.SetAtlas(piece.atlas.Get());
    sprite.SetSpriteName(piece.sprite);
    place(sprite, 0);
    return object;
  }
  auto& label = object.AddComponent<Label>();
  label.SetFont(piece.style.font.Get());
  label.SetFontSize(piece.style.size);
  label.SetFontStyle(piece.style.bold && piece.style.italic ? Label::FontStyle::BoldAndItalic
                     : piece.style.bold                     ? Label::FontStyle::Bold
                     : piece.style.italic                   ? Label::FontStyle::Italic
                                                            : Label::FontStyle::Normal);
  label.SetUnderlined(piece.style.underlined);
  label.SetColor(piece.style.color);
  // The compiler has already dealt with the tags, so the rest must appear literally.
  label.SetMarkup(false);
  label.SetMaxLines(1);
  label.SetCrispness(currentLabelCrispness);
  // Make the label a little wider than calculated: the layout rounds the width of each word, and these errors
  // add up.
  place(label, 2 + static_cast<int32_t>(piece.place.width) / 50);
  label.SetOverflow(currentLabelOverflow);
  label.SetText(piece.text);
  return object;
}

void UIHTMLLabel::AddLink(SceneObject& object, const HTMLCompiler::Piece& piece) {
  object.AddComponent<HTMLLink>().linkText = piece.style.link;
  object.AddComponent<engine::BoxCollider>();
  // A finger that begins on a link can scroll the text.
  object.AddComponent<engine::ui::ScrollDrag>();
  // Needs both the collider added above and the widget that AddPiece has already sized.
  object.GetComponent<Widget>()->ResizeCollider();
  auto& button = object.AddComponent<engine::ui::Button>();
  // A button multiplies its colours with the widget's own colour. So divide the wanted colour by the
  // widget's.
  const Color from = piece.atlas ? Color() : piece.style.color, to = HTMLLayout::linkHoverColor;
  // With an own green of 128/255 and a wanted green of 1, the factor is about 1.99. A channel that
  // is 0 stays 0 whatever the factor, so 1 merely avoids dividing by zero.
  const auto factor = [](float own, float wanted) { return own > 0 ? wanted / own : 1; };
  button.hover = {factor(from.r, to.r), factor(from.g, to.g), factor(from.b, to.b), 1};
  const float pressed = HTMLLayout::linkPressedFactor;
  button.pressed = {pressed, pressed, pressed, 1};
  // The next UpdateHTML destroys the piece, so the handler holds a reference that it can check,
  // not a plain pointer. `linkReceiver` is read at the click and may be set after drawing.
  button.onClick.Add(
      {this, [this, sender = engine::Ref(&object)] {
         if (!linkReceiver || !sender) return;
         const engine::Value argument = engine::Value::Of(sender.Get());
         linkReceiver->GetSceneObject().SendMessage(HTMLLayout::linkFunctionName, {&argument, 1});
       }});
}

}  // namespace interface

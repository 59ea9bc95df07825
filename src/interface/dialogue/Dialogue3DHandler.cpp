/*
 * `Begin` takes a list of texts and `Step` works through it by a countdown, hiding the object
 * after the last one. Two conditions decide whether a text can be seen: `isHeard_`, measured when
 * a text begins, and `isSeen_`, reported from outside through `UpdateVisibleStatus`. A whole list
 * uses either the plain or the rich label, and `ShowText` switches the other's root off.
 */
#include "interface/dialogue/Dialogue3DHandler.h"

#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/World.h"
#include "engine/base/Log.h"

namespace interface {

void Dialogue3DHandler::Describe(engine::TypeBuilder<Dialogue3DHandler>& type) {
  using Self = Dialogue3DHandler;
  type.Base<Component>();
  type.Fields<&Self::textInverval, &Self::visibleDiatance, &Self::plainTextRoot, &Self::richTextRoot>();
}

void Dialogue3DHandler::FindLabels() {
  const engine::SceneObject& object = GetSceneObject();
  if (plainTextRoot && !plainText_) plainText_ = object.GetComponentInChildren<engine::ui::Label>(true);
  if (richTextRoot && !richText_) richText_ = object.GetComponentInChildren<UIHTMLLabel>(true);
}

void Dialogue3DHandler::Begin(std::vector<std::string> texts, bool isRichText, engine::Transform* newOwner) {
  if (texts.empty()) return;
  FindLabels();
  if (isRichText && !richText_)
    engine::Log::Warning("The speech bubble [{0}] can't show rich text without a richTextRoot and a {1}",
                         GetSceneObject().GetName(), engine::TypeOf<UIHTMLLabel>().GetName());
  texts_ = std::move(texts);
  isRichText_ = isRichText;
  if (newOwner) owner = newOwner;
  isRunning_ = true;
  // With the countdown at zero, `Step(0)` below shows the first text at once instead of in the
  // next frame.
  ticker_ = 0;
  textIndex_ = 0;
  GetSceneObject().SetActive(true);
  Step(0);
}

void Dialogue3DHandler::OnFrame() {
  if (isRunning_) Step(engine::Service<engine::World>().GetTime().delta);
}

void Dialogue3DHandler::Step(float delta) {
  ticker_ -= delta;
  if (ticker_ > 0) return;
  // Adding keeps the overshoot: at -0.1 the next text gets 1.9 seconds, so delays don't pile up.
  // The last text also gets its full time, as the bubble closes only at the step after it.
  ticker_ += textInverval;
  if (textIndex_ < texts_.size()) return ShowText(texts_[textIndex_++]);
  isRunning_ = false;
  GetSceneObject().SetActive(false);
}

void Dialogue3DHandler::ShowText(const std::string& text) {
  isHeard_ = IsInVisibleDistance();
  if (isRichText_) {
    if (plainTextRoot) plainTextRoot->SetActive(false);
    if (!richText_) return;
    richTextRoot->SetActive(isHeard_ && isSeen_);
    richText_->SetHtml(text);
    richText_->UpdateHTML();
  } else {
    if (richTextRoot) richTextRoot->SetActive(false);
    if (!plainText_) return;
    const bool shown = isHeard_ && isSeen_;
    plainTextRoot->SetActive(shown);
    // A label that reveals its text letter by letter hides itself at the end, and starts again when enabled.
    // So switch it off and on. If the label's object is `plainTextRoot` itself, leave it off unless `shown`
    // is true.
    engine::SceneObject& label = plainText_->GetSceneObject();
    label.SetActive(false);
    label.SetActive(shown || plainTextRoot != &label);
    plainText_->SetText(text);
  }
}

bool Dialogue3DHandler::IsInVisibleDistance() const {
  const battle::Player* const self = battle::Battlefield::current->GetSelfPlayer();
  // Without a speaker or a player there is no distance to measure, and the text counts as near.
  if (!owner || !self) return true;
  const engine::Vector3 way = self->GetTransform().GetPosition() - owner->GetPosition();
  return way.SquaredLength() <= visibleDiatance * visibleDiatance;
}

void Dialogue3DHandler::UpdateVisibleStatus(bool vis) {
  isSeen_ = vis;
  // Uses the distance from the start of the present text, so a player who walks up sees nothing
  // before the next text.
  const auto& root = isRichText_ ? richTextRoot : plainTextRoot;
  if (root) root->SetActive(vis && isHeard_);
}

}  // namespace interface

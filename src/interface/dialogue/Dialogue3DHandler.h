// A speech bubble: shows texts one after the other while this device's player is near enough.
#pragma once

#include "engine/ui/Label.h"
#include "interface/richtext/UIHTMLLabel.h"

namespace interface {

class Dialogue3DHandler final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Dialogue3DHandler>& type);

  float textInverval = 2;      // seconds for each text
  float visibleDiatance = 15;  // the bubble is hidden if this device's player is further away; in units
  engine::Ref<engine::SceneObject> plainTextRoot;
  engine::Ref<engine::SceneObject> richTextRoot;
  engine::Ref<engine::Transform> owner;  // the speaker

  // A null `newOwner` keeps the present speaker.
  void Begin(std::vector<std::string> texts, bool isRichText, engine::Transform* newOwner);
  bool isRunning() const { return isRunning_; }
  void ShowText(const std::string& text);
  bool IsInVisibleDistance() const;
  // Called when the speaker leaves the screen or comes back.
  void UpdateVisibleStatus(bool vis);

  void OnCreated() override { FindLabels(); }
  void OnFrame() override;

 private:
  void FindLabels();
  void Step(float delta);

  std::vector<std::string> texts_;
  bool isRichText_ = false;
  bool isRunning_ = false;
  bool isHeard_ = false;  // this device's player was near enough when the present text began
  bool isSeen_ = true;    // the speaker is on screen
  float ticker_ = 0;
  size_t textIndex_ = 0;
  engine::Ref<engine::ui::Label> plainText_;
  engine::Ref<UIHTMLLabel> richText_;
};

}  // namespace interface

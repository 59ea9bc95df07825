// Sets up the layout of HTML texts, and passes clicked links to scripts.
#pragma once

#include "engine/Component.h"

namespace interface {

class HTMLManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<HTMLManager>& type);

  // Calls `func` with a link's target each time the player clicks a link.
  void SetLinkListener(engine::ScriptFunction func) { onLinkClickedFunc_ = std::move(func); }
  void ClearLinkListener() { onLinkClickedFunc_ = {}; }
  // A link calls this when it is clicked. `senderGo` is the link's object.
  void onLinkClicked(engine::SceneObject* senderGo);

  void OnCreated() override;

 private:
  engine::ScriptFunction onLinkClickedFunc_;
};

}  // namespace interface

// Sets up the layout of HTML texts, and tells scripts which link was clicked.
#pragma once

#include "engine/Component.h"

namespace interface {

class HTMLManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<HTMLManager>& type);

  // Gets the text of each clicked link.
  void SetLinkListener(engine::ScriptFunction func) { onLinkClickedFunc_ = std::move(func); }
  void ClearLinkListener() { onLinkClickedFunc_ = {}; }
  // Called by the link's piece.
  void onLinkClicked(engine::SceneObject* senderGo);

  void OnCreated() override;

 private:
  engine::ScriptFunction onLinkClickedFunc_;
};

}  // namespace interface

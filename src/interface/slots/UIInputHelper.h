// Calls `onSubmit` when the player submits the text field on the same object.
#pragma once

#include "engine/ui/input/InputField.h"

namespace interface {

class UIInputHelper final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIInputHelper>& type) {
    type.Base<engine::Component>().Properties<&UIInputHelper::onSubmit>();
  }
  using OnSubmitDelegate = engine::Delegate<void()>;
  OnSubmitDelegate onSubmit;

  void OnStarted() override {
    if (auto* const input = GetComponent<engine::ui::InputField>())
      Listen(input->onSubmit, &UIInputHelper::Submit);
  }

 private:
  void Submit() {
    if (const auto submit = onSubmit) submit();
  }
};

}  // namespace interface

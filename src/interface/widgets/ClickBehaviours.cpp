/*
 * Each of the two components registers OnClick as a method, checks there whether it can act, and
 * passes the work on to a shared object; if a check fails, the click does nothing.
 */
#include "interface/widgets/ClickBehaviours.h"

#include "engine/ui/input/Button.h"
#include "engine/ui/input/Toggle.h"
#include "script_slots/LuaFunctionHelper.h"
#include "view/sound/SoundManager.h"

namespace interface {

void LoadRuleUIOnClick::Describe(engine::TypeBuilder<LoadRuleUIOnClick>& type) {
  type.Base<engine::Component>().Fields<&LoadRuleUIOnClick::ruleID>();
  type.Methods<&LoadRuleUIOnClick::OnClick>();
}

void LoadRuleUIOnClick::OnClick() {
  // `OpenRuleUI` is itself a value that can be unset, so it is tested before the call.
  if (!ruleID.empty() && script_slots::LuaFunctionHelper::OpenRuleUI)
    script_slots::LuaFunctionHelper::OpenRuleUI(ruleID);
}

void UIPlaySoundEx::Describe(engine::TypeBuilder<UIPlaySoundEx>& type) {
  type.Base<engine::Component>().Fields<&UIPlaySoundEx::audioClip>();
  type.Methods<&UIPlaySoundEx::OnClick>();
}

void UIPlaySoundEx::OnClick() {
  // Either a Button or a Toggle on the same object is enough.
  if (!GetComponent<engine::ui::Button>() && !GetComponent<engine::ui::Toggle>()) return;
  if (battle::SoundManager::Instance) battle::SoundManager::Instance->PlayUISound(audioClip, 1);
}

}  // namespace interface

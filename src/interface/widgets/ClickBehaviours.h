// What a click on their object does: opens a page of rules, makes a sound.
#pragma once

#include "engine/Component.h"
#include "lockstep/states/Effects.h"

namespace interface {

class LoadRuleUIOnClick final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<LoadRuleUIOnClick>& type);
  std::string ruleID;
  void OnClick();
};

// Of buttons and toggles only.
class UIPlaySoundEx final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIPlaySoundEx>& type);
  battle::AudioEventClip audioClip;
  void OnClick();
};

}  // namespace interface

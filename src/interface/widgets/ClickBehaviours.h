// Components that react to a click on their object: one opens a page of rules, one plays a sound.
#pragma once

#include "engine/Component.h"
#include "lockstep/states/Effects.h"

namespace interface {

// When its object is clicked, opens the page that explains the rule `ruleID`.
class LoadRuleUIOnClick final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<LoadRuleUIOnClick>& type);
  std::string ruleID;
  void OnClick();
};

// Plays a sound when its object is clicked.
class UIPlaySoundEx final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIPlaySoundEx>& type);
  battle::AudioEventClip audioClip;
  void OnClick();
};

}  // namespace interface

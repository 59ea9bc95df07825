/*
 * Compares what a character's template holds with what its parts ask for by type or by name.
 * CheckCharacter looks at one character in three passes: the components beside it, the states its
 * machine can enter, and the clips those states play. States and clips have two sources, the
 * character itself and the template of common states, so both are gathered before a name counts as
 * missing. CheckEffects stands apart and goes over the whole content once, because it holds the
 * names that states give against the list of all effect templates.
 */
#include "authoring/CharacterCheck.h"

#include <algorithm>

#include "battle/actors/loaders/PlayerAnimationLoader.h"
#include "battle/combat/AttackStateEx.h"
#include "battle/combat/Damage.h"
#include "battle/combat/states/LifeStates.h"
#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/CharacterCommonStates.h"
#include "battle/fighters/SCharacterController.h"
#include "battle/fighters/VTCharacterMoveAgent.h"
#include "core/SceneOperations.h"
#include "engine/As.h"
#include "engine/base/Names.h"
#include "engine/scene/animation/LayeredAnimation.h"
#include "engine/scene/animation/LegacyAnimation.h"
#include "lockstep/states/AIAnimationState.h"
#include "lockstep/states/AIBehaviors.h"
#include "lockstep/states/LegacyAnimationCallback.h"

namespace authoring {

// Needs the types to be registered, as it walks the whole registry. The second test drops types
// that derive from `base` but are no components. The text is empty if nothing matches; for two
// matches A and B it is "A" or "B", each in its quotes.
std::string NameComponents(const engine::Type& base) {
  std::string names;
  for (const engine::Type* const type : engine::Registry::All()) {
    if (type->Is(base) && type->Is(engine::TypeOf<engine::Component>()))
      names += engine::Format("{0}\"{1}\"", names.empty() ? "" : " or ", type->GetName());
  }
  return names;
}

namespace {

using battle::AIBehaviors;
using battle::BaseState;
using battle::Character;
using battle::FightableCharacter;
using engine::Format;
using engine::TypeOf;

// Checks for the components that a character needs to move, choose states and lose health. A character that
// doesn't fight may lack all of them, and a fighting building may lack some.
void CheckParts(const FightableCharacter& fighter, packer::Content& content) {
  const engine::SceneObject& object = fighter.GetSceneObject();
  const auto describe = [](const engine::Type& part) {
    return Format("a character takes beside it a component {0}", NameComponents(part));
  };
  // This pair is an error whatever the character is for, while a missing move agent alone is only
  // a warning in the loop below.
  if (object.GetComponent<battle::VTCharacterMoveAgent>() &&
      !object.GetComponent<battle::SCharacterController>())
    content.Complain(fighter, describe(TypeOf<battle::SCharacterController>()));
  const engine::Type* const parts[] = {
      &TypeOf<Lockstep::Collision::VTColliderProxy>(),
      &TypeOf<battle::VTCharacterMoveAgent>(),
      &TypeOf<AIBehaviors>(),
      &TypeOf<battle::Damage>(),
  };
  for (const engine::Type* const part : parts) {
    if (!object.GetComponent(*part)) content.Warn(fighter, describe(*part));
  }
  const auto attacks = object.GetComponentsInChildren<battle::AttackStateEx>(true);
  // An attack state with an empty attackInfos doesn't count: two such states leave this false, and
  // a single entry in either makes it true.
  const bool strikes = std::ranges::any_of(
      attacks, [](const battle::AttackStateEx* attack) { return !attack->attackInfos.empty(); });
  // All that follows concerns this one component, so a further check of other parts has to go
  // above this line.
  if (object.GetComponent<battle::CharacterAttackController>()) return;
  const std::string what = Format("its attacks hit nobody without a component {0} beside it",
                                  NameComponents(TypeOf<battle::CharacterAttackController>()));
  // The character's own attacks make the missing component an error. Without them it matters only
  // beside an AIBehaviorManager, and any other character gets no message.
  if (strikes) {
    content.Complain(fighter, what);
  } else if (object.GetComponent<battle::AIBehaviorManager>()) {
    content.Warn(fighter, what);  // only a warning, as weapons add attacks
  }
}

// The template whose states and clips are added to the character when it is created; null without one.
const engine::SceneObject* FindCommon(const engine::SceneObject& character) {
  const auto* const common = character.GetComponent<battle::CharacterCommonStates>();
  return common ? common->commonStatesPrefab.Get() : nullptr;
}

// Gathers the names by which the character's machine can find a state. On the character only the
// list `states` counts, so a state component that isn't in it is left out. In the common template
// it is the components on statesGameObject that count. A name found in both places appears twice,
// which does no harm, as the callers only ask whether it is there.
std::vector<std::string> ListStates(const engine::SceneObject& character) {
  std::vector<std::string> names;
  // An entry of the list may be empty, hence the test for null.
  const auto add = [&](const BaseState* state) {
    if (state) names.push_back(state->name);
  };
  if (const auto* const machine = character.GetComponent<AIBehaviors>()) {
    for (const auto& state : machine->states) add(state.Get());
  }
  const engine::SceneObject* const common = FindCommon(character);
  // Null is passed along here: without a template, or without an AIBehaviors on it, the result is
  // just the character's own states.
  const auto* const given = common ? common->GetComponent<AIBehaviors>() : nullptr;
  if (given && given->statesGameObject) {
    for (const auto* const state : given->statesGameObject->GetComponents<BaseState>()) add(state);
  }
  return names;
}

// Goes through what the machine needs in order: a state to begin with, a state for the dead and
// bones for them to fall on. Without an AIBehaviors there is nothing to judge, and without a
// Damage the last two steps are skipped.
void CheckStates(const Character& character, packer::Content& content) {
  engine::SceneObject& root = character.GetSceneObject();
  const auto* const machine = root.GetComponent<AIBehaviors>();
  if (!machine) return;
  const std::vector<std::string> names = ListStates(root);
  // Only a warning for players: templates that are added later may contain the missing state.
  const auto tell = [&](const std::string& what) {
    // An AIBehaviorManager beside the machine is what marks a player here.
    root.GetComponent<battle::AIBehaviorManager>() ? content.Warn(*machine, what)
                                                   : content.Complain(*machine, what);
  };
  if (!machine->initialState)
    tell(Format("it never begins without an \"initialState\"{0}", engine::SuggestNames("", names)));
  const auto* const damage = root.GetComponent<battle::Damage>();
  if (!damage) return;
  // An empty defaultDeadStateName is reported too, unless some state has an empty name.
  if (std::ranges::count(names, damage->defaultDeadStateName) == 0)
    tell(Format("its states lack \"{0}\", into which the dead go{1}", damage->defaultDeadStateName,
                engine::SuggestNames(damage->defaultDeadStateName, names)));
  // The missing bone is the same for all dead states of the character, so the first one bears the
  // only complaint.
  const auto deaths = root.GetComponentsInChildren<battle::DeadStateEx>(true);
  if (!deaths.empty() && !CommonExtern::FindChild(&root, battle::DeadStateEx::kRootBone))
    content.Complain(
        *deaths.front(),
        Format("below \"{0}\" there is no object \"{1}\", the root of the bones, on which the dead fall",
               root.GetName(), battle::DeadStateEx::kRootBone));
}

// Gathers the names that can be played, from both kinds of animation. In a LayeredAnimation the
// name of the layer's state counts, not that of a clip inside it; in a LegacyAnimation it is the
// clip's own name, and empty entries are skipped.
std::vector<std::string> ListClips(const engine::SceneObject& object) {
  std::vector<std::string> names;
  for (const auto* const animation : object.GetComponentsInChildren<engine::LayeredAnimation>(true)) {
    for (const auto& layer : animation->m_Layers) {
      for (const auto& state : layer.states) names.push_back(state.name);
    }
  }
  for (const auto* const animation : object.GetComponentsInChildren<engine::LegacyAnimation>(true)) {
    for (const auto& clip : animation->clips) {
      if (clip) names.push_back(clip->name);
    }
  }
  return names;
}

// Checks that the animation clips of the character's states exist. Leaves out characters with a
// PlayerAnimationLoader, whose clips are loaded during the game.
void CheckClipNames(const Character& character, packer::Content& content) {
  const engine::SceneObject& root = character.GetSceneObject();
  const auto all = root.GetComponentsInChildren<engine::LayeredAnimation>(true);
  const auto* const listener = root.GetComponent<battle::LegacyAnimationCallback>();
  if (all.empty() && listener)
    content.Complain(*listener, "there is no LayeredAnimation beside it that it could hear");
  // The comparison needs exactly one LayeredAnimation. With none there is nothing to compare, and
  // with two the names don't tell which of them a state would play on.
  if (all.size() != 1 || root.GetComponent<battle::PlayerAnimationLoader>()) return;
  // ListClips doesn't look into animControllers, so a single layer that has some ends the check
  // instead of causing false complaints.
  const auto hasController = [](const auto& layer) { return !layer.animControllers.empty(); };
  if (std::ranges::any_of(all.front()->m_Layers, hasController)) return;
  std::vector<std::string> clips = ListClips(root);
  if (const engine::SceneObject* const common = FindCommon(root))
    std::ranges::move(ListClips(*common), std::back_inserter(clips));
  // A state plays the animation that bears its own name: a state "run" needs a "run" among the
  // clips. The states of the common template aren't looked at here, only its clips are.
  for (const auto* const played : root.GetComponentsInChildren<battle::AIAnimationState>(true)) {
    if (std::ranges::count(clips, played->name) == 0)
      content.Complain(*played, Format("LayeredAnimation has no state \"{0}\" to play{1}", played->name,
                                       engine::SuggestNames(played->name, clips)));
  }
}

}  // namespace

// A character that is no FightableCharacter skips the first pass, but its states and clips are
// still checked.
void CheckCharacter(const Character& character, packer::Content& content) {
  if (const auto* const fighter = engine::As<FightableCharacter>(&character)) CheckParts(*fighter, content);
  CheckStates(character, content);
  CheckClipNames(character, content);
}

void CheckEffects(packer::Content& content) {
  const std::vector<std::string> effects = content.GetResources(VTPackSystem::ResourceType::Effect);
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const state : root.GetComponentsInChildren<battle::CharacterBaseState>(true)) {
      // Starts empty for each state, so that a complaint lands on the state that gave the name. A
      // name missing in two states is reported twice.
      Character::FXNames names;
      state->CollectPreloadFXs(names);
      for (const std::string& name : names) {
        // Names are matched by LeadsTo and not by equality, so the name in a state needn't be
        // spelled as in the list.
        const auto isIt = [&](const std::string& effect) { return packer::LeadsTo(name, effect); };
        if (!name.empty() && std::ranges::none_of(effects, isIt))
          content.Complain(*state, Format("there is no template \"{0}\" of the type \"Effect\"{1}", name,
                                          engine::SuggestNames(name, effects)));
      }
    }
  });
}

}  // namespace authoring

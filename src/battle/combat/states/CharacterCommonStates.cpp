/*
 * Gives a character the animation clips and states of a shared template. The template is
 * instantiated under the character, its clips are added to the character's animation, and the
 * states that the character lacks are copied beside its own. References in the copies are then
 * redirected from the template's components to their twins on the character.
 */
#include "battle/combat/states/CharacterCommonStates.h"

#include "engine/As.h"
#include "engine/FieldCodec.h"
#include "engine/Instantiate.h"
#include "engine/stage/animation/LegacyAnimation.h"

namespace battle {
namespace {

// What stands for each component of the template on the character.
using Twins = std::map<const engine::Object*, engine::Component*>;

// A reference to anything that isn't in the map stays as it is.
void Redirect(engine::RefBase& reference, void* twins) {
  const auto found = static_cast<const Twins*>(twins)->find(reference.GetObject());
  if (found != static_cast<const Twins*>(twins)->end()) reference = engine::RefBase(found->second);
}

}  // namespace

void CharacterCommonStates::Describe(engine::TypeBuilder<CharacterCommonStates>& type) {
  type.Base<Component>();
  type.Fields<&CharacterCommonStates::commonStatesPrefab>();
}

void CharacterCommonStates::InitCommonStates() {
  if (!commonStatesPrefab) return;
  const engine::Transform& own = GetTransform();
  const engine::SceneObject& common =
      engine::Instantiate(*commonStatesPrefab, own.GetPosition(), own.GetRotation(), &GetTransform());
  MergeAnimations(common);
  auto* const machine = GetComponent<AIBehaviors>();
  const auto* const given = common.GetComponent<AIBehaviors>();
  if (machine && given && given->statesGameObject) MergeStates(*machine, *given);
}

void CharacterCommonStates::MergeAnimations(const engine::SceneObject& common) const {
  const auto* const given = common.GetComponentInChildren<engine::LegacyAnimation>(true);
  if (!given) return;
  for (auto* const animation : GetSceneObject().GetComponentsInChildren<engine::LegacyAnimation>(true)) {
    // The instance hangs under this character, so the search finds its animation too. Only the
    // first other one gets the clips.
    if (animation == given) continue;
    for (const auto& clip : given->clips) {
      if (clip) animation->AddClip(*clip, clip->name);
    }
    return;
  }
}

void CharacterCommonStates::MergeStates(AIBehaviors& machine, const AIBehaviors& common) {
  engine::SceneObject& target =
      machine.statesGameObject ? *machine.statesGameObject : machine.GetSceneObject();
  Twins twins;
  std::vector<engine::Component*> copies;
  std::vector<engine::Ref<BaseState>> added;
  for (engine::Component* const part : common.statesGameObject->GetComponents()) {
    if (engine::As<engine::Transform>(part) || part == &common) continue;
    const auto* const state = engine::As<BaseState>(part);
    // What leads to a state that the character has too must lead to the character's.
    if (BaseState* const own = state ? machine.GetStateByName(state->name) : nullptr) {
      twins[part] = own;
      continue;
    }
    engine::Component& copy = engine::CopyComponent(*part, target);
    twins[part] = &copy;
    copies.push_back(&copy);
    // Components that aren't states are copied as well, but only states join the machine's list.
    if (auto* const copied = engine::As<BaseState>(&copy)) added.emplace_back(copied);
  }
  // Waits until the whole template is mapped, since a copy may refer to a component that comes
  // later: if the first state leads to the second, the second has no twin yet while the first is
  // copied.
  for (engine::Component* const copy : copies) {
    engine::VisitReferences(copy->GetStart(), copy->GetType(), Redirect, &twins);
  }
  machine.states.insert(machine.states.end(), added.begin(), added.end());
}

}  // namespace battle

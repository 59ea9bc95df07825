/*
 * Gives a character the states and clips of a shared template. InitCommonStates instantiates the
 * template as a child of the character, then copies what the character lacks from that child into
 * the character's own animations and state machine. Clips come before states, and the character's
 * layered animation is looked up before the child exists. Wherever a name occurs on both sides,
 * MergeClips and MergeStates keep the character's own entry.
 */
#include "battle/fighters/CharacterCommonStates.h"

#include "collision/SimulatedPose.h"
#include "engine/As.h"
#include "engine/FieldCodec.h"
#include "engine/Instantiate.h"
#include "engine/scene/animation/LayeredAnimation.h"
#include "engine/scene/animation/LegacyAnimation.h"

namespace battle {
namespace {

// Maps each component of the template to its counterpart on the character.
using CopiesByOriginal = std::map<const engine::Object*, engine::Component*>;

// VisitReferences calls this for the references inside a copied component; `twins` is the map that
// MergeStates passes along. A reference to something outside the map, such as an asset, stays as
// it is.
void Redirect(engine::RefBase& reference, void* twins) {
  const auto found = static_cast<const CopiesByOriginal*>(twins)->find(reference.GetObject());
  if (found != static_cast<const CopiesByOriginal*>(twins)->end()) reference = engine::RefBase(found->second);
}

}  // namespace

void CharacterCommonStates::Describe(engine::TypeBuilder<CharacterCommonStates>& type) {
  type.Base<Component>();
  type.Fields<&CharacterCommonStates::commonStatesPrefab>();
}

void CharacterCommonStates::InitCommonStates() {
  if (!commonStatesPrefab) return;
  const Lockstep::Collision::SimulatedPose own(GetTransform());
  // Find the character's animation before the copy is attached: the copy has one, too.
  auto* const layered = GetSceneObject().GetComponentInChildren<engine::LayeredAnimation>(true);
  const engine::SceneObject& common = engine::Instantiate(*commonStatesPrefab, own.GetFloatPosition(),
                                                          own.GetFloatRotation(), &GetTransform());
  MergeAnimations(common);
  if (layered) MergeClips(*layered, common);
  auto* const machine = GetComponent<AIBehaviors>();
  const auto* const given = common.GetComponent<AIBehaviors>();
  if (machine && given && given->statesGameObject) MergeStates(*machine, *given);
}

void CharacterCommonStates::MergeAnimations(const engine::SceneObject& common) const {
  const auto* const given = common.GetComponentInChildren<engine::LegacyAnimation>(true);
  if (!given) return;
  for (auto* const animation : GetSceneObject().GetComponentsInChildren<engine::LegacyAnimation>(true)) {
    // The child made from the template is found by this search too, and adding its clips to itself
    // would be pointless. The return below ends the search after the first animation that is the
    // character's own.
    if (animation == given) continue;
    for (const auto& clip : given->clips) {
      if (clip) animation->AddClip(*clip, clip->name);
    }
    return;
  }
}

// Adds the clips of the common states to the character's own animation, where states look them up. Leaves out
// legacy clips, which a LayeredAnimation refuses.
void CharacterCommonStates::MergeClips(engine::LayeredAnimation& animation,
                                       const engine::SceneObject& common) {
  const auto add = [&](engine::AnimationClip* clip, const std::string& name, int32_t layer) {
    // The first clip under a name on a layer wins. So the character's clips beat the common ones,
    // and common layered clips beat the legacy component's list, which is added later.
    if (clip && !clip->legacy && !animation.FindClip(name, layer)) animation.AddClip(*clip, name, layer);
  };
  if (const auto* const given = common.GetComponentInChildren<engine::LayeredAnimation>(true)) {
    // Layers that the character lacks are dropped: with three common layers and two of its own,
    // only layers 0 and 1 are merged.
    const int32_t layers = std::min(given->GetLayerCount(), animation.GetLayerCount());
    for (int32_t layer = 0; layer < layers; ++layer) {
      for (const auto& state : given->m_Layers[static_cast<size_t>(layer)].states) {
        if (state.name != engine::LayeredAnimation::kDefaultStateName)
          add(state.clip.Get(), state.name, layer);
      }
    }
  }
  if (const auto* const given = common.GetComponentInChildren<engine::LegacyAnimation>(true)) {
    for (const auto& clip : given->clips) {
      if (clip) add(clip.Get(), clip->name, 0);
    }
  }
}

void CharacterCommonStates::MergeStates(AIBehaviors& machine, const AIBehaviors& common) {
  engine::SceneObject& target =
      machine.statesGameObject ? *machine.statesGameObject : machine.GetSceneObject();
  CopiesByOriginal twins;
  std::vector<engine::Component*> copies;
  std::vector<engine::Ref<BaseState>> added;
  for (engine::Component* const part : common.statesGameObject->GetComponents()) {
    // The target already has a transform and the character already has a state machine, so neither
    // is copied.
    if (engine::As<engine::Transform>(part) || part == &common) continue;
    const auto* const state = engine::As<BaseState>(part);
    // Don't copy a state whose name the character has: references to it must lead to the character's state.
    if (BaseState* const own = state ? machine.GetStateByName(state->name) : nullptr) {
      // The character's state stands in for the skipped one, so that copied components which
      // referred to the common state now lead here.
      twins[part] = own;
      continue;
    }
    engine::Component& copy = engine::CopyComponent(*part, target);
    twins[part] = &copy;
    copies.push_back(&copy);
    if (auto* const copied = engine::As<BaseState>(&copy)) added.emplace_back(copied);
  }
  // This needs a second pass: a component may refer to one that comes later in the list, whose
  // copy doesn't exist until the first loop has ended.
  for (engine::Component* const copy : copies) {
    engine::VisitReferences(copy->GetStart(), copy->GetType(), Redirect, &twins);
  }
  machine.states.insert(machine.states.end(), added.begin(), added.end());
}

}  // namespace battle

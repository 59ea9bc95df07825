/*
 * Keeps two lists: the objects that scripts hid, and the parts switched off because of them.
 * Hiding adds to both; showing removes the object first and then restores those parts that no
 * remaining hidden object covers.
 */
#include "battle/room/HiddenObjects.h"

#include <algorithm>

#include "engine/As.h"
#include "engine/scene/rendering/Renderer.h"
#include "lockstep/objects/GameplayObject.h"

namespace battle {
namespace {

std::vector<engine::Ref<engine::SceneObject>> hiddenObjects;
// Renderers and gameplay objects at or below `hiddenObjects`.
std::vector<engine::Ref<engine::Component>> hiddenParts;

bool IsBelowHidden(const engine::Component& part) {
  return std::ranges::any_of(hiddenObjects, [&](const auto& object) {
    return object && part.GetTransform().IsChildOf(object->GetTransform());
  });
}

void ShowPart(engine::Component& part) {
  if (auto* const gameplay = engine::As<GameplayObject>(&part)) {
    gameplay->ShowOnScreen(gameplay->IsVisible());
  } else {
    part.SetEnabled(true);
  }
}

}  // namespace

void HideOnThisDevice(engine::SceneObject& object) {
  // Listed once, so a single `ShowOnThisDevice` ends repeated hiding.
  if (std::ranges::find(hiddenObjects, &object) == hiddenObjects.end()) hiddenObjects.emplace_back(&object);
  for (auto* const part : object.GetComponentsInChildren<GameplayObject>(true)) {
    part->ShowOnScreen(false);
    if (std::ranges::find(hiddenParts, part) == hiddenParts.end()) hiddenParts.emplace_back(part);
  }
  for (auto* const renderer : object.GetComponentsInChildren<engine::Renderer>(true)) {
    // A renderer that was already off isn't recorded, or showing the object would wrongly switch
    // it on.
    if (!renderer->IsEnabled()) continue;
    renderer->SetEnabled(false);
    hiddenParts.emplace_back(renderer);
  }
}

void ShowOnThisDevice(const engine::SceneObject& object) {
  if (std::erase_if(hiddenObjects, [&](const auto& one) { return !one || one == &object; }) == 0) return;
  // If a cart and a crate on it are both hidden, showing the cart leaves the crate's parts in the
  // list.
  std::erase_if(hiddenParts, [](const auto& part) {
    if (part && IsBelowHidden(*part)) return false;
    if (part) ShowPart(*part);
    return true;
  });
}

}  // namespace battle

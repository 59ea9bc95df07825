#include "authoring/NameCheck.h"

#include <algorithm>

#include "battle/effects/ControlLogics.h"
#include "battle/effects/StatusEffect.h"
#include "battle/fighters/Player.h"
#include "engine/NoNames.h"
#include "engine/base/Names.h"

namespace authoring {
namespace {

using engine::Component;
using engine::Format;
using engine::Json;

// Calls visit(event, place) for each sound in the value of a field, with the place of the event's name below
// the component's fields.
template <class Visit>
void ForEachSound(const engine::Field& field, const Json& value, const std::string& place, Visit&& visit) {
  if (value.IsArray()) {
    for (size_t i = 0; i < value.Elements().Size(); ++i)
      ForEachSound(field, value[i], Format("{0}/{1}", place, i), visit);
  } else if (value.IsObject() && field.element == &engine::TypeOf<battle::AudioEventClip>()) {
    visit(value["eventName"].ToText(), place + "/eventName");
  } else if (value.IsObject()) {
    for (const engine::Field& inner : field.element->GetAllFields())
      ForEachSound(inner, value[inner.name], place + "/" + inner.name, visit);
  }
}

// Only warns of missing sounds, as the game goes on without them.
void CheckSounds(const Component& part, const std::vector<std::string>& events, packer::Content& content) {
  constexpr std::string_view kPrefix = "event:/";
  engine::NoNames names;
  for (const engine::Field& field : part.GetType().GetAllFields()) {
    const void* const value = field.In(const_cast<Component&>(part).GetStart());
    ForEachSound(
        field, field.codec->write(value, names), field.name,
        [&](const std::string& event, const std::string& place) {
          const std::string path = event.starts_with(kPrefix) ? event : std::string(kPrefix) + event;
          if (event.empty() || std::ranges::count(events, path) > 0) return;
          content.Warn(
              part, Format("there is no sound event \"{0}\"{1}", event, engine::SuggestNames(path, events)),
              place);
        });
  }
}

}  // namespace

void CheckNames(packer::Content& content) {
  const std::vector<std::string> events = content.GetSoundEvents();
  const std::vector<std::string> states = NamesOfAll<battle::BaseState>(content);
  const std::vector<std::string> effects = NamesOfAll<battle::StatusEffect>(content);
  const auto check = [&](const Component& part, std::string_view field, std::string_view kind,
                         const std::string& name, const std::vector<std::string>& known) {
    if (name.empty() || std::ranges::count(known, name) > 0) return;
    content.Complain(
        part, Format("there is no {0} \"{1}\"{2}", kind, name, engine::SuggestNames(name, known)), field);
  };
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const stun : root.GetComponentsInChildren<battle::StunLogic>(true))
      check(*stun, "stunState", "state", stun->stunState, states);
    for (const auto* const player : root.GetComponentsInChildren<battle::Player>(true))
      check(*player, "statusEffectOnRelive", "status effect", player->statusEffectOnRelive, effects);
    for (const auto* const part : root.GetComponentsInChildren<Component>(true))
      CheckSounds(*part, events, content);
  });
}

}  // namespace authoring

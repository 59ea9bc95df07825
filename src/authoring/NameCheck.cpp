/*
 * Holds the names written in components against what the whole content offers: sound events,
 * states and status effects. CheckNames gathers the three lists once, checks two fields that it
 * knows by their types, and then passes each component to CheckFields. That one turns every field
 * into JSON and walks through it, so it also finds names inside lists and records without knowing
 * the component's type.
 */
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

// Fields that contain names of status effects, in all components and records.
constexpr std::string_view kEffectFields[] = {
    "effectName",
    "buffName",
    "buffNames",
    "buffs",
    "specifiedBuffs",
    "immnueBuffs",
    "addOnEffects",
    "targetFilterBuffName",
    "dependentStatusEffects",
    "repulsiveStatusEffects",
};

// Calls visit(field, value, place) for each value of a field that is no list: for the elements of lists, and
// for records and their fields. `place` is the path of the value below the component's fields.
template <class Visit>
void ForEachValue(const engine::Field& field, const Json& value, const std::string& place, Visit&& visit) {
  // An inert field is left out together with everything below it.
  if (field.isInert) return;
  if (value.IsArray()) {
    // Elements are visited with the field of their list: for `buffs` with "Slow" and "Burn", visit
    // gets the field `buffs` twice, at "buffs/0" and "buffs/1". That is how a name in a list is
    // still recognized by its field.
    for (size_t i = 0; i < value.Elements().Size(); ++i)
      ForEachValue(field, value[i], Format("{0}/{1}", place, i), visit);
    return;
  }
  visit(field, value, place);
  if (!value.IsObject()) return;
  for (const engine::Field& inner : field.element->GetAllFields())
    ForEachValue(inner, value[inner.name], place + "/" + inner.name, visit);
}

// Only warns of missing sounds and status effects, as the game goes on without them.
void CheckFields(const Component& part, const std::vector<std::string>& events,
                 const std::vector<std::string>& effects, packer::Content& content) {
  constexpr std::string_view kPrefix = "event:/";
  const auto check = [&](std::string_view kind, const std::string& name, const std::string& full,
                         const std::vector<std::string>& known, const std::string& place) {
    // The search uses `full`, while the message shows `name` as the author wrote it. An empty name
    // means that none is wanted.
    if (name.empty() || std::ranges::count(known, full) > 0) return;
    content.Warn(part, Format("there is no {0} \"{1}\"{2}", kind, name, engine::SuggestNames(full, known)),
                 place);
  };
  const auto visit = [&](const engine::Field& field, const Json& value, const std::string& place) {
    // Sounds are recognized by the type of the record, so the field that holds them may have any
    // name. The text in eventName is visited again on its own, but kEffectFields doesn't contain
    // that name, so it is reported once.
    if (value.IsObject() && field.element == &engine::TypeOf<battle::AudioEventClip>()) {
      const std::string event = value["eventName"].ToText();
      // An event may be written without its prefix: "ui/click" is looked up as "event:/ui/click",
      // and a name that already has the prefix stays as it is.
      check("sound event", event, event.starts_with(kPrefix) ? event : std::string(kPrefix) + event, events,
            place + "/eventName");
    } else if (value.IsString() && std::ranges::count(kEffectFields, field.name) > 0) {
      check("status effect", value.String(), value.String(), effects, place);
    }
  };
  engine::NoNames names;
  for (const engine::Field& field : part.GetType().GetAllFields()) {
    // The component is only read: the codec's write makes JSON out of the value. The cast is there
    // to get at the start of its memory.
    const void* const value = field.In(const_cast<Component&>(part).GetStart());
    ForEachValue(field, field.codec->write(value, names), field.name, visit);
  }
}

}  // namespace

void CheckNames(packer::Content& content) {
  // All lists are complete before the first object is checked, so a component may name something
  // that is defined in a tree visited later.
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
    // This passes stuns and players a second time. Their fields checked above aren't in
    // kEffectFields; adding them there would report a missing name twice.
    for (const auto* const part : root.GetComponentsInChildren<Component>(true))
      CheckFields(*part, events, effects, content);
  });
}

}  // namespace authoring

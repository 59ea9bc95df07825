/*
 * Fills in the content of floating texts without allocating an object for each one. The overloads
 * that take a status effect's name look up its display data, then delegate to the two that write
 * the shared objects.
 */
#include "battle/fighters/HPChangeArgs.h"

#include "battle/data/StatusEffectDataManager.h"

namespace battle {
namespace {

// Its customData may point to sharedData, so a copy of the args alone still changes with the next
// symbol text.
HPChangeArgs sharedArgs;
HPChangeArgs::CustomData sharedData;

const StatusEffectShowData* FindOnHud(const std::string& buffName) {
  // Gives null alike for an empty name, missing data and an effect kept off the HUD, so callers
  // need one test.
  const StatusEffectShowData* const show =
      buffName.empty() ? nullptr : StatusEffectDataManager::GetStatusEffectShowData(buffName);
  return show && show->visOnHud ? show : nullptr;
}

}  // namespace

void HPChangeArgs::CustomData::Describe(engine::TypeBuilder<CustomData>& type) {
  using Self = CustomData;
  type.Fields<&Self::symbolCode, &Self::valueValid, &Self::fontSize>();
}

void HPChangeArgs::Describe(engine::TypeBuilder<HPChangeArgs>& type) {
  using Self = HPChangeArgs;
  engine::Registry::Add<CustomData>();
  type.Fields<&Self::effect, &Self::type, &Self::value>();
}

HPChangeArgs* HPChangeArgs::Make(HPChangeEffect effect, HPChangeValueType type, double value) {
  // The null drops the symbol of the previous text.
  sharedArgs = {effect, type, value, nullptr};
  return &sharedArgs;
}

HPChangeArgs* HPChangeArgs::Make(HPChangeEffect effect, HPChangeValueType type, double value,
                                 const std::string& symbolCode, int32_t fontSize, bool valueValid) {
  // Follows the field order, where valueValid precedes fontSize, unlike in the parameters.
  sharedData = {symbolCode, valueValid, fontSize};
  sharedArgs = {effect, type, value, &sharedData};
  return &sharedArgs;
}

HPChangeArgs* HPChangeArgs::Make(HPChangeEffect effect, HPChangeValueType type, double value,
                                 const std::string& buffName, bool valueValid) {
  const StatusEffectShowData* const show = FindOnHud(buffName);
  // Without a symbol to show, the text keeps its effect, type and value.
  return show ? Make(effect, type, value, show->hudIcon, show->hudFontSize, valueValid)
              : Make(effect, type, value);
}

HPChangeArgs* HPChangeArgs::Make(const std::string& buffName, const std::string& triggerBuffName) {
  const StatusEffectShowData* const show = FindOnHud(buffName);
  if (!show) return nullptr;
  const StatusEffectShowData* const trigger = FindOnHud(triggerBuffName);
  // With a trigger icon "A" and an added name "B" the symbol is "AB", in the added effect's font
  // size. The value 0 is only a filler, hence the false.
  return Make(HPChangeEffect::None, HPChangeValueType::None, 0,
              trigger ? trigger->hudIcon + show->hudName : show->hudName, show->hudFontSize, false);
}

}  // namespace battle

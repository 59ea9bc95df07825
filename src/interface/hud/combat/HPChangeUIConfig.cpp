/*
 * Turns one change of health into a coloured text and a font size. `MakeLine` first drops changes
 * that show nothing, then rounds the value, picks a colour by the change's type and lets its
 * effect decide on a mark, another colour or a larger size. The colours by type come from a map
 * that is rebuilt from `colorCodeText` at every lookup, so edits to those fields show in the next
 * line.
 */
#include "interface/hud/combat/HPChangeUIConfig.h"

#include "engine/base/Format.h"
#include "interface/hud/BattleUI.h"

namespace interface {

using battle::HPChangeEffect;
using battle::HPChangeValueType;
using engine::TypeBuilder;

void HPChangeUIConfig::FontSize::Describe(TypeBuilder<FontSize>& type) {
  using Self = FontSize;
  type.Fields<&Self::normal, &Self::crit, &Self::specialAtk>().InertFields<&Self::small>();
}

void HPChangeUIConfig::SymbolColorCode::Describe(TypeBuilder<SymbolColorCode>& type) {
  using Self = SymbolColorCode;
  // `MakeLine` reads just these two mark colours, and none of the fields registered as inert here
  // or in the other two structs.
  type.Fields<&Self::crit, &Self::backAttack>()
      .InertFields<&Self::immune, &Self::absorb, &Self::block, &Self::breakAttack, &Self::breakTP,
                   &Self::hitBlood, &Self::recSPOnKill, &Self::recHPOnDam, &Self::recHPOnBlo,
                   &Self::recSPOnDam, &Self::recSPOnBlo, &Self::recSPCommon, &Self::recTPCommon,
                   &Self::damSPCommon, &Self::restrain>();
}

void HPChangeUIConfig::TextColorCode::Describe(TypeBuilder<TextColorCode>& type) {
  using Self = TextColorCode;
  type.Fields<&Self::defualt, &Self::treat, &Self::playerDamage, &Self::playerAttack, &Self::playerCrit,
              &Self::petAttack, &Self::playerBreakAttack, &Self::playerBackAttack, &Self::playerSP,
              &Self::playerTP, &Self::absorb, &Self::restrain>()
      .InertFields<&Self::immune, &Self::block>();
}

void HPChangeUIConfig::Describe(TypeBuilder<HPChangeUIConfig>& type) {
  using Self = HPChangeUIConfig;
  engine::AddTypes<FontSize, SymbolColorCode, TextColorCode>();
  type.Fields<&Self::fontSize, &Self::colorCodeSymbol, &Self::colorCodeText>();
}

void HPChangeUIConfig::Cache() {
  using Type = HPChangeValueType;
  const TextColorCode& colors = colorCodeText;
  textColors = {{Type::None, colors.defualt},
                {Type::Treat, colors.treat},
                {Type::PlayerDamage, colors.playerDamage},
                {Type::PlayerAttack, colors.playerAttack},
                {Type::PlayerCrit, colors.playerCrit},
                {Type::PetAttack, colors.petAttack},
                {Type::PlayerBreakAttack, colors.playerBreakAttack},
                {Type::PlayerBackAttack, colors.playerBackAttack},
                {Type::PlayerSP, colors.playerSP},
                {Type::PlayerTP, colors.playerTP}};
}

// Refills the map on each call, so don't keep a reference to one of its entries across calls.
const std::map<HPChangeValueType, std::string>& HPChangeUIConfig::TextColors() {
  Cache();
  return textColors;
}

std::optional<HPChangeUIConfig::Line> HPChangeUIConfig::MakeLine(const battle::HPChangeArgs& args) {
  using Effect = HPChangeEffect;
  using Type = HPChangeValueType;
  // `PlayerSP` has a colour in the map but gets no line here, and `Immune` gets none whatever the
  // type is.
  if (args.type == Type::Ignore || args.type == Type::PlayerSP || args.effect == Effect::Immune) return {};
  if (args.effect == Effect::Absorb)
    return Line{BattleUI::GetSimpleText("-0", colorCodeText.absorb), fontSize.normal};

  // Rounds away from zero, so that a small change doesn't show as none: -0.2 becomes -1 and 12.3
  // becomes 13.
  const double whole = args.value < 0 ? std::floor(args.value) : std::ceil(args.value);
  const auto number = engine::TruncateTo<int64_t>(whole);
  // A negative number brings its own sign. An exact 0 gives an empty text but still a line, so a
  // critical hit can show its mark alone.
  const std::string text = number == 0 ? std::string() : engine::Format(number > 0 ? "+{0}" : "{0}", number);
  const auto& colors = TextColors();
  const auto known = colors.find(args.type);
  // Types without an entry in the map take the default colour.
  const std::string& color = known == colors.end() ? colorCodeText.defualt : known->second;
  const bool isOwnDamage = args.type == Type::PlayerDamage;
  // Write a mark such as "cri" (critical hit) in a line above the number. Damage to this device's player is
  // shown without marks.
  const auto marked = [&](const char* mark, const std::string& markColor) {
    // A critical hit of -35 reads "cri", a line break and "-35". As own damage it reads "-35"
    // alone, but keeps the larger size.
    return isOwnDamage ? BattleUI::GetFullText("", text, "FFFFFF", color)
                       : BattleUI::GetFullText(mark, "\n" + text, markColor, color);
  };
  switch (args.effect) {
    case Effect::Crit:
      return Line{marked("cri", colorCodeSymbol.crit), fontSize.crit};
    case Effect::BreakAttack:
      return Line{BattleUI::GetSimpleText(text, color), isOwnDamage ? fontSize.specialAtk : fontSize.normal};
    case Effect::BackAttack:
      return Line{marked("bac", colorCodeSymbol.backAttack), fontSize.specialAtk};
    case Effect::Restrain:
      // The restrain colour replaces the colour of the type. Own damage leaves the switch instead
      // and gets the plain line below.
      if (!isOwnDamage)
        return Line{BattleUI::GetSimpleText(text, colorCodeText.restrain), fontSize.specialAtk};
      break;
    default:
      break;
  }
  return Line{BattleUI::GetSimpleText(text, color), fontSize.normal};
}

}  // namespace interface

// Colours and sizes of the numbers that rise over fighters, and the texts for changes of health.
#pragma once

#include <map>
#include <optional>

#include "battle/fighters/HPChangeArgs.h"

namespace interface {

struct HPChangeUIConfig {
  struct FontSize {
    static void Describe(engine::TypeBuilder<FontSize>& type);
    int32_t normal = 60, crit = 90, specialAtk = 90, small = 40;
  };
  // Colours of marks such as "cri", as six hexadecimal digits.
  struct SymbolColorCode {
    static void Describe(engine::TypeBuilder<SymbolColorCode>& type);
    std::string immune = "FFFFFF", absorb = "FFFFFF", crit = "FFFFFF", block = "FFFFFF",
                breakAttack = "FFFFFF", backAttack = "FFFFFF", breakTP = "FFFFFF", hitBlood = "FFFFFF",
                recSPOnKill = "FFFFFF", recHPOnDam = "FFFFFF", recHPOnBlo = "FFFFFF", recSPOnDam = "FFFFFF",
                recSPOnBlo = "FFFFFF", recSPCommon = "FFFFFF", recTPCommon = "FFFFFF", damSPCommon = "FFFFFF",
                restrain = "FFFFFF";
  };
  struct TextColorCode {
    static void Describe(engine::TypeBuilder<TextColorCode>& type);
    std::string defualt = "FFFFFF", treat = "00FF00", playerDamage = "FF0000", playerAttack = "FFFFFF",
                playerCrit = "FFFF00", petAttack = "FFA500", playerBreakAttack = "FFFF00",
                playerBackAttack = "FFFF00", playerSP = "0099DD", playerTP = "FF44FF", immune = "0000FF",
                absorb = "F0F0F0", block = "A5A5A5", restrain = "FF7500";
  };
  static void Describe(engine::TypeBuilder<HPChangeUIConfig>& type);

  FontSize fontSize;
  SymbolColorCode colorCodeSymbol;
  TextColorCode colorCodeText;
  std::map<battle::HPChangeValueType, std::string> textColors;

  void Cache();
  // Colours of the numbers for each type of health change, built from `colorCodeText`.
  const std::map<battle::HPChangeValueType, std::string>& TextColors();

  struct Line {
    std::string text;
    int32_t fontSize = 0;
  };
  // Returns the text for a change of health; null if that change shows none.
  std::optional<Line> MakeLine(const battle::HPChangeArgs& args);
};

}  // namespace interface

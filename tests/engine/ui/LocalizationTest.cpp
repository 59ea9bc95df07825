/*
 * Checks that a language's table, given as text by a load function, is read and that another
 * language replaces it whole.
 */
#include "engine/ui/Localization.h"

#include <gtest/gtest.h>

namespace engine::ui {
namespace {

TEST(Localization, ReadsTheTableOfTheLanguage) {
  Localization::loadFunction = [](const std::string& language) {
    // The first comma ends the key; later ones belong to the value.
    return language == "en" ? "Size,{0}, and more\r\nLines,a\\nb\nnothing\n" : std::string("Size,{0} groß");
  };
  Localization::SetLanguage("en");
  EXPECT_EQ(Localization::Get("Size", "3 MB"), "3 MB, and more");
  EXPECT_EQ(Localization::Get("Lines"), "a\nb");
  EXPECT_FALSE(Localization::Exists("nothing"));
  Localization::SetLanguage("de");
  EXPECT_EQ(Localization::Get("Size", 4), "4 groß");
  EXPECT_EQ(Localization::Get("Lines"), "Lines") << "the other language had it";
  // The function is static and would otherwise stay for later tests.
  Localization::loadFunction = nullptr;
}

}  // namespace
}  // namespace engine::ui

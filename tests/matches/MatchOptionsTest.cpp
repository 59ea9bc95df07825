/*
 * Checks how a command line becomes MatchOptions and back again. Arguments that were read are
 * written out and read once more, faulty ones must raise an error with an exact text, and the help
 * text is held against what the reader really accepts. A new option therefore has to appear in the
 * names, in the help text and in the reader alike.
 */
#include "matches/MatchOptions.h"

#include <gmock/gmock.h>

#include <regex>

#include "matches/MatchHelp.h"

namespace matches {
namespace {

TEST(MatchOptions, AreWrittenAsTheyWereRead) {
  const std::vector<std::string> arguments = {
      "--seconds", "14",          "--map",    "ruins",         "--fps",     "15,144",
      "--link",    "delay=5",     "--before", "battle,result", "--hostile", "--work",
      "/work",     "--no-replay", "--seeds",  "3-9",           "content"};
  const MatchOptions options = MatchOptions::Read(arguments);
  EXPECT_EQ(options.frameRates, (std::array{15, 144}));
  EXPECT_THAT(options.before, testing::ElementsAre("battle", "result"));
  EXPECT_FALSE(options.replay);
  // The options are compared by their text, which leaves out --work and the content, so a loss of
  // those two wouldn't show here.
  EXPECT_EQ(MatchOptions::Read(options.GetArguments()).ToString(), options.ToString());
  EXPECT_EQ(
      options.ToString(),
      "--seconds 14 --map ruins --fps 15,144 --link delay=5 --before battle,result --hostile --no-replay "
      "--seeds 3-9");
}

TEST(MatchOptions, FaultyArgumentsAreNamed) {
  const std::pair<std::vector<std::string>, const char*> cases[] = {
      {{"--players", "11", "content"}, "--players takes 2 to 10"},
      {{"--map", "desert", "content"}, "--map doesn't take desert"},
      {{"--displays", "whole,half", "content"}, "--displays doesn't take half"},
      {{"content", "--seed"}, "--seed needs a value"},
      {{"--faster", "content"}, "unknown option --faster"},
      {{"--plain"}, "there is no content to play"}};
  for (const auto& [arguments, text] : cases) {
    try {
      MatchOptions::Read(arguments);
      // Only reached if Read accepts the faulty arguments.
      ADD_FAILURE() << text;
    } catch (const std::exception& error) {
      EXPECT_STREQ(error.what(), text);
    }
  }
}

TEST(MatchOptions, TheHelpTextDescribesEachOption) {
  std::vector<std::string> described;
  const std::string help = kUsage;
  // Matches a line such as "  --name VALUE text". The second group takes part only if a word with
  // a capital first letter follows the name, which marks an option with a value.
  const std::regex line("\n  (--\\S+)( [A-Z]\\S*)? ");
  for (std::sregex_iterator i(help.begin(), help.end(), line), end; i != end; ++i) {
    const std::string name = (*i)[1];
    described.push_back(name);
    std::string error;
    try {
      MatchOptions::Read({{name}});
    } catch (const std::exception& caught) {
      error = caught.what();
    }
    // Read gets the name alone. An option with a value must then complain about the missing value,
    // and a plain one must not, though it may fail for another reason.
    EXPECT_EQ(error == name + " needs a value", (*i)[2].matched) << name;
  }
  // The order counts too: the help text has to list the options in the order of GetNames.
  EXPECT_EQ(described, MatchOptions::GetNames());
}

}  // namespace
}  // namespace matches

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <optional>
#include <set>

#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Folders.h"
#include "engine/Input.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "tests/support/TestFolder.h"

namespace engine {
namespace {

using testing::ElementsAre;

// Sets an environment variable, and restores it at the end of this object's life.
class Variable {
 public:
  Variable(const char* name, const char* value) : name_(name) {
    const char* const before = std::getenv(name);
    if (before) before_ = before;
    // The old value has to be copied before this call, since setenv may invalidate the pointer
    // that getenv returned.
    setenv(name, value, 1);
  }
  // A variable that did not exist before is removed, because an empty value is not the same as
  // none.
  ~Variable() { before_ ? setenv(name_, before_->c_str(), 1) : unsetenv(name_); }
  Variable(const Variable&) = delete;

 private:
  // Held without a copy, so the name must outlive this object; the tests pass literals.
  const char* name_;
  std::optional<std::string> before_;
};

class ServicesTest : public testing::Test {
 protected:
  const TestFolder folder;
};

TEST_F(ServicesTest, PreferencesOutliveRestarts) {
  const std::filesystem::path file = folder.path / "deep" / "preferences.json";
  {
    Preferences preferences(file);
    preferences.SetInt("int", -7);
    preferences.SetFloat("float", 0.1f);
    // A quote, a line break and non-ASCII text must all survive the escaping in the file.
    preferences.SetString("text", "a \"b\"\n语言");
    // Neither string is valid UTF-8: the key ends in a lead byte without its followers, and the
    // value is half of a four-byte sequence. Both must come back byte for byte.
    preferences.SetString("cut \xE4", "\xF0\x9F");
    preferences.SetInt("gone", 1);
    preferences.Delete("gone");
    // The same number of another kind is a change.
    preferences.SetFloat("kind", 1);
    preferences.SetInt("kind", 1);
  }
  // Nothing above calls Save, so the values must have reached the file by the time the first
  // object's scope ended.
  const Preferences preferences(file);
  EXPECT_EQ(preferences.GetInt("int"), -7);
  EXPECT_EQ(preferences.GetFloat("float"), 0.1f);
  EXPECT_EQ(preferences.GetString("text"), "a \"b\"\n语言");
  EXPECT_EQ(preferences.GetString("cut \xE4"), "\xF0\x9F");
  EXPECT_EQ(preferences.GetInt("kind"), 1);
  EXPECT_FALSE(preferences.Has("gone"));
  EXPECT_EQ(preferences.GetInt("gone", 5), 5);
  // A value of another kind counts as missing and gives the fallback.
  EXPECT_EQ(preferences.GetInt("text", 5), 5);
  // Nothing but the file itself is left behind.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(file.parent_path()), {}), 1);
}

TEST_F(ServicesTest, PreferencesThatFoundNoRoomAreSavedLater) {
  const LogCapture log;
  SteppedClock clock;
  const ServiceStandIn<Clock> clockIn(clock);
  const std::filesystem::path blocked = folder.path / "blocked";
  // A plain file where a folder is needed makes every save fail until it is removed.
  WriteFile(blocked, "in the way");
  Preferences preferences(blocked / "preferences.json");
  preferences.SetInt("a", 1);
  // 700 frames of 16 ms are 11.2 seconds of failing saves, which together may log just one line.
  for (int frame = 0; frame < 700; ++frame) {
    preferences.Save();
    clock.Advance(std::chrono::milliseconds(16));
  }
  EXPECT_EQ(log.Lines().size(), 1u);
  std::filesystem::remove(blocked);
  // Moves time on first, so that the next Save is not held back by the failures before it.
  clock.Advance(std::chrono::seconds(5));
  preferences.Save();
  EXPECT_EQ(Preferences(blocked / "preferences.json").GetInt("a"), 1);
}

TEST_F(ServicesTest, BrokenPreferencesAreSetAside) {
  const LogCapture log;
  const std::filesystem::path file = folder.path / "preferences.json";
  // The text stops before the value, so it cannot be parsed.
  WriteFile(file, "{\"a\": ");
  Preferences preferences(file);
  preferences.SetInt("a", 1);
  preferences.Save();
  // The unreadable bytes are kept under another name, while the usual name takes the new values.
  EXPECT_EQ(ReadFile(file.string() + ".broken"), "{\"a\": ");
  EXPECT_EQ(Preferences(file).GetInt("a"), 1);
  EXPECT_TRUE(log.Contains("were lost"));
}

TEST_F(ServicesTest, FoldersFollowTheDesktopsSettings) {
  const Variable home("HOME", "/home/somebody");
  const Variable data("XDG_DATA_HOME", "/data");
  // The XDG rules accept only absolute paths, so this one is ignored and the folder falls back to
  // .config below HOME.
  const Variable settings("XDG_CONFIG_HOME", "relative");
  const auto folders = Folders::Make();
  EXPECT_EQ(folders->persistentData, "/data/vantorel");
  EXPECT_EQ(folders->preferences, "/home/somebody/.config/vantorel");
}

TEST_F(ServicesTest, TheDeviceKeepsItsId) {
  Folders folders;
  folders.preferences = folder.path;
  const ServiceStandIn<Folders> replaced(folders);
  // Each Make stands for a new start of the program, so the id has to come from the preferences
  // folder.
  const std::string id = Device::Make()->GetUniqueID();
  EXPECT_EQ(id.size(), 32u);
  EXPECT_EQ(Device::Make()->GetUniqueID(), id);
  folders.preferences = folder.path / "another";
  EXPECT_NE(Device::Make()->GetUniqueID(), id);
}

TEST_F(ServicesTest, TheDeviceNamesItsLanguage) {
  const auto device = Device::Make();
  // The region tells the two kinds of Chinese apart, the encoding and the @ suffix are ignored,
  // and "fil" must not be mistaken for "fi", which is Finnish.
  const std::pair<const char*, const char*> cases[] = {
      {"fr_FR.UTF-8", "French"},       {"zh_CN.UTF-8", "ChineseSimplified"},
      {"zh_TW", "ChineseTraditional"}, {"fil_PH.UTF-8", "Unknown"},
      {"de@euro", "German"},           {"C.UTF-8", "English"},
  };
  for (const auto& [locale, language] : cases) {
    // LC_ALL overrides the other locale variables. The device was made before it changed, so the
    // language is looked up on each call.
    const Variable variable("LC_ALL", locale);
    EXPECT_EQ(device->GetLanguage(), language) << locale;
  }
}

TEST_F(ServicesTest, OnlyAddressesAreOpened) {
  const LogCapture log;
  // None of these starts with a scheme: they are empty, an option, a path and a colon with nothing
  // before it. Each is refused with one logged line.
  for (const std::string url : {"", "--help", "/bin/sh", ":x"}) Device::Make()->OpenUrl(url);
  EXPECT_EQ(log.Lines().size(), 4u);
}

TEST(Clock, LocalTimeFollowsTheOffset) {
  // This is 22:13:20.123 UTC, so eight hours more give 06:13 on the next day.
  SteppedClock clock(1'700'000'000'123);
  clock.SetLocalOffset(std::chrono::hours(8));
  // Taking away the start of the local day leaves the time of day.
  const std::chrono::hh_mm_ss time(clock.LocalTime() -
                                   std::chrono::floor<std::chrono::days>(clock.LocalTime()));
  EXPECT_EQ(time.hours().count(), 6);
  EXPECT_EQ(time.minutes().count(), 13);
  // The stepped clock starts at zero and jumps to 2 s instead of waiting, which moves UTC by 2000
  // ms as well.
  clock.SleepUntil(std::chrono::seconds(2));
  EXPECT_EQ(clock.UtcMilliseconds(), 1'700'000'002'123);
}

TEST(Clock, FollowsAChangedTimeZone) {
  const auto clock = Clock::Make();
  // POSIX counts these offsets westwards, so "XYZ-9" lies nine hours ahead of UTC. One clock
  // serves both zones and must notice the change.
  for (const auto& [zone, hours] : {std::pair("UTC0", 0), std::pair("XYZ-9", 9)}) {
    const Variable variable("TZ", zone);
    EXPECT_EQ(clock->LocalOffset(0), std::chrono::hours(hours));
  }
}

TEST(Random, RangesReachTheirEnds) {
  // The fixed seed repeats the same draws in every run, so the checks on the spread below cannot
  // fail by chance.
  Random random(1);
  std::set<int> below, between;
  // Both start beyond the opposite end of the range, so the first draw replaces them.
  float low = 1, high = 0;
  for (int i = 0; i < 1000; ++i) {
    // Below leaves out its upper end, while Between includes both ends and takes them in either
    // order.
    below.insert(random.Below(-1, 2));
    between.insert(random.Between(2, -1));
    const float value = random.Between(0.25f, 0.75f);
    low = std::min(low, value);
    high = std::max(high, value);
    EXPECT_LE(random.InsideUnitSphere().Length(), 1.0f);
  }
  EXPECT_THAT(below, ElementsAre(-1, 0, 1));
  EXPECT_THAT(between, ElementsAre(-1, 0, 1, 2));
  EXPECT_TRUE(low >= 0.25f && low < 0.26f && high > 0.74f && high <= 0.75f);
  // An empty range gives its lower end.
  EXPECT_EQ(random.Below(3, 3), 3);
  // This range has 2^32 values, a count that does not fit into 32 bits; the call only has to
  // return.
  random.Between(std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max());

  std::vector<int> items{0, 1, 2, 3, 4, 5, 6, 7};
  random.Shuffle(std::span(items));
  EXPECT_THAT(items, testing::UnorderedElementsAre(0, 1, 2, 3, 4, 5, 6, 7));
  EXPECT_FALSE(std::ranges::is_sorted(items));
}

TEST(Input, EachFingerShowsEveryPhase) {
  using enum TouchPhase;
  Input input;
  const auto frame = [&] {
    input.BeginFrame();
    std::vector<std::pair<int, TouchPhase>> seen;
    for (const Touch& touch : input.GetTouches()) seen.emplace_back(touch.finger, touch.phase);
    return seen;
  };
  const auto are = [](auto... touches) { return ElementsAre(std::pair<int, TouchPhase>(touches)...); };
  using T = std::pair<int, TouchPhase>;
  // Finger 2 begins, ends and begins again before one frame. A finger shows one phase per frame,
  // so these three are spread over three frames.
  input.ReportTouch(1, Began, {});
  input.ReportTouch(2, Began, {});
  input.ReportTouch(2, Ended, {});
  input.ReportTouch(2, Began, {});
  EXPECT_THAT(frame(), are(T(1, Began), T(2, Began)));
  input.ReportTouch(1, Moved, {1, 0});
  // Moves within a frame merge into one that has the last position.
  input.ReportTouch(1, Moved, {2, 0});
  EXPECT_THAT(frame(), are(T(1, Moved), T(2, Ended)));
  EXPECT_EQ(input.GetTouches()[0].position, (Vector2{2, 0}));
  EXPECT_THAT(frame(), are(T(1, Stationary), T(2, Began)));
  // An end that never came is made up for.
  input.ReportTouch(1, Began, {});
  // Finger 1 was still down, so its old touch is cancelled first and the new one begins a frame
  // later, now listed behind finger 2.
  EXPECT_THAT(frame(), are(T(1, Cancelled), T(2, Stationary)));
  EXPECT_THAT(frame(), are(T(2, Stationary), T(1, Began)));
}

TEST(Input, AKeyHitBetweenFramesShowsDownAndUp) {
  Input input;
  // Back is reported, but it is read as Escape.
  input.ReportKey(Key::Back, true);
  input.ReportKey(Key::Back, false);
  EXPECT_FALSE(input.WentDown(Key::Escape));
  input.BeginFrame();
  EXPECT_TRUE(input.WentDown(Key::Escape) && input.WentUp(Key::Escape) && !input.IsHeld(Key::Escape));
  input.ReportKey(Key::Q, true);
  input.BeginFrame();
  // A repeated report of a held key is not a second press.
  input.ReportKey(Key::Q, true);
  input.BeginFrame();
  EXPECT_TRUE(!input.WentDown(Key::Escape) && input.IsHeld(Key::Q) && !input.WentDown(Key::Q));
  // Reporting an unknown button is tolerated; asking for one throws.
  input.ReportButton(7, true);
  EXPECT_THROW(input.IsButtonHeld(7), std::out_of_range);
}

TEST(Input, AMouseButtonChangesOnceAFrameWhereItWasPressed) {
  Input input;
  // A frame takes in reports up to one button change, so the press is seen at 1, the release at 2
  // and the last move at 3.
  input.ReportMouse({1, 0});
  input.ReportButton(0, true);
  input.ReportMouse({2, 0});
  input.ReportButton(0, false);
  input.ReportMouse({3, 0});
  input.BeginFrame();
  EXPECT_TRUE(input.ButtonWentDown(0) && input.IsButtonHeld(0) && !input.ButtonWentUp(0));
  EXPECT_EQ(input.GetMousePosition(), (Vector2{1, 0}));
  // Inside the callback the buttons look untouched, although this frame has a press.
  input.HideDuring([&] { EXPECT_FALSE(input.ButtonWentDown(0) || input.IsButtonHeld(0)); });
  input.BeginFrame();
  EXPECT_TRUE(input.ButtonWentUp(0) && !input.IsButtonHeld(0) && !input.ButtonWentDown(0));
  EXPECT_EQ(input.GetMousePosition(), (Vector2{2, 0}));
  input.BeginFrame();
  EXPECT_FALSE(input.ButtonWentUp(0));
  EXPECT_EQ(input.GetMousePosition(), (Vector2{3, 0}));
}

}  // namespace
}  // namespace engine

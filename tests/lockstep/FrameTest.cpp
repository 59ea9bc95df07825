/*
 * Checks how inputs and frames travel as JSON and what reading them tolerates. Inputs are written,
 * read and written again, and both texts must match; ReadAndRecord does the same for whole frames.
 * Values out of range are cut to what a player can do, and an unusable input or player entry is
 * dropped alone, while a frame that is unusable as a whole throws. Merging two frames replaces
 * inputs by player and by key or event.
 */
#include "tests/lockstep/TestBattle.h"

namespace battle {
namespace {

// The height 34 is there to get lost: the JSON has only dirX and dirZ, so an input that was read
// has y = 0.
LockstepInput Key(BattleKeyType key, int64_t charge = 0) {
  return {key, BattleKeyState::KeyDown, LVector3::FromRaw(12, 34, -56), LFloat::FromRaw(charge), 0, {}};
}
// An input is either a key or an event. With an eventID set, ToJson writes no key, state or
// direction.
LockstepInput EventInput(int32_t id, const Json& params) {
  return {BattleKeyType::None, BattleKeyState::KeyNone, {}, {}, id, params};
}

// Reads a frame with these inputs of one player. Expects that its recording is read as the same frame.
LockstepFrame ReadAndRecord(const Json& inputs) {
  LockstepFrame played, recorded;
  played.FromJson(
      Json::Object({{"frameID", 1},
                    {"playerInputs", Json::Array({Json::Object({{"playerID", 1}, {"inputs", inputs}})})}}));
  const std::string text = played.ToJson().Write();
  recorded.FromJson(Json::Parse(text));
  EXPECT_EQ(recorded.ToJson().Write(), text);
  return played;
}

// Empty and null parameters are both left out, a plain value goes as it is, and an object becomes
// a list of name, value and type.
TEST(LockstepInput, KeepsItsJsonForm) {
  const struct {
    LockstepInput input;
    const char* text;
  } cases[] = {
      {Key(BattleKeyType::Skill, 7), R"({"key":2,"state":1,"dirX":12,"dirZ":-56,"storageValue":7})"},
      {EventInput(9, Json::Object()), R"({"eventID":9})"},
      {EventInput(9, nullptr), R"({"eventID":9})"},
      {EventInput(9, 5), R"({"eventID":9,"eventParams":5})"},
      {EventInput(9, Json::Object({{"dirX", 3}, {"who", "x"}})),
       R"({"eventID":9,"eventParams":[{"name":"dirX","value":3,"valueType":"Int64"},)"
       R"({"name":"who","value":"x","valueType":"String"}]})"},
  };
  for (const auto& [input, text] : cases) {
    EXPECT_EQ(input.ToJson().Write(), text);
    const LockstepInput read = LockstepInput::FromJson(Json::Parse(text));
    EXPECT_EQ(read.ToJson().Write(), text);
    // The text of an event has no key, so reading must fall back to None and not to key 0, which
    // is Attack.
    EXPECT_EQ(read.key, input.key);
    EXPECT_EQ(read.dir.y, LFloat::zero);
  }
}

// Peers may send anything.
TEST(LockstepInput, IsNeverMoreThanAPlayerCanDo) {
  // Squares of such numbers don't fit into 64 bits, so the direction has to be shortened without
  // computing them directly.
  constexpr int64_t kHuge = std::numeric_limits<int64_t>::max();
  const struct {
    int64_t dirX, dirZ, charge;
    LVector3 dir;
    int64_t kept;
  } cases[] = {{7072, -7072, 10000, LVector3::FromRaw(7072, 0, -7072), 10000},
               {0, 3000, -1, LVector3::FromRaw(0, 0, 3000), 0},
               {0, 50000, 10001, LVector3::forward, 10000},
               {-kHuge, 0, kHuge, LVector3::left, 10000}};
  // Raw 10000 is 1. The first direction is about 10001 long and stays as it is, so rounding is
  // tolerated; 50000 is cut to length 1, and 3000 stays short. The charge is kept within 0 to
  // 10000.
  for (const auto& test : cases) {
    const LockstepInput input = LockstepInput::FromJson(
        Json::Object({{"dirX", test.dirX}, {"dirZ", test.dirZ}, {"storageValue", test.charge}}));
    EXPECT_EQ(input.dir, test.dir) << test.dirX;
    EXPECT_EQ(input.storageValue.RawValue(), test.kept);
  }
}

// A frame with more than a player may send loses just that, on every client alike.
TEST(LockstepFrame, NobodySendsMoreThanAMatchNeeds) {
  const engine::LogCapture log;
  // const holds only the handle: add() still appends elements through it.
  const Json inputs = Json::Array();
  const auto add = [&](const Json& params) {
    inputs.Elements().Add(Json::Object({{"eventID", 5}, {"eventParams", params}}));
  };
  inputs.Elements().Add(Key(BattleKeyType::Move).ToJson());
  add(std::string(12'000'000, 'x'));
  Json many = Json::Array();
  for (int32_t i = 0; i < 100'000; ++i) many.Elements().Add(i);
  add(many);
  // With the move, the long text and the long list, each player sends 5003 inputs.
  for (int32_t i = 0; i < 5000; ++i) add("small");
  const auto read = [&](int32_t players) {
    LockstepFrame frame;
    Json entries = Json::Array();
    for (int32_t id = 1; id <= players; ++id) {
      entries.Elements().Add(Json::Object({{"playerID", id}, {"inputs", inputs}}));
    }
    frame.FromJson(Json::Object({{"frameID", 1}, {"playerInputs", entries}}));
    return frame;
  };
  const LockstepFrame frame = read(2);
  // The limits cut each player's own list. The move at its front survives, and fewer than 1000
  // inputs remain.
  for (const auto& player : frame.playerInputs) {
    EXPECT_EQ(player.inputs.at(0).key, BattleKeyType::Move);
    EXPECT_LT(player.inputs.size(), 1000u);
  }
}

// Move 10 takes the place of Move 1, and Attack 2 stays. The later event 1 replaces the earlier
// one in its place, ahead of event 2. Player 5, whom the other frame doesn't name, keeps
// everything.
TEST(LockstepFrame, MergesByKeyAndEvent) {
  LockstepFrame frame, other;
  frame.AddPlayerInput(4).inputs = {Key(BattleKeyType::Move, 1), Key(BattleKeyType::Attack, 2)};
  frame.AddPlayerInput(5).inputs = {Key(BattleKeyType::Move, 3)};
  other.frameID = 8;
  other.AddPlayerInput(4).inputs = {Key(BattleKeyType::Move, 10), EventInput(1, 1), EventInput(2, 2),
                                    EventInput(1, 3)};
  frame.UpdateInputs(other);
  EXPECT_EQ(frame.frameID, 8);
  // An e marks the parameters of an event; the other numbers are raw charges.
  std::string result;
  for (const auto& player : frame.playerInputs) {
    result += std::to_string(player.playerID) + ":";
    for (const auto& input : player.inputs) {
      result += input.eventID ? input.eventParams.ToText() + "e "
                              : std::to_string(input.storageValue.RawValue()) + " ";
    }
  }
  EXPECT_EQ(result, "4:10 2 3e 2e 5:3 ");
}

// Else a recorded battle would play another one than all clients saw.
TEST(LockstepFrame, ARecordingKeepsExactlyWhatWasPlayed) {
  const auto input = [](const char* type, const std::string& value) {
    return Json::Object(
        {{"eventID", 5},
         {"eventParams",
          Json::Array({Json::Object({{"name", "x"}, {"value", value}, {"valueType", type}})})}});
  };
  std::string numbers = "[0";
  for (int i = 0; i < 4000; ++i) numbers += ",0";
  // Two of the five may stay. The broken character has to be the second, so one of the two before
  // it is dropped, and so are the nan and the last, longest list.
  const Json inputs = Json::Array(
      {input("Array", numbers + "]"), input("Array", std::string(250, '[') + std::string(250, ']')),
       input("Array", "[\"\\ud83d\"]"), input("Double", "nan"), input("Array", numbers + ",0]")});
  const engine::LogCapture log;
  const LockstepFrame played = ReadAndRecord(inputs);
  ASSERT_EQ(played.playerInputs[0].inputs.size(), 2u);
  const Json& params = played.playerInputs[0].inputs[1].eventParams;
  // Half of a surrogate pair is no character. It is replaced when the frame is read, so the played
  // and the recorded frame agree.
  EXPECT_EQ(LockstepInput::ReadParameters(params).Write(), "{\"x\":[\"\uFFFD\"]}");
}

// Some servers pass on parameters as objects, which take more space in a recording.
TEST(LockstepFrame, ARecordingKeepsParametersThatCameAsObjects) {
  Json many = Json::Object();
  for (int32_t i = 0; i < 2000; ++i) many.Members().Add(std::to_string(i), i);
  const Json deep = Json::Object({{"x", Json::Parse(std::string(250, '[') + std::string(250, ']'))}});
  for (const Json& params : {Json::Object({{"x", 1}}), many, deep}) {
    const engine::LogCapture log;
    const Json inputs = Json::Array({Json::Object({{"eventID", 5}, {"eventParams", params}})});
    // The check is inside the helper. Whether the large parameters are kept is left open, as long
    // as the recording reads as the same.
    ReadAndRecord(inputs);
  }
}

// Missing fields are filled in: no frameID means 0, no inputs means none. Two entries of one
// player both stay. Reading into a used frame leaves nothing of what it held.
TEST(LockstepFrame, ReadsAllOrThrows) {
  LockstepFrame frame;
  frame.FromJson(Json::Parse(R"({"playerInputs":[{"playerID":3},{"playerID":3,"inputs":[{}]}]})"));
  EXPECT_EQ(frame.frameID, 0);
  ASSERT_EQ(frame.playerInputs.size(), 2u);
  EXPECT_EQ(frame.playerInputs[1].inputs.size(), 1u);

  frame.FromJson(Json::Parse(R"({"frameID":1})"));
  EXPECT_TRUE(frame.playerInputs.empty());

  const engine::LogCapture log;
  // What one faulty peer sends must not stop the battle for all.
  frame.FromJson(Json::Parse(
      R"({"frameID":5,"playerInputs":[{"playerID":3,"inputs":[{"key":6},{"key":-1},{"key":0,"state":3},7,{"dirX":[]},)"
      R"({"eventID":{}},{"key":1}]}]})"));
  // Out of seven inputs only the last is usable; keys 6 and -1 and state 3 are outside their
  // enums.
  ASSERT_EQ(frame.playerInputs[0].inputs.size(), 1u);
  EXPECT_EQ(frame.playerInputs[0].inputs[0].key, BattleKeyType::Move);

  frame.FromJson(Json::Parse(
      R"({"playerInputs":[null,{"playerID":3,"inputs":3},{"playerID":"x"},{"playerID":4,"inputs":[{}]}]})"));
  // Entries without a usable playerID go. Player 3 stays, with no inputs, since only its list is
  // unusable.
  ASSERT_EQ(frame.playerInputs.size(), 2u);
  EXPECT_TRUE(frame.playerInputs[0].inputs.empty());
  EXPECT_EQ(frame.playerInputs[1].inputs.size(), 1u);

  // Without a usable frame number or list the frame can't be placed or played at all. 5000000000
  // is more than 32 bits hold, and must not wrap around to some other frame.
  for (const char* text : {"3", "[]", "{}", R"({"playerInputs":{}})", R"({"frameID":"x","playerInputs":[]})",
                           R"({"frameID":5000000000,"playerInputs":[]})"}) {
    EXPECT_THROW(frame.FromJson(Json::Parse(text)), std::runtime_error) << text;
  }
}

}  // namespace
}  // namespace battle

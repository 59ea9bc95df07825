// Whole levels, as designers write them, each played to its end over a server. A second client then returns
// to the same match in its middle, and must see the same.
#include "battle/room/CutsceneManager.h"
#include "battle/stage/behaviors/StageNodes.h"
#include "engine/ObjectFile.h"
#include "engine/scene/SceneTypes.h"
#include "tests/battle/stage/StageArena.h"
#include "tests/lockstep/TestBattle.h"

namespace battle {
namespace {

// Declared ahead because a Level holds a function that takes the client, while the client in turn
// needs the Level.
class LevelClient;

struct Level {
  const char* name;
  const char* file;  // in tests/battle/stage/levels
  // The server's answers to each command point: numbers of monsters, in the order of the requests.
  std::map<std::string, std::vector<int32_t>> waves;
  void (*play)(LevelClient& client, int32_t tick);  // what the players do in each tick
  const char* story;                                // who appears, and how the match ends

  // GoogleTest prints a parameter through this, so a failure shows the name and not the bytes of
  // the struct.
  friend void PrintTo(const Level& level, std::ostream* out) { *out << level.name; }
};

// The server: it puts what the first client sends into the next frame.
struct Match {
  // Both clients of a test share one match: the first fills the frames, the second reads them. It
  // must outlive them, as they keep references to it.
  const Level& level;
  std::vector<engine::Json> frames;
};

// Uses the fixture as a plain object, so that one test can run two clients in turn. TestBody is
// empty just to make the class concrete. It also serves as the source of assets while the level is
// read.
class LevelClient final : public Stages, engine::Assets {
 public:
  // With `returns`, the client joins when half of the match has passed.
  LevelClient(Match& match, bool returns) : match_(match), returns_(returns) {
    engine::RegisterSceneTypes();
    bundles_.Add(VTPackSystem::ResourceType::Character, "Boar", ReadLevelFile("Boar.json"));
    MonsterDataManager::InitMonsterData(Table("{{monsterID = 7, tag = 'A', prefab = 'Boar'}}"));
    MonsterDataManager::InitMonsterDataHP(Table("{{tag = 'A', level1 = 100}}"));
    // Each request for monsters is answered at once, from within the call, by the table of the
    // level.
    script_slots::LuaFunctionHelper::StrictlyMonitorNetRequest = [this](std::string, std::string place,
                                                                        int32_t) { Answer(place); };
    roar_ =
        engine::ReadRecord(R"({"type": "Engine.AnimationClip", "fields": {"length": 60}})", "Roar", *this);
    LockstepManager::onTickBegin.Add(onTick_);
    core::Messenger::AddListener(MessengerEvents::ON_STAGE_COMPLETE, onComplete_);
    core::Messenger::AddListener(MessengerEvents::ON_STAGE_FAIL, onFail_);
    core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, onEvent_);
    // The arena's own root goes, because the level file brings its own room, which Play picks up
    // from Room::current.
    world.DestroyNow(*root);
  }
  ~LevelClient() override {
    // The hooks and values are shared by the whole process. The tick delegate is removed first, so
    // nothing calls into this client while its room and loop are destroyed, and battleValues is
    // reset so that the second client starts like a new device.
    LockstepManager::onTickBegin.Remove(onTick_);
    if (room) world.DestroyNow(room->GetSceneObject());
    if (loop_) world.DestroyNow(loop_->GetSceneObject());
    MonsterDataManager::Clear();
    battleValues = {};
  }
  void TestBody() override {}

  void Play() {
    // The loop and its connection exist before the scene is read. The room is only known after
    // that, and the player joins it before loading begins. The flag for a return is set before
    // Begin, which starts the match.
    loop_ = &AddLoop();
    loop_->SetReplicator(connection_);
    engine::ReadScene("Level", ReadLevelFile(match_.level.file), match_.level.file, *this);
    room = Room::current;
    world.Settle();
    room->InitRoom(Table("{battleConfig = 'Stage'}"));
    ann_ = &AddPlayer("Ann", V(9, 0, 0), 1);
    battleValues.selfPlayerID = ann_->playerID();
    room->AddCharacter(*ann_);
    room->FirstLoadBegin({});
    battleValues.reConnectRoom = returns_;
    room->Begin();
    if (returns_) {
      PlayRecorded();
    } else {
      PlayLive();
    }
  }

  // ---- What players do

  RefList<FightableCharacter> GetMonsters() const {
    // A list of its own without Ann and the dead, so callers can kill while they walk through it.
    RefList<FightableCharacter> monsters = room->GetFightableCharacters();
    std::erase_if(monsters, [this](const auto& one) { return one == ann_ || one->isDead; });
    return monsters;
  }
  void KillAll() {
    for (const auto& monster : GetMonsters()) monster->Kill(false);
  }
  void WoundAll() {
    for (const auto& monster : GetMonsters()) monster->ChangeHP(-1, nullptr, ChangeStatus::None);
  }
  void Go(int32_t x) { ann_->transform3D()->position(V(x, 0, 0)); }

  std::string story;  // what happened, in order
  std::string ticks;  // and when

 private:
  // A level that never ends is cut off here, and its story then lacks the end.
  static constexpr int32_t kLongest = 400;  // ticks

  static std::string ReadLevelFile(const std::string& name) {
    return engine::ReadFile("tests/battle/stage/levels/" + name);
  }
  // Gives the one clip for whatever is asked for. While the clip itself is being read it isn't
  // stored yet, and the answer is null.
  engine::Object* Find(std::string_view, const engine::Type&) override { return roar_.get(); }

  void Answer(const std::string& place) {
    // A place that the level's table doesn't list throws, so a mistake in a level file can't pass
    // unnoticed.
    const std::vector<int32_t>& waves = match_.level.waves.at(place);
    const size_t number = asked_[place]++;
    std::string infos;
    // With North = {2, 3}, the first request gets two monsters and repeatable = 1, the second
    // three and repeatable = 0. Further requests would get none. South = {0} gives commandType = 0
    // and an empty list.
    for (int32_t i = number < waves.size() ? waves[number] : 0; i > 0; --i) {
      infos += "{monsterID = 7, level = 1, faction = 2},";
    }
    const char* const more = number + 1 < waves.size() ? "1" : "0";
    Stages::Answer(place, std::string("repeatable = ") + more +
                              ", commandType = " + (infos.empty() ? "0" : "1") +
                              ", monsterData = {monsterInfos = {" + infos + "}}");
  }

  void PassFrame() {
    clock_.Advance(std::chrono::milliseconds(50));
    world.Frame(0.07);
  }
  void PlayLive() {
    for (int32_t number = 0; number < kLongest && loop_->HasStarted(); ++number) {
      engine::Json inputs = engine::Json::Array();
      // What the client sent during the last frame goes into this one, as with a real server. The
      // exchange empties the list, so no input is played twice.
      for (const engine::Json& upload : std::exchange(connection_->uploads, {})) {
        for (const engine::Json& input : upload["inputs"].Elements()) inputs.Elements().Add(input.Clone());
      }
      const engine::Json player = engine::Json::Object({{"playerID", ann_->playerID()}, {"inputs", inputs}});
      // The frame is kept and only a clone is sent, since the second client needs the same frames
      // later.
      match_.frames.push_back(
          engine::Json::Object({{"frameID", number}, {"playerInputs", engine::Json::Array({player})}}));
      connection_->push(match_.frames.back().Clone());
      PassFrame();
    }
  }
  void PlayRecorded() {
    const size_t half = match_.frames.size() / 2;
    // Of 200 frames the client is first sent number 100, so it has to fetch what it missed. The
    // nine extra rounds without a new frame leave time to answer fetches and catch up.
    for (size_t next = half; next < match_.frames.size() + 9 && loop_->HasStarted(); ++next) {
      if (next < match_.frames.size()) connection_->push(match_.frames[next].Clone());
      PassFrame();
      for (auto& [request, answer] : std::exchange(connection_->fetches, {})) {
        engine::Json missed = engine::Json::Array();
        // The answer runs from the frame asked for up to the newest one sent, never beyond it: a
        // request from 0 after the first push of 200 frames gets 0 to 100.
        for (size_t i = request["frameID"].ToInt32(); i < std::min(next + 1, match_.frames.size()); ++i) {
          missed.Elements().Add(match_.frames[i].Clone());
        }
        answer(engine::Json::Object({{"frames", missed}}));
      }
    }
  }

  void Note(const std::string& what) {
    story += story.empty() ? what : " " + what;
    // The story alone must match the table, while this version with frame numbers, such as "1:2 ",
    // is compared between the two clients.
    ticks += std::to_string(loop_->frameID) + ":" + what + " ";
  }
  void OnTick() {
    // Players act before the count. Monsters killed in this tick already lower seen_, so a next
    // wave of the same size is noted as well, as in "2 2 2". Only a rise is noted, never a loss.
    match_.level.play(*this, loop_->frameID);
    const size_t count = GetMonsters().size();
    if (count > seen_) Note(std::to_string(count));
    seen_ = count;
  }

  Match& match_;
  const bool returns_;
  engine::SteppedClock clock_{1'700'000'000'000};
  // Declared after the clock it refers to, so it is destroyed before it.
  const engine::ServiceStandIn<engine::Clock> replaceClock_{clock_};
  VTPackSystem::BattleBundles bundles_{world};
  std::unique_ptr<engine::Object> roar_;  // the clip of the cutscene, longer than the match
  std::shared_ptr<TestConnection> connection_ = std::make_shared<TestConnection>();
  engine::Ref<LockstepManager> loop_;
  engine::Ref<Player> ann_;
  std::map<std::string, size_t> asked_;
  size_t seen_ = 0;
  // The delegates are members because the object that was added is needed again for the removal.
  const engine::Delegate<void()> onTick_ = [this] { OnTick(); };
  const core::Callback<> onComplete_ = [this] { Note("end"); };
  // The defeat is noted before Finish, so whatever the finish itself sets off comes after it in
  // the story.
  const core::Callback<> onFail_ = [this] {
    Note("defeat");
    room->Finish();
  };
  // An event of the level starts a cutscene whose clip doesn't run out by itself during the match,
  // so only the end of the match can stop it.
  const core::Callback<std::string> onEvent_ = [this](std::string event) {
    Note(event);
    room->PlayCutscene();
  };
};

class Levels : public testing::TestWithParam<Level> {};

TEST_P(Levels, EndRightlyForWhoStaysAndWhoReturns) {
  Match match{GetParam(), {}};
  std::string ticks;
  // The order matters: the first pass records the match and its ticks, the second returns to it.
  // It plays the missed frames too, so it must tell the whole story and not just the later half.
  for (const bool returns : {false, true}) {
    LevelClient client(match, returns);
    client.Play();
    EXPECT_EQ(client.story, GetParam().story);
    EXPECT_FALSE(CutsceneManager::Instance->IsBusy()) << "it hides the result";
    if (returns) {
      EXPECT_EQ(client.ticks, ticks);
    }
    ticks = client.ticks;
  }
}

using C = LevelClient;
const Level kLevels[] = {
    {"Waves",
     "waves.json",
     {{"North", {2, 3}}, {"South", {0}}, {"Boss", {1}}},
     [](C& client, int32_t tick) {
       // Strikes at ticks 39, 79, 119 and so on, which leaves each wave time to appear. South
       // answers with no monsters and so leaves no number in the story.
       if (tick % 40 == 39) client.KillAll();
     },
     "2 3 1 end"},
    {"BossKilledByOneBlow",
     "phases.json",
     {{"Boss", {1}}, {"Helpers", {2, 2, 2, 2, 2}}},
     [](C& client, int32_t tick) {
       // The server would send helpers five times, but a boss that dies by one blow may call them
       // only once.
       if (tick % 40 == 39) client.KillAll();
     },
     "1 2 end"},
    {"TraderArrives",
     "escort.json",
     {{"Trader", {1}}},
     [](C& client, int32_t tick) {
       // Whole-number division: the trader advances by 1 every second tick and is at x = 20 by
       // tick 40.
       for (const auto& trader : client.GetMonsters()) trader->transform3D()->position(V(tick / 2, 0, 0));
     },
     "1 end"},
    {"TraderDies",
     "escort.json",
     {{"Trader", {1}}},
     [](C& client, int32_t tick) {
       const RefList<FightableCharacter> traders = client.GetMonsters();
       // Without a trader at tick 20 nobody is killed, and the story then differs from the
       // expected one.
       if (tick != 20 || traders.empty()) return;
       traders[0]->Kill(false);
       // The blow throws the body to the gate.
       traders[0]->transform3D()->position(V(20, 0, 0));
     },
     "1 defeat end"},
    {"CellarEnteredAgain",
     "cellar.json",
     {{"Cellar", {2, 2, 2}}},
     [](C& client, int32_t tick) {
       // Ann spends 40 ticks at 0 and 40 at 9, in turn. The kill falls on the last tick of each
       // stay, 39, 119 and 199, so she has to come back for each of the three waves.
       client.Go(tick % 80 < 40 ? 0 : 9);
       if (tick % 80 == 39) client.KillAll();
     },
     "2 2 2 end"},
    {"LastBlowInACutscene",
     "rage.json",
     {{"Boss", {1}}},
     [](C& client, int32_t tick) {
       // The wound of one point at tick 20 brings the rage and its cutscene. The last blow at tick
       // 40 falls into it, and the match must still end and the cutscene give way.
       if (tick == 20) client.WoundAll();
       if (tick == 40) client.KillAll();
     },
     "1 rage end"},
};
// The names become parts of test names, so they have to be unique and made of letters and digits
// only.
INSTANTIATE_TEST_SUITE_P(All, Levels, testing::ValuesIn(kLevels),
                         [](const auto& test) { return test.param.name; });

}  // namespace
}  // namespace battle

// Fighters and status effects appear and disappear in random order. In the end, nothing of them may be
// left.
#include <random>

#include "battle/effects/AddOnLogics.h"
#include "battle/effects/BuffActions.h"
#include "battle/effects/ChangeAttrAction.h"
#include "battle/effects/ControlLogics.h"
#include "battle/effects/EnhancementLogics.h"
#include "battle/effects/LogicConditions.h"
#include "battle/effects/ShieldLogic.h"
#include "battle/effects/ShotLogics.h"
#include "battle/effects/StatusController.h"
#include "battle/effects/StatusEffects.h"
#include "battle/effects/TriggerActionLogic.h"
#include "battle/effects/Types.h"
#include "battle/effects/ValueLogics.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

// 20 fighters from a pool, of which every third is a player, and one status effect of each kind.
class Carriers : public Arena {
 protected:
  Carriers() {
    RegisterEffectTypes();
    DescribeEffects();
    MakeRows();
    pool_ = &engine::ObjectPool::Create("Carriers");
    // Both originals pass through one loop, which tells them apart by the address of the member
    // being filled. The state names must match those that the stun and freeze effects name in
    // DescribeEffects.
    for (engine::SceneObject** const original : {&fighter_, &player_}) {
      FightableCharacter& made = original == &player_
                                     ? static_cast<FightableCharacter&>(MakeFighter<Player>("Player"))
                                     : MakeFighter<ArenaFighter>("Fighter");
      for (const char* const state : {"Idle", "Stunned", "Dead"})
        AddState<ArenaIdle>(made, state, 20, "Loop");
      *original = &made.GetSceneObject();
    }
    for (int32_t i = 0; i < kCarriers; ++i) Spawn(i);
    Tick();
  }
  void Prepare(engine::SceneObject& fighter) override { fighter.AddComponent<StatusController>(); }

  // Fills a slot at the start and again after a despawn. All that sets a fighter apart follows
  // from the index, so a replacement can be compared with the description taken of its
  // predecessor. Index 7 is no player, stands at (6, 0, 3), and has network id 8 and faction 2.
  void Spawn(int32_t index) {
    engine::SceneObject* const object = pool_->Spawn(index % 3 == 0 ? player_ : fighter_);
    auto& fighter = *object->GetComponent<FightableCharacter>();
    // Grows by one only while the constructor fills the slots in ascending order. Later calls
    // overwrite the pointer to the fighter that left.
    if (fighters.size() <= static_cast<size_t>(index)) fighters.emplace_back();
    fighters[static_cast<size_t>(index)] = &fighter;
    fighter.transform3D()->position(V(index % 5 * 3, 0, index / 5 * 3));
    fighter.networkID(index + 1);
    fighter.faction(1 + index % 2);
    if (auto* const player = engine::As<Player>(&fighter)) {
      player->playerData.playerID = index + 1;
      player->playerData.maxHP = 100;
    }
    fighter.curHP(100);
    fighter.InitController();
  }

  // ---- One thing that may happen

  void Do(std::mt19937& whim) {
    // Plain remainders of mt19937 give the same run for a seed with every standard library, which
    // the standard distributions don't promise.
    const auto draw = [&](size_t count) { return static_cast<size_t>(whim() % count); };
    const auto index = static_cast<int32_t>(draw(kCarriers));
    FightableCharacter& carrier = *fighters[static_cast<size_t>(index)];
    FightableCharacter& other = *fighters[draw(kCarriers)];
    const std::string& name = names_[draw(names_.size())];
    // Of 100 draws, 60 add an effect, 15 remove one, 3 remove debuffs, 2 remove everything, 12 are
    // hits and 3 kill. The last 5 matter only for the dead. The carrier may be dead in the other
    // cases too, and may be its own opponent.
    const size_t what = draw(100);
    if (what < 60) {
      // Half of the effects come without a table row, and a quarter without a maker. The row is
      // drawn in a statement of its own, because the order in which arguments are evaluated isn't
      // fixed and the run must repeat.
      StatusEffectData* const row = draw(2) == 0 ? nullptr : &rows_[draw(rows_.size())];
      carrier.AddStatusEffect(name, LFloat::zero, row, draw(4) == 0 ? nullptr : &other.GetSceneObject());
    } else if (what < 75) {
      carrier.RemoveStatusEffect(name);
    } else if (what < 78) {
      carrier.RemoveAllDebuffs();
    } else if (what < 80) {
      carrier.RemoveAllStatusEffects();
    } else if (what < 92) {
      Hit(other, carrier);
    } else if (what < 95) {
      carrier.Kill(false);
    } else if (carrier.isDead) {
      // Players are revived in place half of the time. Other dead fighters go back to the pool,
      // and after Despawn the reference carrier must not be used, since Spawn puts a new pointer
      // into the slot.
      if (auto* const player = engine::As<Player>(&carrier); player && draw(2) == 0) {
        player->RelivePlayer(true);
      } else {
        pool_->Despawn(carrier.GetSceneObject());
        Spawn(index);
      }
    }
    // On average three things happen per tick, so effects are also added and removed within the
    // same frame.
    if (draw(3) == 0) Tick();
  }

  // Does nothing when the attacker is a player. The damage result is thrown away, since only the
  // effects set off by the hit matter here.
  static void Hit(FightableCharacter& attacker, FightableCharacter& victim) {
    AttackInfo info;
    std::optional<DamageResult> result;
    if (!engine::As<Player>(&attacker)) {
      victim.GetComponent<Damage>()->OnAttacked(
          {info, attacker, *attacker.GetComponent<CharacterAttackController>(), {}, {}}, result);
    }
  }

  // Counts over all fighters, which relies on GetAllStatusEffectNames appending to the vector it
  // is given.
  size_t CountRunning() const {
    std::vector<std::string> running;
    for (const auto& fighter : fighters) fighter->GetAllStatusEffectNames(running);
    return running.size();
  }

  // All that an effect may give.
  std::string Describe(FightableCharacter& f) const {
    // The text is compared before and after a run, so whatever a new kind of effect changes on a
    // fighter must be added here, or a leftover goes unnoticed. Raw values make even the smallest
    // remainder count. Health and death are left out, since a run changes them for good.
    std::string text;
    const auto add = [&](const char* what, auto value) { text += engine::Format("{0} {1}, ", what, value); };
    for (const LFloat value : f.enhancement.ToArray()) add("enh", value.RawValue());
    AttackInfo info;
    CharacterEnhancement inHits;
    const StatusEffectShowData *show, *tag;
    // Battle bonuses are worked out for each hit, so they are asked for on both sides, as the one
    // attacked and as the attacker.
    for (const bool attacking : {false, true}) {
      f.CalcBattleEnhancement(attacking, info, nullptr, {}, inHits, show, tag);
      for (const LFloat value : inHits.ToArray()) add("hit", value.RawValue());
    }
    // Asks about every effect by name, which shows a time bonus or an immunity that outlived its
    // giver.
    for (const auto& effect : manager_->statusEffects) {
      add("bonus", f.GetExtraBuffTimeBonus(effect->name).RawValue());
      add("immune", f.OnTestImmune(*effect));
    }
    add("status", static_cast<int32_t>(f.statusMask));
    add("invincible", static_cast<int32_t>(f.invincibleStatusMask));
    add("always", static_cast<int32_t>(f.invincibleStatusMaskAlways));
    add("shield", f.curShield());
    add("max", f.maxHP());
    add("attack", f.attack());
    add("defence", f.defence());
    add("move", f.buffChangeMove.RawValue());
    add("locked", f.locked);
    add("cloaking", f.cloaking);
    add("opponent", f.lockedOpponent() != nullptr);
    add("rules", f.fsm()->transitionRules.size());
    // An effect that ends without unsubscribing leaves its count one higher than before.
    for (const size_t listeners :
         {f.damageCorrector.Size(), f.onHPChanged.Size(), f.onSPChanged.Size(), f.onTPChanged.Size(),
          f.onAttacking.Size(), f.onAttacked.Size(), f.onDamaged.Size(), f.onNewState.Size(),
          f.onBuffAdded.Size(), f.onBuffAdding.Size(), f.onAttackingBuff.Size()}) {
      add("listeners", listeners);
    }
    if (const auto* const player = engine::As<Player>(&f)) {
      add("follow", player->projectileFollowDatas.size());
      add("double", player->doubleAttack || player->weaponDoubleAttackData);
    }
    return text;
  }

  static constexpr int32_t kCarriers = 20;

 private:
  template <class Logic>
  Logic& AddEffect(const std::string& name) {
    using Deal = CharacterEffect::DuplicateDealType;
    // The running number picks duration, rule for duplicates and kind. A round has 19 effects, so
    // PoisonA, PoisonB and PoisonC are 0, 19 and 38: durations 1, 4 and 3, rules 0, 4 and 3, and
    // Buff, Debuff, Buff. With 20 effects in a round, all three would get the same settings.
    const auto number = static_cast<int32_t>(names_.size());
    auto& effect = templates_->AddComponent<StatusEffectEx>();
    effect.name = name;
    // Every effect has an end, from 1 to 4, and the final wait of the test depends on that.
    effect.duration = LFloat(1 + number % 4);
    effect.duplicateDealType = static_cast<Deal>(number % 5);
    effect.maxAccumulateTimes = 3;
    effect.effectType = number % 2 == 0 ? StatusEffectType::Buff : StatusEffectType::Debuff;
    auto& logic = templates_->AddComponent<Logic>();
    effect.subLogics = {&logic};
    manager_->statusEffects.emplace_back(&effect);
    names_.push_back(name);
    return logic;
  }

  void DescribeEffects() {
    templates_ = &world.CreateBlank("Templates");
    manager_ = &templates_->AddComponent<StatusEffectManager>();
    // Each twice, so that two of a sort run side by side and fall under different rules for a second one.
    for (const std::string turn : {"A", "B", "C"}) {
      auto& poison = AddEffect<ChangeHPLogic>("Poison" + turn);
      poison.value = F(-0.1);
      poison.interval = LFloat::half;
      // Only the B kind may end early, by a hit, so both ways of ending occur.
      poison.stopOnDamaged = turn == "B";
      AddEffect<ShieldLogic>("Shield" + turn).value = F(0.2);
      AddEffect<EnhancementLogic>("Strength" + turn).enhancement.attackEnh = F(0.1);
      AddEffect<BattleEnhancementLogic>("Edge" + turn).enhancement.attackEnh = F(0.1);
      auto& courage = AddEffect<AlterAttributeLogic>("Courage" + turn);
      courage.valueSource = AlterAttributeLogic::ValueSource::Changed;
      courage.targetAttrItems = {{AlterAttributeLogic::Attr::defenceEnh, F(0.5), LFloat::one, {}}};
      auto& stun = AddEffect<StunLogic>("Stun" + turn);
      stun.stunState = "Stunned";
      stun.transitionRules = {{{"*"}, {"Dead"}}};
      AddEffect<FreezeLogic>("Frozen" + turn).nextState = "Idle";
      AddEffect<InvisibilityLogic>("Hidden" + turn);
      AddEffect<ImmnueBuffsLogic>("Pure" + turn).immnueBuffs = {"PoisonA", "StunB"};
      AddEffect<OverrideInvincibleLogic>("Holy" + turn).invincibleStatus = InvincibleStatusMask::DebuffImmune;
      AddEffect<LockMakerAsOpponentLogic>("Taunt" + turn);
      AddEffect<CharacterStatusLogic>("Fury" + turn).statusMask = CharacterStatusMask::Furious;
      AddEffect<ProjectileFollowLogic>("Seeker" + turn);
      AddEffect<WeaponDoubleAttackLogic>("Double" + turn);
      AddEffect<ExtraBuffTimeBonusLogic>("Lasting" + turn).extraBuffTimeBonus.resize(1);
      // Venom names itself among its gifts, so it can pass from fighter to fighter along with the
      // poison.
      auto& venom = AddEffect<AttackAddOnEffects>("Venom" + turn);
      venom.triggerRatio = F(2);
      venom.addOnEffects = {"PoisonA", "Venom" + turn};
      // Each trigger also gives the effect that carries it, so an effect is added anew while its
      // own logic is running.
      AddTrigger("Revenge" + turn, BattleEventFlag::OnDamaged, {"StrengthA", "ShieldB", "Revenge" + turn});
      // Adding a buff raises the very event that Mirror waits for, which makes the cooldown set in
      // AddTrigger matter here.
      AddTrigger("Mirror" + turn, BattleEventFlag::OnBuffAdded, {"FuryA", "Mirror" + turn});
      // Farewell also acts when it finishes, and then adds itself and a stun while it is being
      // taken down.
      AddTrigger("Farewell" + turn, BattleEventFlag::OnNewState, {"Farewell" + turn, "StunA"})
          .triggerOnFinished = true;
    }
    world.CreateObject("StatusEffects").AddComponent<StatusEffects>().commonEffectPrefabs = {templates_};
  }

  TriggerActionLogic& AddTrigger(const std::string& name, BattleEventFlag event,
                                 std::vector<std::string> gives) {
    auto& trigger = AddEffect<TriggerActionLogic>(name);
    trigger.logicCooldownTime = F(0.2);
    auto& condition = templates_->AddComponent<LogicBattleEventCondition>();
    condition.eventType = event;
    auto& action = templates_->AddComponent<AddBuffAction>();
    action.buffNames = std::move(gives);
    action.loadDataFromConfig = false;
    auto& cure = templates_->AddComponent<RemoveBuffAction>();
    // Removes the very effect whose logic runs this action. It stands after the gift in the list;
    // without it, an effect that gives itself could go on renewing itself, and the fighters would
    // never be free of effects.
    cure.buffNames = {"EdgeA", name};
    trigger.conditions = {&condition};
    trigger.actions = {&action, &cure};
    return trigger;
  }

  // What tables set for two levels.
  void MakeRows() {
    // Sized once and never changed afterwards, since Do hands out pointers to these rows that
    // running effects may still use.
    rows_.resize(2);
    for (StatusEffectData& row : rows_) {
      // The place in the vector gives the level: the first row is 1, the second 2. The trigger
      // ratio is then 0.5 or 1, and the health change -0.05 or -0.1.
      const LFloat level(static_cast<int32_t>(&row - rows_.data()) + 1);
      row.logicCooldownTime = F(0.2);
      row.triggerRatio = LFloat::half * level;
      row.changeHP = -F(0.05) * level;
      row.damageCounteraction = F(0.1) * level;
      row.enhancement.attackEnh = F(0.05) * level;
      row.extraImmnueBuffs = {"HolyA", "PoisonB"};
      row.extraBuffTimeBonus = {{"PoisonA", LFloat::half * level}};
    }
  }

  // The fixture doesn't free what these pointers name; it only refers to objects, components and a
  // pool created elsewhere.
  engine::SceneObject* templates_;
  StatusEffectManager* manager_;
  std::vector<std::string> names_;
  std::vector<StatusEffectData> rows_;
  engine::ObjectPool* pool_;
  engine::SceneObject* fighter_;
  engine::SceneObject* player_;
};

}  // namespace

TEST_F(Carriers, KeepNothingOnceAllEffectsHaveEnded) {
  std::vector<std::string> before;
  // Taken while no effect has been given yet; this is the state each slot must return to.
  for (const auto& fighter : fighters) before.push_back(Describe(*fighter));
  // The seeds run one after another on the same fighters, so the second begins with the health,
  // deaths and replacements that the first left behind.
  for (const uint32_t seed : {1, 2, 3}) {
    std::mt19937 whim(seed);
    size_t most = 0;
    size_t living = 0;
    for (int32_t i = 0; i < 10000; ++i) {
      Do(whim);
      most = std::max(most, CountRunning());
      // Slot 0 stands for the rest: it counts the steps at which its fighter lives.
      living += fighters[0]->isDead ? 0 : 1;
    }
    // Guards against a run in which too little happens. If nearly everybody were dead or few
    // effects took hold, the comparison below would pass without proving much.
    EXPECT_GT(most, 50u);
    EXPECT_GT(living, 3000u);
    // Nothing new is done from here on, so effects only run out. The limit turns one that never
    // ends into a failed check instead of an endless loop.
    for (int32_t i = 0; i < 2000 && CountRunning() > 0; ++i) Tick();
    ASSERT_EQ(CountRunning(), 0u);
    for (size_t i = 0; i < fighters.size(); ++i) {
      // Compared slot by slot, whether the fighter is the first one there or a replacement. The
      // test stops at the first difference, because later seeds would start from that leftover.
      ASSERT_EQ(Describe(*fighters[i]), before[i]) << "seed " << seed << ", carrier " << i;
    }
  }
}

}  // namespace battle

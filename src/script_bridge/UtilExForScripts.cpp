/*
 * Registers the script class `UtilEx`, group by group. Functions whose signatures already suit
 * scripts are registered by address, and the others through small lambdas that choose an overload,
 * turn a null pointer into a default, check an argument or pack two results into one. Functions
 * that draw random numbers go through `AddScriptChange` instead of `StaticMethod`, and the search
 * for a character logs a warning in its random mode, because a draw changes state that the battle
 * depends on.
 */
#include "script_bridge/UtilExForScripts.h"

#include <limits>

#include "battle/fighters/CharacterQueries.h"
#include "battle/room/Room.h"
#include "collision/ColliderLookup.h"
#include "core/ScriptChanges.h"
#include "core/UtilExRandom.h"
#include "core/UtilExTools.h"
#include "engine/As.h"
#include "engine/Instantiate.h"
#include "engine/Results.h"
#include "engine/ScriptedPose.h"
#include "engine/scene/physics/Bodies.h"
#include "lockstep/states/BaseState.h"

namespace script_bridge {
namespace {

using engine::SceneObject;
using engine::Transform;
using engine::Value;
using engine::Vector3;
using Lockstep::Math::LFloat;
using Type = engine::TypeBuilder<UtilExForScripts>;

// Returns the cosine of the angle between the direction in which `target` looks and the direction from there
// to `self`. If both are at the same place, returns NaN: all comparisons with it are false.
float Facing(const Transform& self, const Transform& target) {
  const engine::WorldPose looking = GetPoseForScripts(target);
  const Vector3 way = GetPoseForScripts(self).toWorld.t - looking.toWorld.t;
  // A zero vector has no direction. With NaN, `IsInFrontOf` and `IsInBackOf` both answer false,
  // whatever `cosAngle` is.
  if (way == Vector3()) return std::numeric_limits<float>::quiet_NaN();
  // Both vectors have length 1, so the dot product is the cosine: 1 if `self` is straight ahead of
  // `target`, 0 if it is exactly beside it, and -1 if it is right behind.
  return way.Normalized().Dot(looking.rotation * Vector3::Forward());
}

void DescribeObjects(Type& type) {
  type.StaticMethod("GetInteractiveCollider", [](const SceneObject& go) {
    // The filter accepts only triggers, so solid colliders are not considered.
    return UtilEx::ChooseCollider<engine::EngineCollider>(
        go, [](const engine::EngineCollider& collider) { return collider.isTrigger; });
  });
  // Returns the height that is set in the collider. The object's scale is not applied.
  type.StaticMethod("GetColliderHeight", [](const engine::EngineCollider& col) -> float {
    // Tries the known kinds one after the other. For a sphere the height is the diameter, so a
    // radius of 0.5 gives 1. Any other kind of collider gives 0.
    if (const auto* const box = engine::As<engine::BoxCollider>(&col)) return box->size.y;
    if (const auto* const body = engine::As<engine::CharacterController>(&col)) return body->height;
    const auto* const sphere = engine::As<engine::SphereCollider>(&col);
    return sphere ? 2 * sphere->radius : 0;
  });
  type.StaticMethod("GetColliderRadius", [](const engine::EngineCollider& col) -> float {
    if (const auto* const box = engine::As<engine::BoxCollider>(&col)) return box->size.x;
    if (const auto* const body = engine::As<engine::CharacterController>(&col)) return body->radius;
    const auto* const sphere = engine::As<engine::SphereCollider>(&col);
    return sphere ? sphere->radius : 0;
  });
  type.StaticMethods<&UtilEx::GetVTCollider, &UtilEx::GetVTColliderHeight>();
  type.StaticMethod("GetFloatingPivot", [](Transform& root, std::string name, float heightOffset) {
    return &UtilEx::GetFloatingPivot(root, name, heightOffset);
  });
  // Has the same name as the entry before. The last argument tells them apart: a number is a
  // height, a vector is a full offset.
  type.StaticMethod("GetFloatingPivot", [](Transform& root, std::string name, Vector3 posOffset) {
    return &UtilEx::GetFloatingPivot(root, name, posOffset);
  });
  type.StaticMethods<&UtilEx::ResetFloatingPivot>();
  type.StaticMethod("CloneComponent", [](const engine::Component& com, SceneObject& owner) {
    return &engine::CopyComponent(com, owner);
  });
}

// Registers one overload of `IsValid` for objects of type `T`. Here "valid" means more than
// "exists": the object must also be switched on, and where that is stored depends on the type.
template <class T>
void AddIsValid(Type& type) {
  // Takes a pointer so that scripts can ask about a missing object and get false.
  type.StaticMethod("IsValid", [](const T* object) {
    // Only the branch chosen for `T` is compiled, so a type needs just the method that its own
    // branch calls.
    if constexpr (std::is_same_v<T, SceneObject>) {
      return object && object->IsActiveSelf();
    } else if constexpr (std::is_same_v<T, Transform>) {
      return object && object->GetSceneObject().IsActiveSelf();
    } else {
      return object && object->IsEnabled();
    }
  });
}

// Only the random mode takes a number from the battle's generator. If that happens outside a tick,
// the generators of the clients may no longer agree.
void WarnOfDraw(battle::CharacterFindMode mode) {
  if (mode == battle::CharacterFindMode::Random) battle::Room::WarnOutsideTick("UtilEx", "FindCharacter");
}

void DescribeFighters(Type& type) {
  using battle::CharacterFindMode;
  using battle::FightableCharacter;
  using Lockstep::Collision::VTTransform;
  using Lockstep::Math::LVector3;
  using Fighters = std::vector<FightableCharacter*>;
  // Fighters have their own test in `UtilEx`, so they don't use the template below.
  type.StaticMethod("IsValid", [](const FightableCharacter* cha) { return UtilEx::IsValid(cha); });
  AddIsValid<Transform>(type);
  AddIsValid<SceneObject>(type);
  AddIsValid<engine::EngineCollider>(type);
  AddIsValid<engine::Component>(type);
  type.StaticMethod("FindCharacter", [](Fighters list, const LVector3& center, const LFloat* radius,
                                        CharacterFindMode mode) {
    WarnOfDraw(mode);
    // Scripts may leave the radius empty. It arrives as a null pointer and is passed on as
    // `nullopt`, which is different from a radius of zero.
    return UtilEx::FindCharacter(list, center, radius ? std::optional(*radius) : std::nullopt, mode);
  });
  type.StaticMethod("FindCharacter", [](Fighters list, Vector3 center, float radius, CharacterFindMode mode) {
    WarnOfDraw(mode);
    return UtilEx::FindCharacter(list, center, radius, mode);
  });
  type.StaticMethod("FindOpponentToLock", [](Fighters list, FightableCharacter& self, const LVector3& dir,
                                             const battle::AutoLockInfo& lockInfo) {
    return UtilEx::FindOpponentToLock(list, self, dir, lockInfo);
  });
  // Both names get the same two functions, so scripts get the same answer whichever name they use.
  for (const char* name : {"IsLCharacterInRadius", "IsCharacterInRadius"}) {
    type.StaticMethod(name, [](const FightableCharacter* cha, const LVector3& center, LFloat radius) {
      return UtilEx::IsLCharacterInRadius(cha, center, radius);
    });
    // If scripts pass a fourth argument, they also get the distance as a second result.
    type.StaticMethod(name,
                      [](const FightableCharacter* cha, const LVector3& center, LFloat radius, const Value&) {
                        // The fourth argument is not read. Its presence alone selects this
                        // overload.
                        LFloat distance;
                        // Must run before the results are built, because it also fills in
                        // `distance`.
                        const bool near = UtilEx::IsLCharacterInRadius(cha, center, radius, distance);
                        return engine::Results{{Value::Of(near), Value::Of(distance)}};
                      });
  }
  type.StaticMethods<&UtilEx::IsCharacterInRing>();
  type.StaticMethod("IsCharacterInRectangle", [](const FightableCharacter* cha, const Transform& center,
                                                 engine::Vector2 rect, float threshold) {
    return UtilEx::IsCharacterInRectangle(cha, center, rect, threshold);
  });
  // The cast selects the overload for `VTTransform` with an `LFloat` limit. The entries for
  // `Transform` further down calculate with `float` in `Facing` instead.
  type.StaticMethod("IsInFrontOf", static_cast<bool (*)(const VTTransform&, const VTTransform&, LFloat)>(
                                       &UtilEx::IsInFrontOf));
  type.StaticMethod("IsInBackOf", static_cast<bool (*)(const VTTransform&, const VTTransform&, LFloat)>(
                                      &UtilEx::IsInBackOf));
  type.StaticMethod("IsInFrontOf", [](const Transform& self, const Transform& target, float cosAngle) {
    // `cosAngle` is the cosine of the largest allowed angle, so a smaller value accepts more: 0.5
    // allows 60 degrees to either side, 0 the whole half space in front.
    return Facing(self, target) >= cosAngle;
  });
  type.StaticMethod("IsInBackOf", [](const Transform& self, const Transform& target, float cosAngle) {
    // The sign is turned round, so that the same limit describes a cone behind the target. With a
    // `Facing` of -0.9 and a limit of 0.5, 0.9 >= 0.5 is true.
    return -Facing(self, target) >= cosAngle;
  });
}

// Gives the `LFloat` version a function of its own, whose address can be a template argument of
// `AddScriptChange`.
LFloat RandomRange(const LFloat& min, const LFloat& max) {
  return UtilEx::RandomRange(min, max);
}
// Takes a pointer so that scripts can leave out the maximum, which is then one.
LFloat RandomRatio(const LFloat* max) {
  return UtilEx::RandomRatio(max ? *max : LFloat::one);
}

// Each draw moves the battle's only generator on.
void DescribeDraws(Type& type) {
  using core::AddScriptChange;
  AddScriptChange<&RandomRange>(type, "RandomRange");
  // Shares its name with the entry before, for whole numbers. The cast is needed because
  // `UtilEx::RandomRange` is overloaded.
  AddScriptChange<static_cast<int32_t (*)(int32_t, int32_t)>(&UtilEx::RandomRange)>(type, "RandomRange");
  AddScriptChange<&UtilEx::RandomRangeInt>(type, "RandomRangeInt");
  AddScriptChange<&UtilEx::RandomValue>(type, "RandomValue");
  AddScriptChange<&RandomRatio>(type, "RandomRatio");
  AddScriptChange<&UtilEx::TestRatio>(type, "TestRatio");
}

void DescribeLists(Type& type) {
  type.StaticMethod("GetListLFloat", [](const engine::ScriptTable& lt, const engine::FilledList& list) {
    std::vector<LFloat> numbers;
    // Reads all numbers into a separate vector first. If a conversion throws, the script's `list`
    // still has its old content.
    UtilEx::GetListLFloat(lt, numbers);
    list.Clear();
    for (const LFloat& number : numbers) list.Add(number);
  });
  type.StaticMethod("FindState", [](std::vector<battle::BaseState*> list, const std::string& name) {
    return UtilEx::FindState(list, name);
  });
}

// Scripts still call these functions of a former profiler. They do nothing.
void DescribeProfiling(Type& type) {
  // Returns the callback unchanged, so that scripts can go on using the result in its place.
  type.StaticMethod("ProfiledCb", [](const Value&, Value callback) { return callback; });
  for (const char* name :
       {"StartProfiler", "StartSimpleProfiler", "StartSimpleProfilerFormat", "StopProfiler",
        "StopSimpleProfiler", "RecordSimpleProfiler", "DumpProfilersAndReset", "ResetAllProfilers"}) {
    type.StaticMethod(name, [] { return Value(); });
  }
}

}  // namespace

void UtilExForScripts::Describe(Type& type) {
  type.Name("UtilEx").StaticProperties<&UtilEx::intSeed>();
  DescribeDraws(type);
  type.StaticMethods<&UtilEx::GetIndexToArray>();
  type.StaticMethod("ParseVector3", [](std::string v, std::string spliter) {
    // `ParseVector3` gets a single character. This check refuses longer texts, such as a comma
    // with a space, and also makes sure that `spliter[0]` exists.
    if (spliter.size() != 1) throw engine::ConversionError("The separator is one character");
    return UtilEx::ParseVector3(v, spliter[0]);
  });
  type.StaticMethods<&UtilEx::FormatVector3, &UtilEx::IsValidScale, &UtilEx::IsInteger, &UtilEx::IsFloat,
                     &UtilEx::IsNumberic, &UtilEx::ConvertIntToStringNoGC_0_To_100,
                     &UtilEx::ConvertIntToStringNoGC_x0_To_x100, &UtilEx::ConvertIntToStringNoGC_0P_To_100P,
                     &UtilEx::RemoveClonePostfix>();
  type.StaticMethod("ContainChinese", [](std::string input) { return UtilEx::ContainChinese(input); });
  type.StaticMethod("toHexString", [](std::string data) {
    // The string serves as a container for bytes. Its size is passed along, so a zero byte inside
    // the data doesn't end it. The cast to unsigned keeps bytes above 127 from being read as
    // negative numbers.
    return UtilEx::toHexString({reinterpret_cast<const uint8_t*>(data.data()), data.size()});
  });
  type.StaticMethod("PrintJsonObject",
                    [](std::string header, engine::Json object) { UtilEx::PrintJsonObject(header, object); });
  type.StaticMethods<&UtilEx::DumpLuaStack, &UtilEx::NewLuaTable, &UtilEx::Is64BitOS>();
  type.StaticProperties<&UtilEx::INVALID_POS>();
  DescribeLists(type);
  DescribeObjects(type);
  DescribeFighters(type);
  DescribeProfiling(type);
}

}  // namespace script_bridge

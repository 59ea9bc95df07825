#include "script_bridge/UtilExForScripts.h"

#include "collision/ColliderLookup.h"
#include "core/UtilExRandom.h"
#include "core/UtilExTools.h"
#include "engine/Instantiate.h"
#include "lockstep/states/BaseState.h"

namespace script_bridge {
namespace {

using engine::SceneObject;
using engine::Transform;
using engine::Value;
using engine::Vector3;
using Lockstep::Math::LFloat;
using Type = engine::TypeBuilder<UtilExForScripts>;

void DescribeObjects(Type& type) {
  type.StaticMethod("GetVTCollider", &UtilEx::GetVTCollider);
  type.StaticMethod("GetVTColliderHeight", &UtilEx::GetVTColliderHeight);
  type.StaticMethod(
      "GetFloatingPivot", +[](Transform& root, std::string name, float heightOffset) {
        return &UtilEx::GetFloatingPivot(root, name, heightOffset);
      });
  type.StaticMethod(
      "GetFloatingPivot", +[](Transform& root, std::string name, Vector3 posOffset) {
        return &UtilEx::GetFloatingPivot(root, name, posOffset);
      });
  type.StaticMethod("ResetFloatingPivot", &UtilEx::ResetFloatingPivot);
  type.StaticMethod(
      "CloneComponent",
      +[](const engine::Component& com, SceneObject& owner) { return &engine::CopyComponent(com, owner); });
}

void DescribeLists(Type& type) {
  type.StaticMethod(
      "GetListLFloat", +[](const engine::ScriptTable& lt, engine::ValueArray& list) {
        std::vector<LFloat> numbers;
        UtilEx::GetListLFloat(lt, numbers);
        list.items.clear();
        for (const LFloat& number : numbers) list.items.push_back(Value::Of(number));
      });
  type.StaticMethod(
      "FindState", +[](std::vector<battle::BaseState*> list, const std::string& name) {
        return UtilEx::FindState(list, name);
      });
}

// Scripts still call these; there is nothing behind them any more.
void DescribeProfiling(Type& type) {
  type.StaticMethod(
      "ProfiledCb", +[](const Value&, Value callback) { return callback; });
  for (const char* name :
       {"StartProfiler", "StartSimpleProfiler", "StartSimpleProfilerFormat", "StopProfiler",
        "StopSimpleProfiler", "RecordSimpleProfiler", "DumpProfilersAndReset", "ResetAllProfilers"}) {
    type.StaticMethod(
        name, +[] { return Value(); });
  }
}

}  // namespace

void UtilExForScripts::Describe(Type& type) {
  type.Name("UtilEx").StaticProperty("intSeed", &UtilEx::intSeed);
  type.StaticMethod(
      "RandomRange", +[](const LFloat& min, const LFloat& max) { return UtilEx::RandomRange(min, max); });
  type.StaticMethod(
      "RandomRange", +[](int32_t min, int32_t max) { return UtilEx::RandomRange(min, max); });
  type.StaticMethod("RandomRangeInt", &UtilEx::RandomRangeInt)
      .StaticMethod("RandomValue", &UtilEx::RandomValue);
  type.StaticMethod("RandomRatio", &UtilEx::RandomRatio);
  type.StaticMethod(
      "RandomRatio", +[] { return UtilEx::RandomRatio(); });
  type.StaticMethod("TestRatio", &UtilEx::TestRatio);

  type.StaticMethod("GetIndexToArray", &UtilEx::GetIndexToArray);
  type.StaticMethod(
      "ParseVector3", +[](std::string v, std::string spliter) {
        if (spliter.size() != 1) throw engine::ConversionError("The separator is one character");
        return UtilEx::ParseVector3(v, spliter[0]);
      });
  type.StaticMethod("FormatVector3", &UtilEx::FormatVector3)
      .StaticMethod("IsValidScale", &UtilEx::IsValidScale);
  type.StaticMethod("IsInteger", &UtilEx::IsInteger).StaticMethod("IsFloat", &UtilEx::IsFloat);
  type.StaticMethod("IsNumberic", &UtilEx::IsNumberic);
  type.StaticMethod("ConvertIntToStringNoGC_0_To_100", &UtilEx::ConvertIntToStringNoGC_0_To_100);
  type.StaticMethod("ConvertIntToStringNoGC_x0_To_x100", &UtilEx::ConvertIntToStringNoGC_x0_To_x100);
  type.StaticMethod("ConvertIntToStringNoGC_0P_To_100P", &UtilEx::ConvertIntToStringNoGC_0P_To_100P);
  type.StaticMethod("RemoveClonePostfix", &UtilEx::RemoveClonePostfix);
  type.StaticMethod(
      "ContainChinese", +[](std::string input) { return UtilEx::ContainChinese(input); });
  type.StaticMethod(
      "toHexString", +[](std::string data) {
        return UtilEx::toHexString({reinterpret_cast<const uint8_t*>(data.data()), data.size()});
      });
  type.StaticMethod(
      "PrintJsonObject",
      +[](std::string header, engine::Json object) { UtilEx::PrintJsonObject(header, object); });
  type.StaticMethod("DumpLuaStack", &UtilEx::DumpLuaStack).StaticMethod("NewLuaTable", &UtilEx::NewLuaTable);
  type.StaticMethod("Is64BitOS", &UtilEx::Is64BitOS);
  type.StaticProperty("INVALID_POS", &UtilEx::INVALID_POS);
  DescribeLists(type);
  DescribeObjects(type);
  DescribeProfiling(type);
}

}  // namespace script_bridge

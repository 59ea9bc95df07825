#include "core/JsonAccess.h"

#include "engine/base/Log.h"

namespace CommonExtern {
namespace {

const Json& Find(const Json& jo, std::string_view key) {
  static const Json kNone;
  if (const Json* value = jo.Members().Find(key)) return *value;
  engine::Log::Warning("Cannot find the key [{0}] in the json object [{1}]", key, jo.Write());
  return kNone;
}

}  // namespace

std::string GetString(const Json& jo, std::string_view key) {
  return Find(jo, key).ToText();
}
int32_t GetInt(const Json& jo, std::string_view key) {
  return Find(jo, key).ToInt32();
}
int32_t GetIntLoosely(const Json& jo, std::string_view key) {
  return jo[key].ToInt32();
}
float GetFloat(const Json& jo, std::string_view key) {
  return Find(jo, key).ToFloat();
}
float GetFloatLoosely(const Json& jo, std::string_view key) {
  return jo[key].ToFloat();
}
bool GetBoolean(const Json& jo, std::string_view key) {
  return Find(jo, key).ToBool();
}

void SetValue(const Json& jo, std::string_view key, Json value) {
  Find(jo, key);
  if (jo.Members().Contains(key)) jo.Members().Set(key, std::move(value));
}

std::string GetSubString(std::span<const uint8_t> bytes, int32_t start, int32_t length) {
  if (start < 0 || length < 0 || static_cast<size_t>(start) + static_cast<size_t>(length) > bytes.size()) {
    throw std::out_of_range("The text has no such part");
  }
  const auto part = bytes.subspan(static_cast<size_t>(start), static_cast<size_t>(length));
  return {part.begin(), part.end()};
}

std::string FirstCharToUpper(std::string str) {
  if (!str.empty() && str[0] >= 'a' && str[0] <= 'z') str[0] = static_cast<char>(str[0] - 'a' + 'A');
  return str;
}

LVector3 ClearY(const LVector3& vec) {
  return {vec.x, LFloat::zero, vec.z};
}
engine::Vector3 ClearY(engine::Vector3 vec) {
  return {vec.x, 0, vec.z};
}

LVector3 ClearYAndNormalize(const LVector3& vec) {
  const LVector3 flat = ClearY(vec);
  return flat == LVector3::zero ? LVector3::forward : flat.normalized();
}
engine::Vector3 ClearYAndNormalize(engine::Vector3 vec) {
  const engine::Vector3 flat = ClearY(vec);
  return flat == engine::Vector3::Zero() ? engine::Vector3::Forward() : flat.Normalized();
}

LVector3 RotateByUp(const LVector3& vec, LFloat angle) {
  return Lockstep::Math::LQuaternion::AngleAxis(angle, LVector3::up) * vec;
}
engine::Vector3 RotateByUp(engine::Vector3 vec, float angle) {
  return engine::Quaternion::AngleAxis(angle, engine::Vector3::Up()) * vec;
}

}  // namespace CommonExtern

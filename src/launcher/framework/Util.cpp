/*
 * Implements the helpers that scripts call, on top of the engine's services and the launcher's
 * managers. Util::Describe binds them to their script names, partly through small lambdas that
 * adapt arguments or results. The preference functions share AppConst::UserId, which scripts set
 * and which selects whose values are read and written. Calls into scripts go through the manager
 * named "LuaManager" and have no effect while it is missing.
 */
#include "launcher/framework/Util.h"

#include <openssl/evp.h>
#include <utf8.h>

#include <algorithm>
#include <boost/spirit/home/support/char_encoding/unicode/query.hpp>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/ResourceManager.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Folders.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "launcher/GameInterface.h"
#include "launcher/files/Md5.h"
#include "launcher/framework/BuiltIn.h"
#include "launcher/framework/Facade.h"

namespace ScriptFramework {
namespace {

using engine::Device;
using engine::Folders;
using engine::Log;
using engine::Preferences;
using engine::SceneObject;
using engine::Service;

// Pairs a language name as the device reports it with the code that the game uses. The codes don't
// follow one pattern ("korean", "rus-RUS"). DefaultChannel::Init compares them with the languages
// in the build data, so the spelling must be the same in both places.
struct LanguageCode {
  std::string_view language;
  const char* code;
};
constexpr LanguageCode kLanguageCodes[] = {
    {"Chinese", "zh-CN"},
    {"ChineseSimplified", "zh-CN"},
    {"ChineseTraditional", "zh-TW"},
    {"English", "en-US"},
    {"German", "de-DE"},
    {"Japanese", "ja-JP"},
    {"Korean", "korean"},
    {"Portuguese", "pt-BR"},
    {"Russian", "rus-RUS"},
    {"Thai", "thai"},
};

// Turns a transform into its object and keeps null as null, so that the results of searches can be
// passed on without a check.
SceneObject* ObjectOf(const engine::Transform* transform) {
  return transform ? &transform->GetSceneObject() : nullptr;
}

// If both limits are whole numbers, returns a whole number below `max`; otherwise `max` is included.
double Random(double min, double max) {
  auto& random = Service<engine::Random>();
  using engine::TruncateTo;
  // The limits arrive as doubles, so their values decide the case and not their types. Random(1,
  // 3) gives 1 or 2, while Random(1, 2.5) gives a fraction. Random(0, 1) has whole limits and thus
  // gives 0, not a fraction.
  if (min == std::floor(min) && max == std::floor(max))
    return random.Below(TruncateTo<int32_t>(min), TruncateTo<int32_t>(max));
  // Half of the largest float, so that max - min can't overflow.
  constexpr double most = std::numeric_limits<float>::max() / 2;
  // Limits outside the range are cut to it before the conversion to float. With both at their
  // extremes the difference is just the largest float.
  return random.Between(static_cast<float>(std::clamp(min, -most, most)),
                        static_cast<float>(std::clamp(max, -most, most)));
}

std::string Platform() {
  return Service<Device>().GetPlatform();
}

bool SceneIs(std::string_view name) {
  return engine::Service<engine::World>().GetActiveScene().GetName() == name;
}

void DescribePlatform(engine::TypeBuilder<Util>& type) {
  using engine::Reachability;
  type.StaticProperty("NetAvailable",
                      [] { return Service<Device>().GetReachability() != Reachability::None; });
  type.StaticProperty("IsWifi", [] { return Service<Device>().GetReachability() == Reachability::Local; });
  // The prefix "OSX" covers every platform name that starts with it.
  type.StaticProperty("isApplePlatform",
                      [] { return Platform() == "IPhonePlayer" || Platform().starts_with("OSX"); });
  type.StaticProperty("isIphonePlayer", [] { return Platform() == "IPhonePlayer"; });
  type.StaticProperty("isAndroid", [] { return Platform() == "Android"; });
  type.StaticProperty("isLogin", [] { return SceneIs("login"); });
  type.StaticProperty("isMain", [] { return SceneIs("main"); });
  type.StaticProperty("isFight", [] { return SceneIs("fight"); });
  type.StaticMethod("Log", [](const std::string& text) { Log::Info("{0}", text); });
  type.StaticMethod("LogWarning", [](const std::string& text) { Log::Warning("{0}", text); });
  type.StaticMethod("LogError", [](const std::string& text) { Log::Error("{0}", text); });
  type.StaticMethod("Vibrate", [] {});
  type.StaticMethod("CheckEnvironment", [] { return true; });
  type.StaticMethod("GetSystemLanguageCode", [] {
    const std::string code = Util::GetSystemLanguageCode();
    // Scripts get an empty value instead of an empty text when the language has no code.
    return code.empty() ? engine::Value() : engine::Value::Of(code);
  });
}

void DescribeNumbersAndTexts(engine::TypeBuilder<Util>& type) {
  type.StaticMethod("Int", [](const engine::Value& value) { return value.To<int32_t>(); });
  type.StaticMethod("Long", [](const engine::Value& value) { return value.To<int64_t>(); });
  // The number is read as a double and rounded to two decimals by Util::Float, so scripts don't
  // get the exact value.
  type.StaticMethod("Float", [](const engine::Value& value) { return Util::Float(value.To<double>()); });
  type.StaticMethods<&Random, &Util::Uid, &Util::Encode, &Util::Decode, &Util::IsNumeric, &Util::IsNumber>();
  // A second script name for md5; both give the same result.
  type.StaticMethod("HashToMD5Hex", &Util::md5);
  type.StaticMethods<&Util::md5, &Util::md5file, &Util::GetTime>();
}

}  // namespace

void AppConst::Describe(engine::TypeBuilder<AppConst>& type) {
  type.StaticProperties<&DebugMode, &ExampleMode, &UpdateMode, &LuaByteMode, &LuaBundleMode, &TimerInterval,
                        &GameFrameRate, &AppName, &LuaTempDir, &AppPrefix, &ExtName, &AssetDir, &UserId,
                        &SocketPort, &SocketAddress, &WebUrl, &FrameworkRoot>();
}

std::string AppConst::FrameworkRoot() {
  return (Service<Folders>().applicationData / "ScriptFramework").string();
}

void Util::Describe(engine::TypeBuilder<Util>& type) {
  DescribeNumbersAndTexts(type);
  DescribePlatform(type);
  type.StaticMethods<&Child, &Peer, &ClearChild>();
  using engine::Transform;
  // These overloads let scripts pass a transform where the functions above take an object. A null
  // transform becomes a null object, which the functions accept.
  type.StaticMethod(
      "Child", [](const Transform* go, const std::string& subnode) { return Child(ObjectOf(go), subnode); });
  type.StaticMethod(
      "Peer", [](const Transform* go, const std::string& subnode) { return Peer(ObjectOf(go), subnode); });
  type.StaticMethod("ClearChild", [](const Transform* go) { ClearChild(ObjectOf(go)); });
  type.StaticMethods<&AddComponent, &LoadPrefab, &LoadAsset>();
  type.StaticMethod("AddClick", [](SceneObject& go, const engine::Delegate<void()>& clicked) {
    // Without a current interface or without a callback the click is ignored silently. The object
    // is taken by reference, so unlike for Child or Peer it must exist.
    if (launcher::GameInterface::current && clicked)
      launcher::GameInterface::current->ListenClick(go, clicked);
  });
  type.StaticMethods<&GetKey, &GetInt, &GetString, &HasKey, &SetInt, &SetString, &RemoveData,
                     &GetRelativePath, &AppContentPath>();
  type.StaticProperties<&DataPath>();
  type.StaticMethod("GetFileText", [](const std::string& path) { return engine::ReadFile(path); });
  type.StaticMethod("CallMethod",
                    [](const std::string& module, const std::string& func, std::vector<engine::Value> args) {
                      // The vector owns the arguments during the call; CallMethod itself only sees
                      // them as a span.
                      return CallMethod(module, func, args);
                    });
  type.StaticMethods<&ClearMemory>();
}

float Util::Float(double number) {
  // The number goes through float first, so its float value is what gets rounded. By default
  // nearbyint rounds halves to the even neighbour: 0.125 gives 12.5, then 12 and finally 0.12,
  // while 0.375 gives 37.5, then 38 and 0.38.
  return static_cast<float>(std::nearbyint(static_cast<double>(static_cast<float>(number)) * 100) / 100);
}

std::string Util::Uid(const std::string& uid) {
  // "a_b_17" gives "17". Without a '_' rfind returns npos, and npos + 1 wraps around to 0, so the
  // whole text is returned. A text that ends in '_' gives an empty one.
  return uid.substr(uid.rfind('_') + 1);
}

std::string Util::Encode(const std::string& message) {
  // Each started group of three bytes becomes four characters. The extra byte holds the zero that
  // EVP_EncodeBlock writes at the end: for 4 bytes of input the buffer has 4 * 2 + 1 = 9 bytes,
  // and the returned length 8 cuts the zero off again.
  std::string text(4 * ((message.size() + 2) / 3) + 1, '\0');
  const int length =
      EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()),
                      reinterpret_cast<const uint8_t*>(message.data()), static_cast<int>(message.size()));
  text.resize(static_cast<size_t>(length));
  return text;
}

std::string Util::Decode(const std::string& message) {
  std::string text(message.size() / 4 * 3 + 1, '\0');
  const int length =
      EVP_DecodeBlock(reinterpret_cast<uint8_t*>(text.data()),
                      reinterpret_cast<const uint8_t*>(message.data()), static_cast<int>(message.size()));
  // EVP_DecodeBlock skips whitespace at the ends of the text, so it can accept texts whose full
  // size isn't a multiple of four. These are rejected here, because the buffer was measured by the
  // full size.
  if (length < 0 || message.size() % 4 != 0) throw std::invalid_argument("The text is not Base64");
  // EVP_DecodeBlock decodes padding as zero bytes.
  const auto padding =
      std::min<size_t>(2, message.size() - std::min(message.size(), message.find_last_not_of('=') + 1));
  // "TQ==" decodes to 3 bytes, of which 2 stand for padding, so the single byte "M" remains. An
  // empty text has length 0 and no padding and stays empty.
  text.resize(static_cast<size_t>(length) - padding);
  return text;
}

bool Util::IsNumeric(const std::string& str) {
  // Must come before the conversion, since utf8to32 throws for malformed text. Such text just
  // counts as not numeric.
  if (!utf8::is_valid(str)) return false;
  const std::u32string letters = utf8::utf8to32(str);
  namespace unicode = boost::spirit::ucd;
  return !letters.empty() && std::ranges::all_of(letters, [](char32_t letter) {
    // The major category covers decimal digits of all scripts as well as letter-like and other
    // numbers, such as Roman numerals and fractions. A sign or a decimal point isn't in it, so
    // "-1" and "1.5" are not numeric.
    return unicode::get_major_category(letter) == unicode::properties::number;
  });
}

bool Util::IsNumber(const std::string& strNumber) {
  // Only ASCII digits pass, unlike in IsNumeric. A search that finds no other character returns
  // npos, which is also the result for an empty text.
  return strNumber.find_first_not_of("0123456789") == strNumber.npos;
}

std::string Util::md5(const std::string& source) {
  return launcher::Md5::Of(source);
}

std::string Util::md5file(const std::string& file) {
  try {
    return launcher::Md5::OfFile(file);
  } catch (const std::exception& error) {
    // Keeps the cause in the message but replaces the exception's type, so callers can only catch
    // std::runtime_error or its bases.
    throw std::runtime_error(std::string("md5file() fail, error:") + error.what());
  }
}

int64_t Util::GetTime() {
  return Service<engine::Clock>().UtcMilliseconds();
}

SceneObject* Util::Child(SceneObject* go, const std::string& subnode) {
  // Null if `go` is null or has no such child.
  return go ? ObjectOf(go->GetTransform().Find(subnode)) : nullptr;
}

SceneObject* Util::Peer(SceneObject* go, const std::string& subnode) {
  // Searches below the parent, so `go` can find itself by its own name. An object without a parent
  // has no peers; the null passes through ObjectOf and Child.
  return go ? Child(ObjectOf(go->GetTransform().GetParent()), subnode) : nullptr;
}

void Util::ClearChild(SceneObject* go) {
  if (!go) return;
  const auto children = go->GetTransform().GetChildren();
  // Works on a copy of the list, so that the loop doesn't depend on the object's own list staying
  // unchanged while children are destroyed. The last child goes first.
  const std::vector<engine::Transform*> all(children.begin(), children.end());
  for (auto child = all.rbegin(); child != all.rend(); ++child)
    engine::Service<engine::World>().Destroy((*child)->GetSceneObject());
}

engine::Component* Util::AddComponent(SceneObject* go, const std::string& assembly,
                                      const std::string& classname) {
  // The registry knows types by their joined name: "VTPackSystem" and "LuaManager" give
  // "VTPackSystem.LuaManager". An unknown type gives null, like a null object.
  const engine::Type* const type = engine::Registry::Find(assembly + "." + classname);
  if (!go || !type) return nullptr;
  return &go->AddComponent(*type);
}

SceneObject* Util::LoadAsset(VTPackSystem::ABFile* bundle, const std::string& name) {
  return bundle ? bundle->FindTemplate(name) : nullptr;
}

SceneObject* Util::LoadPrefab(const std::string& name) {
  return launcher::BuiltIn::Find<SceneObject>(name);
}

std::string Util::GetKey(const std::string& key) {
  // With the UserId "42" the key "volume" becomes "app_42_volume". All preference functions below
  // use this key, so values saved under one UserId aren't found after it changes. Another format
  // or prefix would hide the values that players have already saved.
  return AppConst::AppPrefix + AppConst::UserId + "_" + key;
}
int32_t Util::GetInt(const std::string& key) {
  return Service<Preferences>().GetInt(GetKey(key));
}
std::string Util::GetString(const std::string& key) {
  return Service<Preferences>().GetString(GetKey(key));
}
bool Util::HasKey(const std::string& key) {
  return Service<Preferences>().Has(GetKey(key));
}
void Util::SetInt(const std::string& key, int32_t value) {
  Service<Preferences>().SetInt(GetKey(key), value);
}
void Util::SetString(const std::string& key, const std::string& value) {
  Service<Preferences>().SetString(GetKey(key), value);
}
void Util::RemoveData(const std::string& key) {
  Service<Preferences>().Delete(GetKey(key));
}

std::string Util::DataPath() {
  // Appending the empty path adds a separator at the end, so that callers can append a file name
  // directly.
  return (Service<Folders>().persistentData / AppConst::AppName / "").string();
}

std::string Util::GetRelativePath() {
  return "file://" + DataPath();
}

std::string Util::AppContentPath() {
  const std::string data = Service<Folders>().applicationData.string();
  // On Android the assets lie inside the application's package, so the result is a "jar:" address
  // there. Elsewhere it is a plain folder path. Both end in '/'.
  return Platform() == "Android" ? "jar:file://" + data + "!/assets/" : data + "/" + AppConst::AssetDir + "/";
}

std::string Util::GetSystemLanguageCode() {
  const std::string language = Service<Device>().GetLanguage();
  // Compares whole names and takes the first match. "ChineseTraditional" gives "zh-TW", while
  // "Chinese" counts as simplified and gives "zh-CN".
  const auto* const found = std::ranges::find(kLanguageCodes, language, &LanguageCode::language);
  if (found != std::end(kLanguageCodes)) return found->code;
  Log::Warning(
      " Util.GetSystemLanguageCode() cannot get language code, please check support if need!  system "
      "language is: "
      "{0}",
      language);
  return {};
}

std::vector<engine::Value> Util::CallMethod(std::string_view module, std::string_view func,
                                            std::span<const engine::Value> args) {
  auto* const scripts = Facade::GetManager<VTPackSystem::LuaManager>("LuaManager");
  if (!scripts) return {};
  std::string name = engine::Format("{0}.{1}", module, func);
  constexpr std::string_view kCopy = "(Clone)";
  // Objects' names serve as module names, and copies carry this suffix: "LoginPanel(Clone)" and
  // "OnClick" give "LoginPanel.OnClick". The loop also handles copies of copies. It ends because
  // each pass shortens the name.
  for (size_t at; (at = name.find(kCopy)) != name.npos;) name.erase(at, kCopy.size());
  return scripts->CallFunction(name, args);
}

void Util::ClearMemory() {
  // Each of the two steps is skipped on its own if its manager doesn't exist.
  if (VTPackSystem::ResourceManager::isValid()) VTPackSystem::ResourceManager::Instance->UnloadUnusedAssets();
  if (auto* const scripts = Facade::GetManager<VTPackSystem::LuaManager>("LuaManager")) scripts->LuaGC();
}

}  // namespace ScriptFramework

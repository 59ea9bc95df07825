/*
 * Gives scripts the functions for voice messages and advertisements with empty bodies, so that
 * their calls succeed and do nothing. The parameter lists still matter, as they state which
 * arguments a script may pass.
 */
#include "device/facilities/DisabledServices.h"

namespace device {

using engine::ScriptFunction;
using Text = const std::string&;

void VoiceChatHelper::Describe(engine::TypeBuilder<VoiceChatHelper>& type) {
  // Shared by the three functions that take a text and a callback. The callback is never called,
  // so a script must not wait for it.
  const auto onFile = [](Text, const ScriptFunction&) {};
  const auto nothing = [] {};
  type.StaticMethod("Init", [](uint32_t, bool) {});
  type.StaticMethod("Login", [](Text, Text, Text, Text, Text) {});
  type.StaticMethod("Logout", nothing).StaticMethod("StopRecordPlay", nothing);
  // Returns an empty text rather than nothing, so that the script still gets a string.
  type.StaticMethod("Record", [] { return std::string(); });
  type.StaticMethod("StopRecord", [](const ScriptFunction&) {});
  type.StaticMethod("RecordPlay", onFile).StaticMethod("UploadFile", onFile);
  type.StaticMethod("DownLoadFile", onFile);
  type.StaticMethod("SpeechStart", [](Text, Text, const ScriptFunction&) {});
  type.StaticMethod("ImRecordVolume", [](const engine::Value&) {});
}

void ADFunctionManager::Describe(engine::TypeBuilder<ADFunctionManager>& type) {
  type.Properties<&ADFunctionManager::showCB>();
  type.StaticProperty("Instance", [] { return &*Instance; });
  // The result false tells the script that no advertisement was loaded.
  type.StaticMethod("LoadRewardADForLua",
                    [](Text, Text, Text, int32_t, Text, const ScriptFunction&, int32_t) { return false; });
  type.StaticMethod("ShowAndLoadRewardAd",
                    [](Text, Text, Text, int32_t, Text, const ScriptFunction&, int32_t) {});
  type.StaticMethod("ClearAD", [] {});
  type.StaticMethod("GetRegisterInfo", [] { return std::string(); });
  type.Method("ReleaseAdObject", [](ADFunctionManager&) {});
}

}  // namespace device

/*
 * Runs the host against a real Java virtual machine inside the test process and checks that texts,
 * calls, failures and late replies cross the border between C++ and Java intact. The machine is
 * made on first use and shared, while each test builds its own host and publishes it through
 * device::Host::current for as long as the fixture lives. What the machine prints gathers in one
 * string, which the fixture searches for complaints about wrong JNI calls when a test ends. The
 * last test goes the whole way from a Lua script through the SDK manager to Java and back.
 */
#include "device/jni/JniHost.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdarg>
#include <filesystem>
#include <thread>

#include "core/DispatcherEx.h"
#include "core/ScriptTypes.h"
#include "device/Types.h"
#include "device/jni/JniText.h"
#include "device/sdk/SDKManager.h"
#include "engine/ScriptTypes.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "launcher/identity/GameConfig.h"

// Options of the address sanitizer. The Java virtual machine handles some memory faults itself, and doesn't
// free its memory at the end.
extern "C" const char* __asan_default_options();
extern "C" const char* __asan_default_options() {
  return "handle_segv=0:allow_user_segv_handler=1:detect_leaks=0";
}

namespace {

using testing::HasSubstr;

// Messages of the Java virtual machine about wrong calls.
std::string jvmOutput;
// Cuts a message after 4095 characters, but returns the full length, as vfprintf would.
jint PrintJvm(FILE*, const char* format, va_list arguments) {
  char line[4096];
  const int size = std::vsnprintf(line, sizeof line, format, arguments);
  jvmOutput += line;
  return size;
}

// Returns the Java virtual machine. A process can only have one, so all tests share it.
JavaVM& GetVm() {
  static JavaVM* const vm = [] {
    // The build puts the application's classes beside this program.
    const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "java_host";
    // The options below hold bare pointers into these strings, so they must live until
    // JNI_CreateJavaVM has returned.
    std::string classes = "-Djava.class.path=" + folder.string(), check = "-Xcheck:jni", signals = "-Xrs";
    std::string print = "vfprintf";
    JavaVMOption options[] = {{classes.data(), nullptr},
                              {check.data(), nullptr},
                              {signals.data(), nullptr},
                              {print.data(), reinterpret_cast<void*>(&PrintJvm)}};
    // The 4 must match the number of options. JNI_FALSE makes an option that the machine doesn't
    // know an error.
    JavaVMInitArgs arguments{JNI_VERSION_1_6, 4, options, JNI_FALSE};
    JavaVM* made = nullptr;
    void* env = nullptr;
    if (JNI_CreateJavaVM(&made, &env, &arguments) != JNI_OK) throw std::runtime_error("no Java machine");
    return made;
  }();
  return *vm;
}

class JniHostTest : public testing::Test {
 protected:
  JniHostTest() { device::Host::current = &host_; }
  ~JniHostTest() override {
    // The pointer is cleared here because host_ is destroyed right after this body.
    device::Host::current = nullptr;
    // The text is not emptied between tests, so a complaint also shows in the tests that follow in
    // the same process.
    EXPECT_THAT(jvmOutput, testing::Not(HasSubstr("in native method"))) << jvmOutput;
  }
  std::optional<std::string> Call(const std::string& function, const std::string& data = {}) {
    return host_.CallSDK(device::SDKManager::SDK_JAVA_CLASS, function, data);
  }
  device::JniHost host_{GetVm()};
};

TEST_F(JniHostTest, CarriesTextsBothWays) {
  // JNI's own UTF-8 writes zero bytes and characters beyond U+FFFF differently from the standard
  // one, hence the snake and the zero. The length 3 keeps the literal from ending at its zero.
  const std::string texts[] = {"", "plain", "鼓 \U0001F40D é", std::string("a\0b", 3),
                               std::string(100'000, 'x')};
  for (const std::string& text : texts) EXPECT_EQ(Call("echo", text), text);
  // The literal is split because "\xFFb" would be read as one long hexadecimal escape. The byte FF
  // can't occur in UTF-8 and comes back as U+FFFD.
  EXPECT_EQ(Call("echo",
                 "a\xFF"
                 "b"),
            "a\uFFFDb");
  EXPECT_EQ(Call("nothing"), std::nullopt);
}

TEST_F(JniHostTest, DeviceTakesCalls) {
  const engine::LogCapture log;
  host_.CallDevice("share", "{}");
  core::DispatcherEx::Drain();
  EXPECT_TRUE(log.Contains("receiver.share"));
  EXPECT_THROW(host_.CallDevice("share", ""), device::HostError);
}

TEST_F(JniHostTest, FailuresAreErrorsWithoutTheirText) {
  // JNI forbids most calls while a Java exception is pending, so a failure that isn't cleared
  // would spoil the next round.
  for (int i = 0; i < 100; ++i) {
    try {
      Call("fail", "token");
      FAIL();
    } catch (const device::HostError& error) {
      EXPECT_STREQ(error.what(), "callSDKFunction failed: java.lang.IllegalStateException");
    }
  }
  EXPECT_THROW(host_.CallSDK("com.vantorel.Missing", "echo", ""), device::HostError);
  EXPECT_EQ(Call("echo", "still there"), "still there");
}

TEST_F(JniHostTest, CallsFromThreadsOfTheGameFindTheApplication) {
  std::string answer;
  std::thread([&] {
    answer = Call("echo", "here").value();
    // A native thread has to detach itself before it ends, once it has been attached.
    GetVm().DetachCurrentThread();
  }).join();
  EXPECT_EQ(answer, "here");
}

TEST_F(JniHostTest, KnowsTheActivity) {
  EXPECT_EQ(host_.GetScreenSafeArea(), "");
  void* found = nullptr;
  GetVm().GetEnv(&found, JNI_VERSION_1_6);
  JNIEnv& env = *static_cast<JNIEnv*>(found);
  const jclass engine = env.FindClass("com/vantorel/engine/Engine"),
               type = env.FindClass("android/app/Activity");
  const jfieldID current = env.GetStaticFieldID(engine, "currentActivity", "Landroid/app/Activity;");
  // AllocObject makes the object without running a constructor. The field is static in the shared
  // machine, so it's set back to null below.
  env.SetStaticObjectField(engine, current, env.AllocObject(type));
  EXPECT_EQ(host_.GetScreenSafeArea(), "{\"left\":0}");
  env.SetStaticObjectField(engine, current, nullptr);
}

// Three replies come from another thread; the script waits for two of them.
TEST_F(JniHostTest, RepliesReachScriptsInOrder) {
  engine::RegisterScriptTypes();
  device::RegisterTypes();
  engine::World world;
  engine::LuaState lua;
  launcher::GameConfig::sdkID = 1;
  device::SDKManager::Init();
  // Lua reads the decimal escapes as the bytes F0 9F 90 8D, which are U+1F40D. The call answers at
  // once, while the replies wait for Drain. The first callback asks again, so the second reply has
  // to arrive within the same Drain.
  lua.DoString(R"(
    replies = ""
    local function OnSecond(reply)
      replies = replies .. reply
    end
    local function OnFirst(reply)
      replies = replies .. reply
      SDKManager.CallSDK("SdkLogin", "", OnSecond)
    end
    answer = SDKManager.CallSDK("sdkLogin", "\240\159\144\141", OnFirst)
  )",
               "login");
  EXPECT_EQ(lua.Get("answer").ToText(), "asked");
  EXPECT_EQ(lua.Get("replies").ToText(), "");
  core::DispatcherEx::Drain();
  const std::string reply = R"("onSdkLogin","code":)", data = ",\"data\":{\"name\":\"\U0001F40D\"}}";
  EXPECT_EQ(lua.Get("replies").ToText(),
            "{\"callbackType\":" + reply + "0" + data + "{\"callbackType\":" + reply + "1" + data);
  launcher::GameConfig::sdkID = 10000;
  device::SDKManager::Reset();
}

}  // namespace

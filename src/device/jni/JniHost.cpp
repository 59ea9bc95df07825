/*
 * Connects the game to its Android application through JNI, in both directions. The constructor
 * registers SendFromJava for incoming messages and keeps the class loader. Outgoing calls get the
 * current thread's environment, open a LocalFrame, convert their texts, find the class through
 * that loader and call a static method. Check follows the steps that can fail and turns a Java
 * exception into a HostError.
 */
#include "device/jni/JniHost.h"

#include "device/host/HostMessages.h"
#include "device/jni/JniText.h"
#include "engine/base/Log.h"

namespace device {
namespace {

constexpr const char* kEngineClass = "com/vantorel/engine/Engine";
// Written with dots, as ClassLoader.loadClass expects; JNI's FindClass needs the slashes used in
// `kEngineClass`.
constexpr const char* kDeviceClass = "com.vantorel.deviceAdapter.DeviceAdapter";
constexpr jint kVersion = JNI_VERSION_1_6;

// When destroyed, releases all local Java references that were created during its lifetime.
class LocalFrame {
 public:
  explicit LocalFrame(JNIEnv& env) : env_(env) {
    // A failed push leaves a Java exception pending and no frame. As the constructor then throws,
    // the destructor doesn't run and pops nothing.
    if (env.PushLocalFrame(16) == 0) return;
    env.ExceptionClear();
    throw HostError("Java has no memory left");
  }
  ~LocalFrame() { env_.PopLocalFrame(nullptr); }
  LocalFrame(const LocalFrame&) = delete;

 private:
  JNIEnv& env_;
};

// Returns only the name of the exception's class. Its message may contain secret arguments of the call.
std::string NameException(JNIEnv& env, jthrowable exception) {
  const jclass type = env.GetObjectClass(exception);
  // The class of `type` is java.lang.Class, which has the method getName.
  const jmethodID getName = env.GetMethodID(env.GetObjectClass(type), "getName", "()Ljava/lang/String;");
  const auto name = static_cast<jstring>(env.CallObjectMethod(type, getName));
  if (!env.ExceptionCheck()) return ReadText(env, name);
  env.ExceptionClear();
  return "an exception";
}

// Throws a HostError if the last Java call has thrown an exception.
void Check(JNIEnv& env, const char* what) {
  const jthrowable exception = env.ExceptionOccurred();
  if (!exception) return;
  // Clear the exception before NameException calls Java again: most JNI functions must not be
  // called while one is pending.
  env.ExceptionClear();
  throw HostError(std::string(what) + " failed: " + NameException(env, exception));
}

void SendFromJava(JNIEnv* env, jclass, jstring object, jstring method, jstring text) {
  // A C++ exception must not leave a function that Java has called, so it ends here and costs only
  // this message. ReadText runs before Send, as the Java references are valid only during this
  // call.
  try {
    HostMessages::Send(ReadText(*env, object), ReadText(*env, method), ReadText(*env, text));
  } catch (const std::exception& error) {
    engine::Log::Error("A message of the application was lost: {0}", error.what());
  }
}

}  // namespace

JniHost::JniHost(JavaVM& vm) : vm_(vm) {
  JNIEnv& env = GetEnv();
  const LocalFrame frame(env);
  const jclass found = env.FindClass(kEngineClass);
  Check(env, kEngineClass);
  // The signature stands for three strings and no result. It must match both the Java declaration
  // and the parameters of SendFromJava after the class.
  const JNINativeMethod send = {
      const_cast<char*>("sendMessage"),
      const_cast<char*>("(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;)V"),
      reinterpret_cast<void*>(&SendFromJava)};
  env.RegisterNatives(found, &send, 1);
  Check(env, "RegisterNatives");
  const jmethodID getLoader =
      env.GetMethodID(env.GetObjectClass(found), "getClassLoader", "()Ljava/lang/ClassLoader;");
  const jobject loader = env.CallObjectMethod(found, getLoader);
  Check(env, "getClassLoader");
  // `found` and `loader` are local references that end with `frame`. Global ones stay valid on all
  // threads until the destructor deletes them.
  engine_ = static_cast<jclass>(env.NewGlobalRef(found));
  loader_ = env.NewGlobalRef(loader);
}

JniHost::~JniHost() {
  JNIEnv& env = GetEnv();
  env.UnregisterNatives(engine_);
  env.DeleteGlobalRef(engine_);
  env.DeleteGlobalRef(loader_);
}

JNIEnv& JniHost::GetEnv() const {
  void* env = nullptr;
  // A thread that Java doesn't know yet is attached and stays so, and later calls on it find the
  // environment at once. Any other failure leaves `env` null and throws below.
  if (vm_.GetEnv(&env, kVersion) == JNI_EDETACHED) {
#ifdef __ANDROID__
    // Android's jni.h declares this parameter as JNIEnv**, other versions of the header as void**.
    JNIEnv* attached = nullptr;
    const jint result = vm_.AttachCurrentThread(&attached, nullptr);
    env = attached;
#else
    const jint result = vm_.AttachCurrentThread(&env, nullptr);
#endif
    if (result != JNI_OK) env = nullptr;
  }
  if (!env) throw HostError("this thread cannot call Java");
  return *static_cast<JNIEnv*>(env);
}

// Finds a class of the application by the application's class loader. On threads that weren't started by
// Java, JNI's own FindClass knows only system classes.
jclass JniHost::FindClass(JNIEnv& env, const std::string& name) const {
  const jmethodID load =
      env.GetMethodID(env.GetObjectClass(loader_), "loadClass", "(Ljava/lang/String;)Ljava/lang/Class;");
  Check(env, "loadClass");
  const jstring text = MakeText(env, name);
  // Creating the string can fail, too. Check it before the next call, which must not start with an
  // exception pending.
  Check(env, "loadClass");
  const auto found = static_cast<jclass>(env.CallObjectMethod(loader_, load, text));
  Check(env, name.c_str());
  return found;
}

template <class... A>
std::optional<std::string> JniHost::CallText(JNIEnv& env, const std::string& className, const char* method,
                                             const char* signature, A... arguments) const {
  const jclass host = FindClass(env, className);
  const jmethodID id = env.GetStaticMethodID(host, method, signature);
  Check(env, method);
  const auto answer = static_cast<jstring>(env.CallStaticObjectMethod(host, id, arguments...));
  Check(env, method);
  // A Java null means that the function has no result, which differs from an empty text.
  if (!answer) return std::nullopt;
  // The text is copied into a C++ string here, before the caller's LocalFrame releases `answer`.
  return ReadText(env, answer);
}

std::optional<std::string> JniHost::CallSDK(const std::string& sdkClass, const std::string& function,
                                            const std::string& data) {
  JNIEnv& env = GetEnv();
  // Declared before the strings are made, so that their references are released on every way out,
  // also when Check throws. On an attached thread, they would otherwise pile up until it is
  // detached.
  const LocalFrame frame(env);
  const jstring name = MakeText(env, function), text = MakeText(env, data);
  Check(env, "callSDKFunction");
  return CallText(env, sdkClass, "callSDKFunction",
                  "(Ljava/lang/String;Ljava/lang/String;)Ljava/lang/String;", name, text);
}

void JniHost::CallDevice(const std::string& function, const std::string& data) {
  JNIEnv& env = GetEnv();
  const LocalFrame frame(env);
  const jstring name = MakeText(env, function), text = MakeText(env, data);
  Check(env, "callDeviceFunction");
  const jclass host = FindClass(env, kDeviceClass);
  const jmethodID call =
      env.GetStaticMethodID(host, "callDeviceFunction", "(Ljava/lang/String;Ljava/lang/String;)V");
  Check(env, "callDeviceFunction");
  env.CallStaticVoidMethod(host, call, name, text);
  Check(env, "callDeviceFunction");
}

std::string JniHost::GetScreenSafeArea() {
  JNIEnv& env = GetEnv();
  const LocalFrame frame(env);
  // The activity is read from the engine class on each call, so a replaced activity is not kept
  // here.
  const jfieldID field = env.GetStaticFieldID(engine_, "currentActivity", "Landroid/app/Activity;");
  Check(env, "currentActivity");
  return CallText(env, kDeviceClass, "getScreenSafeArea", "(Landroid/app/Activity;)Ljava/lang/String;",
                  env.GetStaticObjectField(engine_, field))
      .value_or("");
}

}  // namespace device

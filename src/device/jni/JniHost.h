// The Android application that runs the game. The game calls it through the Java virtual machine.
#pragma once

#include <jni.h>

#include "device/host/Host.h"

namespace device {

class JniHost final : public Host {
 public:
  // Call it on a thread that can find the application's classes: their class loader is kept for all later
  // calls. Also registers the method by which com.vantorel.engine.Engine sends messages to the game. Throws
  // if that class is missing.
  explicit JniHost(JavaVM& vm);
  ~JniHost() override;
  JniHost(const JniHost&) = delete;

  // If the Java function throws an exception, throws a HostError with the name of the exception's class.
  std::optional<std::string> CallSDK(const std::string& sdkClass, const std::string& function,
                                     const std::string& data) override;
  void CallDevice(const std::string& function, const std::string& data) override;
  std::string GetScreenSafeArea() override;

 private:
  JNIEnv& GetEnv() const;
  jclass FindClass(JNIEnv& env, const std::string& name) const;
  template <class... A>
  std::optional<std::string> CallText(JNIEnv& env, const std::string& className, const char* method,
                                      const char* signature, A... arguments) const;

  JavaVM& vm_;
  jclass engine_ = nullptr;
  jobject loader_ = nullptr;
};

}  // namespace device

// The Android application around the game, reached through its Java virtual machine.
#pragma once

#include <jni.h>

#include "device/host/Host.h"

namespace device {

class JniHost final : public Host {
 public:
  // In a thread that has found the application's classes: its class loader is used from then on. Also lets
  // com.vantorel.engine.Engine send its messages. Throws when that class is missing.
  explicit JniHost(JavaVM& vm);
  ~JniHost() override;
  JniHost(const JniHost&) = delete;

  // A call that fails in Java throws HostError with the exception's class.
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

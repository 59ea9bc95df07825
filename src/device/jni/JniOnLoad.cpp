// Java calls this function when the Android application loads the game as a library. It sets `Host::current`.
#include "device/jni/JniHost.h"
#include "engine/base/Log.h"

extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*) {
  try {
    // The object is never deleted: the game needs it until the process ends.
    device::Host::current = new device::JniHost(*vm);
    return JNI_VERSION_1_6;
  } catch (const std::exception& error) {
    engine::Log::Error("The application cannot be reached: {0}", error.what());
    return JNI_ERR;
  }
}

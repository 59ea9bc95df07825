// Called when the Java application loads the game as a library. Sets the current Host.
#include "device/jni/JniHost.h"
#include "engine/base/Log.h"

extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*) {
  try {
    // Never deleted: it lives as long as the process.
    device::Host::current = new device::JniHost(*vm);
    return JNI_VERSION_1_6;
  } catch (const std::exception& error) {
    engine::Log::Error("The application cannot be reached: {0}", error.what());
    return JNI_ERR;
  }
}

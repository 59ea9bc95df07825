// The application's Java loads the game as a library; from then on the game asks the application.
#include "device/jni/JniHost.h"
#include "engine/base/Log.h"

extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*) {
  try {
    // For as long as the process lives.
    device::Host::current = new device::JniHost(*vm);
    return JNI_VERSION_1_6;
  } catch (const std::exception& error) {
    engine::Log::Error("The application cannot be reached: {0}", error.what());
    return JNI_ERR;
  }
}

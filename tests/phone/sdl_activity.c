// Stands in for the native code of SDLActivity on a phone: runs the game's main function, and tells SDL of pauses.
#include <SDL2/SDL.h>
#include <dlfcn.h>
#include <jni.h>
#include <stdio.h>
#include <unistd.h>

enum { kMostArguments = 16 };

JNIEXPORT void JNICALL Java_com_vantorel_phone_Phone_runMain(JNIEnv* env, jclass type, jstring library,
                                                             jstring function, jobjectArray arguments) {
  (void)type;
  const char* const path = (*env)->GetStringUTFChars(env, library, NULL);
  const char* const name = (*env)->GetStringUTFChars(env, function, NULL);
  void* const handle = dlopen(path, RTLD_NOW);
  int (*run)(int, char**) = NULL;
  if (handle) *(void**)&run = dlsym(handle, name);
  if (!run) {
    fprintf(stderr, "%s\n", dlerror());
    _exit(1);
  }
  char* texts[kMostArguments] = {"app_process"};
  int count = 1;
  for (jsize i = 0; i < (*env)->GetArrayLength(env, arguments) && count < kMostArguments - 1; ++i) {
    jstring argument = (jstring)(*env)->GetObjectArrayElement(env, arguments, i);
    texts[count++] = (char*)(*env)->GetStringUTFChars(env, argument, NULL);
  }
  const int result = run(count, texts);
  // Like Process.killProcess on a phone: an orderly exit would destroy the game's objects on another thread.
  fflush(stdout);
  _exit(result);
}

JNIEXPORT void JNICALL Java_com_vantorel_phone_Phone_sendEvent(JNIEnv* env, jclass type, jint event) {
  (void)env;
  (void)type;
  SDL_Event sent = {.type = (Uint32)event};
  SDL_PushEvent(&sent);
}

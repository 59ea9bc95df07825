// Texts between Java and the game. Java's own UTF-8 differs for characters beyond the first 65536, such as
// emoji, so they cross as UTF-16.
#pragma once

#include <jni.h>

#include <string>
#include <string_view>

namespace device {

// What is no valid text becomes U+FFFD, both ways.
std::string ReadText(JNIEnv& env, jstring text);
// A local reference; null when Java has no memory for it, and then its exception waits.
jstring MakeText(JNIEnv& env, std::string_view text);

}  // namespace device

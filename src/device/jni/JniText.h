// Converts texts between Java and the game, as UTF-16. Java's modified UTF-8 differs for characters above
// U+FFFF, such as emoji.
#pragma once

#include <jni.h>

#include <string>
#include <string_view>

namespace device {

// Invalid parts of a text are replaced by U+FFFD, in both directions.
std::string ReadText(JNIEnv& env, jstring text);
// Returns a local reference; null with a pending Java exception if memory is exhausted.
jstring MakeText(JNIEnv& env, std::string_view text);

}  // namespace device

// Converts texts between Java and the game. Goes by way of UTF-16, as Java's own "modified UTF-8" writes some
// characters differently, such as emoji.
#pragma once

#include <jni.h>

#include <string>
#include <string_view>

namespace device {

// Converts a text from Java. In both directions, invalid parts of a text are replaced by U+FFFD.
std::string ReadText(JNIEnv& env, jstring text);
// Converts a text for Java, and returns a local reference to it. If memory is exhausted, returns null and
// leaves a Java exception pending.
jstring MakeText(JNIEnv& env, std::string_view text);

}  // namespace device

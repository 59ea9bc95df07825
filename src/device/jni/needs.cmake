if(ANDROID)
  return() # the phone's own headers have jni.h, and the application brings the machine
endif()
# Uses the Java machine of the javac that CMake found, unless JAVA_HOME is set.
find_package(Java 17 COMPONENTS Development QUIET)
if(Java_FOUND AND NOT DEFINED ENV{JAVA_HOME})
  file(REAL_PATH ${Java_JAVAC_EXECUTABLE} javac)
  cmake_path(GET javac PARENT_PATH JAVA_HOME)
  cmake_path(GET JAVA_HOME PARENT_PATH JAVA_HOME)
endif()
find_package(JNI COMPONENTS JVM QUIET)
if(NOT JNI_FOUND OR NOT Java_FOUND)
  set(missing "a Java development kit")
endif()

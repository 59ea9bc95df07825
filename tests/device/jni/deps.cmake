# Builds a small Java application, in which the tests run.
file(GLOB_RECURSE java_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/device/jni/java/*.java
     ${CMAKE_SOURCE_DIR}/tests/device/jni/java/*.java)
set(java_classes ${CMAKE_BINARY_DIR}/java_host)
add_custom_command(
  OUTPUT ${java_classes}/compiled
  COMMAND ${Java_JAVAC_EXECUTABLE} --release 17 -encoding UTF-8 -Xlint:all -Werror -d ${java_classes} ${java_sources}
  COMMAND ${CMAKE_COMMAND} -E touch ${java_classes}/compiled
  DEPENDS ${java_sources}
  VERBATIM)
target_sources(${target} PRIVATE ${java_classes}/compiled)
target_link_libraries(${target} PRIVATE ${JAVA_JVM_LIBRARY})

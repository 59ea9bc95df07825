# Generates the class descriptions that `pack --types` shows from the comments above the classes.
set(notes ${CMAKE_BINARY_DIR}/TypeNotes.cpp)
file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/*.h)
add_custom_command(OUTPUT ${notes} COMMAND read_notes ${CMAKE_SOURCE_DIR}/src ${notes} DEPENDS read_notes ${headers} VERBATIM)
# A library of its own, as the files of ${target} would otherwise wait until everything else is built.
add_library(type_notes OBJECT ${notes})
target_include_directories(type_notes PRIVATE ${CMAKE_SOURCE_DIR}/src)
target_sources(${target} PRIVATE $<TARGET_OBJECTS:type_notes>)
# The build ends with these files: merge fewer of them, so that all processors have work until then.
set_target_properties(${target} PROPERTIES UNITY_BUILD_BATCH_SIZE 4)

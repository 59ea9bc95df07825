# Generates the class descriptions that `pack --types` shows from the comments above the classes.
set(notes ${CMAKE_BINARY_DIR}/TypeNotes.cpp)
file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/*.h)
add_custom_command(OUTPUT ${notes} COMMAND read_notes ${CMAKE_SOURCE_DIR}/src ${notes} DEPENDS read_notes ${headers} VERBATIM)
target_sources(${target} PRIVATE ${notes})
set_source_files_properties(${notes} PROPERTIES SKIP_PRECOMPILE_HEADERS ON SKIP_UNITY_BUILD_INCLUSION ON)

find_library(FOUND_SDL2 SDL2 REQUIRED)
target_link_libraries(${target} PRIVATE ${FOUND_SDL2})
if(NOT ANDROID)
  find_library(FOUND_X11 X11 REQUIRED)
  target_link_libraries(${target} PRIVATE ${FOUND_X11})
endif()
# DisplayLoss.cpp is compiled alone, as the macros of the X11 headers would break other files.
set_source_files_properties(${CMAKE_SOURCE_DIR}/src/engine/window/DisplayLoss.cpp
                            PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)

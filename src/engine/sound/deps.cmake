find_library(FOUND_openal openal REQUIRED)
find_library(FOUND_sndfile sndfile REQUIRED)
target_link_libraries(${target} PRIVATE ${FOUND_openal} ${FOUND_sndfile})

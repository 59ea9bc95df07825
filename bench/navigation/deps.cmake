find_library(DETOUR Detour REQUIRED)
target_link_libraries(${target} PRIVATE ${DETOUR})

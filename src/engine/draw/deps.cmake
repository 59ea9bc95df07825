find_library(EGL_LIBRARY EGL REQUIRED)
find_library(GLES_LIBRARY GLESv2 REQUIRED)
find_package(PNG REQUIRED)
target_link_libraries(${target} PRIVATE ${EGL_LIBRARY} ${GLES_LIBRARY} PNG::PNG)

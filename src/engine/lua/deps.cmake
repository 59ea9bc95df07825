find_path(LUAJIT_INCLUDE lua.hpp PATH_SUFFIXES luajit-2.1 REQUIRED)
target_include_directories(${target} PRIVATE ${LUAJIT_INCLUDE})
# LuaJIT, and the C modules that Runtime.cpp registers.
foreach(library luajit-5.1 lua5.1-lpeg lua5.1-cjson lua5.1-socket lua5.1-mime)
  find_library(FOUND_${library} ${library} REQUIRED)
  target_link_libraries(${target} PRIVATE ${FOUND_${library}})
endforeach()

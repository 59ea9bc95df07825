# Only the desktop tools check content, so builds for phones leave this folder out.
if(CMAKE_CROSSCOMPILING)
  set(missing "people who write content")
endif()

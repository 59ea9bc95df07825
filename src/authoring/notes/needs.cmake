# For people's machines: the phones' build leaves it out.
if(CMAKE_CROSSCOMPILING)
  set(missing "people who write content")
endif()

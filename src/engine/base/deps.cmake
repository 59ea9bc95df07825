if(NOT TARGET utf8::cpp)
  find_package(utf8cpp REQUIRED)
endif()
target_link_libraries(${target} PRIVATE utf8::cpp)
# Exports the functions of programs, so that call stacks can name them.
target_link_options(${target} PUBLIC -rdynamic)

if(NOT TARGET utf8::cpp)
  find_package(utf8cpp REQUIRED)
endif()
target_link_libraries(${target} PRIVATE utf8::cpp)
# Call stacks name the functions that a program exports.
target_link_options(${target} PUBLIC -rdynamic)

foreach(library litehtml gumbo)
  find_library(FOUND_${library} ${library} REQUIRED)
  target_link_libraries(${target} PRIVATE ${FOUND_${library}})
endforeach()

# Simulation results must not depend on compiler or processor: no fused multiply-add, no fast-math.
add_compile_options(-ffp-contract=off -fwrapv -Wall -Wextra -Werror)

if(CMAKE_UNITY_BUILD AND CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  add_compile_options(-Wno-subobject-linkage) # it takes the files that are compiled as one for headers
endif()

if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  add_compile_options(-Wno-array-bounds) # g++ 12 sees faults in the standard library's strings
endif()

if(CLIENT_SANITIZE)
  # Build type None: asserts stay on, and light optimisation with line numbers only builds in half the time.
  # The tests and the fuzz targets share the build.
  set(sanitizers -fsanitize=address,undefined,fuzzer-no-link)
  add_compile_options(-Og -g1 ${sanitizers} -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(${sanitizers})
endif()

if(CLIENT_SANITIZE_THREADS)
  add_compile_options(-Og -g1 -fsanitize=thread)
  add_compile_definitions(BOOST_ASIO_DISABLE_FENCED_BLOCK) # fences, which the sanitizer can't follow, beside locks
  add_link_options(-fsanitize=thread)
endif()

if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
  include(CheckLinkerFlag)
  check_linker_flag(CXX -fuse-ld=lld CLIENT_HAS_LLD) # each version of clang looks for its own
  if(CLIENT_HAS_LLD)
    add_link_options(-fuse-ld=lld) # in a fifth of the time
  endif()
endif()

# The compiler sees and reports paths from the project's root, so every clone and build folder can share
# one compiler cache; cached.sh does the rest for that.
file(RELATIVE_PATH up ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR})
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/= -ffile-prefix-map=${up}=)
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/cached.sh)
  set(CMAKE_C_COMPILER_LAUNCHER ${CMAKE_CXX_COMPILER_LAUNCHER})
endif()

# Simulation results must not depend on compiler or processor: no fused multiply-add, no fast-math.
add_compile_options(-ffp-contract=off -fwrapv -Wall -Wextra -Werror)

if(CMAKE_UNITY_BUILD AND CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  add_compile_options(-Wno-subobject-linkage) # g++ mistakes merged source files for headers
endif()

if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  add_compile_options(-Wno-array-bounds) # g++ 12 reports false errors in the standard library
endif()

if(CLIENT_LIBRARY)
  add_compile_options(-fPIC) # for programs, too, as these share precompiled headers with the libraries
endif()

if(CLIENT_SANITIZE)
  # With the build type None, asserts stay enabled. Light optimisation and debug information that only has
  # line numbers halve the build time. The tests and the fuzz targets share this build.
  set(sanitizers -fsanitize=address,undefined,fuzzer-no-link)
  add_compile_options(-Og -g1 ${sanitizers} -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(${sanitizers})
endif()

if(CLIENT_SANITIZE_THREADS)
  add_compile_options(-Og -g1 -fsanitize=thread)
  # The thread sanitizer doesn't understand memory fences. Asio can do without them, as it also uses locks.
  add_compile_definitions(BOOST_ASIO_DISABLE_FENCED_BLOCK)
  add_link_options(-fsanitize=thread)
endif()

if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
  include(CheckLinkerFlag)
  check_linker_flag(CXX -fuse-ld=lld CLIENT_HAS_LLD) # fails if there is no lld for this version of clang
  if(CLIENT_HAS_LLD)
    add_link_options(-fuse-ld=lld) # links five times as fast
  endif()
endif()

# Make the compiler see and report paths relative to the project's root. Then every clone and build folder
# can share one compiler cache. cached.sh does the rest of that.
file(RELATIVE_PATH up ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR})
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/= -ffile-prefix-map=${up}=)
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/cached.sh)
  set(CMAKE_C_COMPILER_LAUNCHER ${CMAKE_CXX_COMPILER_LAUNCHER})
endif()

# Simulation results must not depend on compiler or processor: no fused multiply-add, no fast-math.
add_compile_options(-ffp-contract=off -fwrapv -Wall -Wextra -Werror)

if(CLIENT_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
endif()

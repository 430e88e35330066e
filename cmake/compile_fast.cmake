# Keeps builds short: the headers that nearly every file reads are precompiled, and ccache shares the compiled files
# among all checkouts of a machine.
set(library_headers <algorithm> <array> <cmath> <coroutine> <functional> <map> <memory> <optional> <set> <span>
  <string> <unordered_map> <vector> <glm/glm.hpp> <glm/gtc/quaternion.hpp>)
set(engine_headers <engine/engine.h>)

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/tools/cached_compile.sh)
endif()

# compile_fast(TARGET -O1 [more headers...])
function(compile_fast target level)
  if(DEBUG)
    set(level -O0)
  endif()
  target_compile_options(${target} PRIVATE ${level})
  target_precompile_headers(${target} PRIVATE ${library_headers} ${ARGN})
  # A precompiled header holds the path of its checkout. ccache reads this file in its place, which does not;
  # the headers themselves it knows from the list of dependencies.
  file(CONFIGURE OUTPUT CMakeFiles/${target}.dir/cmake_pch.hxx.pch.sum CONTENT "${library_headers} ${ARGN}")
endfunction()

# Keeps builds short: the headers of other people's libraries are precompiled, and ccache shares the compiled files
# among all checkouts of a machine.
set(precompiled <algorithm> <array> <cmath> <coroutine> <functional> <map> <memory> <optional> <set> <span>
  <string> <unordered_map> <vector> <glm/glm.hpp> <glm/gtc/quaternion.hpp>)

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/tools/cached_compile.sh)
endif()

# compile_fast(TARGET -O1 [more headers...])
function(compile_fast target level)
  target_compile_options(${target} PRIVATE ${level})
  target_precompile_headers(${target} PRIVATE ${precompiled} ${ARGN})
  # A precompiled header holds the path of its checkout. ccache reads this file in its place, which does not.
  file(CONFIGURE OUTPUT CMakeFiles/${target}.dir/cmake_pch.hxx.pch.sum CONTENT "${precompiled} ${ARGN}")
endfunction()

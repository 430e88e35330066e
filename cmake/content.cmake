# Makes build/generated/ (sheets and language files) from content/. A fault in a source fails the build.
set(Python3_EXECUTABLE /usr/bin/python3)  # the one that finds the packages of tools/install.sh
find_package(Python3 3.11 REQUIRED)

file(GLOB_RECURSE content_sources CONFIGURE_DEPENDS content/*.py content/*.toml content/*.txt)
file(GLOB measured_fonts res/fonts/NotoSans-Condensed*.ttf)
# The list is a source too: no other file is newer after one was deleted.
file(CONFIGURE OUTPUT content_sources.txt CONTENT "${content_sources}")

add_custom_command(OUTPUT CMakeFiles/content.stamp
  COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/content/scripts/make.py ${CMAKE_BINARY_DIR}/generated
  COMMAND ${CMAKE_COMMAND} -E touch CMakeFiles/content.stamp
  DEPENDS ${content_sources} ${measured_fonts} ${CMAKE_BINARY_DIR}/content_sources.txt
  BYPRODUCTS generated/language_en.txt
  COMMENT "Checking content/ and making the sheets and texts"
  VERBATIM)
add_custom_target(content DEPENDS CMakeFiles/content.stamp)
# At each build, notes which commit that is. Outside a checkout the file stays empty.
add_custom_target(commit
  COMMAND git rev-parse --short HEAD > ${CMAKE_BINARY_DIR}/generated/commit.txt 2> /dev/null || true
  WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
  VERBATIM)
add_dependencies(commit content)
add_dependencies(gasket content commit)
add_dependencies(unit_tests content commit)

add_test(NAME content COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/tests/content/make_test.py)
add_test(NAME economy COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/content/scripts/simulate.py)
add_test(NAME pictures COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/tests/art/pictures_test.py)
add_test(NAME art_make COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/tests/art/make_test.py)
add_test(NAME content_check COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/tools/check_content.py
  ${CMAKE_SOURCE_DIR} ${CMAKE_BINARY_DIR}/generated)
add_test(NAME content_check/can_fail COMMAND Python3::Interpreter -B
  ${CMAKE_SOURCE_DIR}/tests/content/check_content_test.py)
set_tests_properties(content PROPERTIES LABELS slow)

# Everything that the engine takes from Debian, as one target. tools/common.sh names the packages.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
# CMake 3.31 stores other flags than it has used, and would compile all anew once a file is added.
unset(__pkg_config_checked_packaged CACHE)
pkg_check_modules(packaged REQUIRED QUIET IMPORTED_TARGET
  sdl2 libpulse vorbisfile glesv2 freetype2 harfbuzz pugixml libpng libturbojpeg libcurl bullet)

add_library(libraries INTERFACE)
target_include_directories(libraries SYSTEM INTERFACE /usr/include/recastnavigation)
target_link_libraries(libraries INTERFACE PkgConfig::packaged Recast Detour Threads::Threads)

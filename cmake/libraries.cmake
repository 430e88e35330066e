# Everything that the engine takes from Debian, as one target. tools/install.sh names the packages.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
pkg_check_modules(packaged REQUIRED IMPORTED_TARGET
  sdl2 libpulse vorbisfile glesv2 freetype2 harfbuzz pugixml libpng libturbojpeg libcurl bullet)

add_library(libraries INTERFACE)
target_include_directories(libraries SYSTEM INTERFACE /usr/include/recastnavigation)
target_link_libraries(libraries INTERFACE PkgConfig::packaged Recast Detour Threads::Threads)

# Every outside library, once. Each has one front door in the house; nobody else includes its headers.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
foreach(package zlib freetype2 libpng libturbojpeg OGRE bullet sdl2 SDL2_mixer ogg vorbis vorbisenc vorbisfile lua5.2-c++ libcurl openssl sqlite3 yaml-cpp spdlog fmt cpp-httplib libnats)
  pkg_check_modules(${package} REQUIRED IMPORTED_TARGET ${package})
  list(APPEND house_libraries PkgConfig::${package})
endforeach()

add_library(house_libraries INTERFACE)
target_link_libraries(house_libraries INTERFACE
  ${house_libraries} Threads::Threads Recast Detour DetourCrowd date-tz ${CMAKE_DL_LIBS})
target_include_directories(house_libraries SYSTEM INTERFACE /usr/include/recastnavigation)
pkg_get_variable(ogre_plugins OGRE plugindir)
target_compile_definitions(house_libraries INTERFACE OGRE_PLUGINS="${ogre_plugins}")

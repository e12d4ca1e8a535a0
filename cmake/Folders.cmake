# The headers that are compiled once, each for one kind of source. What computes (pictures, poses, physics) is optimised in every preset,
# or packing and the roads would crawl.
function(house_kind kind header)
  add_library(house_${kind} INTERFACE)
  target_link_libraries(house_${kind} INTERFACE house_flags house_libraries)
  add_library(precompiled_${kind} OBJECT ${CMAKE_SOURCE_DIR}/cmake/Empty.cpp)
  target_link_libraries(precompiled_${kind} PRIVATE house_${kind})
  target_precompile_headers(precompiled_${kind} PRIVATE "\"${header}\"")
endfunction()
house_kind(engine engine/Precompiled.h)
house_kind(game game/Precompiled.h)
house_kind(server server/Precompiled.h)
house_kind(tests tests/support/Precompiled.h)
target_compile_options(house_engine INTERFACE $<$<CONFIG:Debug>:-O1>)
if(HOUSE_FUZZ)
  target_compile_options(house_server INTERFACE -O1)
endif()
target_link_libraries(house_tests INTERFACE GTest::gtest GTest::gmock)
target_compile_definitions(house_tests INTERFACE HOUSE_ROOT=".")  # tests are started there, and are the same in every copy of the house

function(house_compile target kind)
  target_link_libraries(${target} PRIVATE house_${kind})
  target_precompile_headers(${target} REUSE_FROM precompiled_${kind})
endfunction()

# The sources of one folder are compiled as one unit: their headers are read once. So their private names must differ. A unit names its
# sources from the house's root, and so is the same in every copy of the house.
function(house_units variable)
  set(names "")  # not the caller's
  set(units "")
  foreach(source ${ARGN})
    file(RELATIVE_PATH source ${CMAKE_SOURCE_DIR} ${source})
    cmake_path(GET source PARENT_PATH folder)
    string(REPLACE "/" "_" unit ${folder})
    list(APPEND names ${unit})
    string(APPEND text_${unit} "#include \"${source}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES names)
  foreach(unit ${names})
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/units/${unit}.cpp CONTENT "${text_${unit}}" @ONLY)  # touches only what changes
    list(APPEND units ${CMAKE_BINARY_DIR}/units/${unit}.cpp)
  endforeach()
  set(${variable} ${units} PARENT_SCOPE)
endfunction()

function(house_sources variable folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  set(${variable} ${sources} PARENT_SCOPE)
endfunction()

# A folder is an OBJECT library, so that it is always linked whole: types that register themselves are called by nobody. The libraries' names
# are added to the list `objects`.
function(house_folders objects kind)
  foreach(folder ${ARGN})
    house_sources(sources ${folder})
    list(FILTER sources EXCLUDE REGEX "/Main\\.cpp$")
    if(folder STREQUAL tools)  # the viewer is a program of its own
      list(FILTER sources EXCLUDE REGEX "/tools/viewer/")
    endif()
    if(sources)
      string(REPLACE "/" "_" target ${folder})
      if(NOT target MATCHES "^engine_(render|data)$")  # the doors to libraries repeat their names
        house_units(sources ${sources})
      endif()
      add_library(${target} OBJECT ${sources})
      house_compile(${target} ${kind})
      list(APPEND ${objects} ${target})
    endif()
  endforeach()
  set(${objects} ${${objects}} PARENT_SCOPE)
endfunction()

function(house_program name main)
  add_executable(${name}_program ${CMAKE_SOURCE_DIR}/${main})
  set_target_properties(${name}_program PROPERTIES OUTPUT_NAME ${name})
  target_link_libraries(${name}_program PRIVATE ${ARGN})
  house_compile(${name}_program game)
endfunction()

function(house_test name)
  add_test(NAME ${name} COMMAND ${ARGN} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set_tests_properties(${name} PROPERTIES TIMEOUT 1200 FIXTURES_REQUIRED content
    ENVIRONMENT "ASAN_OPTIONS=detect_stack_use_after_return=0;LSAN_OPTIONS=suppressions=${CMAKE_SOURCE_DIR}/tests/leaks.txt;UBSAN_OPTIONS=print_stacktrace=1;ROADS_PLACES=${CMAKE_BINARY_DIR}/places/${name}")
  set_property(GLOBAL APPEND PROPERTY house_test_names ${name})
endfunction()

function(house_test_program name sources)
  house_units(sources ${sources})
  add_executable(${name} ${sources})
  target_link_libraries(${name} PRIVATE ${ARGN})
  house_compile(${name} tests)
  house_test(${name} ${name} --gtest_brief=1)
endfunction()

# One program for all tests below tests/<storey>.
function(house_tests storey)
  house_sources(sources tests/${storey})
  house_test_program(test_${storey} "${sources}" ${ARGN})
endfunction()

# One program for each folder below tests/<storey>, named like the folder that it tests, and one for the tests that lie in it.
function(house_tests_by_folder storey)
  file(GLOB own CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${storey}/*.cpp)
  house_test_program(test_${storey} "${own}" ${ARGN})
  file(GLOB names LIST_DIRECTORIES true CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/tests/${storey} ${CMAKE_SOURCE_DIR}/tests/${storey}/*)
  foreach(name ${names})
    house_sources(sources tests/${storey}/${name})
    if(sources)
      house_test_program(test_${storey}_${name} "${sources}" ${ARGN})
    endif()
  endforeach()
endfunction()

function(house_roads)
  file(GLOB roads CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/roads/*.road)
  foreach(road ${roads})
    cmake_path(GET road STEM name)
    house_test(road_${name} game_program --road ${name})
  endforeach()
  house_test(together python3 tests/together.py ${CMAKE_BINARY_DIR})
  set_tests_properties(together PROPERTIES PROCESSORS 3)
  # The longest begin first.
  set_tests_properties(test_tools test_game_battle test_game_maps road_whole-game road_outmatched together test_game_roads test_server test_engine
    PROPERTIES COST 1000)
endfunction()

# Has every screen and popup been opened by a road, or by a test of the game? Asked for alone, it has those run first.
function(house_places)
  get_property(names GLOBAL PROPERTY house_test_names)
  list(FILTER names INCLUDE REGEX "^(road_|test_game)")
  set_tests_properties(${names} PROPERTIES FIXTURES_SETUP logbooks)
  file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/places)
  add_test(NAME places COMMAND python3 ${CMAKE_SOURCE_DIR}/tests/places.py ${CMAKE_BINARY_DIR}/places ${names})
  set_tests_properties(places PROPERTIES FIXTURES_REQUIRED logbooks)
endfunction()

function(house_benchmarks storey)
  house_sources(sources bench/${storey})
  if(sources AND NOT HOUSE_SANITIZE)
    add_executable(bench_${storey} EXCLUDE_FROM_ALL ${sources})
    target_link_libraries(bench_${storey} PRIVATE ${ARGN} benchmark::benchmark benchmark::benchmark_main)
    house_compile(bench_${storey} tests)
  endif()
endfunction()

# The fuzz targets, on top of these libraries. Every build runs them on their seeds; the preset `fuzz` makes the fuzzer of them.
function(house_fuzz)
  house_folders(targets game tests/fuzz/targets)

  # The headers of all endpoints, and a macro that names their requests.
  file(GLOB headers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/protocol/api/*.h)
  set(list ${CMAKE_BINARY_DIR}/all-requests/AllRequests.inc)
  add_custom_command(OUTPUT ${list} VERBATIM DEPENDS ${headers} ${CMAKE_SOURCE_DIR}/tests/fuzz/list-requests
    COMMAND ${CMAKE_SOURCE_DIR}/tests/fuzz/list-requests ${list} ${headers})
  target_sources(${targets} PRIVATE ${list})
  target_include_directories(${targets} PRIVATE ${CMAKE_BINARY_DIR}/all-requests)

  house_test_program(test_fuzz ${CMAKE_SOURCE_DIR}/tests/fuzz/FuzzTest.cpp ${ARGN} ${targets} ${support})
  house_test(test_fuzz test_fuzz --gtest_brief=1)
  if(HOUSE_FUZZ)
    house_program(fuzzer tests/fuzz/Main.cpp ${ARGN} ${targets})
    execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libclang_rt.fuzzer_no_main-${CMAKE_SYSTEM_PROCESSOR}.a
      OUTPUT_VARIABLE libfuzzer OUTPUT_STRIP_TRAILING_WHITESPACE)
    target_link_libraries(fuzzer_program PRIVATE -Wl,--whole-archive ${libfuzzer} -Wl,--no-whole-archive)
  endif()
endfunction()

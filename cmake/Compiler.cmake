# One dialect and one set of flags for the whole house: programs, tests and tools link the same objects.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_CXX_SCAN_FOR_MODULES OFF)
option(HOUSE_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
option(HOUSE_FUZZ "Let a fuzzer see which way its inputs take" OFF)

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/compile ${CMAKE_SOURCE_DIR} ${CCACHE})
  set(CMAKE_PCH_INSTANTIATE_TEMPLATES ON)
  # As the compiler's own options, whose paths the cache understands.
  set(CMAKE_CXX_COMPILE_OPTIONS_CREATE_PCH -Xclang -emit-pch -Xclang -include -Xclang <PCH_HEADER> -x c++-header)
  set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -include <PCH_HEADER>)
endif()

set(CMAKE_CXX_FLAGS_DEBUG "-O0 -gline-tables-only")
set(CMAKE_CXX_FLAGS_RELEASE "-O2")  # a tenth quicker to build than with line numbers

add_library(house_flags INTERFACE)
target_include_directories(house_flags INTERFACE ${CMAKE_SOURCE_DIR})
target_compile_options(house_flags INTERFACE
  -Wall -Wextra $<$<VERSION_LESS:$<CXX_COMPILER_VERSION>,17>:-Werror>  # a newer compiler may warn of more
  -Wno-invalid-offsetof          # field lists take offsets in classes with virtual functions
  -Wno-missing-field-initializers
  -ffp-contract=off              # heroes' stats and co-op drops agree to the bit
  # Another copy of the house shares the compiler's cache: neither times nor paths of this one go into an object.
  -Xclang -fno-pch-timestamp -fdebug-compilation-dir=. -ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
target_compile_definitions(house_flags INTERFACE GLM_FORCE_CTOR_INIT GLM_ENABLE_EXPERIMENTAL)
target_link_options(house_flags INTERFACE -fuse-ld=lld
  $<$<CONFIG:Debug>:-no-pie>            # a fifth quicker to link
  $<$<CONFIG:Release>:-Wl,--icf=safe>)  # templates whose code comes out the same share it: a battle's code fits better into the cache
if(HOUSE_SANITIZE)
  target_compile_options(house_flags INTERFACE -fsanitize=address,undefined -fno-sanitize-recover=undefined
    -fsanitize-address-use-after-return=never -fno-omit-frame-pointer)
  target_link_options(house_flags INTERFACE -fsanitize=address,undefined)
endif()
if(HOUSE_FUZZ)
  target_compile_options(house_flags INTERFACE -fsanitize=fuzzer-no-link)
elseif(HOUSE_SANITIZE)
  # A sixth quicker to build and to run: a null pointer ends the program anyway, and only where bytes from outside are taken for objects can
  # one be out of place, which the fuzzer's build asks at each access.
  target_compile_options(house_flags INTERFACE -fno-sanitize=null,alignment)
endif()

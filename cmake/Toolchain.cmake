# Compiler settings that hold for every target.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/lib)

# Shared libraries: component types register themselves when their library loads, and test programs link in no time.
set(BUILD_SHARED_LIBS ON)

find_program(CCACHE ccache)
if(CCACHE)
    # Build folders side by side (several work trees) share one cache.
    set(ccacheCommand env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
    set(CMAKE_C_COMPILER_LAUNCHER ${ccacheCommand})
    set(CMAKE_CXX_COMPILER_LAUNCHER ${ccacheCommand})
endif()

add_link_options(-fuse-ld=lld)
# A module that forgets to name one that it uses doesn't link, instead of ending programs that don't load it.
add_link_options(-Wl,--no-as-needed -Wl,-z,defs)

# Programs too, so that all share one set of precompiled headers.
add_compile_options(-fPIC)

# Float results must be the same on every machine that takes part in a match.
add_compile_options(-ffp-contract=off -fno-semantic-interposition)

set(STRATOLANCE_WARNINGS -Wall -Wextra)
if(STRATOLANCE_TESTS)
    list(APPEND STRATOLANCE_WARNINGS -Werror)  # but no warning of a newer compiler keeps anybody from playing
endif()
list(APPEND STRATOLANCE_WARNINGS -Wno-missing-field-initializers)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    add_compile_options(-fpch-preprocess)  # ccache needs it
    if(NOT STRATOLANCE_TESTS)
        # Less time, and no more memory than the largest objects take anyway.
        add_compile_options(--param=ggc-min-heapsize=524288 --param=ggc-min-expand=50)
    endif()
    list(APPEND STRATOLANCE_WARNINGS
        -Wno-maybe-uninitialized  # GCC 12 sees ghosts in coroutines
        -Wno-subobject-linkage)   # takes the .cpp files of a batch for headers
else()
    if(STRATOLANCE_LIGHT_FLAGS)
        # A fifth less time: copies of what containers do would all be optimised again.
        list(APPEND STRATOLANCE_LIGHT_FLAGS "SHELL:-mllvm -inline-threshold=25")
    endif()
    # CMake's own options hide the file from ccache.
    set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -include-pch <PCH_FILE>)
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
    list(APPEND STRATOLANCE_WARNINGS
        -Wno-potentially-evaluated-expression  # typeid(*pointer) means what it says
        -Wno-deprecated-declarations)          # std::stable_sort of GCC's library uses one itself
endif()

if(STRATOLANCE_SANITIZE)
    # Undefined behaviour ends the program, and the address sanitizer prints where. Its own sanitizer would say a little
    # more, but what it prints about each place is data that every start of a program has to relocate.
    add_compile_options(-fsanitize=address,undefined -fsanitize-undefined-trap-on-error -fno-sanitize=vptr
        -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address)
    if(NOT CMAKE_CXX_COMPILER_ID STREQUAL GNU)
        add_compile_options(-fsanitize-address-use-after-return=never)  # as GCC does; it takes long
        add_link_options(-shared-libsan)  # one for all modules
        execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libclang_rt.asan-${CMAKE_SYSTEM_PROCESSOR}.so
            OUTPUT_VARIABLE runtime OUTPUT_STRIP_TRAILING_WHITESPACE)
        get_filename_component(CMAKE_BUILD_RPATH ${runtime} DIRECTORY)
    endif()
endif()

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(fmt REQUIRED)
find_package(nlohmann_json REQUIRED)
find_package(ICU REQUIRED COMPONENTS uc i18n)
find_package(OpenSSL REQUIRED)
if(STRATOLANCE_TESTS)
    find_package(GTest REQUIRED)
endif()
if(STRATOLANCE_BENCH)
    find_package(benchmark REQUIRED)
endif()

# The standard headers that almost every file needs, compiled once.
add_library(precompiled OBJECT ${CMAKE_SOURCE_DIR}/cmake/Precompiled.cpp)
target_link_libraries(precompiled PRIVATE fmt::fmt nlohmann_json::nlohmann_json Threads::Threads)
target_precompile_headers(precompiled PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Precompiled.h)
if(NOT CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    # Clang writes the folder's name into the compiled file. ccache compares this text instead, which is the same in all.
    set(compiled ${CMAKE_BINARY_DIR}/CMakeFiles/precompiled.dir/cmake_pch.hxx.pch)
    add_custom_command(OUTPUT ${compiled}.sum DEPENDS ${compiled} VERBATIM
        COMMAND ${CMAKE_CXX_COMPILER} -std=c++20 -E -P -o ${compiled}.sum ${CMAKE_SOURCE_DIR}/cmake/Precompiled.h)
    add_custom_target(precompiled_text DEPENDS ${compiled}.sum)
endif()

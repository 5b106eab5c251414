# Compiler settings for all targets.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/lib)
# Programs find their libraries in ../lib, so both folders can be copied to another place or machine.
set(CMAKE_BUILD_RPATH_USE_ORIGIN ON)

# With shared libraries, component types register themselves when their library is loaded, and tests link quickly.
set(BUILD_SHARED_LIBS ON)
# Programs load the changed library anyway, so they needn't be linked again with it.
set(CMAKE_LINK_DEPENDS_NO_SHARED ON)

find_program(CCACHE ccache)
if(CCACHE)
    # With CCACHE_DEPEND, ccache looks at the headers after the compiler has read them, and stores nothing if one was
    # saved meanwhile. Otherwise it could store what was compiled from the new text as the result of the old one, for
    # all work trees.
    set(ccacheCommand env CCACHE_DEPEND=1 CCACHE_PCH_EXTSUM=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
    if(NOT PROJECT_SOURCE_DIR MATCHES "[ #$]")
        # These settings let several work trees share one cache. They don't suit folders such as "stratolance (1)": ccache
        # keeps lists of headers, and can't shorten their paths if the compiler has escaped them. Once the folder is
        # renamed, the lists name files that are gone, so Ninja would build everything again each time.
        list(INSERT ccacheCommand 1 CCACHE_BASEDIR=${PROJECT_SOURCE_DIR})
        # Debug information names the build folder. With another tree's objects, debuggers would show that tree's sources
        # and ignore breakpoints, so only builds that aren't made for a debugger share them.
        if(CMAKE_CXX_FLAGS MATCHES "-g1")
            list(INSERT ccacheCommand 2 CCACHE_NOHASHDIR=1)
        endif()
    endif()
    set(CMAKE_C_COMPILER_LAUNCHER ${ccacheCommand})
    set(CMAKE_CXX_COMPILER_LAUNCHER ${ccacheCommand})
endif()

add_link_options(-fuse-ld=lld)
# Makes linking fail if a module doesn't list another one that it uses. Otherwise programs could crash at their start.
add_link_options(-Wl,--no-as-needed -Wl,-z,defs)

# Also set for programs, so that all targets can share the precompiled headers.
add_compile_options(-fPIC)

# Floating-point results must be the same on all machines that take part in a match.
add_compile_options(-ffp-contract=off -fno-semantic-interposition)

set(STRATOLANCE_WARNINGS -Wall -Wextra)
# Players and users of GCC may have a newer compiler. Its new warnings mustn't stop the build.
if(STRATOLANCE_TESTS AND CMAKE_CXX_COMPILER_ID STREQUAL Clang)
    list(APPEND STRATOLANCE_WARNINGS -Werror)
endif()
list(APPEND STRATOLANCE_WARNINGS -Wno-missing-field-initializers)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    add_compile_options(-fpch-preprocess)  # ccache needs it
    if(NOT STRATOLANCE_TESTS)
        # Speeds up compilation by collecting garbage less often. Doesn't increase the peak memory of the build.
        add_compile_options(--param=ggc-min-heapsize=524288 --param=ggc-min-expand=50)
    endif()
    list(APPEND STRATOLANCE_WARNINGS
        -Wno-dangling-else        # GCC complains about GoogleTest's macros after an if without braces
        -Wno-dangling-reference   # GCC takes a function's arguments for the owners of what it returns
        -Wno-maybe-uninitialized  # GCC 14 reports false positives in std::regex
        -Wno-subobject-linkage)   # GCC mistakes the .cpp files in a batch for headers
else()
    if(STRATOLANCE_LIGHT_FLAGS)
        # Saves a fifth of the compile time by inlining less code of the standard containers.
        list(APPEND STRATOLANCE_LIGHT_FLAGS "SHELL:-mllvm -inline-threshold=25")
    endif()
    # With CMake's default options, ccache doesn't recognize the precompiled header.
    set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -include-pch <PCH_FILE>)
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
    list(APPEND STRATOLANCE_WARNINGS
        -Wno-potentially-evaluated-expression  # typeid(*pointer) is used on purpose
        -Wno-deprecated-declarations)          # std::stable_sort in GCC's library uses a deprecated function
endif()

if(STRATOLANCE_SANITIZE)
    # Undefined behaviour traps, and the address sanitizer prints the stack. The runtime of the undefined-behaviour
    # sanitizer would print more details, but its data about each check slows down the start of every program.
    add_compile_options(-fsanitize=address,undefined -fsanitize-undefined-trap-on-error -fno-sanitize=vptr
        -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address)
    if(NOT CMAKE_CXX_COMPILER_ID STREQUAL GNU)
        add_compile_options(-fsanitize-address-use-after-return=never)  # slow, and GCC doesn't check it either
        add_link_options(-shared-libsan)  # all modules must share one runtime
        execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libclang_rt.asan-${CMAKE_SYSTEM_PROCESSOR}.so
            OUTPUT_VARIABLE runtime OUTPUT_STRIP_TRAILING_WHITESPACE)
        get_filename_component(CMAKE_BUILD_RPATH ${runtime} DIRECTORY)
    endif()
endif()

set(CMAKE_FIND_PACKAGE_TARGETS_GLOBAL ON)  # cmake/OneFile.cmake collects the libraries of all modules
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

# Precompiled standard headers that almost every file needs.
add_library(precompiled OBJECT ${PROJECT_SOURCE_DIR}/cmake/Precompiled.cpp)
target_link_libraries(precompiled PRIVATE fmt::fmt nlohmann_json::nlohmann_json Threads::Threads)
# With its full path, CMake's own header would name the work tree's folder, and other work trees could share no objects.
target_include_directories(precompiled PRIVATE ${PROJECT_SOURCE_DIR})
target_precompile_headers(precompiled PRIVATE <cmake/Precompiled.h>)
if(NOT CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    # Clang writes the name of the build folder into the precompiled header, and needs that folder whenever it reads the
    # file. So work trees can't share one. ccache compares this preprocessed text instead. It is made first: if a
    # header is saved before the precompiled one is made, text and header differ, and no other build gets the results.
    set_target_properties(precompiled PROPERTIES CXX_COMPILER_LAUNCHER "")
    set(compiled ${PROJECT_BINARY_DIR}/CMakeFiles/precompiled.dir/cmake_pch.hxx.pch)
    add_custom_command(OUTPUT ${compiled}.sum DEPFILE ${compiled}.sum.d VERBATIM
        COMMAND ${CMAKE_CXX_COMPILER} ${gccFolderOption} -std=c++20 -E -P -MD -MF ${compiled}.sum.d -MQ ${compiled}.sum
            -o ${compiled}.sum ${PROJECT_SOURCE_DIR}/cmake/Precompiled.h)
    add_custom_target(precompiled_text DEPENDS ${compiled}.sum)
    add_dependencies(precompiled precompiled_text)
endif()

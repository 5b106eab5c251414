# stratolance_module([USES module…] [LIBRARIES lib…] [PRIVATE_LIBRARIES lib…] [TEST_USES module…] [SLOW_TESTS]
#                    [PROGRAM name])
#
# Makes the current folder of src/ a module. src/engine/net becomes the library engine_net, made of every .cpp file in
# the folder and those of its subfolders that are no modules themselves. The .cpp files in tests/engine/net become the
# program engine_net_tests, those in bench/engine/net the program engine_net_bench.
#   USES               modules whose headers this one includes
#   LIBRARIES          outside libraries that its own headers include
#   PRIVATE_LIBRARIES  outside libraries that only its .cpp files include
#   TEST_USES          modules that only its tests and benchmarks need
#   SLOW_TESTS         its tests take so long that several processes share them, side by side
#   PROGRAM            build a program of this name instead of a library
function(stratolance_module)
    cmake_parse_arguments(ARG "SLOW_TESTS" "PROGRAM" "USES;LIBRARIES;PRIVATE_LIBRARIES;TEST_USES" ${ARGN})
    if(ARG_UNPARSED_ARGUMENTS)
        message(FATAL_ERROR "stratolance_module: unknown arguments ${ARG_UNPARSED_ARGUMENTS}")
    endif()
    file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR}/src ${CMAKE_CURRENT_SOURCE_DIR})
    string(REPLACE "/" "_" module ${folder})
    string(REPLACE "-" "_" module ${module})
    stratolance_sources(sources ${CMAKE_CURRENT_SOURCE_DIR})

    if(ARG_PROGRAM)
        set(module ${ARG_PROGRAM})
        add_executable(${module})
    elseif(sources)
        add_library(${module})
    else()
        add_library(${module} INTERFACE)
        target_include_directories(${module} INTERFACE ${CMAKE_SOURCE_DIR}/src)
        target_link_libraries(${module} INTERFACE ${ARG_USES} ${ARG_LIBRARIES} fmt::fmt nlohmann_json::nlohmann_json)
    endif()
    if(sources)
        target_include_directories(${module} PUBLIC ${CMAKE_SOURCE_DIR}/src)
        target_link_libraries(${module}
            PUBLIC ${ARG_USES} ${ARG_LIBRARIES} fmt::fmt nlohmann_json::nlohmann_json
            PRIVATE ${ARG_PRIVATE_LIBRARIES})
        stratolance_compile(${module} ${sources})
    endif()
    if(ARG_PROGRAM)
        return()
    endif()

    stratolance_sources(testSources ${CMAKE_SOURCE_DIR}/tests/${folder})
    if(STRATOLANCE_TESTS AND testSources)
        add_executable(${module}_tests)
        target_include_directories(${module}_tests PRIVATE ${CMAKE_SOURCE_DIR}/tests)
        target_link_libraries(${module}_tests PRIVATE ${module} ${ARG_TEST_USES} test_support GTest::gmock)
        stratolance_compile(${module}_tests ${testSources})
        if(ARG_SLOW_TESTS)
            stratolance_test_by_suite(${module} ${testSources})
        else()
            add_test(NAME ${module} COMMAND ${module}_tests WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
            set_tests_properties(${module} PROPERTIES TIMEOUT 600)
        endif()
    endif()

    stratolance_sources(benchSources ${CMAKE_SOURCE_DIR}/bench/${folder})
    if(STRATOLANCE_BENCH AND benchSources)
        add_executable(${module}_bench)
        target_include_directories(${module}_bench PRIVATE ${CMAKE_SOURCE_DIR}/tests ${CMAKE_SOURCE_DIR}/bench)
        target_link_libraries(${module}_bench PRIVATE ${module} ${ARG_TEST_USES} benchmark::benchmark
            benchmark::benchmark_main)
        stratolance_compile(${module}_bench ${benchSources} ${CMAKE_SOURCE_DIR}/bench/support/Allocations.cpp)
    endif()
endfunction()

# Suites are looked up when ctest runs, so that a new one needs no new configuration.
function(stratolance_test_by_suite module)
    set(list ${CMAKE_CURRENT_BINARY_DIR}/${module}_suites.cmake)
    file(CONFIGURE OUTPUT ${list} @ONLY CONTENT [[
set(module @module@)
set(program "@CMAKE_RUNTIME_OUTPUT_DIRECTORY@/@module@_tests")
set(folder "@CMAKE_SOURCE_DIR@")
set(sources "@ARGN@")
include("@CMAKE_SOURCE_DIR@/cmake/TestSuites.cmake")
]])
    set_property(DIRECTORY APPEND PROPERTY TEST_INCLUDE_FILES ${list})
endfunction()

# The .cpp files under a folder, without those of subfolders that are modules of their own.
function(stratolance_sources result folder)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${folder}/*.cpp)
    file(RELATIVE_PATH inTests ${CMAKE_SOURCE_DIR} ${folder})
    string(REGEX REPLACE "^(tests|bench|src)/?" "" relative "${inTests}")
    file(GLOB_RECURSE nested CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${relative}/*/CMakeLists.txt)
    foreach(list IN LISTS nested)
        get_filename_component(nestedFolder ${list} DIRECTORY)
        file(RELATIVE_PATH nestedRelative ${CMAKE_SOURCE_DIR}/src/${relative} ${nestedFolder})
        string(REGEX REPLACE "([][+.*()^$?|\\])" "\\\\\\1" pattern "${folder}/${nestedRelative}/")
        list(FILTER found EXCLUDE REGEX "^${pattern}")
    endforeach()
    set(${result} ${found} PARENT_SCOPE)
endfunction()

# Compiles the .cpp files for the target, with the settings that hold for all of our own code.
#
# Most of the time goes into reading headers, so several files are compiled as one. That makes them neighbours: no two
# files of a module may define the same name in an unnamed namespace or as a static function. The one exception is the
# object that registers a file's component types, which may be called "registered" everywhere. With STRATOLANCE_BATCHES
# off, each file is compiled by itself.
function(stratolance_compile target)
    list(SORT ARGN)
    set(together "")
    set(count 0)
    foreach(source IN LISTS ARGN)
        get_source_file_property(alone ${source} SKIP_UNITY_BUILD_INCLUSION)
        target_sources(${target} PRIVATE ${source})
        if(STRATOLANCE_BATCHES AND NOT alone)
            list(APPEND together ${source})
            math(EXPR count "${count} + 1")
        endif()
    endforeach()
    # Editors list them.
    set_source_files_properties(${together} PROPERTIES HEADER_FILE_ONLY ON)

    # A file's name decides its batch, so that a new file leaves all other batches as they are.
    set(batches 1)
    while(count GREATER 20)
        math(EXPR batches "${batches} * 2")
        math(EXPR count "${count} / 2")
    endwhile()
    foreach(member IN LISTS together)
        file(RELATIVE_PATH member ${CMAKE_SOURCE_DIR} ${member})
        string(MAKE_C_IDENTIFIER ${member} id)
        string(MD5 hash ${member})
        string(SUBSTRING ${hash} 0 6 hash)
        math(EXPR batch "0x${hash} % ${batches}")
        string(APPEND includes_${batch}
            "#define registered registered_${id}\n#include \"${member}\"\n#undef registered\n")
    endforeach()
    math(EXPR last "${batches} - 1")
    foreach(batch RANGE ${last})
        if(DEFINED includes_${batch})
            set(file ${CMAKE_BINARY_DIR}/batches/${target}_${batch}.cpp)
            file(CONFIGURE OUTPUT ${file} CONTENT "${includes_${batch}}" @ONLY)
            target_sources(${target} PRIVATE ${file})
        endif()
    endforeach()
    target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR})
    target_compile_options(${target} PRIVATE ${STRATOLANCE_WARNINGS})
    file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
    if(NOT folder MATCHES "^src/(art|engine|match|ui)(/|$)")
        target_compile_options(${target} PRIVATE ${STRATOLANCE_LIGHT_FLAGS})
    endif()
    target_link_libraries(${target} PRIVATE fmt::fmt nlohmann_json::nlohmann_json Threads::Threads)
    set_target_properties(${target} PROPERTIES DEFINE_SYMBOL "")
    target_precompile_headers(${target} REUSE_FROM precompiled)
endfunction()

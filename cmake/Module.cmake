# stratolance_module([USES module…] [LIBRARIES lib…] [PRIVATE_LIBRARIES lib…] [TEST_USES module…] [PROGRAM name])
#
# Makes the current folder of src/ a module. src/engine/net becomes the library engine_net, made of every .cpp file in
# the folder and those of its subfolders that are no modules themselves. The .cpp files in tests/engine/net become the
# program engine_net_tests, those in bench/engine/net the program engine_net_bench.
#   USES               modules whose headers this one includes
#   LIBRARIES          outside libraries that its own headers include
#   PRIVATE_LIBRARIES  outside libraries that only its .cpp files include
#   TEST_USES          modules that only its tests and benchmarks need
#   PROGRAM            build a program of this name instead of a library
function(stratolance_module)
    cmake_parse_arguments(ARG "" "PROGRAM" "USES;LIBRARIES;PRIVATE_LIBRARIES;TEST_USES" ${ARGN})
    if(ARG_UNPARSED_ARGUMENTS)
        message(FATAL_ERROR "stratolance_module: unknown arguments ${ARG_UNPARSED_ARGUMENTS}")
    endif()
    file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR}/src ${CMAKE_CURRENT_SOURCE_DIR})
    string(REPLACE "/" "_" module ${folder})
    string(REPLACE "-" "_" module ${module})
    stratolance_sources(sources ${CMAKE_CURRENT_SOURCE_DIR})

    if(ARG_PROGRAM)
        set(module ${ARG_PROGRAM})
        add_executable(${module} ${sources})
    elseif(sources)
        add_library(${module} ${sources})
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
        stratolance_compile_settings(${module})
    endif()
    if(ARG_PROGRAM)
        return()
    endif()

    stratolance_sources(testSources ${CMAKE_SOURCE_DIR}/tests/${folder})
    if(STRATOLANCE_TESTS AND testSources)
        add_executable(${module}_tests ${testSources})
        target_include_directories(${module}_tests PRIVATE ${CMAKE_SOURCE_DIR}/tests)
        target_link_libraries(${module}_tests PRIVATE ${module} ${ARG_TEST_USES} test_support GTest::gmock)
        stratolance_compile_settings(${module}_tests)
        add_test(NAME ${module} COMMAND ${module}_tests WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        set_tests_properties(${module} PROPERTIES TIMEOUT 600)
    endif()

    stratolance_sources(benchSources ${CMAKE_SOURCE_DIR}/bench/${folder})
    if(STRATOLANCE_BENCH AND benchSources)
        add_executable(${module}_bench ${benchSources} ${CMAKE_SOURCE_DIR}/bench/support/Allocations.cpp)
        target_include_directories(${module}_bench PRIVATE ${CMAKE_SOURCE_DIR}/tests ${CMAKE_SOURCE_DIR}/bench)
        target_link_libraries(${module}_bench PRIVATE ${module} ${ARG_TEST_USES} benchmark::benchmark
            benchmark::benchmark_main)
        stratolance_compile_settings(${module}_bench)
    endif()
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

function(stratolance_compile_settings target)
    target_compile_options(${target} PRIVATE -Wall -Wextra -Werror -Wno-missing-field-initializers
        -Wno-maybe-uninitialized)  # GCC 12 sees ghosts in coroutines
    target_link_libraries(${target} PRIVATE fmt::fmt nlohmann_json::nlohmann_json Threads::Threads)
    set_target_properties(${target} PROPERTIES DEFINE_SYMBOL "")
    target_precompile_headers(${target} REUSE_FROM precompiled)
endfunction()

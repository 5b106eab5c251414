# stratolance_module([USES module…] [LIBRARIES lib…] [PRIVATE_LIBRARIES lib…] [TEST_USES module…] [TESTS_APART folder…]
#                    [SLOW_TESTS program processes seconds…] [PROGRAM name])
#
# Turns the current folder in src/ into a module. For example, src/engine/net becomes the library engine_net, which
# contains all .cpp files in the folder and its subfolders, except subfolders that are modules themselves. The files in
# tests/engine/net become the program engine_net_tests, those in bench/engine/net the program engine_net_bench.
#   USES               modules whose headers this module includes
#   LIBRARIES          external libraries that its headers include
#   PRIVATE_LIBRARIES  external libraries that only its .cpp files include
#   TEST_USES          modules that only its tests and benchmarks need
#   TESTS_APART        subfolders whose tests and benchmarks become separate programs. May contain * and ?: in
#                      src/platform, services/* creates platform_services_popups_tests and others
#   SLOW_TESTS         for each slow test program three values: its name, the number of processes that run its tests in
#                      parallel, and the seconds that the slowest process takes. Programs with higher numbers start
#                      first. Add ten for tests that never wait, so that they run in parallel with tests that do. Use
#                      few processes, because each takes about two seconds to create maps and aircraft
#   PROGRAM            builds a program with this name instead of a library
#
# A few large modules build faster than many small ones, because each module parses the headers of others again. Make a
# folder a module only if some programs must not load it, or to prevent lower folders from including it.
function(stratolance_module)
    cmake_parse_arguments(ARG "" "PROGRAM" "USES;LIBRARIES;PRIVATE_LIBRARIES;TEST_USES;TESTS_APART;SLOW_TESTS" ${ARGN})
    if(ARG_UNPARSED_ARGUMENTS)
        message(FATAL_ERROR "stratolance_module: unknown arguments ${ARG_UNPARSED_ARGUMENTS}")
    endif()
    file(RELATIVE_PATH folder ${PROJECT_SOURCE_DIR}/src ${CMAKE_CURRENT_SOURCE_DIR})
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
        target_include_directories(${module} INTERFACE ${PROJECT_SOURCE_DIR}/src)
        target_link_libraries(${module} INTERFACE ${ARG_USES} ${ARG_LIBRARIES} fmt::fmt nlohmann_json::nlohmann_json)
    endif()
    if(sources)
        target_include_directories(${module} PUBLIC ${PROJECT_SOURCE_DIR}/src)
        target_link_libraries(${module}
            PUBLIC ${ARG_USES} ${ARG_LIBRARIES} fmt::fmt nlohmann_json::nlohmann_json
            PRIVATE ${ARG_PRIVATE_LIBRARIES})
        stratolance_compile(${module} ${sources})
    endif()
    if(ARG_PROGRAM)
        return()
    endif()

    if(STRATOLANCE_TESTS)
        stratolance_programs(programs tests ${folder} ${ARG_TESTS_APART})
        foreach(program IN LISTS programs)
            add_executable(${program}_tests)
            target_include_directories(${program}_tests PRIVATE ${PROJECT_SOURCE_DIR}/tests)
            target_link_libraries(${program}_tests PRIVATE ${module} ${ARG_TEST_USES} test_support GTest::gmock)
            stratolance_compile(${program}_tests ${sources_${program}})
            stratolance_add_tests(${program} ${ARG_SLOW_TESTS})
        endforeach()
    endif()

    if(STRATOLANCE_BENCH)
        stratolance_programs(programs bench ${folder} ${ARG_TESTS_APART})
        list(REMOVE_ITEM ARG_TEST_USES test_desktop)  # exists only if tests are built
        foreach(program IN LISTS programs)
            add_executable(${program}_bench)
            target_include_directories(${program}_bench PRIVATE ${PROJECT_SOURCE_DIR}/tests ${PROJECT_SOURCE_DIR}/bench)
            target_link_libraries(${program}_bench PRIVATE ${module} ${ARG_TEST_USES} benchmark::benchmark
                benchmark::benchmark_main)
            stratolance_compile(${program}_bench ${sources_${program}} ${PROJECT_SOURCE_DIR}/bench/support/Allocations.cpp)
        endforeach()
    endif()
endfunction()

# Returns the names of the module's test or benchmark programs (`kind` is tests or bench). Also sets sources_NAME to
# the .cpp files of each program.
function(stratolance_programs result kind folder)
    set(root ${PROJECT_SOURCE_DIR}/${kind})
    stratolance_sources(sources ${root}/${folder})
    list(TRANSFORM ARGN PREPEND ${root}/${folder}/)
    set(parts "")
    if(ARGN)
        file(GLOB parts LIST_DIRECTORIES true RELATIVE ${root} ${ARGN})
        list(SORT parts ORDER DESCENDING)  # subfolders come before their parent folders
    endif()
    set(names "")
    foreach(part IN LISTS parts ITEMS ${folder})
        string(REGEX REPLACE "([][+.*()^$?|\\])" "\\\\\\1" pattern "${root}/${part}/")
        set(members ${sources})
        list(FILTER members INCLUDE REGEX "^${pattern}")
        if(members)
            list(REMOVE_ITEM sources ${members})
            string(REGEX REPLACE "[/-]" "_" name ${part})
            list(APPEND names ${name})
            set(sources_${name} ${members} PARENT_SCOPE)
        endif()
    endforeach()
    set(${result} ${names} PARENT_SCOPE)
endfunction()

# Registers a test program with CTest. If several processes share its tests, they take turns test by test, because the
# duration of whole suites varies too much. Also adds the program to the targets that ./test builds for its folder and
# for those above: test-engine builds engine_net_tests, engine_ui_tests and so on.
function(stratolance_add_tests program)
    set(folder ${program})
    while(folder)
        if(NOT TARGET test-${folder})
            add_custom_target(test-${folder})
        endif()
        add_dependencies(test-${folder} ${program}_tests)
        string(REGEX REPLACE "(^|_)[^_]+$" "" folder ${folder})
    endwhile()

    set(parts 1)
    set(cost 0)
    list(FIND ARGN ${program} slow)
    if(slow GREATER -1)
        list(SUBLIST ARGN ${slow} 3 slow)
        list(GET slow 1 parts)
        list(GET slow 2 cost)
    endif()
    math(EXPR last "${parts} - 1")
    foreach(part RANGE ${last})
        set(name ${program})
        if(parts GREATER 1)
            set(name ${program}.${part})
        endif()
        add_test(NAME ${name} COMMAND ${program}_tests WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
        set_tests_properties(${name} PROPERTIES TIMEOUT 600 COST ${cost}
            ENVIRONMENT "GTEST_TOTAL_SHARDS=${parts};GTEST_SHARD_INDEX=${part}")
    endforeach()
endfunction()

# Returns the .cpp files in a folder and its subfolders, except subfolders that are modules themselves. Leaves out hidden
# files: beside an unsaved file, Emacs keeps a link such as .#EventFile.cpp, which leads nowhere.
function(stratolance_sources result folder)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${folder}/[!.]*.cpp)
    file(RELATIVE_PATH inTests ${PROJECT_SOURCE_DIR} ${folder})
    string(REGEX REPLACE "^(tests|bench|src)/?" "" relative "${inTests}")
    file(GLOB_RECURSE nested CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${relative}/*/CMakeLists.txt)
    foreach(list IN LISTS nested)
        get_filename_component(nestedFolder ${list} DIRECTORY)
        file(RELATIVE_PATH nestedRelative ${PROJECT_SOURCE_DIR}/src/${relative} ${nestedFolder})
        string(REGEX REPLACE "([][+.*()^$?|\\])" "\\\\\\1" pattern "${folder}/${nestedRelative}/")
        list(FILTER found EXCLUDE REGEX "^${pattern}")
    endforeach()
    set(${result} ${found} PARENT_SCOPE)
endfunction()

# Adds the .cpp files to the target, with the compiler settings for our own code.
#
# Parsing headers takes most of the time, so several files are compiled together as one batch. Therefore no two files of
# a module may define the same name in an unnamed namespace or as a static function. The only exception is the object
# that registers a file's component types, which can be called "registered" in every file. A macro renames it there, so
# members of types in headers can't have this name. If STRATOLANCE_BATCHES is off, each file is compiled separately.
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
    # The files are only included by the batches, but editors should still list them.
    set_source_files_properties(${together} PROPERTIES HEADER_FILE_ONLY ON)

    set(changed "")
    if(EXISTS ${CMAKE_BINARY_DIR}/changed)  # written by tools/build
        file(STRINGS ${CMAKE_BINARY_DIR}/changed changed)
    endif()

    # A batch has about 20 files. Files of the same folder stay together unless there are many more, because they use
    # the same headers and are often changed together.
    set(batch 0)
    set(members 0)
    set(before "")
    foreach(member IN LISTS together)
        file(RELATIVE_PATH member ${PROJECT_SOURCE_DIR} ${member})
        get_filename_component(folder ${member} DIRECTORY)
        if(count GREATER 7 AND (members GREATER 23 OR (members GREATER 15 AND NOT folder STREQUAL before)))
            math(EXPR batch "${batch} + 1")
            set(members 0)
        endif()
        set(before ${folder})
        math(EXPR members "${members} + 1")
        math(EXPR count "${count} - 1")
        if(member IN_LIST changed)
            set_source_files_properties(${PROJECT_SOURCE_DIR}/${member} PROPERTIES HEADER_FILE_ONLY OFF)
            continue()
        endif()
        string(MAKE_C_IDENTIFIER ${member} id)
        string(APPEND includes_${batch}
            "#define registered registered_${id}\n#include \"${member}\"\n#undef registered\n")
    endforeach()
    foreach(number RANGE ${batch})
        if(DEFINED includes_${number})
            set(file ${CMAKE_BINARY_DIR}/batches/${target}_${number}.cpp)
            file(CONFIGURE OUTPUT ${file} CONTENT "${includes_${number}}" @ONLY)
            target_sources(${target} PRIVATE ${file})
        endif()
    endforeach()
    target_include_directories(${target} PRIVATE ${PROJECT_SOURCE_DIR})
    target_compile_options(${target} PRIVATE ${STRATOLANCE_WARNINGS})
    file(RELATIVE_PATH folder ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
    # Only pictures, physics, flight and the network need full optimization. The rest uses settings that compile faster.
    if(NOT folder MATCHES "^src/(art|engine/.*|match|match/(jets|net|render)(/.*)?)$")
        target_compile_options(${target} PRIVATE ${STRATOLANCE_LIGHT_FLAGS})
    endif()
    target_link_libraries(${target} PRIVATE fmt::fmt nlohmann_json::nlohmann_json Threads::Threads)
    set_target_properties(${target} PROPERTIES DEFINE_SYMBOL "")
    target_precompile_headers(${target} REUSE_FROM precompiled)
    if(TARGET precompiled_text)
        add_dependencies(${target} precompiled_text)
    endif()
endfunction()

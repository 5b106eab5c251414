# Read by ctest, not by CMake: runs the tests of a slow program in several processes, side by side. Each takes every so
# manieth test, because suites differ much in length, and a process of each suite would take longer to start than most
# of them run. Expects `module`, `program` and `folder`.
set(parts 10)
math(EXPR last "${parts} - 1")
foreach(part RANGE ${last})
    add_test(${module}.${part} ${program})
    set_tests_properties(${module}.${part} PROPERTIES WORKING_DIRECTORY ${folder} TIMEOUT 600 COST 10
        ENVIRONMENT "GTEST_TOTAL_SHARDS=${parts};GTEST_SHARD_INDEX=${part}")
endforeach()

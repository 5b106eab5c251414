# stratolance_one_file(PROGRAM LIBRARIES lib…)
#
# Links the modules of a program statically, so that the file contains only the code that the program uses. This saves
# 100 to 200 kB of memory per library and process, which matters on machines that run hundreds of them. Call it after
# stratolance_module.
#   LIBRARIES          all external libraries that the program may load. Linking fails if its modules need another one.
function(stratolance_one_file program)
    cmake_parse_arguments(ARG "" "" "LIBRARIES" ${ARGN})
    set_target_properties(${program} PROPERTIES OUTSIDE_LIBRARIES "${ARG_LIBRARIES}")
    # Deferred until all modules have been defined.
    cmake_language(EVAL CODE "cmake_language(DEFER DIRECTORY [[${CMAKE_SOURCE_DIR}]] CALL stratolance_join ${program})")
endfunction()

function(stratolance_join program)
    get_target_property(libraries ${program} OUTSIDE_LIBRARIES)
    get_target_property(uses ${program} LINK_LIBRARIES)
    set(modules "")
    foreach(used IN LISTS uses)
        stratolance_collect(modules "${used}")
    endforeach()
    foreach(module IN LISTS modules)
        target_sources(${program} PRIVATE $<TARGET_OBJECTS:${module}>)
        target_include_directories(${program} SYSTEM PRIVATE
            $<TARGET_PROPERTY:${module},INTERFACE_SYSTEM_INCLUDE_DIRECTORIES>)
    endforeach()
    set_target_properties(${program} PROPERTIES LINK_LIBRARIES "${libraries}")
    target_link_options(${program} PRIVATE -Wl,--gc-sections -Wl,--as-needed)
endfunction()

# Adds a module to the list, after the modules that it uses. Static objects are initialized in this order.
function(stratolance_collect result module)
    if(NOT TARGET "${module}" OR "${module}" IN_LIST ${result})
        return()
    endif()
    get_target_property(imported ${module} IMPORTED)
    get_target_property(type ${module} TYPE)
    if(imported)
        return()
    endif()
    set(property LINK_LIBRARIES)
    if(type STREQUAL INTERFACE_LIBRARY)
        set(property INTERFACE_LINK_LIBRARIES)
    endif()
    get_target_property(uses ${module} ${property})
    foreach(used IN LISTS uses)
        stratolance_collect(${result} "${used}")
    endforeach()
    if(type STREQUAL SHARED_LIBRARY)
        list(APPEND ${result} ${module})
    endif()
    set(${result} "${${result}}" PARENT_SCOPE)
endfunction()

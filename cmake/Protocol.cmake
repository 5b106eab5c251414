# stratolance_messages(TARGET FOLDER…)
#
# Creates a library from all .proto files in the folders, which are relative to src/. The header for
# src/protocol/economy/rewards.proto is "protocol/economy/rewards.pb.h". ProtocolPlugin.cpp lists the differences from
# protoc's own C++ code.
find_package(Protobuf REQUIRED)

add_executable(protocol_plugin ${PROJECT_SOURCE_DIR}/cmake/ProtocolPlugin.cpp)
set_target_properties(protocol_plugin PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_CURRENT_BINARY_DIR})
target_compile_options(protocol_plugin PRIVATE -fno-sanitize=all)
target_link_options(protocol_plugin PRIVATE -fno-sanitize=all)
target_link_libraries(protocol_plugin PRIVATE protobuf::libprotoc protobuf::libprotobuf Threads::Threads)

function(stratolance_messages target)
    set(out ${CMAKE_CURRENT_BINARY_DIR}/${target})
    # protoc lists what a file imports, but doesn't escape spaces. Then Ninja can't read the list and builds everything again
    # each time. So protoc gets a path without the names of the player's folders.
    file(MAKE_DIRECTORY ${out})
    file(CREATE_LINK ${PROJECT_SOURCE_DIR}/src ${out}/schemas RESULT problem SYMBOLIC)
    set(schemaFolder ${target}/schemas)
    if(problem)  # some drives have no links
        # The build folder may itself be a link to another place.
        file(REAL_PATH ${CMAKE_CURRENT_BINARY_DIR} here)
        file(REAL_PATH ${PROJECT_SOURCE_DIR}/src there)
        file(RELATIVE_PATH schemaFolder ${here} ${there})
    endif()
    set(batchSize 24)  # Files per compilation. Parsing the headers of protobuf takes most of the time.
    foreach(folder IN LISTS ARGN)
        file(GLOB_RECURSE schemas CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR}/src
            ${PROJECT_SOURCE_DIR}/src/${folder}/[!.]*.proto)
        set(batch 0)
        while(schemas)
            list(SUBLIST schemas 0 ${batchSize} members)
            list(REMOVE_ITEM schemas ${members})
            set(includes "")
            set(generated "")
            foreach(schema IN LISTS members)
                string(REGEX REPLACE "\\.proto$" ".pb" base ${schema})
                add_custom_command(
                    OUTPUT ${out}/${base}.cc ${out}/${base}.h
                    COMMAND protobuf::protoc --plugin=protoc-gen-messages=$<TARGET_FILE:protocol_plugin>
                        --messages_out=${target} --dependency_out=${target}/${base}.d -I ${schemaFolder} ${schema}
                    DEPENDS protocol_plugin ${PROJECT_SOURCE_DIR}/src/${schema}
                    DEPFILE ${out}/${base}.d VERBATIM
                    COMMENT "Generating ${base}.h")
                list(APPEND generated ${out}/${base}.cc ${out}/${base}.h)
                # These two names are defined in every generated file, so they must be made unique.
                string(MAKE_C_IDENTIFIER ${base} id)
                string(APPEND includes "#define schemas schemas_${id}\n"
                    "#define file_default_instances file_default_instances_${id}\n"
                    "#include \"${base}.cc\"\n#undef schemas\n#undef file_default_instances\n")
            endforeach()
            string(REPLACE "/" "_" name ${folder}_${batch})
            file(CONFIGURE OUTPUT ${out}/${name}.cpp CONTENT "${includes}" @ONLY)
            set_source_files_properties(${generated} PROPERTIES HEADER_FILE_ONLY ON)
            list(APPEND sources ${out}/${name}.cpp ${generated})
            math(EXPR batch "${batch} + 1")
        endwhile()
    endforeach()
    add_library(${target} ${sources})
    target_include_directories(${target} SYSTEM PUBLIC ${out})
    target_compile_options(${target} PRIVATE -w -O1 -g0 -fno-sanitize=all)
    target_link_libraries(${target} PUBLIC protobuf::libprotobuf Threads::Threads)
endfunction()

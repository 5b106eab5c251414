# stratolance_messages(TARGET FOLDER…)
#
# Creates a library from all .proto files in the folders, which are relative to src/. The header for
# src/protocol/economy/rewards.proto is "protocol/economy/rewards.pb.h". There are two differences from protoc's own C++
# code: SchemaAdapter.cpp changes the schemas first, and -0.0 counts as the default value and isn't sent, as in all other
# programs that speak this protocol.
pkg_check_modules(ProtocolBuffers REQUIRED IMPORTED_TARGET GLOBAL protobuf)
if(ProtocolBuffers_VERSION VERSION_GREATER_EQUAL 30)
    # With the address sanitizer, the headers would expect a library that was built with it, too.
    target_compile_definitions(PkgConfig::ProtocolBuffers INTERFACE PROTOBUF_MESSAGE_GLOBALS_TEMPORARY_OPTOUT)
endif()
# The library's headers only accept code from the protoc of the same version. /usr/local may contain another one.
find_program(PROTOC protoc REQUIRED HINTS ${ProtocolBuffers_PREFIX}/bin)

add_executable(schema_adapter ${PROJECT_SOURCE_DIR}/cmake/SchemaAdapter.cpp)
set_target_properties(schema_adapter PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_CURRENT_BINARY_DIR})
target_compile_options(schema_adapter PRIVATE -fno-sanitize=all)
target_link_options(schema_adapter PRIVATE -fno-sanitize=all)
target_link_libraries(schema_adapter PRIVATE PkgConfig::ProtocolBuffers Threads::Threads)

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
    # Changes only the code that serializes a field or computes its size. Copying and merging keep the sign of -0.0.
    set(minusZeroIsDefault
        -e [[s/if \(raw_(\w+) != 0\) (\{\s+(target|total_size) )/if (tmp_\1 != 0) \2/g]]
        -e [[s/::absl::bit_cast<\S+>\((this_\.\w+\(\))\) != 0/\1 != 0/g]])  # newer versions of protobuf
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
                    OUTPUT ${out}/${base}.set ${out}/${base}.cc ${out}/${base}.h  # Ninja looks for the first one in DEPFILE
                    COMMAND ${PROTOC} --include_imports --descriptor_set_out=${target}/${base}.set
                        --dependency_out=${target}/${base}.d -I ${schemaFolder} ${schema}
                    COMMAND schema_adapter ${target}/${base}.set
                    COMMAND ${PROTOC} --cpp_out=${target} --descriptor_set_in=${target}/${base}.set ${schema}
                    COMMAND sed -zEi ${minusZeroIsDefault} ${target}/${base}.cc
                    DEPENDS schema_adapter ${PROJECT_SOURCE_DIR}/src/${schema}
                    DEPFILE ${out}/${base}.d VERBATIM
                    COMMENT "Generating ${base}.h")
                list(APPEND generated ${out}/${base}.cc ${out}/${base}.h)
                # Every generated file defines some of these names, so they must be made unique.
                string(MAKE_C_IDENTIFIER ${base} id)
                foreach(name IN ITEMS schemas file_default_instances file_message_globals _static_init2_)
                    string(APPEND includes "#undef ${name}\n#define ${name} ${name}_${id}\n")
                endforeach()
                string(APPEND includes "#include \"${base}.cc\"\n")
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
    target_link_libraries(${target} PUBLIC PkgConfig::ProtocolBuffers Threads::Threads)
endfunction()

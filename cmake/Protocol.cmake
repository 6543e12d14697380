# One call of protoc per schema file, all with the same root, so that includes read "protocol/name.pb.h".
set(generated ${CMAKE_BINARY_DIR}/generated)
file(GLOB schemas CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/protocol/*.proto)
file(MAKE_DIRECTORY ${generated}/protocol)

set(protocol_sources)
set(protocol_includes)
foreach(schema IN LISTS schemas)
    get_filename_component(name ${schema} NAME_WE)
    add_custom_command(
        OUTPUT ${generated}/protocol/${name}.pb.cc ${generated}/protocol/${name}.pb.h
        COMMAND protobuf::protoc --proto_path=${CMAKE_SOURCE_DIR} --cpp_out=${generated} ${schema}
        DEPENDS ${schemas}
        VERBATIM)
    list(APPEND protocol_sources ${generated}/protocol/${name}.pb.cc)
    list(APPEND protocol_includes ${generated}/protocol/${name}.pb.h)
endforeach()

set(all_messages "#pragma once\n")
foreach(header IN LISTS protocol_includes)
    get_filename_component(name ${header} NAME)
    string(APPEND all_messages "#include \"protocol/${name}\"\n")
endforeach()
file(GENERATE OUTPUT ${generated}/protocol/AllMessages.h CONTENT "${all_messages}")

add_custom_target(generate_protocol DEPENDS ${protocol_includes})
add_library(protocol_headers INTERFACE)
target_include_directories(protocol_headers SYSTEM INTERFACE ${generated})
add_dependencies(protocol_headers generate_protocol)

# Uses the same flags in every build type, so that the cache can share the objects. This code needs no debugging.
if(NOT protocol_sources)
    file(WRITE ${generated}/Empty.cc "")
    set(protocol_sources ${generated}/Empty.cc)
endif()
add_library(protocol OBJECT ${protocol_sources})
target_link_libraries(protocol PUBLIC protocol_headers protobuf::libprotobuf)
target_compile_options(protocol PRIVATE -w -O1 -g0)

# MESSAGE_SOURCES: the records, requests and answers of the game server's protocol, written from their lists.
set(folder ${CMAKE_BINARY_DIR}/generated)
set(generator ${CMAKE_SOURCE_DIR}/tools/gen)

file(GLOB lists CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/schema/messages/*.msg)
list(TRANSFORM lists REPLACE ".*/(.*)\\.msg" "${folder}/protocol/\\1.h" OUTPUT_VARIABLE headers)
set(parts 8)
set(MESSAGE_SOURCES ${folder}/protocol/message_tables.cpp)
foreach(number RANGE 1 ${parts})
  list(APPEND MESSAGE_SOURCES ${folder}/protocol/messages_${number}.cpp)
endforeach()
add_custom_command(
  OUTPUT ${MESSAGE_SOURCES} BYPRODUCTS ${headers} ${folder}/protocol/message_ids.h
  COMMAND ${PYTHON} -B ${generator}/write_messages.py ${folder} ${parts}
  DEPENDS ${lists} ${CMAKE_SOURCE_DIR}/schema/data_types.enum ${generator}/write_messages.py
    ${generator}/messages.py ${generator}/lists.py
  COMMENT "Writing the messages")
# Thousands of small functions: -O2 doubles the time that they compile, and the codec's loops are elsewhere.
set_source_files_properties(${MESSAGE_SOURCES} PROPERTIES COMPILE_OPTIONS -O1)

# Writes the C++ of the messages from their lists. MESSAGE_SOURCES names what the protocol layer compiles.
set(folder ${CMAKE_BINARY_DIR}/generated/protocol)
set(MESSAGE_SOURCES ${folder}/message_tables.cpp)
foreach(number RANGE 7)
  list(APPEND MESSAGE_SOURCES ${folder}/messages_${number}.cpp)
endforeach()
file(GLOB lists CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/schema/messages/*.msg)
add_custom_command(
  OUTPUT ${MESSAGE_SOURCES}
  COMMAND ${PYTHON} ${CMAKE_SOURCE_DIR}/tools/gen/write_messages.py ${CMAKE_BINARY_DIR}/generated
  DEPENDS ${lists} ${CMAKE_SOURCE_DIR}/tools/gen/lists.py ${CMAKE_SOURCE_DIR}/tools/gen/messages.py
    ${CMAKE_SOURCE_DIR}/tools/gen/write_messages.py
  COMMENT "Writing the messages")

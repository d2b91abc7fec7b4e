# MESSAGE_SOURCES: the records, requests and answers of the game server's protocol.
set(parts 8)
write_from(schema/messages/*.msg schema/data_types.enum WITH write_messages.py ${parts})
set(MESSAGE_SOURCES ${GENERATED}/protocol/message_tables.cpp)
foreach(number RANGE 1 ${parts})
  list(APPEND MESSAGE_SOURCES ${GENERATED}/protocol/messages_${number}.cpp)
endforeach()
# Thousands of small functions: -O2 doubles the time that they compile, and the codec's loops are elsewhere.
set_source_files_properties(${MESSAGE_SOURCES} PROPERTIES COMPILE_OPTIONS -O1)

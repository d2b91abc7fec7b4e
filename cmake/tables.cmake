# TABLE_SOURCES: the configuration tables, enumerations and panel ids, written from the lists in schema/.
set(folder ${CMAKE_BINARY_DIR}/generated)
set(generator ${CMAKE_SOURCE_DIR}/tools/gen)

file(GLOB lists CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/schema/tables/*.tbl)
list(TRANSFORM lists REPLACE ".*/(.*)\\.tbl" "${folder}/tables/rows/\\1.h" OUTPUT_VARIABLE headers)
set(parts 3)
set(sources ${folder}/tables/registry.cpp)
foreach(number RANGE 1 ${parts})
  list(APPEND sources ${folder}/tables/rows_${number}.cpp)
endforeach()
add_custom_command(
  OUTPUT ${sources} BYPRODUCTS ${headers}
  COMMAND ${PYTHON} -B ${generator}/tables.py ${folder} ${parts}
  DEPENDS ${lists} ${generator}/tables.py ${generator}/lists.py
  COMMENT "Writing the rows of the tables")

file(GLOB lists CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/schema/enums/*.enum)
list(APPEND lists ${CMAKE_SOURCE_DIR}/schema/data_types.enum)
list(TRANSFORM lists REPLACE ".*/(.*)\\.enum" "${folder}/enums/\\1.h" OUTPUT_VARIABLE headers)
add_custom_command(
  OUTPUT ${folder}/enums/names.cpp BYPRODUCTS ${headers} ${folder}/panels.h
  COMMAND ${PYTHON} -B ${generator}/enums.py ${folder}
  DEPENDS ${lists} ${CMAKE_SOURCE_DIR}/schema/panels.list ${generator}/enums.py ${generator}/tables.py
    ${generator}/lists.py
  COMMENT "Writing enumerations and panel ids")
# Every layer may use the enumerations, and every layer waits for the engine.
add_custom_target(enum_headers DEPENDS ${folder}/enums/names.cpp)
add_dependencies(engine enum_headers)

set(TABLE_SOURCES ${sources} ${folder}/enums/names.cpp)

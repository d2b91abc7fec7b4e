# TABLE_SOURCES: the configuration tables, enumerations and panel ids.
set(parts 3)
write_from(schema/tables/*.tbl WITH tables.py ${parts})
write_from(schema/enums/*.enum schema/data_types.enum schema/panels.list WITH enums.py)
set(TABLE_SOURCES ${GENERATED}/tables/registry.cpp ${GENERATED}/enums/names.cpp)
foreach(number RANGE 1 ${parts})
  list(APPEND TABLE_SOURCES ${GENERATED}/tables/rows_${number}.cpp)
endforeach()

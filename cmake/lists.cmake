# write_from(schema/tables/*.tbl WITH tables.py 3) lets a generator of tools/gen write into GENERATED whenever one of these lists changes.
# Ninja does it before it looks at what to build, as it does with CMake. So an error in a list is all that a build tells, and whoever
# includes a header that has changed is compiled in the same build, though no rule names the thousand headers.
set(GENERATED ${CMAKE_BINARY_DIR}/generated)

function(write_from)
  cmake_parse_arguments(ARG "" "" "WITH" ${ARGN})
  list(TRANSFORM ARG_UNPARSED_ARGUMENTS PREPEND ${CMAKE_SOURCE_DIR}/)
  file(GLOB lists CONFIGURE_DEPENDS ${ARG_UNPARSED_ARGUMENTS} ${CMAKE_SOURCE_DIR}/tools/gen/*.py)
  list(POP_FRONT ARG_WITH generator)
  set(write ${PYTHON} -B ${CMAKE_SOURCE_DIR}/tools/gen/${generator} ${GENERATED} ${ARG_WITH})
  set(mark ${GENERATED}/${generator}.done)
  # Ninja hears of the lists as of a source's headers: one that DEPENDS names and that is removed would end each build.
  string(REPLACE " " "\\ " needed "${mark}:;${lists}")
  string(REPLACE ";" " " needed "${needed}")
  file(CONFIGURE OUTPUT ${mark}.lists CONTENT "${needed}\n" @ONLY)
  if(NOT EXISTS ${mark})
    execute_process(COMMAND ${write} COMMAND_ERROR_IS_FATAL ANY)
  endif()
  add_custom_command(
    OUTPUT ${mark} COMMAND ${write} COMMAND ${CMAKE_COMMAND} -E copy ${mark}.lists ${mark}.d
    DEPENDS ${mark}.lists DEPFILE ${mark}.d COMMENT "Reading the lists for ${generator}")
  add_custom_target(${generator} DEPENDS ${mark})
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${mark})
endfunction()

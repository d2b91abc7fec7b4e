# layer(ui/widgets USES data) declares the folder src/ui/widgets. A layer may include itself and everything
# that its USES lead to; tests/layering.py reads the same declarations and fails on any other include.
# LINK names outside libraries. SOURCES adds generated files.
set_property(GLOBAL PROPERTY game_layers "")

function(layer folder)
  cmake_parse_arguments(ARG "" "" "USES;LINK;SOURCES" ${ARGN})
  string(REPLACE "/" "_" name ${folder})
  set(reach ${ARG_USES})
  foreach(used ${ARG_USES})
    get_property(more GLOBAL PROPERTY game_reach_${used})
    list(APPEND reach ${more})
  endforeach()
  list(REMOVE_DUPLICATES reach)
  set_property(GLOBAL PROPERTY game_reach_${folder} "${reach}")
  set_property(GLOBAL APPEND PROPERTY game_layers ${folder})

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")  # a program's own, not the layer's
  if(NOT sources AND NOT ARG_SOURCES)
    return()
  endif()
  add_library(${name} OBJECT ${sources} ${ARG_SOURCES})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src ${CMAKE_BINARY_DIR}/generated)
  target_link_libraries(${name} PUBLIC ${ARG_LINK})
  foreach(used ${reach})
    string(REPLACE "/" "_" used_name ${used})
    if(TARGET ${used_name})
      target_link_libraries(${name} PUBLIC
        $<GENEX_EVAL:$<TARGET_PROPERTY:${used_name},INTERFACE_LINK_LIBRARIES>>)
      add_dependencies(${name} ${used_name})
    endif()
  endforeach()
endfunction()

# uses_layers(program ui/widgets net) links the layers and all they lead to. Classes that only a layout names
# would be dropped from a static library, so the objects themselves are linked.
function(uses_layers target)
  set(all ${ARGN})
  foreach(folder ${ARGN})
    get_property(more GLOBAL PROPERTY game_reach_${folder})
    list(APPEND all ${more})
  endforeach()
  list(REMOVE_DUPLICATES all)
  foreach(folder ${all})
    string(REPLACE "/" "_" name ${folder})
    if(TARGET ${name})
      target_link_libraries(${target} PRIVATE ${name})
    endif()
  endforeach()
  target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR}/src ${CMAKE_BINARY_DIR}/generated)
endfunction()

# Writes "folder: used used ..." lines for the layering test.
function(write_layers file)
  get_property(folders GLOBAL PROPERTY game_layers)
  set(text "")
  foreach(folder ${folders})
    get_property(reach GLOBAL PROPERTY game_reach_${folder})
    string(JOIN " " words ${reach})
    string(APPEND text "${folder}: ${words}\n")
  endforeach()
  file(WRITE ${file} "${text}")
endfunction()

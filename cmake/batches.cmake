# Most of what a source file costs is its headers, so a folder's files compile several as one unit. File-level
# names must therefore be unique within a folder. A new file shifts only the batches of its own folder.
set(BATCH_SIZE 6 CACHE STRING "Source files that compile as one unit")

# batch(result root files...) sets `result` to the units that include the files by their path below `root`,
# which keeps them alike in every checkout and so shared in ccache.
function(batch result root)
  set(units "")
  foreach(file ${ARGN})
    file(RELATIVE_PATH included ${root} ${file})
    file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR} ${file})
    cmake_path(GET path PARENT_PATH folder)
    string(REPLACE "/" "_" folder ${folder})
    if(NOT DEFINED count_${folder})
      set(count_${folder} 0)
    endif()
    math(EXPR number "${count_${folder}} / ${BATCH_SIZE} + 1")
    math(EXPR count_${folder} "${count_${folder}} + 1")
    list(APPEND units ${folder}_${number})
    string(APPEND text_${folder}_${number} "#include \"${included}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES units)
  set(sources "")
  foreach(unit ${units})
    file(CONFIGURE OUTPUT ${CMAKE_CURRENT_BINARY_DIR}/${unit}.cpp CONTENT "${text_${unit}}")
    list(APPEND sources ${CMAKE_CURRENT_BINARY_DIR}/${unit}.cpp)
  endforeach()
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

# subfolders(result path) sets `result` to the names of the folders in `path`.
function(subfolders result path)
  file(GLOB entries CONFIGURE_DEPENDS RELATIVE ${path} ${path}/*)
  list(FILTER entries EXCLUDE REGEX "\\.")
  set(${result} ${entries} PARENT_SCOPE)
endfunction()

# Most of what a source file costs is its headers, so a folder's files compile several as one unit. File-level
# names must therefore be unique within a folder. A new file shifts only the batches of its own folder.
set(BATCH_SIZE 6 CACHE STRING "Source files that compile as one unit; 1: each by itself")
# Layers of many small folders, which share larger units. Their names must be unique within the layer, and a new
# file shifts the batches of its group.
set(BATCH_TOGETHER data widgets)
set(BATCH_SIZE_TOGETHER 10)

# batch(result root files...) joins source files: it writes units, each of which includes some files of a folder,
# and sets `result` to them. They name the files by their path below `root`, so that every checkout has the same
# units and ccache can share them.
function(batch result root)
  set(units "")
  foreach(file ${ARGN})
    file(RELATIVE_PATH included ${root} ${file})
    file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR} ${file})
    cmake_path(GET path PARENT_PATH folder)
    set(size ${BATCH_SIZE})
    string(REGEX REPLACE "^src/([a-z]+)/.*" "\\1" layer ${folder})
    if(layer IN_LIST BATCH_TOGETHER)
      # All folders of the layer are dealt out to 16 groups, by the first digit of a digest of their paths.
      string(MD5 group ${folder})
      string(SUBSTRING ${group} 0 1 group)
      set(folder src/${layer}/${group})
      if(size GREATER 1 AND size LESS BATCH_SIZE_TOGETHER)
        set(size ${BATCH_SIZE_TOGETHER})
      endif()
    endif()
    string(REPLACE "/" "_" folder ${folder})
    # The next file of this folder or group, and the unit that it belongs to.
    if(NOT DEFINED count_${folder})
      set(count_${folder} 0)
    endif()
    math(EXPR number "${count_${folder}} / ${size} + 1")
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

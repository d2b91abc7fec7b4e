# `cmake --install` puts the game into a folder that needs neither the sources nor the build, and may be moved;
# tools/package makes a Debian package of the same.
set(folder lib/paper-lanterns)  # the program finds all else beside itself
set(menu ${CMAKE_SOURCE_DIR}/src/app/menu)
set(made ${CMAKE_BINARY_DIR}/installed)

# The game and its server read whatever lies in these, so nothing of an older version may stay.
foreach(part content server)
  install(CODE "file(REMOVE_RECURSE \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/${folder}/${part}\")")
endforeach()
install(TARGETS game DESTINATION ${folder})
install(DIRECTORY ${CMAKE_BINARY_DIR}/content DESTINATION ${folder})
# The local server, with the lists and tables that it reads, in the same places as in the sources.
foreach(part content/tables content/texts schema tools/gameserver tools/gen)
  cmake_path(GET part PARENT_PATH above)
  install(DIRECTORY ${CMAKE_SOURCE_DIR}/${part} DESTINATION ${folder}/server/${above} PATTERN __pycache__ EXCLUDE)
endforeach()
file(CONFIGURE OUTPUT ${made}/gameserver @ONLY
  CONTENT "#!/bin/sh\nexec '@PYTHON@' \"\${0%/*}/server/tools/gameserver\" \"$@\"\n")
install(PROGRAMS ${made}/gameserver DESTINATION ${folder})

file(CREATE_LINK ../${folder}/game ${made}/paper-lanterns SYMBOLIC)
install(FILES ${made}/paper-lanterns DESTINATION bin)
install(FILES ${menu}/paper-lanterns.desktop DESTINATION share/applications)
install(FILES ${menu}/paper-lanterns.png DESTINATION share/icons/hicolor/256x256/apps)
file(GLOB licences ${CMAKE_SOURCE_DIR}/content/LICENCES.md ${CMAKE_SOURCE_DIR}/content/fonts/*.OFL.txt)
install(FILES ${licences} DESTINATION share/doc/paper-lanterns)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_NAME paper-lanterns)
set(CPACK_PACKAGE_CONTACT "Paper Lanterns")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "Heroes on posts defend a road against waves of monsters")
set(CPACK_PACKAGING_INSTALL_PREFIX /usr)
set(CPACK_STRIP_FILES ON)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION games)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)  # finds the libraries that the program is linked with
set(CPACK_DEBIAN_PACKAGE_DEPENDS "python3, python3-snappy, libegl1, libgl1")  # SDL loads the last two by their names
include(CPack)

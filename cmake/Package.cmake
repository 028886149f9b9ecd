# The Debian package for recruiters' PCs; tools/package makes it. What the program is linked to is found by itself.
set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_NAME calvane-quova)
set(CPACK_PACKAGE_CONTACT "Calvane <support@calvane.example>")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "Front office of a staffing agency")
set(CPACK_PACKAGE_DESCRIPTION "Keeps people, customers, orders and assignments, matches people to jobs, and
enters their hours. Works with the office's SQL Server, through the ODBC driver
for it, or with a file on a single computer.")
set(CPACK_PACKAGING_INSTALL_PREFIX /usr)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
# A package's name has one hyphen, and the time of its last change, or apt would leave an older one of the same build.
string(REPLACE "-" "" CPACK_DEBIAN_PACKAGE_RELEASE "${CALVANE_BUILD}.${CHANGED}")
set(CPACK_DEBIAN_PACKAGE_SECTION misc)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
set(CPACK_DEBIAN_PACKAGE_DEPENDS "libqt6svg6, odbcinst, xdg-utils, poppler-utils, cups-client, fonts-liberation, hunspell-en-us")
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS "tdsodbc, libreoffice-writer, libreoffice-calc")
set(CPACK_STRIP_FILES ON)
include(CPack)

set(package ${CMAKE_CURRENT_LIST_DIR}/package)
foreach(page calvane-quova calvane-new-office calvane-sql)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${package}/${page}.1)
  execute_process(COMMAND gzip -9nc ${package}/${page}.1 OUTPUT_FILE ${CMAKE_BINARY_DIR}/${page}.1.gz COMMAND_ERROR_IS_FATAL ANY)
  install(FILES ${CMAKE_BINARY_DIR}/${page}.1.gz DESTINATION ${CMAKE_INSTALL_MANDIR}/man1)
endforeach()
install(FILES ${package}/calvane-quova.metainfo.xml DESTINATION ${CMAKE_INSTALL_DATADIR}/metainfo RENAME example.calvane.quova.metainfo.xml)
install(FILES ${package}/copyright DESTINATION ${CMAKE_INSTALL_DATADIR}/doc/calvane-quova)
# tools/package writes it
file(WRITE ${CMAKE_BINARY_DIR}/package-version "${PROJECT_VERSION}-${CPACK_DEBIAN_PACKAGE_RELEASE}")
install(FILES ${CMAKE_BINARY_DIR}/changelog.Debian.gz DESTINATION ${CMAKE_INSTALL_DATADIR}/doc/calvane-quova OPTIONAL)

# The Debian package for recruiters' PCs; tools/package makes it. What the program is linked to is found by itself.
set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_NAME calvane-quova)
set(CPACK_PACKAGE_CONTACT "Calvane <support@calvane.example>")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "Front office of a staffing agency")
set(CPACK_PACKAGE_DESCRIPTION "Keeps people, customers, orders and assignments, matches people to jobs, and enters their hours.
Works with the office's SQL Server, through the ODBC driver for it.")
set(CPACK_PACKAGING_INSTALL_PREFIX /usr)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
file(STRINGS src/core/constants.h build REGEX "gCalvaneBuild\\(")
string(REGEX REPLACE ".*\"(.+)-(.+)\".*" "\\1\\2" CPACK_DEBIAN_PACKAGE_RELEASE "${build}") # 27-S9 comes after 27-S8
set(CPACK_DEBIAN_PACKAGE_SECTION misc)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
set(CPACK_DEBIAN_PACKAGE_DEPENDS "libqt6svg6, odbcinst, xdg-utils, poppler-utils, cups-client, fonts-liberation, hunspell-en-us")
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS "tdsodbc, libreoffice-writer, libreoffice-calc")
set(CPACK_STRIP_FILES ON)
include(CPack)

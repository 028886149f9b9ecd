# One folder is one library, one test program and one set of measurements: adding a file needs no line here.

# house_library(core LINKS Qt6::Core ...) makes the library `core` from all sources below the current folder.
function(house_library name)
  cmake_parse_arguments(ARG "" "" "LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp ${CMAKE_CURRENT_SOURCE_DIR}/*.h
       ${CMAKE_CURRENT_SOURCE_DIR}/*.qrc)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  if(NOT sources MATCHES "\\.cpp") # a folder that is still empty may already be named by others
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE ${ARG_LINKS})
    return()
  endif()
  add_library(${name} STATIC ${sources})
  target_link_libraries(${name} PUBLIC ${ARG_LINKS})
  house_notice_new_files(${name} "${sources}")
  if(PRECOMPILED)
    target_precompile_headers(${name} REUSE_FROM ${PRECOMPILED})
  endif()
endfunction()

# Qt's code generator runs again when a file it knows has changed, but not for a new one.
function(house_notice_new_files name sources)
  set(list ${CMAKE_CURRENT_BINARY_DIR}/${name}.sources)
  if(EXISTS ${list})
    file(READ ${list} before)
  endif()
  if(NOT sources STREQUAL "${before}")
    file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${name}_autogen/timestamp)
    file(WRITE ${list} "${sources}")
  endif()
endfunction()

# house_tests(core LINKS core) makes the test program `core_tests` from the current folder.
function(house_tests name)
  cmake_parse_arguments(ARG "" "" "LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp ${CMAKE_CURRENT_SOURCE_DIR}/*.h)
  if(NOT sources MATCHES "\\.cpp")
    return()
  endif()
  add_executable(${name}_tests ${sources})
  house_notice_new_files(${name}_tests "${sources}")
  target_link_libraries(${name}_tests PRIVATE ${ARG_LINKS} decimal_comma GTest::gtest GTest::gmock)
  target_compile_options(${name}_tests PRIVATE -O0) # they are compiled more often than they run
  if(support IN_LIST ARG_LINKS)
    target_precompile_headers(${name}_tests REUSE_FROM support)
    add_dependencies(${name}_tests calvanesql seed_database make_demo file_reader) # what a session needs
  endif()
  gtest_discover_tests(${name}_tests DISCOVERY_MODE PRE_TEST TEST_PREFIX "${name}: "
                       PROPERTIES TIMEOUT 180)
endfunction()

# What a list shows is said by a function GRID_..._ROWS. Clients call the procedure without that ending, which is written here: it takes
# the order first, a list of column numbers, each with or without DESC.
#
#   cmake -P make_lists.cmake        writes lists.sql where it is called
file(WRITE lists.sql "")
file(GLOB scripts ${CMAKE_CURRENT_LIST_DIR}/procedures/*.sql)
foreach(script ${scripts})
  file(STRINGS ${script} functions REGEX "^CREATE FUNCTION dbo\\.GRID_.*_ROWS \\(")
  foreach(function ${functions})
    string(REGEX REPLACE "^CREATE FUNCTION dbo\\.(.*)_ROWS .*$" "\\1" name "${function}")
    string(REGEX REPLACE "^.*_ROWS \\((.*)\\) RETURNS TABLE.*$" "\\1" parameters "${function}")
    string(REGEX MATCHALL "@[A-Za-z_]+" values "${parameters}")
    list(JOIN values ", " values)
    string(REGEX REPLACE "^@" ", @" parameters "${parameters}")
    file(APPEND lists.sql "CREATE PROCEDURE ${name} @SortOrder varchar(100)${parameters} AS
BEGIN
    SET NOCOUNT ON
    SELECT * INTO #Grid FROM dbo.${name}_ROWS(${values})
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

")
  endforeach()
endforeach()

# What a list shows is said by a function GRID_..._ROWS. Clients call the procedure without that ending, which is written here: it takes
# the order first, a list of column numbers, each with or without DESC.
#
#   cmake -Dlists=lists.sql -P make_lists.cmake script.sql ...
file(WRITE ${lists} "")
math(EXPR last "${CMAKE_ARGC} - 1")
foreach(number RANGE 4 ${last})
  file(STRINGS ${CMAKE_ARGV${number}} functions REGEX "^CREATE FUNCTION dbo\\.GRID_.*_ROWS \\(")
  foreach(function ${functions})
    string(REGEX REPLACE "^CREATE FUNCTION dbo\\.(.*)_ROWS .*$" "\\1" name "${function}")
    string(REGEX REPLACE "^.*_ROWS \\((.*)\\) RETURNS TABLE.*$" "\\1" parameters "${function}")
    string(REGEX MATCHALL "@[A-Za-z_]+" values "${parameters}")
    list(JOIN values ", " values)
    string(REGEX REPLACE "^@" ", @" parameters "${parameters}")
    file(APPEND ${lists} "CREATE PROCEDURE ${name} @SortOrder varchar(100)${parameters} AS
BEGIN
    SET NOCOUNT ON
    SELECT * INTO #Grid FROM dbo.${name}_ROWS(${values})
    EXECUTE ('SELECT * FROM #Grid ORDER BY ' + @SortOrder)
END
GO

")
  endforeach()
endforeach()

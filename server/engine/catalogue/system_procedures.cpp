/*
 * Keeps the T-SQL source of a few built-in procedures and hands one out by name, as a complete
 * CREATE PROCEDURE statement. Nothing is run or stored here: the caller gets plain text and has to
 * have it parsed like any user's procedure. The bodies read only system tables such as sysusers,
 * master..syslogins and syscomments, so they depend on the column names those give.
 */
#include "engine/catalogue/system_procedures.h"
#include "engine/parser/lexer.h"

#include <array>
#include <utility>

namespace engine {

std::string systemProcedureText(const std::string& name) {
    // Each text starts right after the procedure's name: parameters, AS, body. A parameter that
    // defaults to NULL means no filter, and the two sp_help procedures with such a parameter raise
    // an error and return 1 for a name that isn't found.
    static constexpr std::array texts{
        std::pair{"sp_helpuser", "@name_in_db sysname = NULL AS SET NOCOUNT ON\n"
                                 "IF @name_in_db IS NOT NULL AND NOT EXISTS (SELECT * FROM sysusers WHERE name = @name_in_db)\n"
                                 "BEGIN RAISERROR('The name supplied (%s) is not a user, role, or aliased login.', 16, 1, "
                                 "@name_in_db) RETURN 1 END\n"
                                 "SELECT U.name AS UserName, CASE U.name WHEN 'dbo' THEN 'db_owner' ELSE 'public' END AS "
                                 "RoleName, L.name AS LoginName, 'master' AS DefDBName, 'dbo' AS DefSchemaName, U.uid AS "
                                 "UserID, U.sid AS SID FROM sysusers U LEFT JOIN master..syslogins L ON L.sid = U.sid WHERE "
                                 "@name_in_db IS NULL OR U.name = @name_in_db ORDER BY U.name"},
        std::pair{"sp_helplogins",
                  "@LoginNamePattern sysname = NULL AS SET NOCOUNT ON\n"
                  "IF @LoginNamePattern IS NOT NULL AND NOT EXISTS (SELECT * FROM master..syslogins WHERE name = "
                  "@LoginNamePattern)\n"
                  "BEGIN RAISERROR('''%s'' is not a valid login or you do not have permission.', 16, 1, @LoginNamePattern) "
                  "RETURN 1 END\n"
                  "SELECT L.name AS LoginName, L.sid AS SID, L.dbname AS DefDBName, 'us_english' AS DefLangName, CASE WHEN "
                  "EXISTS (SELECT * FROM sysusers U WHERE U.sid = L.sid) THEN 'yes' ELSE 'NO' END AS AUser, 'no' AS "
                  "ARemote "
                  "FROM master..syslogins L WHERE @LoginNamePattern IS NULL OR L.name = @LoginNamePattern ORDER BY L.name\n"
                  "SELECT L.name AS LoginName, DB_NAME() AS DBName, U.name AS UserName, 'User' AS UserOrAlias FROM "
                  "master..syslogins L, sysusers U WHERE U.sid = L.sid AND (@LoginNamePattern IS NULL OR L.name = "
                  "@LoginNamePattern) ORDER BY L.name"},
        std::pair{"sp_who", "@loginame sysname = NULL AS SET NOCOUNT ON SELECT spid, status, loginame, hostname, blocked AS "
                            "blk, DB_NAME(dbid) AS dbname, cmd FROM master..sysprocesses WHERE @loginame IS NULL OR loginame "
                            "= @loginame ORDER BY spid"},
        std::pair{"sp_helptext", "@objname nvarchar(776) AS SET NOCOUNT ON SELECT text AS Text FROM syscomments WHERE id = "
                                 "OBJECT_ID(@objname)"},
    };
    // The name is compared without regard to case, but the statement gets the spelling of the
    // list: "SP_WHO" gives "CREATE PROCEDURE sp_who @loginame ...".
    for (const auto& [known, text] : texts)
        if (equalsNoCase(known, name)) return "CREATE PROCEDURE " + std::string(known) + " " + text;
    // An empty text tells the caller that the name isn't one of these.
    return {};
}

} // namespace engine

/*
 * Runs the statements of tasks.sql in their order on one database, so that each task finds what
 * the earlier ones left: those without an answer run as the owner, the others as Bob, whose
 * changes are compared with the answer.
 */
#include "client.h"
#include "examples.h"
#include "support/changes.h"

TEST(Tasks, LeaveWhatSomebodyHasDone) {
    const TestDatabase database;
    Client owner(database.file(), "");
    owner.rows("EXECUTE sp_addlogin 'OFFICE\\BOB', 'demo' EXECUTE sp_grantdbaccess 'OFFICE\\BOB' " // as Windows names him
               "EXECUTE sp_addrolemember 'CALVANE_USER', 'OFFICE\\BOB' EXECUTE sp_addrolemember 'CALVANE_ADMINISTRATOR', 'OFFICE\\BOB' "
               "UPDATE SecurityGroupObject SET AccessLevel = 0 WHERE Object_ID = 'CM02'");
    Client bob(database.file(), "OFFICE\\BOB");
    hireAnn(owner);
    for (const Example& task : examples("tasks.sql")) {
        if (!task.answer) {
            owner.rows(task.statements);
            continue;
        }
        // Must stand before the task runs, since the changes are counted from here.
        const Changes changes(database);
        bob.rows(task.statements);
        task.expect(changes.text());
    }
}

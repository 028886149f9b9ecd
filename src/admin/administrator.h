#pragma once

#include <QString>

class TQORDatabase;

// Proves that the user may administer: by his profile under a Windows login, else by the password of the server's own
// account, which is asked for once in a session. False: he may not, and has been told.
bool MayAdminister(bool byPassword = false);

void ConnectAsAdministrator(TQORDatabase& database); // as the server's own account, once that is proved
void ChangeAdministratorPassword();
void ChangeOwnPassword();

bool MayChangeBranchSecurity(); // asks for its password, unless there is none
void ChangeBranchPassword();

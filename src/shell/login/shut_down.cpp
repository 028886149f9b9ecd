/*
 * Stores what a session leaves behind, each store in its own runHandler() so that one failure
 * doesn't stop the next. Labels need an open database. The desktop's logout comes last, since it
 * ends this program too.
 */
#include "shell/login/shut_down.h"

#include "controls/captions/screen_labels.h"
#include "core/handler.h"
#include "database/database.h"
#include "platform/run_program.h"
#include "screens/session/command_line.h"
#include "shell/login/auto_login.h"
#include "shell/login/roaming.h"
#include "shell/updates/update_client.h"

void EndSession() {
    CancelDownload();
    runHandler([] { WriteAutoLogin(); });
    if (db1.Active()) runHandler([] { LabelList().WriteQORScreenLabels(); }); // asks when some were changed
    if (CLOptions.DoRoaming) runHandler([] { StoreRoamingSettings(); });
    if (CLOptions.AutoLogout) RunProgram("loginctl", {"terminate-session", qEnvironmentVariable("XDG_SESSION_ID")});
}

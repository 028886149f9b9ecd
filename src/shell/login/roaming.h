#pragma once

// With -DOROAMING the user's settings travel with him: they are kept in the database and fetched at each login.
void FetchRoamingSettings(); // the files stay as they are when the database holds none
void StoreRoamingSettings(); // only after they have been fetched; failures leave the stored ones as they were

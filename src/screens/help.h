#pragma once

// The manual, in the web-browser screen: the administrator's own while he is at the administration desk. The office
// has configured the addresses.
void ShowManual();

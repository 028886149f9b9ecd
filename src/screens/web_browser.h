#pragma once

#include <QString>

// A web page within the client: manuals, portals, links. An address that is open already comes forward.
void ShowWebBrowserForm(const QString& caption, const QString& address);

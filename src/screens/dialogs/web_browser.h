#pragma once

#include <QString>

class TBForm;

// A web page within the client: manuals, portals, links. An address that is open already comes forward.
void ShowWebBrowserForm(const QString& caption, const QString& address);
bool IsWebPage(const TBForm& form);

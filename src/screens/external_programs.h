#pragma once

class QWidget;

// The programs that the user has set up for this workstation, ready to be started. Within a page of the main window
// when one is given; otherwise the open screen comes forward, or a new one opens.
void LoadExternalPrograms(QWidget* page = nullptr);

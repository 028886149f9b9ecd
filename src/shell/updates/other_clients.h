#pragma once

class QWidget;

// An update replaces the program's files, so nobody else may be using them. False: the user doesn't want to wait.
bool CloseOtherClients(QWidget* parent);

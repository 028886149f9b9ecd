#pragma once

#include <QString>

class QWidget;

QString AskForBackups(QWidget* parent); // the name of who has read the notice; empty: the update is given up

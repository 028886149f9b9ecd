#pragma once

#include <QStringList>

QStringList AskForErrorDescription(); // closes by itself when nobody is there

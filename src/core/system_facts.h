#pragma once

#include <QString>

#include <vector>

// Facts about this workstation, for the error report and for the places that behave differently in a remote session.
// None of them holds a secret.

struct Fact {
    QString name;
    QString value;
};
std::vector<Fact> SystemFacts(); // processor, memory, system, folders

struct RunningProcess {
    int id;
    QString name;
    QString folder; // empty when it belongs to somebody else
};
std::vector<RunningProcess> RunningProcesses();

QString ComputerName();
QString NetworkUserName();

bool IsTerminalServerSession(); // a remote desktop
bool IsCitrixSession();
extern bool DebugCitrix; // the option --DEBUGCITRIX: behave as in a Citrix session

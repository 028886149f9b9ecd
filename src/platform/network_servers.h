#pragma once

#include <QHostAddress>
#include <QStringList>

// The SQL Servers that answer on the local network, "HOST" or "HOST\INSTANCE", in alphabetical order.
QStringList NetworkServers(int milliseconds = 800, const QHostAddress& network = QHostAddress::Broadcast, quint16 port = 1434);

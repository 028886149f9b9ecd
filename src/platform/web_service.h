#pragma once

#include "platform/service_error.h"

#include <QList>

#include <utility>

// Asks a service on the web and waits for its answer, while windows repaint. Only an answer of success (2xx) from a
// server with a known certificate counts; all else throws a ServiceError, and nothing is sent again by itself.

using ServiceFields = QList<std::pair<QString, QString>>; // sent in this order, each value encoded by itself
QByteArray FormOf(const ServiceFields& fields);           // as a web page's form sends them

struct ServiceRequest {
    QString address;
    ServiceFields fields;   // a form
    QByteArray document;    // or a text that is sent as it is
    QByteArrayList headers; // "SOAPAction: ..."
    QString user, password; // if it asks for a login
    int silence = 60;       // seconds without a word from it
};

QByteArray askService(const ServiceRequest& request);

// Calls an operation of a SOAP service and gives its ErrorMessage: empty when all went well. `space` is the target
// namespace.
QString callSoap(const QString& address, const QString& space, const QString& operation, const ServiceFields& fields);

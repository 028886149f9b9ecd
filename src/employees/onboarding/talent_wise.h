#pragma once

#include <QString>

struct EmployeeRef;

// The service for background checks. The database writes the request, the user sends it on its page, and the database
// asks for the answer.

void RequestBackgroundCheck(const EmployeeRef& employee); // shows the page, until it is closed
void UpdateBackgroundCheck(const QString& employee, const QString& batch);
QString BackgroundCheckStatus(const QString& employee); // in the service's own words, to find out why no results come
void ShowBackgroundReport(const EmployeeRef& employee, const QString& address);

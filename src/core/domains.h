#pragma once

#include <QString>

// How a grid column shows its stored texts. Look the domain up once for a column, then format its cells with it.
enum class Domain {
    None, // as it is stored
    Money,
    Phone,
    PhoneExt,
    Float2,
    SSN,
    NoBlank,
    YesBlank,
    TBYesBlank, // as it is stored: a tick box shows it
    YesNo,
    Number,
    HideTime,
    Time,
    Month, // 201604 is 04/2016
};

Domain DomainNamed(const QString& name); // None for a name that isn't known
QString DomainFormat(Domain domain, const QString& text);

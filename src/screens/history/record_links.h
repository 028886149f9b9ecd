#pragma once

#include "controls/context.h"

#include <QString>

class ResultSet;
class TStoredProcedure;

// The records that an entry is about, one of each kind.
class RecordLinks {
public:
    static constexpr TQORContext kinds[] = {TQORContext::Employee, TQORContext::Customer, TQORContext::Division,
                                            TQORContext::Contact,  TQORContext::Order,    TQORContext::Assignment};

    QString& operator[](TQORContext kind) { return keys_[int(kind)]; }
    const QString& operator[](TQORContext kind) const { return keys_[int(kind)]; }
    TQORContext Closest() const; // an assignment says more than its employee; Link without any
    bool IsEmpty() const { return Closest() == TQORContext::Link; }

    void Read(const ResultSet& row); // its first six columns
    void PassTo(TStoredProcedure& procedure) const;

private:
    QString keys_[7];
};

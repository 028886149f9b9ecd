#pragma once

#include <QString>

class QTemporaryDir;

// A certificate for localhost that this program trusts as long as it lives.
class Certificate {
public:
    explicit Certificate(const QTemporaryDir& folder);
    ~Certificate();

    const QString file, key;
};

#pragma once

#include <QObject>

#include <functional>
#include <memory>

class DocumentSession;

// An employee's résumé, or his biography, while it is read or changed in the word processor; what was changed is stored,
// if the user may change employees.
class OutsideResume : public QObject {
public:
    OutsideResume();
    ~OutsideResume() override;

    bool IsOpen() const { return bool(session_); }
    void Edit(const QString& employee);
    void EditBiography(const QString& employee);
    std::function<void()> OpenedOrClosed;

private:
    using Read = QByteArray (*)(const QString& employee);
    using Store = void (*)(const QString& employee, const QByteArray& document);
    void edit(const QString& employee, Read read, Store store);

    std::unique_ptr<DocumentSession> session_;
};

#pragma once

#include <QDialog>
#include <QProcess>
#include <QTemporaryDir>

#include <vector>

class QLabel;
class QLineEdit;
class QProgressBar;
class QPushButton;

// Asks for what new_office.sql has to know, and makes a database on this computer with it. The tables are made while the
// user types.
class NewOffice : public QDialog {
public:
    explicit NewOffice(const QString& programs); // the folder of make_database, the driver and the client
    ~NewOffice() override;
    bool openLogin() const; // to the office that was made

    void accept() override;
    void reject() override;

private:
    QLineEdit* ask(const QString& name, const QString& hint, int length);
    void makeTables();
    QString make(); // what went wrong
    void tell(const QString& text, bool works = false);

    const QString programs_;
    QTemporaryDir place_; // beside the database's later one, so that it only needs another name
    QString script_, source_;
    std::vector<QLineEdit*> values_; // named like the script's variables
    QLineEdit* again_ = nullptr;
    QLabel* told_;
    QProgressBar* progress_;
    QPushButton* create_;
    QProcess tables_, office_;
};

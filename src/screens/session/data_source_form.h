#pragma once

#include "database/data_sources.h"

#include <QDialog>

class QComboBox;
class QLabel;
class QLineEdit;
class QPushButton;

// Leads from a server over its login and its databases to a test and a name, and saves that as a data source.
class Tfrmodbc : public QDialog {
public:
    Tfrmodbc(const QString& user, const QString& password, QWidget* parent = nullptr);

    QString User() const;
    QString Password() const;
    QString DataSource() const; // the one that was saved

protected:
    void keyPressEvent(QKeyEvent* event) override; // F1

private:
    void changed();
    void showEncryption();
    void chooseAuthority();
    void listServers();
    void listDatabases();
    void test();
    void save();
    void tell(const QString& text);
    QString server() const;
    ServerPlace place() const;

    QComboBox* servers_;
    QComboBox* drivers_;
    QComboBox* encryption_;
    QString authority_; // the file that was chosen
    QLineEdit* user_;
    QLineEdit* password_;
    QComboBox* databases_;
    QPushButton* test_;
    QComboBox* names_;
    QPushButton* save_;
    QLabel* status_;
};

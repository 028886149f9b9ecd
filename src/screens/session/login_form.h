/*
 * Declares the login dialog. Its caller presets entries and focus through the setters, runs it
 * and, once it is accepted, reads the getters.
 */
#pragma once

#include <QDialog>

class QCheckBox;
class QComboBox;
class QLineEdit;
class QPushButton;

// Asks who logs in, and where. It only collects the entries; the start-up connects with them.
class TLoginForm : public QDialog {
public:
    TLoginForm(const QString& build, const QString& version, const QString& applicationName, QWidget* parent = nullptr);

    QString UserName() const;
    void SetUserName(const QString& name);
    QString Password() const;
    void SetPassword(const QString& password);
    QString DataSource() const;
    void SetDataSource(const QString& name);
    bool EncryptPasswords() const;
    void SetEncryptPasswords(bool encrypt);
    bool Synchronize() const; // this workstation's files

    void FocusUser();
    void FocusPassword();

protected:
    void showEvent(QShowEvent* event) override;

private:
    void fillDataSources(const QString& select);
    void offerSetup();
    void setup();
    void ok();

    QLineEdit* user_;
    QLineEdit* password_;
    QComboBox* sources_;
    QCheckBox* encrypt_;
    QCheckBox* synchronize_;
    QPushButton* setup_;
    // Used up by the next showEvent(), which makes its own choice when this is null.
    QWidget* focusFirst_ = nullptr;
    // Never reset, so a form that is shown again does not repeat the offer to create a data
    // source.
    bool shown_ = false;
};

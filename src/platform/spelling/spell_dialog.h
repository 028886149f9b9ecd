#pragma once

#include <QDialog>

class QLabel;
class QLineEdit;
class QListWidget;
class QPushButton;

// Asks what an unknown word should be.
class SpellDialog : public QDialog {
    Q_OBJECT
public:
    enum Choice { Close, Ignore, Change };

    explicit SpellDialog(QWidget* parent);

    void keepClearOf(const QRect& place); // on the screen
    Choice ask(const QString& word, const QStringList& suggestions);
    const QString& replacement() const { return replacement_; }
    void showChanged(int words);

private:
    void change(const QString& word);

    QString replacement_;
    QLineEdit* edit_;
    QListWidget* list_;
    QPushButton* change_;
    QLabel* status_;
};

#pragma once

#include <QListWidget>

// Many choices at once, each with a tick in front.
class TQORCheckListBox : public QListWidget {
    Q_OBJECT

public:
    explicit TQORCheckListBox(QWidget* parent = nullptr);

    void Add(const QString& text, bool checked = false, const QString& key = {}); // the key: what the screen knows it by
    bool GetChecked(int index) const;
    void SetChecked(int index, bool checked);
    int CheckedCount() const;
    QString CheckedItems(QChar delimiter) const; // a text that holds the delimiter stands in quotes
    QStringList CheckedKeys() const;
    bool AllowChecking = true;

Q_SIGNALS:
    void toggled(int index, bool checked); // by the user

protected:
    void showEvent(QShowEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override { mousePressEvent(event); } // two quick ones are two

private:
    void toggle(int index);
};

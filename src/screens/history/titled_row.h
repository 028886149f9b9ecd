#pragma once

#include <QWidget>

class QHBoxLayout;
class QLabel;
class TQORPanel;

// Controls of one's own in a line behind a title, in one column with the edits of the page.
class TitledRow : public QWidget {
    Q_OBJECT

public:
    TitledRow(const QString& title, QWidget* parent = nullptr);
    void AlignWith(const TQORPanel& field); // a wide one, or one at the left

protected:
    QHBoxLayout& row() const { return *row_; }
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    QHBoxLayout* row_;
    QLabel* title_;
    QWidget* edit_ = nullptr;
};

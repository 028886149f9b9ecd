#pragma once

#include <QTextEdit>

// A text edit that looks like a sheet of letter paper on a desk.
class PageEdit : public QTextEdit {
    Q_OBJECT
public:
    explicit PageEdit(QWidget* parent = nullptr);

protected:
    void resizeEvent(QResizeEvent* event) override;
};

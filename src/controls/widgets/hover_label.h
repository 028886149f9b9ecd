#pragma once

#include <QLabel>

// A text that can be clicked, underlined like a link.
class TQORHoverLabel : public QLabel {
    Q_OBJECT

public:
    explicit TQORHoverLabel(const QString& text = {}, QWidget* parent = nullptr);
    void SetColour(const QColor& colour); // an invalid one: the office's own

Q_SIGNALS:
    void clicked();

protected:
    bool event(QEvent* event) override;
    void enterEvent(QEnterEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    void showColour();
    void showReady();
    QColor colour_;
};

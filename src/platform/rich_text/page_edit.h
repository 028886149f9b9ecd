#pragma once

#include <QTextEdit>

#include <memory>

class PageMargins;

// A text edit that looks like a sheet of letter paper on a desk; read-only, it shows a text without boxes and
// colours.
class PageEdit : public QTextEdit {
    Q_OBJECT
public:
    explicit PageEdit(QWidget* parent = nullptr);
    ~PageEdit() override;

    void setContent(const QByteArray& rtf); // RTF or plain text, shown from its beginning

    // Tables take the same part of a narrow page as of the paper, so that all of them can be read. The text is then only
    // for reading.
    void fitTables();

    // Colours all places of the words, whatever their letter case, and scrolls to the first. The text itself stays as
    // it is.
    void highlight(const QStringList& words, const QColor& color);

protected:
    void dragEnterEvent(QDragEnterEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void layOutMargins();
    std::unique_ptr<PageMargins> margins_;
    double marginWidth_ = 0;
};

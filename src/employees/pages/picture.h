#pragma once

#include <QPixmap>
#include <QWidget>

// Somebody's picture as a file of his: it is stored and saved as it came, and only shown smaller.
class PicturePanel : public QWidget {
    Q_OBJECT

public:
    PicturePanel();

    void Show(const QString& name, const QByteArray& file); // no file: none
    void AllowChanges(bool allowed) { mayChange_ = allowed; }
    bool HasPicture() const { return !file_.isEmpty(); }
    const QString& Name() const { return name_; }
    const QByteArray& File() const { return file_; }

    QSize sizeHint() const override { return {210, 240}; }

Q_SIGNALS:
    void edited(); // by the user

protected:
    void paintEvent(QPaintEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;

private:
    bool read(const QString& name, const QByteArray& file);
    void load();
    void save();
    void clear();

    QString name_;
    QByteArray file_;
    QPixmap picture_;
    bool mayChange_ = true;
};

/*
 * Shows a picture and lets the user load, save or clear it from a context menu. The panel keeps
 * the file's bytes beside a pixmap decoded from them: painting uses the pixmap, while saving and
 * storing use the bytes. Show() sets a picture from outside and is silent; the user's own changes
 * emit edited(). Decoding tries Qt first and then, for files named .wmf, a detour through
 * LibreOffice.
 */
#include "employees/pages/picture.h"

#include "controls/house_style.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "platform/desktop.h"
#include "platform/office/office.h"

#include <QBuffer>
#include <QContextMenuEvent>
#include <QFile>
#include <QFileDialog>
#include <QFileInfo>
#include <QImageReader>
#include <QMenu>
#include <QPainter>
#include <QTemporaryDir>
#include <QtEndian>

static const QString lastFolder = "EM01_B";

// Metafiles of Windows are drawn by LibreOffice, as the picture of a text.
static QImage metafile(const QByteArray& content) {
    constexpr int Header = 22; // says how large it is
    // A placeable metafile has an extra header with its bounds and its units per inch. Without one
    // the size is unknown and 3000 twips each way are assumed.
    const bool isPlaceable = content.startsWith("\xD7\xCD\xC6\x9A") && content.size() > Header;
    const auto number = [&](int at) { return qFromLittleEndian<qint16>(content.constData() + at); };
    // At least 1, as the size is divided by it.
    const int unit = isPlaceable ? std::max<int>(1, number(14)) : 1;
    // In twips, 1440 to the inch: 1000 units at 500 to the inch are 2 inches, so 2880.
    const int wide = isPlaceable ? (number(10) - number(6)) * 1440 / unit : 3000,
              high = isPlaceable ? (number(12) - number(8)) * 1440 / unit : 3000;
    const QTemporaryDir folder;
    QFile text(folder.filePath("picture.rtf"));
    if (!text.open(QIODevice::WriteOnly)) return {};
    // The extra header is left out, since RTF expects the bare metafile in hexadecimal digits.
    text.write(QString("{\\rtf1{\\pict\\wmetafile8\\picwgoal%1\\pichgoal%2 ").arg(wide).arg(high).toLatin1() +
               content.mid(isPlaceable ? Header : 0).toHex() + "}}");
    text.close();
    const QByteArray page = convertDocument(text.fileName(), "html").content;
    // The converted page carries the picture inside an attribute as base64. It is cut out from
    // behind the marker, 8 characters long, up to the closing quote.
    const qsizetype from = page.indexOf(";base64,");
    return from < 0 ? QImage() : QImage::fromData(QByteArray::fromBase64(page.mid(from + 8, page.indexOf('"', from) - from - 8)));
}

// A photograph from a telephone says which side is up, and is larger than any screen.
static QImage photograph(QByteArray file) {
    QBuffer buffer(&file);
    QImageReader reader(&buffer);
    reader.setAutoTransform(true);
    constexpr QSize enough(1000, 1000);
    // Scaled while it is read, which spares the memory of the full picture: 4000 by 3000 becomes
    // 1000 by 750. Smaller ones keep their size.
    if (const QSize size = reader.size(); size.width() > enough.width() || size.height() > enough.height())
        reader.setScaledSize(size.scaled(enough, Qt::KeepAspectRatio));
    return reader.read();
}

PicturePanel::PicturePanel() {
    setFocusPolicy(Qt::StrongFocus);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    setToolTip("Right-click to load, save or clear the picture");
}

// picture_ is replaced only on success, so a file that can't be read leaves the shown picture
// alone.
bool PicturePanel::read(const QString& name, const QByteArray& file) {
    QImage image = photograph(file);
    if (image.isNull() && name.endsWith(".wmf", Qt::CaseInsensitive)) image = metafile(file);
    if (image.isNull()) return false;
    picture_ = QPixmap::fromImage(image);
    return true;
}

// Without a name the bytes are dropped too. Bytes that can't be decoded are kept, so HasPicture()
// stays true and the file can still be saved to disk.
void PicturePanel::Show(const QString& name, const QByteArray& file) {
    name_ = name;
    file_ = name.isEmpty() ? QByteArray() : file;
    picture_ = {};
    if (!file_.isEmpty() && !read(name_, file_))
        showError("Error loading employee picture.\r\rThe picture image is corrupt in the database. Please load a new picture\rfor this "
                  "employee and then save the new picture.");
    update();
}

void PicturePanel::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    const QRect all = rect().adjusted(0, 0, -1, -1);
    painter.setPen(hasFocus() ? house::blue : house::line);
    painter.drawRect(all);
    const int line = fontMetrics().height() + 8;
    // Leaves a line at the bottom for the file's name.
    const QRect area = all.adjusted(6, 6, -6, -line);
    if (picture_.isNull()) {
        painter.setPen(house::quiet);
        painter.drawText(area, Qt::AlignCenter, db1.Config(Key::PictureOn) ? "No Picture" : "Pictures Disabled");
        return;
    }
    const qreal ratio = devicePixelRatioF();
    // Scaled in device pixels to stay sharp: at a ratio of 2 an area 197 wide takes up to 394
    // pixels, and setting the ratio draws them 197 wide again.
    QPixmap shown = picture_.scaled(area.size() * ratio, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    shown.setDevicePixelRatio(ratio);
    QRectF place({}, shown.deviceIndependentSize());
    place.moveCenter(QRectF(area).center());
    painter.drawPixmap(place.topLeft(), shown);
    painter.setPen(house::text);
    painter.drawText(QRect(all.left() + 6, all.bottom() - line, all.width() - 12, line), Qt::AlignCenter,
                     fontMetrics().elidedText(name_, Qt::ElideMiddle, all.width() - 12));
}

void PicturePanel::contextMenuEvent(QContextMenuEvent* event) {
    if (!db1.Config(Key::PictureOn)) return;
    QMenu menu(this);
    const auto add = [&](const char* caption, void (PicturePanel::*run)(), bool enabled) {
        menu.addAction(QLatin1String(caption), this, handler([this, run] { (this->*run)(); }))->setEnabled(enabled);
    };
    // Loading needs the right to change, saving needs a picture, clearing needs both.
    add("Load Picture", &PicturePanel::load, mayChange_);
    add("Save Picture", &PicturePanel::save, HasPicture());
    add("Clear Picture", &PicturePanel::clear, mayChange_ && HasPicture());
    menu.exec(event->globalPos());
}

void PicturePanel::load() {
    const QString path = QFileDialog::getOpenFileName(window(), "Load Picture", OpenDialogFolder(lastFolder, DocumentsFolder()),
                                                      "Pictures (*.bmp *.wmf *.jpg)");
    if (path.isEmpty()) return;
    RememberFileOpenDlgFolder(lastFolder, path);
    QFile file(path);
    // A file that can't be opened gives no bytes and ends in the same message as a corrupt one.
    // Name and bytes are taken over only after read() has succeeded, so the three fields keep
    // matching.
    const QByteArray content = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    if (!read(path, content))
        return showError("Error loading employee picture.\r\rThis picture image can't be loaded, perhaps because the image is corrupt on "
                         "disk.\rIf possible, please use a different picture for this employee.");
    name_ = QFileInfo(path).fileName();
    file_ = content;
    update();
    Q_EMIT edited();
}

void PicturePanel::save() {
    const QString path =
        chooseSaveFile(window(), "Save Picture", AddBackSlash(OpenDialogFolder(lastFolder, DocumentsFolder())) + SafeFileName(name_));
    if (path.isEmpty()) return;
    RememberFileOpenDlgFolder(lastFolder, path);
    // Writes the bytes as they came, not the reduced picture.
    saveFile(path, file_);
}

void PicturePanel::clear() {
    Show({}, {});
    // Show() doesn't report a change, so it is done here.
    Q_EMIT edited();
}

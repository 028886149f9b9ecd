#include "platform/office/pdf_text.h"

#include "platform/aside.h"

#include <QFileInfo>
#include <QProcess>
#include <QRectF>
#include <QStandardPaths>
#include <QXmlStreamReader>

#include <cmath>

static QString linesOf(const QByteArray& pages) {
    QString text;
    QRectF last;
    QXmlStreamReader xml(pages);
    while (!xml.atEnd()) {
        xml.readNext();
        if (xml.isStartElement() && xml.name() == u"page") last = {};
        if (!xml.isStartElement() || xml.name() != u"word") continue;
        const auto at = [&](const char* name) { return xml.attributes().value(QLatin1String(name)).toDouble(); };
        const QRectF word(QPointF(at("xMin"), at("yMin")), QPointF(at("xMax"), at("yMax")));
        const double height = std::min(word.height(), last.height()), gap = word.left() - last.right();
        const bool sameLine = std::abs(word.center().y() - last.center().y()) < height / 2 && gap > -height;
        if (!text.isEmpty()) text += !sameLine ? u'\n' : gap > 0.7 * height ? u'\t' : u' ';
        text += xml.readElementText();
        last = word;
    }
    return text;
}

Conversion pdfText(const QString& file) {
    const QString program = QStandardPaths::findExecutable(QStringLiteral("pdftotext"));
    if (program.isEmpty())
        return {{},
                QStringLiteral("A PDF document can only be read with the program pdftotext, and this workstation "
                               "doesn't have it.\r\rPlease ask your administrator to install it.")};
    bool read = false;
    QByteArray pages = aside([&] {
        QProcess reader;
        reader.setStandardErrorFile(QProcess::nullDevice());
        // In the order of writing: sorted by place, a job's dates part from it and columns mix.
        reader.start(program, {QStringLiteral("-raw"), QStringLiteral("-bbox"), QStringLiteral("-enc"), QStringLiteral("UTF-8"),
                               QFileInfo(file).absoluteFilePath(), QStringLiteral("-")});
        read = reader.waitForFinished(60'000) && reader.exitCode() == 0;
        if (reader.state() != QProcess::NotRunning) reader.kill(), reader.waitForFinished();
        return reader.readAllStandardOutput();
    });
    if (!read)
        return {
            {},
            QStringLiteral("\"%1\" can't be read. The file may be damaged or protected by a password.").arg(QFileInfo(file).fileName())};
    pages.removeIf([](char c) { return quint8(c) < ' ' && c != '\n'; }); // no XML with them
    return {linesOf(pages).toUtf8(), {}};
}

#pragma once

#include <QString>
#include <QUrl>

#include <functional>

class QWidget;

// Between the web view and the module that is loaded for it.
class WebEngine {
public:
    virtual ~WebEngine() = default;
    virtual QWidget* widget() = 0;
    virtual void load(const QUrl& address) = 0;
    virtual void show(const QString& page, const QUrl& origin) = 0;
    virtual void post(const QUrl& address, const QByteArray& form) = 0;
    virtual QUrl address() const = 0;
    virtual void html(std::function<void(const QString&)> answer) = 0;

    std::function<void(const QUrl&, bool)> arrived;
    std::function<void(const QUrl&)> leaves; // a link that was clicked is another program's
};

using MakeWebEngine = WebEngine* (*)(QWidget* parent);

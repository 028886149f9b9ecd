#pragma once

#include <QUrl>
#include <QWidget>

#include <memory>

class WebEngine;

// Shows web pages. The engine behind it is loaded with the first page of a new window, or when the first page
// of another one can be seen, and costs nothing before. A screen loads its page in FormShow: the main window must not
// become the parent of one that holds a page already, or Qt no longer draws what other windows have covered of it.
class WebView : public QWidget {
    Q_OBJECT

public:
    explicit WebView(QWidget* parent = nullptr);
    ~WebView() override;

    void load(const QUrl& address);                         // of this computer only the guide
    void loadPage(const QString& page, const QUrl& origin); // a text, as if it came from there
    void post(const QUrl& address, const QByteArray& form); // a form's fields, percent-encoded
    QUrl address() const;

    QString html();         // the page as it is now; waits for it
    void copyToClipboard(); // the page with its formatting

Q_SIGNALS:
    void arrived(const QUrl& address, bool complete); // a navigation has ended

protected:
    void showEvent(QShowEvent* event) override;

private:
    struct Request {
        QUrl address;
        QByteArray form;
        QString page = {};
    };
    void request(const Request& request);
    void keepWindow();
    void start();

    std::unique_ptr<WebEngine> engine;
    Request waiting;
};

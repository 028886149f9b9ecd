#include "screens/dialogs/web_browser.h"

#include "platform/web_view.h"
#include "screens/forms/form.h"

#include <QApplication>
#include <QShortcut>

namespace {

class TfrmWebBrowser : public TBForm {
public:
    TfrmWebBrowser(const QString& caption, const QString& address) : address_(address) { setWindowTitle(caption); }
    QString Key() const override { return address_.toLower(); }

private:
    void FormCreate() override {
        if (!IsDocked()) new QShortcut(Qt::Key_Escape, this, this, &TBForm::reject); // pages keep the key to themselves
        setMinimumSize(350, 220);
        resize(1000, 680);
    }
    void FormShow() override { WebBrowser1.load(QUrl::fromUserInput(address_)); }

    WebView& WebBrowser1 = widget("WebBrowser1", new WebView);
    QString address_;
};

} // namespace

void ShowWebBrowserForm(const QString& caption, const QString& address) {
    // From a dialog only a new window can be used, not one that was there before.
    TfrmWebBrowser* open = QApplication::activeModalWidget() ? g_wq.FindForm<TfrmWebBrowser>(address.toLower()) : nullptr;
    if (open) open->close();
    ShowScreen<TfrmWebBrowser>(address.toLower(), caption, address);
}

bool IsWebPage(const TBForm& form) { return dynamic_cast<const TfrmWebBrowser*>(&form); }

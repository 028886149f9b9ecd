#include "screens/web_browser.h"

#include "platform/web_view.h"
#include "screens/form.h"

namespace {

class TfrmWebBrowser : public TBForm {
public:
    TfrmWebBrowser(const QString& caption, const QString& address) : address_(address) { setWindowTitle(caption); }
    QString Key() const override { return address_.toLower(); }

private:
    void FormCreate() override {
        TBForm::FormCreate();
        auto& page = widget("WebBrowser1", new WebView);
        page.load(QUrl::fromUserInput(address_));
        setMinimumSize(350, 220);
        resize(1000, 680);
    }
    QString address_;
};

} // namespace

void ShowWebBrowserForm(const QString& caption, const QString& address) {
    ShowScreen<TfrmWebBrowser>(address.toLower(), caption, address);
}

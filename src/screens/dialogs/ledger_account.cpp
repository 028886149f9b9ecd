#include "screens/dialogs/ledger_account.h"

#include "controls/widgets/hover_label.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"

namespace {

class TfrmGLAccountOverride : public TBaseOKCancelForm {
public:
    explicit TfrmGLAccountOverride(TQORGLAccountCombo& posting) : TBaseOKCancelForm("GL10"), posting_(posting) {}

private:
    TQORGLAccountCombo& posting_;
    TQORHoverLabel& lblDefaultAccount = widget("lblDefaultAccount", new TQORHoverLabel("Default Account: " + posting_.DefaultAccount()));
    TQORCombo& pdcbAccounts = field<TQORCombo>("pdcbAccounts", "Current Account").codes("GL_ACCOUNT").wide();

    void FormCreate() override {
        menu().addItem("Default", [this] { selectDefault(); });
        connect(&lblDefaultAccount, &TQORHoverLabel::clicked, this, handler([this] { selectDefault(); }));
        pdcbAccounts.SetOnEnterKey([this] { pdcbAccounts.LoadLookupSelection(); });
    }

    void FormShow() override {
        pdcbAccounts.Load(posting_.HasValue() ? posting_.GetCDCode() : CodeOf(posting_.DefaultAccount()));
        pdcbAccounts.FocusEdit();
    }

    void selectDefault() { pdcbAccounts.SetEditText(posting_.DefaultAccount()); }

    void bSaveClick() override {
        posting_.SetEditText(pdcbAccounts.GetEditText());
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

TQORGLAccountCombo::TQORGLAccountCombo(QWidget* parent) : TQORCombo(parent), default_(new TQORHoverLabel({}, this)) {
    SetCodes("GL_ACCOUNT");
    SetLookup([this] { TfrmGLAccountOverride(*this).ShowModal(); });
    default_->setFocusPolicy(Qt::NoFocus); // the list below it has the keyboard
    connect(default_, &TQORHoverLabel::clicked, this, handler([this] { lookupNow(); }));
    connect(this, &TQORPanel::changed, this, [this] { showDefault(); });
    showDefault();
}

void TQORGLAccountCombo::SetPostingID(const QString& postingID) {
    const QString account = db1.ExecuteCommand("SELECT Account FROM GL_POSTING_DEFAULT WHERE Posting_ID = " + QuotedStr(postingID));
    default_->setText(account.isEmpty() ? QString() : db1.ExecuteCommand("EXECUTE GL_ACCOUNT_SHOW " + QuotedStr(account)));
    showDefault();
}

QString TQORGLAccountCombo::DefaultAccount() const { return default_->text(); }

void TQORGLAccountCombo::Load(const QString& account) {
    TQORCombo::Load(account);
    showDefault();
    ClearChange();
}

QString TQORGLAccountCombo::GetSQLText() const { return AccountText(GetCDCode(), true); }

void TQORGLAccountCombo::placeEdit(const QRect& place) {
    TQORCombo::placeEdit(place);
    default_->setGeometry(place.adjusted(4, 0, -24, 0)); // beside the arrow of the list
}

void TQORGLAccountCombo::showEnabled(bool enabled) {
    TQORCombo::showEnabled(enabled);
    default_->setEnabled(enabled);
}

// Who picks the default account has picked none.
void TQORGLAccountCombo::showDefault() {
    if (HasValue() && GetCDCode() == CodeOf(DefaultAccount())) return ClearItemIndex();
    default_->setVisible(!HasValue() && !DefaultAccount().isEmpty()); // else it would lie over an empty list
}

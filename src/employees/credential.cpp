/*
 * Edits one credential of an employee, identified by its credential type. The type's row in
 * IO_Credential governs the form: applyCode reads it after loading and whenever a type is chosen,
 * sets which dates are required and gives a new record its defaults. Attachments belong to the
 * stored record, so their count, menu item and link depend on whether it has been saved. A notice
 * from the attachment screen refreshes the count.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/widgets/hover_label.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/database.h"
#include "people/employee_form.h"
#include "screens/forms/show_record.h"
#include "screens/lists/record_per_code.h"
#include "screens/records/attachments.h"
#include "screens/records/record_changes.h"

#include <QAction>

namespace {

class TfrmEmployeeCredentials : public TRecordPerCode<TBaseEmployeeForm> {
public:
    TfrmEmployeeCredentials(const EmployeeRef& employee, const QString& credential)
        : TRecordPerCode("EM33", {"EmployeeCredentials", "Credential_ID", "Employee_ID"}, employee, credential) {
        // The alert days and the alert user are hidden but remain fields of the record: applyCode
        // fills them on a new one.
        FFormName = "frmEmployeeCredentials";
        for (TQORPanel* hidden : std::initializer_list<TQORPanel*>{&pdneAlertDays, &pdcmbAlertUser})
            hidden->hide(); // they come with the code
    }

private:
    TQORxEditKey& pdeCredentialCode = codeField("pdeCredentialCode", "Credential Type", "IO_Credential", CodeTree::Credential,
                                                "This Credential Type is not valid. Please enter a valid credential type.");
    TQORxDate& pdmeIssueDate = field<TQORxDate>("pdmeIssueDate", "Issue Date", "IssueDate");
    TQORxDate& pdmeExpirationDate = field<TQORxDate>("pdmeExpirationDate", "Expiration Date", "ExpirationDate").ahead().refuses([this] {
        const QDate issued = pdmeIssueDate.GetDate(), expires = pdmeExpirationDate.GetDate();
        // Expiring on the day of issue is accepted. A missing issue date is an invalid QDate,
        // which is never later than a valid one, so it causes no refusal either.
        return expires.isValid() && expires < issued ? QString("It can't expire before it was issued.") : QString();
    });
    TQORCheckbox& pdcbCanAssignIfExpired =
        field<TQORCheckbox>("pdcbCanAssignIfExpired", "Restrict Assigning If Expired", "RestrictAssignmentIfExpired");
    TQORCheckbox& pdcbAlertUponExpiration =
        field<TQORCheckbox>("pdcbAlertUponExpiration", "Report Alert Upon Expiration", "AlertUponExpiration");
    TQORNumEdit& pdneAlertDays = field<TQORNumEdit>("pdneAlertDays", "Alert Days Before Expiration", "AlertDaysBeforeExpiration").whole();
    TQORCombo& pdcmbAlertUser = field<TQORCombo>("pdcmbAlertUser", "User To Alert", "UserToAlert").codes("cfg_UserProfile");
    TQORCheckbox& pdchkIncludeInAutoResume =
        field<TQORCheckbox>("pdchkIncludeInAutoResume", "Include in Auto Resume", "IncludeInAutoResume");
    TQORxMemo& pdeComment = field<TQORxMemo>("pdeComment", "Comment", "Comment");
    TQORHoverLabel& ShortAttachmentLink = widget("ShortAttachmentLink", new TQORHoverLabel);
    // Set in MakeMenu and used without a test in SecurityChanged, so the menu has to be made
    // before the first security update.
    QAction* attachments_ = nullptr;

    void FormCreate() override {
        // The handler only rewrites the link's text, so it leaves unsaved input in the other
        // fields alone.
        recordChanges.Listen(this, "VW78", [this] { showAttachments(); }); // also amid typing
    }

    void MakeMenu() override {
        TRecordPerCode::MakeMenu();
        attachments_ = option("Attachments", [this] { openAttachments(); });
        connect(&ShortAttachmentLink, &TQORHoverLabel::clicked, this, handler([this] { openAttachments("LINK"); }));
    }

    // Both the menu item and the link lead here; only the link passes "LINK" as detail. The
    // attachments are found by PrimaryID(), so the record must have been stored.
    void openAttachments(const char* from = "") {
        OpenScreen({.screen = "VW78",
                    .record = PrimaryID(),
                    .owner = employee().id,
                    .detail = QLatin1String(from),
                    .context = attachments::Credential});
    }

    void AfterLoad() override {
        TRecordPerCode::AfterLoad();
        // Needed for stored records too, since the required dates depend on the type and aren't
        // part of the record.
        applyCode();
        showAttachments();
    }

    void showAttachments() {
        // A new record has no key to count by; SecurityChanged hides the link meanwhile.
        if (FWasNew) return;
        const int count = CountAttachments(attachments::Credential, PrimaryID());
        // The singular is for exactly one: "1 Attachment On File", but "0 Attachments On File".
        ShortAttachmentLink.setText(QString("%1 %2 On File").arg(count).arg(count == 1 ? "Attachment" : "Attachments"));
    }

    void SecurityChanged() override {
        TRecordPerCode::SecurityChanged();
        // Another user's hold on the record blocks the attachments as well. The link of a stored
        // record then stays visible, with its count, but can't be clicked.
        const bool may = !HeldByAnother() && !FWasNew && CanOpen("VW78");
        attachments_->setEnabled(may);
        ShortAttachmentLink.setEnabled(may);
        ShortAttachmentLink.setVisible(!FWasNew);
    }

    void CodeChosen() override { applyCode(); }

    // The code says which dates are needed, and what a new record begins with.
    void applyCode() {
        const ResultSet row =
            db1.Query(QString("SELECT IsIssueDateRequired, IsExpirationDateRequired, DefaultRestrictAssignment, "
                              "DefaultAlertUponExpiration, DefaultAlertDays, DefaultUserToAlert FROM IO_Credential WHERE Code = ") +
                      QuotedStr(code()));
        // An empty or unknown code gives no row, and then every flag is false: no date is required
        // and nothing is ticked.
        const auto is = [&row](int column) { return !row.isEmpty() && row.value(0, column) == QString("1"); };
        pdmeIssueDate.SetRequired(is(0));
        pdmeExpirationDate.SetRequired(is(1));
        // A stored record stops here, so that its own values aren't overwritten by the type's
        // defaults.
        if (!FWasNew) return;
        // Choosing another type on a new record sets these four again, including ticks changed by
        // hand in between.
        pdcbCanAssignIfExpired.SetChecked(is(2));
        pdcbAlertUponExpiration.SetChecked(is(3));
        // Without a row this is 0; a value that isn't a number also becomes 0 through toInt.
        pdneAlertDays.SetValue(row.isEmpty() ? 0 : row.value(0, 4).toInt());
        pdcmbAlertUser.SelectCode(row.isEmpty() ? QString() : row.value(0, 5));
    }
};

} // namespace

void RegisterCredentials() {
    RegisterOpener("EM33", [](const Opening& opening) {
        ShowRecord<TfrmEmployeeCredentials>(opening, EmployeeRef::Read(opening.owner), opening.record);
    });
}

/*
 * Shows an employee's biography beside his picture, with a box for each that allows its
 * publication, and the quick view. TextPage looks after the text; this class adds the picture and
 * the boxes to reading, to the question whether anything has changed, and to storing. Loading goes
 * through Read(), which fills the boxes, the quick view and the picture and returns the text.
 * Store() writes just the parts that changed, and Stored() then starts the follow-up job and
 * resets the picture's flag.
 */
#include "employees/pages/biography.h"

#include "controls/fields/check_box.h"
#include "controls/form/form_fields.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"
#include "employees/pages/picture.h"
#include "employees/pages/quick_view.h"
#include "platform/rich_text/page_edit.h"
#include "screens/history/resume.h"
#include "screens/session/user.h"

#include <QHBoxLayout>

// Both children are made by the member initialisers before the constructor's body runs. Adding
// them to the layout makes this widget their parent, which deletes them.
struct EmployeeBiography::TextAndPicture : QWidget {
    TextAndPicture() {
        text.setObjectName("BIORTF");
        picture.setObjectName("PicturePanel");
        auto* row = new QHBoxLayout(this);
        row->setContentsMargins(0, 0, 0, 0);
        row->addWidget(&text, 1);
        row->addWidget(&picture);
    }
    PageEdit& text = *new PageEdit;
    PicturePanel& picture = *new PicturePanel;
};

// Delegates because the widget must exist before the base class is constructed with its text.
EmployeeBiography::EmployeeBiography(FormFields& form, std::function<QString()> whose)
    : EmployeeBiography(form, form.widget("pnlBiography", new TextAndPicture), std::move(whose)) {}

EmployeeBiography::EmployeeBiography(FormFields& form, TextAndPicture& both, std::function<QString()> whose)
    : TextPage(form, both.text, "Biography", std::move(whose)), picture_(both.picture),
      publishText_(form.field<TQORCheckbox>("pdckOkToPublishBio", "OK To Publish Bio").notSaved().left()),
      publishPicture_(form.field<TQORCheckbox>("pdckOkToPublishPicture", "OK To Publish Picture").notSaved().right()) {
    editButton("btnEditBiography");
    glance_ = &form.widget("QuickView", new QuickView);
    // The picture is the context of the connection, so the handler ends with it.
    QObject::connect(&picture_, &PicturePanel::edited, &picture_, handler([this] {
        pictureChanged_ = true;
        enableBoxes();
        Edited();
    }));
}

void EmployeeBiography::Loaded(const QString& employee) {
    pictureChanged_ = false;
    TextPage::Loaded(employee);
}

QByteArray EmployeeBiography::Read() {
    // Without a row there is nothing stored about him: both boxes are loaded empty, the picture is
    // cleared and the text is empty. The quick view is still filled, as it doesn't depend on this
    // table.
    const ResultSet flags =
        db1.Query(QString("SELECT OkToPublishBio, OkToPublishPicture FROM Biography WHERE EMPLOYEE_ID = ") + QuotedStr(employee()));
    publishText_.Load(flags.isEmpty() ? QString() : flags.value(0, 0));
    publishPicture_.Load(flags.isEmpty() ? QString() : flags.value(0, 1));
    glance_->Show(employee());
    if (flags.isEmpty()) {
        picture_.Show({}, {});
        return {};
    }
    if (db1.Config(Key::PictureOn)) {
        TStoredProcedure image("QORGetEmployeeImage");
        image["EmployeeID"].SetAsString(employee());
        image.Execute();
        picture_.Show(image["ImageFileName"].GetAsString().trimmed(), image["ImageFile"].GetAsBytes());
    }
    return ReadBiography(employee());
}

// Only what is there can be released for publication, so each box needs its text or its picture
// besides the right to change. Runs again whenever the page is shown, the picture is edited or the
// rights change.
void EmployeeBiography::enableBoxes() {
    publishText_.SetEn(MayChange() && HasWords());
    publishPicture_.SetEn(MayChange() && picture_.HasPicture());
}

void EmployeeBiography::SecurityChanged() {
    TextPage::SecurityChanged();
    picture_.AllowChanges(MayChange());
    enableBoxes();
}

// --- Stored with the employee

bool EmployeeBiography::Changed() const {
    return TextPage::Changed() || pictureChanged_ || publishText_.CheckChange() || publishPicture_.CheckChange();
}

// A picture that nobody touched stays as it is, also where pictures aren't shown.
void EmployeeBiography::Store(const QString& employee) {
    if (!Changed()) return;
    // The text as it is stored now is compared before anything is written.
    if (TextPage::Changed()) RefuseIfOther(ReadBiography(employee));
    const QString id = QuotedStr(employee), where = QString(" WHERE EMPLOYEE_ID = ") + id;
    // The procedure and the UPDATE below count on a row, so one is made where he has none.
    db1.Execute(QString("IF NOT EXISTS (SELECT * FROM Biography%1) INSERT INTO Biography (Employee_ID, CreateUser) VALUES (%2, %3)")
                    .arg(where, id, QuotedStr(User.ID)));
    if (TextPage::Changed()) StoreBiography(employee, Content());
    if (pictureChanged_) {
        TStoredProcedure image("QORPutEmployeeImage");
        image["EmployeeID"].SetAsString(employee);
        image["ImageFileName"].SetAsString(picture_.Name());
        // After "Clear Picture" the name is empty and no file is passed.
        if (picture_.HasPicture()) image["ImageFile"].SetAsBytes(picture_.File());
        image.Execute();
    }
    QString ticks; // only what he has changed: whoever doesn't want to be published any more stays out
    // Each part ends in a comma because ModifyUser follows in the statement; with no box changed,
    // the SET list simply begins there.
    if (publishText_.CheckChange()) ticks += QString("OkToPublishBio = %1, ").arg(SQLBit(publishText_.GetChecked()));
    if (publishPicture_.CheckChange()) ticks += QString("OkToPublishPicture = %1, ").arg(SQLBit(publishPicture_.GetChecked()));
    // The same condition is used twice, for the UPDATE and for the DELETE. The latter removes the
    // row again if it holds neither text nor picture, and its boxes go with it.
    db1.Execute(QString("UPDATE Biography SET %1ModifyUser = %2, ModifyDatetime = GETDATE()%3 "
                        "DELETE FROM Biography%3 AND ISNULL(BIO_Text, '') = '' AND BIO_Picture IS NULL")
                    .arg(ticks, QuotedStr(User.ID), where));
}

void EmployeeBiography::Stored(bool added) {
    // Asked before the base class is told that the text has been stored; a new picture or box
    // alone starts no job.
    if (TextPage::Changed()) BiographyStartJob("1");
    pictureChanged_ = false;
    TextPage::Stored(added);
}

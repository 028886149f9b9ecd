/*
 * Drives the SYSTEMKEYS screen as a user would and compares what it shows with what is then
 * stored. One test types a table of fitting and unfitting values into keys of several types; the
 * other searches the tree, generates and clears a key, picks a colour and types a secret. Results
 * are read through db1, the session's own connection, so a change that reached only the form would
 * not pass. Messages and dialogs are announced before the click that brings them up.
 */
#include "admin/fixture.h"
#include "controls/fields/check_box.h"
#include "controls/widgets/side_menu.h"
#include "core/constants.h"
#include "database/configuration.h"
#include "screens/records/record_changes.h"

#include <QColorDialog>
#include <QLineEdit>
#include <QTreeWidget>

namespace {

class SystemKeys : public Administration {
protected:
    static void open(const std::function<void(TBForm&)>& work) { Administration::open("SYSTEMKEYS", work); }

    static void find(TBForm& form, const char* text) {
        Type(form, "pdedSearch", QLatin1String(text));
        ClickButton(form, "btnSearch");
    }
    static QString current(TBForm& form) { return form.findChild<QTreeWidget*>()->currentItem()->text(0); }
    static QString stored(const char* key) { return db1.ConfigString(QLatin1String(key)); }
};

} // namespace

// A value fits the type of its key, and the session sees it at once.
TEST_F(SystemKeys, TakeWhatFitsTheirType) {
    // The bounds are tried around the running build: a minimum above it or a maximum below it is
    // refused, the build itself is accepted.
    const char* own = gCalvaneBuild.data();
    // The rows run in order and build on each other. A refused row expects the value the key held
    // before: "maybe" leaves the "Yes" of the row above, "1,5" leaves 1.75. Moving a row can
    // change what a later one must expect.
    const struct {
        const char *key, *typed, *stored, *refusal;
    } cases[] = {
        {"Calvane\\HideDOT", "y", "Yes", ""},
        {"Calvane\\HideDOT", "maybe", "Yes", "Not a valid Yes or No value."},
        {"Calvane\\HideDOT", "nope", "No", ""},
        {"Calvane\\HideDOT", "Yes", "Yes", ""},
        {"Calvane\\Employee\\HotListDaysInRed", "0x1F", "0x1F", ""},
        {"Calvane\\Employee\\HotListDaysInRed", "1,000", "0x1F", "Not a valid integer value."},
        {"Calvane\\Employee\\HotListDaysInRed", "7.", "0x1F", "Not a valid integer value."},
        {"Calvane\\Employee\\HotListDaysInRed", "$1f", "$1f", ""},
        {"Calvane\\Employee\\HotListDaysInRed", "+7", "+7", ""},
        {"Defaults\\System\\FinanceCharge", "1.75", "1.75", ""},
        {"Defaults\\System\\FinanceCharge", "1,5", "1.75", "Invalid data in Value"},
        {"Defaults\\System\\FinanceCharge", ".5e1", ".5e1", ""},
        {"Calvane\\BrandCaption", "O'Fallon's", "O'Fallon's", ""},
        {"Calvane\\BrandCaption", "null", "", ""},
        {"Security\\LoginMode", "Windows", "SQL", "This key can't be \"Windows\"."},
        {"Security\\LoginMode", "mixed", "MIXED", ""},
        {"Security\\LoginMode", "trusted", "TRUSTED", ""},
        {"Calvane\\BuildMin", "99-S1", own, "nobody could log in with this build"},
        {"Calvane\\BuildMin", "27-Z9", own, "nobody could log in with this build"},
        {"Calvane\\BuildMin", own, own, ""},
        {"Calvane\\BuildMin", "27-A1", "27-A1", ""},
        {"Calvane\\BuildMax", "", own, "nobody could log in with this build"},
        {"Calvane\\BuildMax", "27-A1", own, "nobody could log in with this build"},
        {"Calvane\\BuildMax", own, own, ""},
        {"Calvane\\BuildMax", "27-Z9", "27-Z9", ""},
    };
    QObject desk; // which publishes them
    QString told;
    // Keeps the last key published. It is cleared after each row, so an earlier notice can't
    // satisfy the next wait.
    recordChanges.Listen(&desk, "QORSysConfig", [&told](const QString& key, QObject*) { told = key; });
    open([&](TBForm& form) {
        shoot(form, "system_keys");
        for (const auto& one : cases) {
            SCOPED_TRACE(std::string(one.key) + " " + one.typed);
            // Searches by the last part of the key: in Security\LoginMode the backslash has index
            // 8, so the pointer moves on by 9, to LoginMode.
            find(form, one.key + QByteArray(one.key).lastIndexOf('\\') + 1);
            // The short name might occur elsewhere, so the full key is checked before its value is
            // changed.
            ASSERT_EQ(shown(form, "edKey"), one.key);
            Click(form, "Edit Key");
            Type(form, "Value", QLatin1String(one.typed));
            if (*one.refusal) session.answers.expect(QLatin1String(one.refusal));
            Click(form, "Save");
            EXPECT_EQ(stored(one.key), one.stored);
            EXPECT_TRUE(*one.refusal || QTest::qWaitFor([&] { return told == one.key; })) << "nobody hears of it";
            told.clear();
            shoot(form, "system_key");
            // A refused value leaves the form in editing, which has to end before the next search.
            if (*one.refusal) Click(form, "Cancel");
        }
    });
    EXPECT_TRUE(db1.Config(Key::HideDOT));
}

TEST_F(SystemKeys, AreFoundByWhatTheyMeanAndKeepSecrets) {
    db1.Execute("INSERT INTO QORSysConfig (ConfigKey, DataType, IsGenerateKey) VALUES ('Calvane\\Token', 'S', 1)");
    const QString secret = db1.ExecuteCommand("SELECT MIN(ConfigKey) FROM QORSysConfig WHERE IsSecret = 1");
    open([&](TBForm& form) {
        find(form, "turns red");
        EXPECT_FALSE(form.findChild<QWidget*>("lblNotFound")->isHidden());
        static_cast<TQORCheckbox*>(form.fieldNamed(u"inDescription"))->SetChecked(true);
        find(form, "turns red");
        EXPECT_EQ(current(form), "HotListDaysInRed");
        // The search had one hit only, so going on from it finds nothing, while a new search finds
        // it again.
        ClickButton(form, "btnNext"); // doesn't begin again
        EXPECT_FALSE(form.findChild<QWidget*>("lblNotFound")->isHidden());
        ClickButton(form, "btnSearch"); // does
        EXPECT_TRUE(form.findChild<QWidget*>("lblNotFound")->isHidden());

        auto& keys = *form.findChild<QTreeWidget*>();
        // Two steps up from HotListDaysInRed is Calvane, a branch that has branches of its own.
        keys.setCurrentItem(keys.currentItem()->parent()->parent());
        keys.collapseAll();
        Front(form);
        keys.setFocus();
        // The first Return unfolds the branch, the second folds it; Shift in between must change
        // nothing.
        for (const bool opens : {true, false}) { // with all that is in it
            Press(Qt::Key_Return);
            EXPECT_EQ(keys.currentItem()->isExpanded(), opens);
            EXPECT_TRUE(!opens || keys.currentItem()->child(0)->isExpanded());
            Press(Qt::Key_Shift);
            EXPECT_EQ(keys.currentItem()->isExpanded(), opens);
        }
        find(form, "token");
        while (shown(form, "edKey") != "Calvane\\Token") ClickButton(form, "btnNext");
        Click(form, "Edit Key");
        EXPECT_TRUE(form.fieldNamed(u"Value")->IsReadOnly());
        EXPECT_FALSE(form.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Save")->isVisible()) << "nobody types it";
        Click(form, "Generate Key");
        EXPECT_EQ(stored("Calvane\\Token").size(), 44);
        Click(form, "Edit Key");
        Click(form, "Clear Key");
        EXPECT_EQ(stored("Calvane\\Token"), "");

        find(form, "OddRowColor");
        // The first round accepts 0x11, 0x22, 0x33, which is stored with blue in front as
        // 0x332211. The second round sets red but rejects the picker, so the same value must still
        // be there after saving.
        for (const bool isChosen : {true, false}) {
            Click(form, "Edit Key");
            const InNextDialog colour([&](QDialog& picker) {
                dynamic_cast<QColorDialog&>(picker).setCurrentColor(isChosen ? QColor(0x11, 0x22, 0x33) : QColor(Qt::red));
                isChosen ? picker.accept() : picker.reject();
            });
            Click(form, "Edit Color");
            Click(form, "Save");
            EXPECT_EQ(stored("Calvane\\Visual\\General\\OddRowColor"), "0x332211");
        }

        find(form, secret.section(u'\\', -1).toLatin1().constData());
        while (shown(form, "edKey") != secret) ClickButton(form, "btnNext");
        Click(form, "Edit Key");
        EXPECT_EQ(form.fieldNamed(u"Value")->findChild<QLineEdit*>()->echoMode(), QLineEdit::Password);
        Type(form, "Value", "Sesame 3");
        Click(form, "Save");
        // Looks at the raw value first: the typed text must not stand in it, yet opening the
        // sealed value must give it back.
        EXPECT_FALSE(stored(secret.toLatin1().constData()).contains("Sesame"));
        EXPECT_EQ(OpenedSetting(db1, stored(secret.toLatin1().constData())), "Sesame 3");
    });
}

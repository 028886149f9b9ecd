/*
 * Checks the resume, biography and picture pages of one employee by loading, editing, clearing and
 * saving them, and by reading the tables behind them. A change stays on the page until it is
 * saved, and a save compares the stored text with what the page had read, so that a colleague's
 * newer words aren't lost unseen. The fixture opens each page in a fresh form and puts files into
 * the session's folder. Handlers for requests to other parts of the program are registered
 * globally and taken back by the tests that set them.
 */
#include "controls/fields/check_box.h"
#include "core/files.h"
#include "employees/fixture.h"
#include "platform/rich_text/rich_text.h"
#include "screens/history/resume.h"
#include "screens/requests.h"
#include "support/files.h"
#include "support/played_office.h"
#include "support/row_menu.h"

#include <QBuffer>
#include <QClipboard>
#include <QFile>
#include <QFileDialog>
#include <QFileInfo>
#include <QImageWriter>
#include <QPainter>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTextEdit>

namespace {

// What stands on the pages of an employee.
class EmployeePages : public Employees {
protected:
    QString employee = add("Ann", "Lee").PrimaryID();

    // Forms from an earlier call are closed and destroyed first, so references to them must not be
    // used afterwards. A page with unsaved changes should be saved before, or closing it may bring
    // up a question.
    TBaseScrollForm& open(const char* page) {
        if (TBForm* other = g_wq.CurrentForm()) other->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        LoadEmployeeMasterForm(employee, QLatin1String(page));
        return dynamic_cast<TBaseScrollForm&>(*g_wq.CurrentForm());
    }

    QString file(const char* name, const QByteArray& content) {
        const QString path = session.folder() + u'/' + QLatin1String(name);
        writeFile(path, content);
        return path;
    }

    // Gives the same bytes at each call, so tests can compare sizes with a second call.
    QByteArray picture() {
        QImage image(60, 80, QImage::Format_RGB32);
        image.fill(Qt::darkCyan);
        QBuffer buffer;
        image.save(&buffer, "JPG");
        return buffer.data();
    }
};

QWidget& resumeOf(TBaseScrollForm& master) { return *master.findChild<QWidget*>("ResumeRTF"); }

} // namespace

TEST_F(EmployeePages, AResumeIsReadFromAFileAndTheOneBeforeIsKept) {
    // Text is stored in capitals with ## at its end, so this becomes "WELDER SINCE 1999##".
    StoreResume(employee, "Welder since 1999");
    TBaseScrollForm& master = open("Resume");
    session.answers.expect("Save current active resume in history?", Answer::Yes);
    {
        const InNextDialog pick(File(file("new.txt", "Foreman, C++")));
        Choose(resumeOf(master), "Read Resume from Disk");
    }
    EXPECT_EQ(OpenDialogFolder("EM01_A"), session.folder() + '/') << "where he looks for the next one";
    EXPECT_EQ(rowOf("SELECT Resume_Text, (SELECT COUNT(*) FROM History) FROM Resume"),
              "WELDER SINCE 1999##|0|"); // not saved yet
    Click(master, "Save");
    // Each plus sign is stored as QORPLUS, so C++ turns into CQORPLUSQORPLUS.
    EXPECT_EQ(rowOf("SELECT COUNT(*), MAX(Resume_Text) FROM Resume"), "1|FOREMAN, CQORPLUSQORPLUS##|");
    EXPECT_EQ(rowOf("SELECT Employee_ID, IsAttachResume, Comment FROM History"),
              employee + "|1|Resume automatically saved when a new one was loaded from disk|");

    TBaseScrollForm& again = open("Resume");
    // Yes is answered here too, but the refresh drops the new text together with the copy meant
    // for the history, so the count at the end is still 1.
    session.answers.expect("Save current active resume in history?", Answer::Yes);
    {
        const InNextDialog pick(File(file("other.txt", "Baker")));
        Choose(resumeOf(again), "Read Resume from Disk");
    }
    session.answers.expect("Refreshing the screen will discard any changes", Answer::Yes);
    Click(again, "Refresh");
    EXPECT_FALSE(again.AnyChanges());
    EXPECT_TRUE(Offers(resumeOf(again), "Edit Resume"));
    session.answers.expect("Clear this resume?", Answer::Yes);
    Choose(resumeOf(again), "Clear Resume");
    Click(again, "Save");
    // COUNT gives a row even for an empty table, so the history can be counted beside a resume
    // that is gone.
    EXPECT_EQ(rowOf("SELECT COUNT(*), (SELECT COUNT(*) FROM History) FROM Resume"), "0|1|");
}

// Only what is stored can be sent. A copy on the disk may become his résumé again, and so may one from his history.
TEST_F(EmployeePages, AResumeIsSentAndKeptElsewhere) {
    QStringList sent;
    // The handler writes into the local list, so it has to be replaced before the test returns;
    // the last line does that.
    RegisterRequest<SendResume>([&](const SendResume& one) { sent += one.employee + (one.byFax ? " by fax" : " by mail"); });
    User.MSWordAccessOK = User.MSOutlookAccessOK = true;
    StoreResume(employee, "Welder");
    TBaseScrollForm& master = open("Resume");
    QWidget& page = resumeOf(master);
    Choose(page, "Send Resume via Fax");
    Choose(page, "Send Resume via Email");
    EXPECT_EQ(sent.join(", "), employee + " by fax, " + employee + " by mail");
    // The two rights are set against each other: fax, editing, spelling and the docx filter follow
    // Word, mail follows Outlook. The dialog is merely looked at and rejected.
    for (const bool writes : {false, true}) { // by the program that he may use
        User.MSWordAccessOK = writes;
        User.MSOutlookAccessOK = !writes;
        for (const char* command : {"Send Resume via Fax", "Edit Using MSWord", "Check Spelling"})
            EXPECT_EQ(Offers(page, command), writes) << command;
        EXPECT_EQ(Offers(page, "Send Resume via Email"), !writes);
        const InNextDialog files([writes](QDialog& dialog) {
            EXPECT_EQ(dynamic_cast<QFileDialog&>(dialog).nameFilters()[0].contains("*.docx"), writes);
            dialog.reject();
        });
        Choose(page, "Read Resume from Disk");
    }
    User.MSOutlookAccessOK = true;
    // Copying takes the selection, so everything is selected first.
    dynamic_cast<QTextEdit&>(page).selectAll();
    Choose(page, "Copy");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "Welder");
    const QString copy = session.folder() + "/copy.rtf";
    {
        // Another folder is remembered first, so the check below proves that saving the copy has
        // changed it.
        RememberFileOpenDlgFolder("EM01_A", "/tmp/other.rtf");
        const InNextDialog pick(File(copy));
        Choose(page, "Save As...");
    }
    EXPECT_EQ(OpenDialogFolder("EM01_A"), session.folder() + '/');
    QFile written(copy);
    EXPECT_TRUE(written.open(QIODevice::ReadOnly));
    // Trimmed, because the conversion from RTF may leave a paragraph end.
    EXPECT_EQ(plainText(written.readAll()).trimmed(), "Welder");
    session.answers.expect("Clear this resume?", Answer::Yes);
    // Cleared on the page but still stored: sending, saving, clearing and spelling are withdrawn
    // at once, without waiting for a save.
    Choose(page, "Clear Resume");
    for (const char* command : {"Send Resume via Fax", "Save As...", "Clear Resume", "Check Spelling"})
        EXPECT_FALSE(Offers(page, command)) << command;

    ArchiveResume(employee, "Sailor", "old.rtf", ResumeSource::Disk);
    // Catches the opening of the history screen, so the test can call its callback as if an entry
    // had been chosen there.
    const Opened histories({"HT03"});
    Choose(page, "Read Resume from History");
    ASSERT_EQ(histories.size(), 1);
    EXPECT_EQ(histories[0].owner, employee);
    histories[0].added(db1.ExecuteCommand("SELECT MAX(History_ID) FROM History"));
    for (const char* command : {"Send Resume via Fax", "Send Resume via Email"})
        EXPECT_FALSE(Offers(page, command)) << "it isn't saved yet";
    // The first choice met a cleared page and asked nothing. Now there is text on it, so the same
    // entry brings up the question.
    session.answers.expect("Save current active resume in history?", Answer::Yes);
    histories[0].added(db1.ExecuteCommand("SELECT MAX(History_ID) FROM History"));
    Click(master, "Save");
    // Two choices but one save, so just one copy has reached the history.
    EXPECT_EQ(rowOf("SELECT Resume_Text, (SELECT COUNT(*) FROM History WHERE Comment LIKE '%loaded from history') FROM Resume"),
              "SAILOR##|1|");
    RegisterRequest<SendResume>({});
}

// What can't be read changes nothing.
TEST_F(EmployeePages, AFileWithoutWordsIsRefused) {
    // The file holds nothing but blanks and a line break. It is refused before the page is
    // touched, so no question about the history is expected.
    StoreResume(employee, "Welder");
    TBaseScrollForm& master = open("Resume");
    session.answers.expect("It holds no words.");
    const InNextDialog pick(File(file("scan.txt", "  \n ")));
    Choose(resumeOf(master), "Read Resume from Disk");
    EXPECT_FALSE(master.AnyChanges());
}

// A colleague's words are read before they are replaced. They may be the user's own, whose save was not answered.
TEST_F(EmployeePages, AResumeTakesThePlaceOfTheOneThatWasSeen) {
    QByteArray own;
    // The order matters: the first pass leaves in own the exact bytes that the page writes, and
    // the second puts them under the open page, as if its save had arrived without an answer.
    for (const bool isOwn : {false, true}) {
        StoreResume(employee, "Welder");
        TBaseScrollForm& master = open("Resume");
        session.answers.expect("Save current active resume in history?", Answer::No);
        {
            const InNextDialog pick(File(file("new.rtf", "{\\rtf1 Baker}")));
            Choose(resumeOf(master), "Read Resume from Disk");
        }
        // Changes the stored resume behind the open form, which still remembers "Welder".
        StoreResume(employee, isOwn ? own : "Painter");
        if (!isOwn) {
            // The first save only shows the colleague's words and leaves them in place; having
            // seen them, the user saves again and replaces them. In the second pass the stored
            // text is already the page's own, so one save without a message is enough.
            session.answers.expect("Resume is now \"Painter\"");
            Click(master, "Save");
            EXPECT_EQ(rowOf("SELECT Resume_Text FROM Resume"), "PAINTER##|");
        }
        Click(master, "Save");
        own = ReadResume(employee);
        EXPECT_EQ(rowOf("SELECT Resume_Text FROM Resume"), "BAKER##|");
    }
}

// The page waits for the word processor.
TEST_F(EmployeePages, AResumeIsEditedOutside) {
    User.MSWordAccessOK = true;
    PlayedOffice office;
    StoreResume(employee, "Welder");
    // An empty document is an error and leaves the page unchanged; a filled one becomes a change
    // that is still to be saved.
    for (const char* typed : {"", "Welder and foreman"}) {
        TBaseScrollForm& master = open("Resume");
        QWidget& page = resumeOf(master);
        const QWidget& edit = *master.findChild<QWidget*>("btnEditResume");
        EXPECT_TRUE(edit.isEnabled());
        Choose(page, "Edit Using MSWord");
        // While the document is open outside, the page can't be edited and the form can't be
        // closed, so there is a page for the text to return to.
        EXPECT_FALSE(page.isEnabled() || edit.isEnabled());
        session.answers.expect("Please complete working on the resume currently open in Word");
        EXPECT_FALSE(master.close());
        if (!*typed) session.answers.expect("Error in trying to save the resume after editing.");
        office.TypeAndClose(typed);
        // The return of the text is awaited, since it needn't have arrived when the call above
        // ends.
        EXPECT_SOON(page.isEnabled() && edit.isEnabled());
        EXPECT_EQ(master.AnyChanges(), *typed != 0);
        Click(master, "Save");
    }
    EXPECT_EQ(rowOf("SELECT Resume_Text FROM Resume"), "WELDER AND FOREMAN##|");

    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    // Access to Word is still granted, so the commands can be missing only because of the lock.
    const OtherDesk anna("EmployeeMaster", employee);
    session.answers.expect("is in use by ANNA");
    QWidget& page = resumeOf(open("Resume"));
    for (const char* command : {"Edit Using MSWord", "Check Spelling", "Clear Resume", "Read Resume from Disk"})
        EXPECT_FALSE(Offers(page, command)) << command;
}

TEST_F(EmployeePages, TheGeneratorWritesResumeAndBiography) {
    db1.Execute(
        QString("INSERT INTO Biography (Employee_ID, BIO_Text, BIO_RTF) VALUES ('%1', 'Likes ships.', 'Likes ships.')").arg(employee));
    // The handler receives the stored biography and returns both texts; the page asks about each
    // before it replaces anything.
    RegisterRequest<GenerateResume>([](const GenerateResume& asked) {
        EXPECT_EQ(asked.biography, "Likes ships.");
        return GenerateResume::Written{"Made of skills", "Likes trains."};
    });
    StoreResume(employee, "Welder");
    TBaseScrollForm& master = open("Resume");
    session.answers.expect("Save current active resume in history?", Answer::Yes);
    session.answers.expect("( Likes ships. ... )\r\rwith the biography from the generated resume\r\r( Likes trains. ... ) ?", Answer::Yes);
    ClickButton(master, "btnGenerateResume");
    Click(master, "Save");
    RegisterRequest<GenerateResume>({});
    // The three tables are joined without a condition, so a single row comes back only if each
    // holds exactly one.
    EXPECT_EQ(rowOf("SELECT Resume_Text, BIO_Text, Comment FROM Resume, Biography, History"),
              "MADE OF SKILLS##|LIKES TRAINS.##|Resume automatically saved when a new one was created by the resume generator|");
}

TEST_F(EmployeePages, ABiographyTakesThePlaceOfTheOneThatWasSeen) {
    const char* stored = "SELECT BIO_Text FROM Biography";
    db1.Execute(
        QString("INSERT INTO Biography (Employee_ID, BIO_Text, BIO_RTF) VALUES ('%1', 'Likes ships.', 'Likes ships.')").arg(employee));
    TBaseScrollForm& master = open("Biography");
    {
        const InNextDialog write([](QDialog& window) {
            // The cursor stands at the beginning, so "Likes ships." becomes "She Likes ships.".
            QTest::keyClicks(window.findChild<QTextEdit*>(), "She ");
            window.accept();
        });
        ClickButton(master, "btnEditBiography");
    }
    // Both columns change as a save from another desk would change them; the message shows the
    // words of the formatted one.
    db1.Execute("UPDATE Biography SET BIO_Text = 'LIKES TRAINS.##', BIO_RTF = 'Likes trains.'");
    session.answers.expect("Biography is now \"Likes trains.\"");
    Click(master, "Save");
    EXPECT_EQ(rowOf(stored), "LIKES TRAINS.##|");
    // The second save is made knowingly and replaces the text.
    Click(master, "Save");
    EXPECT_EQ(rowOf(stored), "SHE LIKES SHIPS.##|");
}

// A save leaves a picture alone that nobody touched, also where pictures aren't shown.
TEST_F(EmployeePages, APictureOutlivesChangesOfTheBiography) {
    // A pointer, because it is set anew each time the page is opened again.
    TBaseScrollForm* master = &open("Biography");
    const QString path = file("ann.jpg", picture());
    for (const char* command : {"Save Picture", "Clear Picture"})
        EXPECT_FALSE(Offers(*master->findChild<QWidget*>("PicturePanel"), command)) << "there is none";
    {
        const InNextDialog pick(File(path));
        Choose(*master->findChild<QWidget*>("PicturePanel"), "Load Picture");
    }
    EXPECT_EQ(OpenDialogFolder("EM01_B"), session.folder() + '/');
    master->fieldNamed(u"pdckOkToPublishPicture")->SetEditText("1");
    Click(*master, "Save");
    const char* stored = "SELECT BIO_Picture_Name, DATALENGTH(BIO_Picture), OkToPublishPicture, BIO_Text FROM Biography";
    const QString size = QString::number(picture().size());
    // The last column is empty, as a picture alone gives the biography no text.
    EXPECT_EQ(rowOf(stored), "ann.jpg|" + size + "|1||");
    {
        RememberFileOpenDlgFolder("EM01_B", "/tmp/other.jpg");
        const InNextDialog pick(File(session.folder() + "/copy.jpg"));
        Choose(*master->findChild<QWidget*>("PicturePanel"), "Save Picture");
    }
    // Equal size shows that the picture is written out as it was stored.
    EXPECT_EQ(QFileInfo(session.folder() + "/copy.jpg").size(), picture().size());
    EXPECT_EQ(OpenDialogFolder("EM01_B"), session.folder() + '/');

    master->close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    {
        // The lock lasts until the closing brace, so the next page can be changed again. Saving to
        // disk changes nothing in the record and stays on offer.
        const OtherDesk anna("EmployeeMaster", employee);
        session.answers.expect("is in use by ANNA");
        QWidget& panel = *open("Biography").findChild<QWidget*>("PicturePanel");
        for (const auto& [command, may] : {std::pair{"Load Picture", false}, {"Save Picture", true}, {"Clear Picture", false}})
            EXPECT_EQ(Offers(panel, command), may) << command;
    }
    // With pictures switched off the page still saves the other field; name and size must be the
    // same afterwards.
    Configure(Key::PictureOn, "No");
    master = &open("Biography");
    master->fieldNamed(u"pdckOkToPublishPicture")->SetEditText("0");
    Click(*master, "Save");
    EXPECT_EQ(rowOf(stored), "ann.jpg|" + size + "|0||");

    Configure(Key::PictureOn, "Yes");
    master = &open("Biography");
    Choose(*master->findChild<QWidget*>("PicturePanel"), "Clear Picture");
    Click(*master, "Save");
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM Biography"), "0|"); // nothing is left in it
}

// However the telephone was held.
TEST_F(EmployeePages, APhotographIsShownUpright) {
    QImage photograph(1200, 900, QImage::Format_RGB32);
    photograph.fill(Qt::blue);
    // The painter is a temporary and has finished at the end of the statement, before the image is
    // written.
    QPainter(&photograph).fillRect(0, 0, 600, 900, Qt::red);
    QBuffer taken;
    QImageWriter writer(&taken, "jpg");
    // The pixels stay as they are, and the file merely notes a quarter turn. Shown upright, the
    // red left half is on top and the blue right half below, which the two samples at one and
    // three quarters of the height confirm.
    writer.setTransformation(QImageIOHandler::TransformationRotate90);
    ASSERT_TRUE(taken.open(QIODevice::WriteOnly) && writer.write(photograph));

    auto& panel = *open("Biography").findChild<QWidget*>("PicturePanel");
    const InNextDialog pick(File(file("phone.jpeg", taken.data())));
    Choose(panel, "Load Picture");
    const QImage shown = panel.grab().toImage();
    // JPEG doesn't keep colours exactly, so a limit is used instead of equality.
    EXPECT_GT(shown.pixelColor(shown.width() / 2, shown.height() / 4).red(), 200);
    EXPECT_GT(shown.pixelColor(shown.width() / 2, shown.height() * 3 / 4).blue(), 200);
}

// Old pictures may be metafiles; what can't be drawn would be refused.
TEST_F(EmployeePages, APictureMayBeAMetafile) {
    const QByteArray square = QByteArray::fromHex("d7cdc69a00000000000064006400600000000000715701000900000328000000010007000000000005000000"
                                                  "0b0200000000050000000c026400640007000000fc020000ff0000000000040000002d010000070000001b04"
                                                  "5a005a000a000a00030000000000");
    TBaseScrollForm& master = open("Biography");
    const InNextDialog pick(File(file("old.wmf", square)));
    auto& panel = *master.findChild<QWidget*>("PicturePanel");
    Choose(panel, "Load Picture");
    EXPECT_TRUE(master.AnyChanges());
    const QImage shown = panel.grab().toImage();
    // Begins empty and grows to the box around the red dots: dots at 10, 10 and 59, 59 would make
    // it 50 by 50. If nothing were drawn, the width would be 0 and the check would fail.
    QRect red;
    for (int x = 0; x < shown.width(); ++x)
        for (int y = 0; y < shown.height(); ++y)
            if (const QColor dot = shown.pixelColor(x, y); dot.red() > 200 && dot.green() < 60) red |= QRect(x, y, 1, 1);
    EXPECT_GT(red.width(), 40);
    // A few dots of difference are allowed for scaling and smooth edges, but the proportions must
    // be kept.
    EXPECT_NEAR(red.width(), red.height(), 4);
}

TEST_F(EmployeePages, AreReadWhenTheyAreLookedAt) {
    // Two bytes that are no picture.
    db1.Execute(
        QString("INSERT INTO Biography (Employee_ID, BIO_Picture, BIO_Picture_Name) VALUES ('%1', 0x1234, 'bad.jpg')").arg(employee));
    TBaseScrollForm& master = open("Main");
    // Expected only after the form is open on another page: the picture isn't read until its own
    // page is shown.
    session.answers.expect("The picture image is corrupt in the database");
    master.openPage("Biography");
    auto* glance = master.findChild<QPlainTextEdit*>("memQuickView");
    EXPECT_TRUE(glance->toPlainText().contains("Ann Lee"));
    // Added while the page is already open, so its text can appear only if a topic reads the
    // database when it is clicked.
    db1.Execute(QString("INSERT INTO EmployeeTestScore (Employee_ID, Score_12) VALUES ('%1', '62 words')").arg(employee));
    QStringList texts;
    for (auto* topic : glance->parentWidget()->findChildren<QPushButton*>()) {
        topic->click();
        texts.append(glance->toPlainText());
    }
    // Of the topics clicked, exactly one shows the score, and looking through them doesn't count
    // as a change.
    EXPECT_EQ(texts.filter("62 words").size(), 1);
    EXPECT_FALSE(master.AnyChanges());
}

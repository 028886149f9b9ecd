/*
 * Drives the export screen EX16 against a demo database, service by service, and checks the files
 * it leaves on disk. on() opens the screen, sets the dates, lets the test do its part and presses
 * Save; the test then reads the files back with content() and, for two services, holds their
 * totals against wages(), which asks the database directly. Later runs within a test build on
 * settings and files that earlier ones left, so their order matters.
 */
#include "controls/fields/date_range.h"
#include "core/dates.h"
#include "core/files.h"
#include "core/ini_file.h"
#include "database/logs.h"
#include "payroll/screens.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QDir>
#include <QFile>
#include <QXmlStreamReader>

namespace {

// A year of pay, and a folder for what outside services are told about it.
class PayrollReporting : public testing::Test {
protected:
    PayrollReporting() { RegisterPayrollScreens(); }

    // The handler is set up before OpenScreen, since it works inside the dialog which that call
    // brings up. The dates go in before work, so work may replace them; Save comes last, so it
    // sees what work typed. A work that presses Save itself gets two saves from one window.
    void on(const char* service, const std::function<void(TBForm&)>& work) {
        const InNextDialog window([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            form.findChild<TDateRange*>()->SetRange(today.addDays(-400), today);
            work(form);
            shoot(form, service);
            Click(form, "Save");
        });
        OpenScreen({.screen = "EX16", .detail = service});
    }
    static void set(TBForm& form, const char* field, const QString& text) { form.fieldNamed(QString(field))->SetEditText(text); }

    // A file that can't be opened reads as empty, so a comparison with "" holds for a missing file
    // too, and a sum over its lines is 0.
    QByteArray content(const QString& name) const {
        QFile file(folder.filePath(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    // There is no date condition here, while on() asks for the last 400 days, so the totals agree
    // only as long as the demo's pay lies within that span.
    static double wages() { // of checks that hold
        return db1
            .ExecuteCommand("SELECT SUM(EARN.Amount) FROM PRHistEarn EARN, PRHist CHK WHERE CHK.PRHistoryKey = EARN.PRHistoryKey "
                            "AND CHK.VoidDateTime IS NULL AND EARN.EarningsType <> 'EX'")
            .toDouble();
    }

    DemoSession session;
    QTemporaryDir folder;
    const QDate today = QDate::currentDate();
};

} // namespace

TEST_F(PayrollReporting, TellsTheTaxProgram) {
    // The name holds characters that XML must escape: a raw & or < would end the parse below in an
    // error.
    db1.Execute("UPDATE EmployeeMaster SET Last_Name = 'Lee & \"Sons\" <1>' WHERE Employee_ID = '00000001'");
    const qsizetype log = InternalLog().size();
    session.answers.expect("Required export information missing");
    session.answers.expect("The Mag.NET file 'GreenshadesCenter.exe' could not be located");
    // Two saves, two messages: the first Save has no folder yet, the one in on() has a folder but
    // no program.
    on("GREEN", [&](TBForm& form) {
        Click(form, "Save");
        set(form, "pdedtFolder", folder.path());
    });
    const QString program = folder.filePath("GreenshadesCenter.exe"), told = folder.filePath("told");
    // printf repeats its format for every argument, so each is written with a | after it. Writing
    // to told.part and renaming it at the end means that told is whole once it exists, which the
    // waits below rely on.
    writeProgram(program, ("printf '%s|' \"$@\" > '" + told + ".part' && mv '" + told + ".part' '" + told + "'\n").toUtf8());
    on("GREEN", [&](TBForm& form) {
        const InNextDialog choose(File(program));
        form.fieldNamed(u"pdedtExecutable")->FocusEdit();
        Press(Qt::Key_F2);
    });
    EXPECT_SOON(QFile::exists(told));
    EXPECT_EQ(content("told"), ("Calvane|False|CALVANE|Calvane Staffing, Inc.|60606|" + folder.filePath("greenshades.xml") + '|').toUtf8());
    const QByteArray taxes = content("greenshades.xml");
    // Without the removal, the wait after the next run would be met at once by the file of this
    // run.
    for (const QString& file : {folder.filePath("greenshades.xml"), told}) QFile::remove(file);
    on("GREEN", [&](TBForm& form) {
        EXPECT_EQ(form.fieldNamed(u"pdedtExecutable")->GetEditText(), program) << "remembered";
        set(form, "ckNoGenerate", "1");
    });
    EXPECT_SOON(QFile::exists(told));
    EXPECT_EQ(content("greenshades.xml"), "") << "the program has its own";
    const TIniFile settings(GetReadWritePathUser() + "GREENSHADES.INI");
    for (const auto& [key, day] : {std::pair{"BeginDate", today.addDays(-400)}, {"EndDate", today}})
        EXPECT_EQ(settings.ReadString("TAXREPORTING-GREEN", key), DateText(day));
    double sum = 0;
    QXmlStreamReader xml(taxes);
    while (!xml.atEnd())
        if (xml.readNext() == QXmlStreamReader::StartElement && xml.name() == u"Employee")
            sum += xml.attributes().value("wages").toDouble();
    EXPECT_FALSE(xml.hasError()) << xml.errorString().toStdString();
    EXPECT_NEAR(sum, wages(), 0.001);
    EXPECT_FALSE(InternalLog().mid(log).join(' ').contains("900000001")) << "a social security number";
}

TEST_F(PayrollReporting, TellsWhoAnswersClaims) {
    const QString file = folder.filePath("claims.txt");
    session.answers.expect("TALX output file generated successfully");
    on("TALXUC", [&](TBForm& form) {
        const InNextDialog choose(File(file));
        form.fieldNamed(u"pdedtFolder")->FocusEdit();
        Press(Qt::Key_F2);
    });
    EXPECT_EQ(OpenDialogFolder("EX16_A"), folder.path() + '/') << "remembered";
    const QList<QByteArray> lines = content("claims.txt").trimmed().split('\n');
    EXPECT_TRUE(lines.first().startsWith("SSN\tLast Name"));
    double sum = 0;
    for (const QByteArray& line : lines.mid(1)) sum += line.split('\t').value(8).toDouble();
    EXPECT_NEAR(sum, wages(), 0.001);

    // A file that can't be made whole leaves the old one as it is.
    Define("DROP PROCEDURE TALX_PREPARE_UC_FILE");
    session.answers.expect("TALX reporting file creation failed");
    on("TALXUC", [&](TBForm& form) { EXPECT_EQ(form.fieldNamed(u"pdedtFolder")->GetEditText(), file) << "remembered"; });
    EXPECT_EQ(content("claims.txt").trimmed().split('\n').size(), lines.size());
}

TEST_F(PayrollReporting, TaxCreditsAreForTheYear) {
    TIniFile settings(GetReadWritePathUser() + "GREENSHADES.INI");
    settings.WriteString("TAXREPORTING-TALXTCI", "BeginDate", "02/03/2020");
    ASSERT_TRUE(settings.Save());
    // on() would put its own dates in before the range could be read, so the window is handled
    // here. A begin date in 2020 is stored for this service, yet the range must run from January 1
    // to December 31 of this year.
    const InNextDialog window([&](QDialog& dialog) {
        const auto& range = *dialog.findChild<TDateRange*>();
        EXPECT_EQ(range.GetStartDate(), QDate(today.year(), 1, 1));
        EXPECT_EQ(range.GetEndDate(), QDate(today.year(), 12, 31));
        dialog.close();
    });
    OpenScreen({.screen = "EX16", .detail = "TALXTCI"});
}

TEST_F(PayrollReporting, TellsTheHealthPlan) {
    const QString day = today.toString("yyyyMMdd");
    const auto files = [&] { return QDir(folder.path()).entryList(QDir::Files); };
    const auto type = [&](TBForm& form, const char* code) {
        set(form, "pdedtFolder", folder.path());
        set(form, "pdcmbESCLocationType", code);
    };
    session.answers.expect("Essential Staff Care File(s) successfully made.");
    on("ESSENTSC", [&](TBForm& form) {
        type(form, "T");
        set(form, "pdcbFilePerTaxGroup", "1");
    });
    // QDir sorts names without regard to case, so CALV_ESC comes before CALVWI_ESC: _ ranks below
    // a small w.
    EXPECT_EQ(files(), (QStringList{"CALV_ESC" + day + ".txt", "CALVWI_ESC" + day + ".txt"}));

    QStringList companies; // of those who are told about in the second file
    for (const QByteArray& line : content("CALVWI_ESC" + day + ".txt").trimmed().split('\n')) companies.append(line.split('\t').value(0));
    companies.removeDuplicates();
    EXPECT_EQ(companies, QStringList("CALVWI"));

    Configure(Key::MECDeductionCodes, "401K; REISSUE");
    session.answers.expect("Essential Staff Care File(s) successfully made.");
    session.answers.expect("Essential Staff Care MEC File(s) successfully made.");
    on("ESSENTSC", [&](TBForm& form) {
        type(form, "T");
        set(form, "pdcbFilePerTaxGroup", "1");
        // The box was ticked while T was chosen, and B now hides it. The file names looked for
        // below bear no company, so the hidden tick is expected to count for nothing.
        type(form, "B");
        EXPECT_FALSE(form.fieldNamed(u"pdcbFilePerTaxGroup")->isVisible());
    });
    for (const auto& [plan, taken] : {std::pair{"MEC", 25.0}, {"ESC", 0.0}}) { // of what people earned
        double sum = 0;
        for (const QByteArray& line : content(plan + day + ".txt").trimmed().split('\n')) sum += line.split('\t').value(15).toDouble();
        EXPECT_EQ(sum, taken) << plan;
        // Needed beside the sum: a missing file also adds up to 0, which is what ESC should give.
        EXPECT_TRUE(files().contains(plan + day + ".txt"));
    }

    Configure(Key::MECDeductionCodes, "");
    session.answers.expect("Unable to open the output file"); // and no word of success
    session.answers.expect("No employees were paid within the given date range.");
    // The first Save aims at a folder that doesn't exist; the second, from on(), has a good one
    // but a month of 2001 in place of the dates on() had set.
    on("ESSENTSC", [&](TBForm& form) {
        type(form, "T");
        set(form, "pdedtFolder", folder.filePath("nowhere"));
        Click(form, "Save");
        set(form, "pdedtFolder", folder.path());
        form.findChild<TDateRange*>()->SetRange(QDate(2001, 1, 1), QDate(2001, 1, 31));
    });
}

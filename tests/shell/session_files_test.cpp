/*
 * Checks what a login leaves on a workstation and reads back from it: files written from the
 * database, kept code tables, roaming settings, recent orders and the choice of a login group. A
 * test prepares files or rows, runs the code and compares the result through contents() or
 * TIniFile, often byte for byte. The application path is shared by the whole program, so the tests
 * that point it at a temporary folder set it back to empty. The gauge tests compare scales,
 * painted texts and counted pixels.
 */
#include "controls/painted.h"
#include "core/ini_file.h"
#include "core/local_settings.h"
#include "core/secrets.h"
#include "core/system_facts.h"
#include "database/configuration.h"
#include "screens/records/recent_orders.h"
#include "shell/figures/gauges.h"
#include "shell/login/group_login.h"
#include "shell/login/roaming.h"
#include "shell/login/synchronize.h"
#include "support/files.h"
#include "support/session.h"
#include "support/windows.h"

#include <QFile>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>

// The word "missing" keeps a file that isn't there apart from one that is empty, so one comparison
// can expect either.
static QByteArray contents(const QString& fileName) {
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray("missing");
}

TEST(Synchronisation, WritesCodeTablesTreesAndTemplates) {
    Session session;
    const QString folder = GetReadWritePathConfigUserDSN(db1);
    db1.Execute("DELETE FROM SkillToChart DELETE FROM IO_Skill");
    db1.Execute("INSERT INTO IO_Skill (Code, Description, IsDefault) VALUES ('12', 'Welding', 1), ('1', 'Metal', 0), "
                "('120101', 'Pipes', 0)");
    // The length 3 is given because the bytes hold a zero, at which a plain C string would end.
    // The name climbs two folders up, yet the file is expected in the user's own folder.
    db1.ExecuteWith("INSERT INTO QORSysWorkstationFiles (OSFileName, BinaryImage) VALUES (?, ?)",
                    {QString("INVOICING TEMPLATE:../../Invoice A.txt"), {QByteArray("a\0b", 3), true}});
    const QTemporaryDir program; // whose own files come along
    SetApplicationPath(program.path());
    for (const char* file : {"batch.ini", "label.dat", "other.dat"}) writeFile(program.filePath(file), "new");
    SynchronizeWorkstation(db1, [](const QString&, int) {});
    EXPECT_EQ(contents(folder + "batch.ini"), "new");
    // The first run has copied batch.ini. Its text is changed so that the second run shows whether
    // it is written over; it must stay "old", while other.dat is not copied at all.
    writeFile(folder + "batch.ini", "old");
    SynchronizeWorkstation(db1, [](const QString&, int) {});
    EXPECT_EQ(contents(folder + "batch.ini") + contents(folder + "label.dat") + contents(folder + "other.dat"), "oldnewmissing");
    SetApplicationPath({});
    // The depth goes with the length of a code: one, two and six characters stand at zero, one and
    // three tabs, and 311 below at two. So 120101 keeps its three tabs though there is no 120.
    EXPECT_EQ(contents(folder + "SKILLS.INI"), "1 - Metal\n\t12 - Welding\n\t\t\t120101 - Pipes\n");
    EXPECT_TRUE(
        contents(folder + "DOTCODE.INI").contains("\n3 - Service occupations\n\t31 - Food and beverage preparation and service\n\t\t311 "))
        << "without 30, which has none";
    EXPECT_TRUE(contents(folder + "DOTCODE3.INI").contains("[313]\n313361014=Cook\n"));
    EXPECT_EQ(contents(folder + "Invoice A.txt"), QByteArray("a\0b", 3)) << "whatever folder its name asks for";
    EXPECT_EQ(IOS("io_skill").defaultCode, "12");

    writeFile(folder + "IOCODES.INI", "\0\0damaged");
    const auto read = [] {
        GetIOTables(db1, [](const QString&, int) {});
        return IOS("IO_Skill").codes.size();
    };
    EXPECT_EQ(read(), 3u);
    // Together with a new WorkstationFilesUpdated this deletion is noticed, and the count falls
    // from 3 to 2. The next deletion comes without a new value, so the count stays at 2 although
    // one row is left.
    db1.Execute("DELETE FROM IO_Skill WHERE Code = '1'");
    Configure(Key::WorkstationFilesUpdated, "01/02/2027 9:00AM");
    EXPECT_EQ(read(), 2u);
    db1.Execute("DELETE FROM IO_Skill WHERE Code = '12'");
    EXPECT_EQ(read(), 2u) << "once is enough";
    User.DataBaseVersion = "27-S9";
    EXPECT_EQ(read(), 1u) << "of an older database";
}

TEST(Roaming, CarriesTheUsersSettingsAndNeverEmptiesThem) {
    Session session;
    const QString work = WorkIniFile(), links = GetReadWritePathUser() + "elinks.ini";
    // The apostrophe would end an SQL literal too early, and the blank line and the indent would
    // be lost if the file were taken apart and put together again.
    const QByteArray settings = "[Login]\nDSN=it's here\n\n  indented\n", orders = "[ORDERS]\nmyord0=0\n";
    QDir().mkpath(GetReadWritePathUser());
    writeFile(work, settings);
    writeFile(links, orders);
    // Storing before the first fetch must do nothing, or a workstation without the user's settings
    // would replace them with its own.
    StoreRoamingSettings();
    EXPECT_TRUE(db1.Query("EXECUTE READ_OWN_SETTINGS").isEmpty()) << "nothing was fetched before";
    FetchRoamingSettings();
    EXPECT_EQ(contents(work), settings) << "the database holds none yet";

    StoreRoamingSettings();
    // One file is changed and the other removed. The fetch must bring back both earlier texts, so
    // the store in between has changed nothing, not even for the file that is still there.
    writeFile(work, "other");
    QFile::remove(links);
    StoreRoamingSettings();
    FetchRoamingSettings();
    EXPECT_EQ(contents(work), settings) << "a missing file stores nothing";
    EXPECT_EQ(contents(links), orders);

    TIniFile(work).WriteString("Mail ANN", "Password", SealSecret("pass=word"));
    StoreRoamingSettings();
    QFile::remove(GetReadWritePathUser() + "secret.key"); // another workstation has its own
    FetchRoamingSettings();
    EXPECT_EQ(OpenSecret(TIniFile(work).ReadString("Mail ANN", "Password")), "pass=word");
    EXPECT_EQ(contents(links), orders) << "once, however often it was stored";
}

TEST(RecentOrders, KeepFiveWithTheLastOneFirst) {
    Session session;
    // The last order, c, differs from C in case alone and replaces it: the list goes from F E D C
    // B to c F E D B.
    for (const char* order : {"A", "B", "C", "D", "E", "F", "c"}) NewOrd(order, QString("Order, \"big\" ") + order);
    const TIniFile links(GetReadWritePathUser() + "elinks.ini");
    QString ids;
    for (const QString& line : links.ReadSectionValues("ORDERS")) ids += line.chopped(1).right(1);
    EXPECT_EQ(ids, "cFEDB");
    EXPECT_EQ(links.ReadString("ORDERS", "myord4"), "0,\"Order, \"big\" B\",\"B\"");
}

TEST(GroupLogin, OffersTheGroupsThatThisProgramKnows) {
    QTemporaryDir program;
    SetApplicationPath(program.path());
    writeFile(program.filePath("LoginGroups.ini"), "[Groups]\nCalvane Sales=SALES01:Calvane:Recruiter\nCalvane Pay=PAY01:Calvane:Clerk\n");
    EXPECT_EQ(ChooseLoginGroup({"wheel", "CALVANE sales", "not Calvane"}), "SALES01:Calvane:Recruiter") << "the only one";
    StoreLocalConfig(Local::LastDataSource, "PAY01 : Calvane : Clerk");
    // The last data source counts if the last user is the one at this computer. For another user
    // the dialog begins with Calvane Sales.
    for (const auto& [user, expected] : {std::pair{NetworkUserName(), "PAY01:Calvane:Clerk"}, {"another", "SALES01:Calvane:Recruiter"}}) {
        StoreLocalConfig(Local::LastUser, user);
        // Set up before the call, which doesn't return while its dialog is open. It presses OK
        // without choosing, so the result is what was selected already.
        const InNextDialog choose([](QDialog& dialog) {
            EXPECT_EQ(dialog.windowTitle(), "Select Login Group");
            auto& groups = *dialog.findChild<QListWidget*>();
            EXPECT_EQ(groups.count(), 2);
            const auto buttons = dialog.findChildren<QPushButton*>();
            (*std::ranges::find(buttons, QString("&OK"), &QPushButton::text))->click();
        });
        EXPECT_EQ(ChooseLoginGroup({"Calvane Sales", "wheel", "Calvane Pay"}), expected) << "where he was last";
    }
    const InNextDialog none([](QDialog& dialog) {
        const auto buttons = dialog.findChildren<QPushButton*>();
        EXPECT_FALSE(buttons[0]->isEnabled());
        EXPECT_TRUE(dialog.findChild<QLabel*>()->text().startsWith("You are a member of no group"));
        (*std::ranges::find(buttons, QString("&Cancel"), &QPushButton::text))->click();
    });
    EXPECT_EQ(ChooseLoginGroup({"wheel"}), "");
    SetApplicationPath({});
}

TEST(Gauges, StretchToTheValue) {
    // In these cases the line ends at the greater of value and high, or at 1 for an empty figure,
    // with steps of a tenth. The dial rounds up: 1234.56 ends at 1235 with steps of 123.5. Its
    // decimals fall from 2 to 0 as the end grows.
    struct {
        Figure figure;
        double line, step, circle, circleStep;
        int decimals;
    } cases[] = {
        {{.value = 150, .high = 100, .average = 40}, 150, 15, 150, 15, 1},
        {{}, 1, 0.1, 2, 1, 2},
        {{.value = 1, .high = 1234.56}, 1234.56, 123.456, 1235, 123.5, 0},
        {{.value = 100}, 100, 10, 100, 10, 1},
        {{.value = 1000}, 1000, 100, 1000, 100, 0},
    };
    for (const auto& [figure, line, step, circle, circleStep, decimals] : cases) {
        EXPECT_EQ(LineScale(figure).end, line);
        EXPECT_DOUBLE_EQ(LineScale(figure).step, step);
        EXPECT_EQ(CircleScale(figure).end, circle);
        EXPECT_DOUBLE_EQ(CircleScale(figure).step, circleStep);
        EXPECT_EQ(CircleScale(figure).decimals, decimals) << line;
    }
}

TEST(Gauges, TellTheirFigures) {
    TLineGauge column;
    TCircleGauge dial;
    QStringList texts;
    for (const double value : {7.0, 12.25})
        for (TFigureGauge* gauge : std::initializer_list<TFigureGauge*>{&column, &dial}) {
            gauge->resize(gauge->sizeHint());
            gauge->SetFigure({.caption = "Hires", .value = value, .high = 10, .average = 8});
            for (const QString& line : Painted(*gauge).text().split(u'\n'))
                if (line.contains(": ")) texts += line.section(": ", 1);
        }
    EXPECT_EQ(texts.join(u'|'), "7|Hires|7|of 10|Hires|12.25|Hires|12.25|of 12|Hires");
}

// The column is red as long as the figure is below the average, and the dial as far as that.
TEST(Gauges, AreRedBelowTheAverage) {
    const auto red = [](TFigureGauge& gauge, const Figure& figure) { // of what is red or green, in tenths
        gauge.resize(gauge.sizeHint());
        gauge.SetFigure(figure);
        const QImage picture = gauge.grab().toImage();
        double reds = 0, greens = 0;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x) {
                const QColor colour = picture.pixelColor(x, y);
                // A comparison adds 0 or 1, so this counts pixels. The margin of 40 leaves out
                // greys and faint edges.
                reds += colour.red() > colour.green() + 40;
                greens += colour.green() > colour.red() + 40;
            }
        return qRound(10 * reds / (reds + greens));
    };
    TLineGauge column;
    TCircleGauge dial;
    // With a high of 10 and an average of 8, eight tenths of the dial are red whatever the value.
    // The column is all red at 7 and not at all at 8, since equal isn't below. An average of 12
    // lies past the scale and reddens the whole dial.
    for (const auto& [value, average, columnRed, dialRed] :
         {std::tuple{7, 8, 10, 8}, {9, 8, 0, 8}, {8, 8, 0, 8}, {7, 0, 0, 0}, {7, 12, 10, 10}}) {
        const Figure figure{.value = double(value), .high = 10, .average = double(average)};
        EXPECT_EQ(red(column, figure), columnRed) << value << " of " << average;
        EXPECT_EQ(red(dial, figure), dialRed) << value << " of " << average;
    }
}

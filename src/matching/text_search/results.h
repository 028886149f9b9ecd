/*
 * Declares the result window of a text search, which is at once a form and a source of people for
 * other work. It holds the criteria, the grid of hits and the view of the current text. The small
 * accessors read the grid's current row each time they are called, so their answers change as soon
 * as the user moves to another row.
 */
#pragma once

#include "controls/grid/grid.h"
#include "matching/outside_resume.h"
#include "matching/people_window.h"
#include "matching/text_search/search.h"
#include "platform/rich_text/page_edit.h"
#include "screens/forms/scroll_form.h"

#include <QLabel>
#include <QSplitter>
#include <QTabBar>
#include <QTimer>

// What a search has found, each text with the words marked; and what a recruiter does with the people.
class TfrmZentraSearchResults : public TBaseScrollForm, public PeopleWindow {
public:
    // The criteria are read while the window is being built, because FormCreate already chooses
    // the grid's procedure and the first tab's caption by them.
    explicit TfrmZentraSearchResults(const QString& search) : TBaseScrollForm("ZS02"), search_(GetZentraSearchCriteria(search)) {}
    QString Key() const override { return search_.key; }

    bool Shows(const SeedMatch& people) const override { return people.search == search_.key; }
    QStringList People(bool marked) const override; // each once
    void Refresh();

private:
    QTabBar& MainPager = widget("MainPager", new QTabBar);
    QSplitter& Splitter1 = widget("Splitter1", new QSplitter);
    // Made without a parent, like the text view below; FormCreate puts both into Splitter1, which
    // from then on owns them.
    TQORGridSQL& viewGridSQL = *new TQORGridSQL;
    PageEdit& pdeResumeBIORTF = *new PageEdit;
    QLabel& lblCount = widget("lblCount", new QLabel);
    QTimer& reading_ = *new QTimer(this); // the list moves on at once, the text follows

    TextSearch search_;
    OutsideResume outside_;

    void FormCreate() override;
    void FormShow() override;
    bool FormCloseQuery() override;
    bool FormKeyDown(QKeyEvent& key) override;
    void makeMenu();

    struct Owner {
        TQORContext kind = TQORContext::Employee;
        QString key;
    };
    Owner owner() const; // the record that the current hit is about
    // Empty for a row without an employee, so People has to drop empty values.
    QString employee() const { return cell("Employee ID"); }
    QString cell(const char* column) const { return viewGridSQL.CellText(column); }
    // Decides how the hit is read and whose record it is: an entry is looked up by its History ID,
    // other hits by the employee.
    bool isEntry() const { return cell("Object Type") == "COM"; }
    bool isBiography() const { return cell("Object Type") == "BIO"; }

    void showText();
    void showCount();
    void showDetails(bool details);
    void enableCommands();
    void go(int step);

    void remove(QList<int> rows);
    void removeRange(int first, int last);
    void mark(const char* address, bool marked); // all who have one

    void write(bool mail, bool marked);
    void edit();
    void chooseColour();
    void keep(bool asNew);

    void fillRowMenu(QMenu& menu);
    void addRecordActions(QMenu& menu);
    bool doRecordAction(const QKeySequence& keys);
    void addListActions(QMenu& menu);
    void addPeopleActions(QMenu& menu);
    void addSearchActions(QMenu& menu);
};

/*
 * Declares the window in which candidates are listed, checked and offered an order. The grid and
 * match_ are at its centre: the helpers for the list, follow-up, resumes and columns are all built
 * on them. Through the CandidateWindow interface other code can reach the people, the notes and
 * the offer without knowing this class. Much of the state is valid only from one refresh to the
 * next, so code that changes records should end in a refresh.
 */
#pragma once

#include "controls/grid/grid.h"
#include "controls/widgets/hover_label.h"
#include "matching/calling/call_service.h"
#include "matching/candidate_check.h"
#include "matching/candidate_list.h"
#include "matching/chosen_columns.h"
#include "matching/follow_up.h"
#include "matching/people_window.h"
#include "matching/resumes.h"
#include "screens/forms/scroll_form.h"

#include <QHash>
#include <QPlainTextEdit>
#include <QSplitter>
#include <QTimer>

// The candidates of a match, and all that a recruiter does with them.
class TfrmZentraMatchOrder : public TBaseScrollForm, public CandidateWindow {
public:
    explicit TfrmZentraMatchOrder(const Match& match) : TBaseScrollForm("ZM01"), match_(match) {}
    // Stays the same as long as the window lives: refresh reads the match again under this very
    // key.
    QString Key() const override { return match_.key; }

    bool Shows(const SeedMatch& people) const override { return people.match == match_.key; }
    QStringList People(bool marked) const override { return followUp_.People(marked); }
    TQORGridSQL& Candidates() const override { return viewGridSQL; }
    // Judges the current row by the rules of the last refresh.
    bool MayBeOffered() const override { return CandidateCheck(viewGridSQL, rules_).IsGood(); }
    QString Notes() const override { return Memo1.toPlainText(); }
    void Offer() override { offer(true); }
    void SetCriteria(bool atOnce = false);

private:
    QWidget& pnlExport = widget("pnlExport", new QWidget);
    QSplitter& Splitter1 = widget("Splitter1", new QSplitter(Qt::Vertical));
    // Has no parent yet; the splitter becomes its owner in placeLists.
    TQORGridSQL& viewGridSQL = *new TQORGridSQL;
    // This and the agenda get the window as parent at once, because only one of them is placed in
    // the layout and the other must still be deleted with the window.
    QPlainTextEdit& Memo1 = *new QPlainTextEdit(this);
    TQORGridSQL& viewGridSQLAgenda = *new TQORGridSQL(this);
    QLabel &name_ = *new QLabel, &line_ = *new QLabel, &exported_ = *new QLabel;
    TQORHoverLabel &results_ = *new TQORHoverLabel("Update Call Results"), &details_ = *new TQORHoverLabel("Broadcast Details");
    QTimer& news_ = *new QTimer(this);

    QHash<QAction*, bool> enabledBefore_; // a résumé was opened outside

    CallVendor service_ = CallVendor::None; // that the people were sent to last
    // Both are empty until showExport has read the call status: the first is needed to ask for
    // results, the second to show the broadcast.
    QString broadcast_, export_;

    Match match_;      // as it was when the list was filled
    OfferRules rules_; // worked out with each refresh
    // Members are initialized in the order they are declared, so this and the three below must
    // stay after viewGridSQL and match_, which they use.
    CandidateList list_{viewGridSQL, match_.key, [this] { refresh(); }};
    FollowUp followUp_{viewGridSQL, match_};
    CandidateResumes resumes_{viewGridSQL, match_};
    ChosenColumns columns_{viewGridSQL, match_};

    bool hasOrder() const { return !match_.order.isEmpty(); }
    // True for a temp order without single days: only then is the Assign column shown. A career
    // order, an order with days, or no order at all gives false.
    bool offersMany() const { return hasOrder() && !match_.isCareerOrder && !match_.hasDays; }

    void FormCreate() override;
    void FormShow() override;
    bool FormCloseQuery() override;
    void bExitClick() override;
    bool FormKeyDown(QKeyEvent& key) override;

    void placeExport();
    void placeLists();
    void connectList();
    void showAgenda(); // of a career order
    void listenForNews();
    void makeMenu();
    void fillOptions(QMenu& menu);
    void fillRowMenu(QMenu& menu);
    void addRange(QMenu& menu);
    void addColumns(QMenu& menu);
    void addMarks(QMenu& menu);

    void refresh();
    void fitColumns();
    void showExport();
    void exportThem();
    void showCandidate();
    void describeCandidate();
    void lookAt(const QModelIndex& cell);
    void enableCommands();
    void lockCommands();

    void offer(bool fromQuickView = false);
    bool offerTo(bool isOneOfMany, bool fromQuickView = false); // true: he has answered
    void offerToMarked();
    void completeItem();
};

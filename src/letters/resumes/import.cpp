/*
 * Leads a resume document through four steps to a new employee: choosing the source, a preview,
 * correcting what was read, and the outcome. The document is converted to rich text and parsed
 * into edit fields and ticked lists; saving reads those controls, not the parser's result, so the
 * user's corrections are what gets stored. Each change of step goes through show, which decides on
 * the visible pages. FResumeAsRtf is the shared sign of an unfinished import: while it is empty
 * there is nothing to lose, and the next document is read from scratch.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/house_style.h"
#include "core/errors.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text_parts.h"
#include "database/logs.h"
#include "database/stored_procedure.h"
#include "letters/resumes/import_source.h"
#include "letters/resumes/office_words.h"
#include "letters/resumes/parser/parser.h"
#include "platform/desktop.h"
#include "platform/office/office.h"
#include "platform/rich_text/page_edit.h"
#include "platform/rich_text/rich_text.h"
#include "screens/dialogs/code_trees.h"
#include "screens/forms/dialog_form.h"
#include "screens/history/resume.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/wait_cursor.h"

#include <QDateTime>
#include <QElapsedTimer>
#include <QFile>
#include <QFileInfo>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScreen>
#include <QTabWidget>
#include <QTreeWidget>
#include <QUuid>
#include <QVBoxLayout>

namespace {

// An empty date stays empty, which valueOf then turns into NULL, and a bare year such as 2004
// comes out as 2004.
QString monthYear(const QString& yearMonth) { return yearMonth.mid(5, 2) + yearMonth.left(4); } // 2004-05: 052004

// Empty text is stored as NULL, not as an empty string.
TQORDatabase::Value valueOf(const QString& text) { return text.isEmpty() ? TQORDatabase::Value(nullptr) : TQORDatabase::Value(text); }

// From a document to a new employee: the document and what all imported ones get, how it reads, what was found in it,
// and what came of it.
class TSingleResumeImportForm : public TBaseOKCancelForm {
public:
    TSingleResumeImportForm() : TBaseOKCancelForm("EM35") { addSaveItem("Reset"); }

private:
    // The initialisers run in the order of declaration and each adds something to the form, so
    // moving a member here changes the order in which pages and fields are made.
    QWidget& FirstPage = page("Select Source and Defaults");
    ImportSource source{*this};
    QPushButton& FirstPageNext = button("FirstPageNext", "&Next", [this] { FirstPageNextClick(); });

    QWidget& RtfPreview = page("Document Conversion Preview");
    PageEdit& RtfPreviewContainer = widget("RtfPreviewContainer", new PageEdit);
    QPushButton& RtfPreviewOpen = button("RtfPreviewOpen", "&Open Original Document ...", [this] { openOriginal(); });
    QPushButton& RtfPreviewBack = button("RtfPreviewBack", "&Back", [this] { show(1); });
    QPushButton& RtfPreviewNext = button("RtfPreviewNext", "&Next", [this] { show(3); });

    QWidget& General = page("General");
    QLabel& doubts = widget("lblDoubts", new QLabel);
    TQORxEdit& pdedtProofFirst = field<TQORxEdit>("pdedtProofFirst", "First Name").length(20).required();
    TQORxEdit& pdedtProofLast = field<TQORxEdit>("pdedtProofLast", "Last Name").length(25).required();
    TQORxEdit& pdedtProofAddr1 = field<TQORxEdit>("pdedtProofAddr1", "Address 1").length(30);
    TQORxEdit& pdedtProofAddr2 = field<TQORxEdit>("pdedtProofAddr2", "Address 2").length(20);
    TQORxEdit& pdedtProofCity = field<TQORxEdit>("pdedtProofCity", "City").length(50);
    TQORCombo& pdedtProofState = field<TQORCombo>("pdedtProofState", "State/Province").codes("CODEGEOSTATE");
    TQORxEdit& ParsePostalCode = field<TQORxEdit>("ParsePostalCode", "Postal Code").length(6);
    TQORxPhone& pdedtProofPhone = field<TQORxPhone>("pdedtProofPhone", "Phone");
    TQORCheckbox& pdckCell = field<TQORCheckbox>("pdckCell", "Is a Cell Phone");
    TQORLinkEdit& EmailAddress = field<TQORLinkEdit>("EmailAddress", "Email Address").mail().wide();

    QWidget& SkillsPage = page("Skills");
    QTreeWidget& skills = list("ParseSkillsView", {"Found", "Skill"});
    QPushButton& pbLookupCalvaneSkills = button("pbLookupCalvaneSkills", "Look Up Skill ...", [this] { lookUpSkill(); });

    QWidget& HistoryPage = page("Education and Employment");
    QTreeWidget& schools = list("ParseSchoolsView", {"School / Institution", "Degree Date", "Major Area"});
    QTreeWidget& employers = list("ParsePastEmployersView", {"Previous Employer", "Title", "Start", "End", "Description"});

    QWidget& Results = page("Completed");
    QGroupBox& statusGroup = group(" Status ");
    QLabel& subtitle = widget("lblStatus", new QLabel);
    QLabel& detail = widget("lblDetail", new QLabel);
    QGroupBox& employeeGroup = group(" Employee Information ");
    QLabel& employeeInformation = widget("lblEmployee", new QLabel);
    QPushButton& ResultsReset = button("ResultsReset", "&Reset", [this] { ResetUI(); });
    // Enabled only when ShowOutcome got employee information back for the new record.
    QPushButton& ResultsEmployee = button("ResultsEmployee", "Open &Employee Master", [this] {
        OpenScreen({.screen = "EM01", .record = FNewEmployeeID});
        close();
    });
    QPushButton& ResultsClose = button("ResultsClose", "&Close", [this] { close(); });

    QWidget* original_ = new QWidget; // the text, beside what was read from it, and the buttons of all these pages
    QPlainTextEdit* text_ = new QPlainTextEdit;
    QPushButton* ParseSave = nullptr;
    QString FsTargetFile, FSessionGUID, FNewEmployeeID;
    QByteArray FResumeAsRtf;
    QDateTime written_; // when the document was, as it was read
    qint64 FiCycleTime = 0;
    bool chosen_ = false; // the user has ticked, unticked or looked up something

    // Both are kept in the first column of a skill's row. Code is empty as long as no skill is
    // known for the word. A Rating of 100 closes the look-up; a choice by hand sets 80. Both are
    // stored with the skill.
    static constexpr int Rating = Qt::UserRole, Code = Qt::UserRole + 1;

    QTreeWidget& list(const char* name, const QStringList& heads) {
        auto& made = widget(name, new QTreeWidget);
        made.setHeaderLabels(heads);
        made.setRootIsDecorated(false);
        made.setMinimumHeight(170);
        return made;
    }

    // --- The steps

    void FormCreate() override {
        text_->setObjectName("ParseText");
        text_->setReadOnly(true);
        text_->setProperty("reading", true);
        auto* buttons = new QGridLayout; // a narrow one, for the fields beside it
        // The button in row 0 spans both columns; those in row 1 take one each.
        const auto add = [&](const char* name, const char* caption, int row, int column, std::function<void()> work) {
            auto* button = new QPushButton(caption);
            button->setObjectName(name);
            // In a dialog Qt makes push buttons auto-default, and Enter in a field could then
            // press one of these.
            button->setAutoDefault(false);
            connect(button, &QPushButton::clicked, this, handler(std::move(work)));
            buttons->addWidget(button, row, column, 1, row ? 1 : 2);
            return button;
        };
        add("ParseOpen", "&Open Original Document ...", 0, 0, [this] { openOriginal(); });
        add("ParseBack", "&Back", 1, 0, [this] { show(2); });
        ParseSave = add("ParseSave", "&Save", 1, 1, [this] { ParseSaveClick(); });
        ParseSave->setEnabled(MaySave());
        auto* both = new QVBoxLayout(original_);
        both->addWidget(text_);
        both->addLayout(buttons);
        original_->setMinimumWidth(260);
        placeBeside(*original_);
        RtfPreviewContainer.setReadOnly(true);
        RtfPreviewContainer.setMinimumWidth(600);
        detail.setWordWrap(true);
        // The item is null when the list is cleared, and the button goes off then as well.
        connect(&skills, &QTreeWidget::currentItemChanged, this,
                [this](QTreeWidgetItem* item) { pbLookupCalvaneSkills.setEnabled(item && item->data(0, Rating).toInt() < 100); });
        // itemChanged also fires for changes made by code. That is why lookUpSkill needs no line
        // of its own to set chosen_, and why preview has to reset chosen_ after it has filled the
        // lists.
        for (QTreeWidget* each : {&skills, &schools, &employers})
            connect(each, &QTreeWidget::itemChanged, this, [this] {
                chosen_ = true;
                countChosen();
            });
        setHouseMark(&doubts, "warning", true);
        doubts.setWordWrap(true);
        connect(&skills, &QTreeWidget::itemDoubleClicked, this, handler([this] { lookUpSkill(); }));
        ResetUI();
    }

    void FormShow() override { show(1); }

    // After a finished import ShowOutcome has emptied FResumeAsRtf, so leaving the last page
    // raises no question. Ticks are tracked in chosen_, next to the field changes that ChangesMade
    // reports.
    bool MayLeave() {
        return FResumeAsRtf.isEmpty() || !(ChangesMade() || chosen_) ||
               confirm("This résumé has not been saved.\r\rGive up what you have changed?");
    }
    bool FormCloseQuery() override { return isHidden() || MayLeave(); }
    // The form's save command is "Reset" here; the employee is stored by ParseSaveClick instead.
    void bSaveClick() override {
        if (MayLeave()) ResetUI();
    }

    // Takes a step from 1 to 4; step 3 has three pages. The wanted pages are shown and the first
    // of them opened before the others are hidden, so there is always a visible page and hiding
    // never has to move the user to another tab.
    void show(int step) {
        const std::pair<QWidget*, int> pages[] = {{&FirstPage, 1},  {&RtfPreview, 2},  {&General, 3},
                                                  {&SkillsPage, 3}, {&HistoryPage, 3}, {&Results, 4}};
        static constexpr const char* first[] = {"Select Source and Defaults", "Document Conversion Preview", "General", "Completed"};
        for (const auto& [each, its] : pages)
            if (its == step) showPage(*each, true);
        openPage(first[step - 1]);
        for (const auto& [each, its] : pages)
            if (its != step) showPage(*each, false);
        original_->setVisible(step == 3);
        if (step == 3)
            for (QTreeWidget* each : {&skills, &schools, &employers}) {
                // The last column is left as it is: of three columns, 0 and 1 are fitted to their
                // contents.
                for (int column = 0; column + 1 < each->columnCount(); ++column) each->resizeColumnToContents(column);
                each->setColumnWidth(0, each->columnWidth(0) + 24); // the box before the words
            }
        setWindowTitle(QString("Résumé Import [Step %1 of 4]").arg(step));
        if (step == 2) (RtfPreviewNext.isEnabled() ? RtfPreviewNext : RtfPreviewBack).setFocus(); // what comes next
        if (step == 3) pdedtProofFirst.FocusEdit();
        if (step == 4) (ResultsEmployee.isEnabled() ? ResultsEmployee : ResultsClose).setFocus();
    }

    void resizeEvent(QResizeEvent* event) override { // the text makes it wider; it stays on the screen
        TBaseOKCancelForm::resizeEvent(event);
        // Moves left by as much as sticks out on the right, but not past 0: with a right edge of
        // 1980 on a screen that ends at 1919, beyond is 61, and a window at x = 40 goes to 0, not
        // to -21.
        const int beyond = frameGeometry().right() - screen()->availableGeometry().right();
        if (original_->isVisible() && beyond > 0) move(qMax(0, x() - beyond), y());
    }

    void ResetUI() {
        // FsTargetFile and written_ keep their values, but the emptied FResumeAsRtf alone makes
        // FirstPageNextClick read the same file again.
        FSessionGUID = QUuid::createUuid().toString().toUpper();
        FNewEmployeeID.clear();
        FResumeAsRtf.clear();
        ResultsEmployee.setEnabled(false);
        source.Begin();
        show(1);
    }

    // --- The document

    void FirstPageNextClick() {
        if (!source.IsComplete()) return;
        source.Remember();
        // The time is taken before reading. If the file is changed meanwhile, the remembered time
        // no longer matches and the next click reads it anew.
        const QDateTime written = QFileInfo(source.Document()).lastModified();
        // The same unchanged document isn't parsed a second time, because preview would overwrite
        // the corrections.
        if (!FResumeAsRtf.isEmpty() && FsTargetFile == source.Document() && written_ == written) return show(2); // with what he corrected
        FResumeAsRtf.clear();
        FsTargetFile = source.Document();
        written_ = {}; // until all of it is read
        if (!QFile::exists(FsTargetFile)) return showError("The file \"" + FsTargetFile + "\" no longer exists.");
        Conversion read;
        {
            // The inner block ends the wait cursor before the page changes and before an error
            // message appears.
            const WaitCursor wait;
            FirstPageNext.setEnabled(false);
            read = readRichTextFile(FsTargetFile);
            FirstPageNext.setEnabled(true);
            // Content without words is treated like no document: FResumeAsRtf stays empty, Next is
            // disabled, and the placeholder explains why if the reading itself succeeded.
            FResumeAsRtf = HoldsWords(read.content) ? read.content : QByteArray();
            RtfPreviewContainer.setContent(FResumeAsRtf);
            RtfPreviewContainer.fitTables();
            RtfPreviewContainer.setPlaceholderText(read ? "This document holds no words. It may be a scan." : "");
            // Runs for an empty text too, so that fields and lists don't keep what an earlier
            // document left in them.
            preview();
        }
        written_ = written;
        RtfPreviewNext.setEnabled(!FResumeAsRtf.isEmpty());
        show(2);
        // Comes last, so the message appears over the preview page and not over the first one.
        if (!read) showError(read.error);
    }

    void openOriginal() {
        if (!openFile(FsTargetFile)) showError("The file \"" + FsTargetFile + "\" no longer exists.");
    }

    // --- What was read from it

    void preview() {
        QElapsedTimer time;
        time.start();
        const ReadResumeText found = ParseResume(FResumeAsRtf, OfficeResumeWords());
        // Whole seconds of parsing alone, without conversion or storing: 2700 ms count as 2, and
        // anything under a second as 0.
        FiCycleTime = time.elapsed() / 1000;

        const ReadPerson& person = found.person;
        // The cuts repeat the lengths given to the fields above; change both together.
        const std::pair<TQORxEdit*, QString> fields[] = {
            {&pdedtProofFirst, person.firstName.left(20)}, {&pdedtProofLast, person.lastName.left(25)},
            {&pdedtProofAddr1, person.street.left(30)},    {&pdedtProofAddr2, person.unit.left(20)},
            {&pdedtProofCity, person.town.left(50)},       {&ParsePostalCode, person.postalCode.left(6)}};
        for (const auto& [field, value] : fields) field->SetEditText(value);
        pdedtProofState.Load(person.state); // the office may not have it yet
        pdedtProofPhone.SetEditText(person.telephone);
        pdckCell.SetChecked(person.isCell);
        EmailAddress.SetEditText(person.email.left(75));
        showDoubts(person);
        text_->setPlainText(plainText(FResumeAsRtf));

        schools.clear();
        // Only what the parser is sure of starts out ticked. The rest is listed but isn't stored
        // unless the user ticks it.
        for (const ReadSchool& school : found.schools) add(schools, {named(school.name), school.date, school.field.left(50)}, school.sure);
        employers.clear();
        for (const ReadJob& job : found.jobs) {
            QString duties = job.description; // in one line, so that the jobs stand below one another
            auto* item =
                add(employers, {named(job.employer), job.title.left(50), job.start, job.end, duties.replace('\n', "; ")}, job.sure);
            // More than a hint: store takes the description from this tooltip, because the visible
            // cell has lost its line breaks ("a\nb" shows as "a; b").
            item->setToolTip(4, job.description);
        }
        previewSkills(found.skills);
        countChosen();
        ClearChanges(); // from here on they are the user's own
        chosen_ = false;
    }

    void showDoubts(const ReadPerson& person) {
        QStringList parts;
        // Sets the mark on the sure fields as well, with false, so that doubts about an earlier
        // document disappear.
        const auto doubt = [&](const char* what, bool isSure, std::initializer_list<TQORPanel*> fields) {
            if (!isSure) parts.append(what);
            for (TQORPanel* field : fields)
                for (QWidget* edit : field->findChildren<QWidget*>()) setHouseMark(edit, "doubtful", !isSure);
        };
        doubt("the name", person.sureName, {&pdedtProofFirst, &pdedtProofLast});
        doubt("the address", person.sureAddress, {&pdedtProofAddr1, &pdedtProofAddr2, &pdedtProofCity, &pdedtProofState, &ParsePostalCode});
        doubt("the telephone", person.sureTelephone, {&pdedtProofPhone});
        // The parser gives no certainty for the email address, so only a missing one is in doubt.
        doubt("the email address", !person.email.isEmpty(), {&EmailAddress});
        // The last part is split off for the "and": three doubts read "the name, the address and
        // the telephone", a single one stands alone. With none, last is empty and the label is
        // hidden.
        const QString last = parts.isEmpty() ? QString() : parts.takeLast();
        doubts.setText("Please check " + (parts.isEmpty() ? last : parts.join(", ") + " and " + last) +
                       ". The résumé isn't clear about it, or doesn't say.");
        doubts.setVisible(!last.isEmpty());
    }

    // What was found but not ticked is lost when nobody looks: the tab says so.
    void countChosen() {
        QStringList counts;
        for (const auto& [list, what] : {std::pair{&schools, "schools"}, {&employers, "employers"}}) {
            int chosen = 0;
            eachChosen(*list, [&](const QTreeWidgetItem&) { ++chosen; });
            // A list that is fully ticked or empty isn't mentioned. One of three schools and all
            // employers ticked give "Education and Employment (1 of 3 schools)".
            if (chosen < list->topLevelItemCount())
                counts.append(QString("%1 of %2 %3").arg(chosen).arg(list->topLevelItemCount()).arg(what));
        }
        // Found by its object name and used at once, so the tab widget must keep the name "pages".
        auto* tabs = findChild<QTabWidget*>("pages");
        const QString caption = "Education and Employment";
        tabs->setTabText(tabs->indexOf(&HistoryPage), counts.isEmpty() ? caption : caption + " (" + counts.join(", ") + ')');
    }

    // School and employer names are cut to 50 characters, and a missing one still gets a readable
    // row.
    static QString named(const QString& name) { return name.isEmpty() ? QString("Unknown") : name.left(50); }

    static QTreeWidgetItem* add(QTreeWidget& list, const QStringList& texts, bool isChosen) {
        // Constructing the item with the list as parent appends it and gives the list its
        // ownership.
        auto* item = new QTreeWidgetItem(&list, texts);
        item->setCheckState(0, isChosen ? Qt::Checked : Qt::Unchecked);
        if (!isChosen) item->setToolTip(0, "The résumé isn't clear about this. Tick what is right.");
        return item;
    }

    void previewSkills(const QStringList& words) {
        FSessionGUID = QUuid::createUuid().toString().toUpper(); // those of an earlier document don't count
        skills.clear();
        // The words are first written to the database under the session's id, one by one, and then
        // read back together with the skills found for them.
        for (const QString& word : words) {
            const QuietErrors quiet;
            try {
                db1.ExecuteWith("EXECUTE VORIC_SOVREN_PENDING_INSERT ?, ?", {word.left(128), FSessionGUID});
            } catch (const ESQLError& error) { // the others are worth having
                LogCmd("EnhancedResumeImport: Continuing skills INSERTS despite exc: " + error.text);
            }
        }
        // Columns by position: 0 the word, 1 the skill's code, 2 its description, 3 the rating. A
        // word without a code stays unticked.
        const ResultSet meanings = db1.Query("EXECUTE VORIC_SOVREN_PENDING_SELECT " + QuotedStr(FSessionGUID));
        for (int row = 0; row < meanings.rowCount(); ++row) {
            const QString code = meanings.value(row, 1).trimmed();
            QTreeWidgetItem* item =
                add(skills, {meanings.value(row, 0), code.isEmpty() ? QString() : code + " : " + meanings.value(row, 2)}, !code.isEmpty());
            item->setData(0, Rating, meanings.value(row, 3).toInt());
            item->setData(0, Code, code);
        }
        // No row has been chosen in the refilled list yet; currentItemChanged enables the button
        // again.
        pbLookupCalvaneSkills.setEnabled(false);
    }

    void lookUpSkill() {
        QTreeWidgetItem* item = skills.currentItem();
        // A double click comes here without passing the button's enabled state, so the rating is
        // tested again.
        if (!item || item->data(0, Rating).toInt() == 100) return; // nothing to find out
        const auto chosen = PickFromTree(CodeTree::Skill, item->data(0, Code).toString());
        if (!chosen || chosen->code.isEmpty()) return;
        item->setText(1, chosen->code + " : " + chosen->description);
        item->setData(0, Code, chosen->code);
        // Below 100, so the user can look the skill up again and choose another.
        item->setData(0, Rating, 80);
        item->setCheckState(0, Qt::Checked);
    }

    // --- The new employee

    void ParseSaveClick() {
        // The names are tested trimmed, so blanks alone don't count as a name.
        if (pdedtProofFirst.GetEditText().trimmed().isEmpty() || pdedtProofLast.GetEditText().trimmed().isEmpty())
            return inform("First name and last name are required.");
        // The question about a known employee comes before the wait cursor and before anything is
        // stored; declining it leaves the page as it was.
        if (InvalidField() || !isNew()) return;
        const WaitCursor wait;
        ParseSave->setEnabled(false);
        // The button goes on again however the function ends. It was enabled before, or it
        // couldn't have been clicked.
        const auto enable = qScopeGuard([this] { ParseSave->setEnabled(true); });
        try {
            store();
            // Reached only when store has finished, so an aborted import doesn't touch the source
            // file. CleanUp runs first, and its message becomes part of the outcome.
            ShowOutcome(source.CleanUp(FsTargetFile), false);
        } catch (const EAbort& error) { // what is stored stays, and can be completed by hand
            ShowOutcome(error.text, true);
        }
        // Told after a failure as well, since part of the employee may already be stored.
        recordChanges.Tell("EmployeeMaster", FNewEmployeeID);
    }

    bool isNew() const { // or he is added nevertheless
        // No match means new. Otherwise the first match is named in the question, and the answer
        // decides.
        const ResultSet known = db1.QueryWith("EXECUTE FindKnownEmployee ?, ?, ?, ?",
                                              {pdedtProofLast.GetEditText().trimmed(), pdedtProofFirst.GetEditText().trimmed(), telephone(),
                                               EmailAddress.GetEditText().trimmed()});
        return known.isEmpty() ||
               confirm(
                   QString("Already on file: %1 (%2).\r\rAdd a new employee anyway?").arg(known.value(0, 0).trimmed(), known.value(0, 1)));
    }

    // Keeps the last ten digits, which drops a leading country code: "+1 212 555 0142" has the
    // digits 12125550142 and becomes 2125550142.
    QString telephone() const { return DigitsOnly(pdedtProofPhone.GetEditText()).right(10); }

    void store() {
        // Has to come first: everything stored below is filed under the id that this call returns.
        FNewEmployeeID = db1.ExecuteCommand("EXECUTE VORIC_SOVREN_INITIALIZE");
        storePerson();
        StoreResume(FNewEmployeeID, FResumeAsRtf);
        if (source.GoesIntoHistory()) {
            QFile original(FsTargetFile);
            // Throwing here ends store before schools, employers and skills are written;
            // ParseSaveClick then shows the import as incomplete.
            if (!original.open(QIODevice::ReadOnly))
                throw EAbort("The original document can't be read any more: " + original.errorString());
            ArchiveResume(FNewEmployeeID, original.readAll(), QFileInfo(FsTargetFile).fileName(), ResumeSource::Disk);
        }
        eachChosen(schools, [this](const QTreeWidgetItem& school) {
            db1.ExecuteWith("EXECUTE VORIC_EDUCATION ?, ?, ?, ?",
                            {FNewEmployeeID, school.text(0), valueOf(monthYear(school.text(1))), valueOf(school.text(2))});
        });
        // The description is taken from the tooltip with its line breaks and cut to 4000
        // characters; missing dates and titles go in as NULL.
        eachChosen(employers, [this](const QTreeWidgetItem& job) {
            db1.ExecuteWith("EXECUTE SOVREN_PASTEMPLOYER ?, ?, ?, ?, ?, ?",
                            {FNewEmployeeID, job.text(0), valueOf(job.text(1)), valueOf(monthYear(job.text(2))),
                             valueOf(monthYear(job.text(3))), valueOf(job.toolTip(4).left(4000))});
        });
        eachChosen(skills, [this](const QTreeWidgetItem& skill) {
            const QString code = skill.data(0, Code).toString();
            // A skill can be ticked by hand without having been looked up; with no code there is
            // nothing to store it under.
            if (code.isEmpty()) return;
            const QuietErrors quiet;
            try {
                db1.ExecuteWith("EXECUTE VORIC_SOVREN_SKILL_UPDATE ?, ?, ?, ?",
                                {FNewEmployeeID, skill.text(0), code, skill.data(0, Rating).toString()});
            } catch (const ESQLError& error) { // the others are worth having
                LogCmd("EnhancedResumeImport: Continuing job skill INSERTS despite exc: " + error.text);
            }
        });
    }

    void storePerson() {
        TStoredProcedure person("VORIC_MASTER");
        const QString phone = telephone();
        // A number marked as a cell phone is stored in both Phone and MobilePhone; otherwise
        // MobilePhone is empty.
        const std::pair<const char*, QString> values[] = {{"employeeid", FNewEmployeeID},
                                                          {"FirstName", pdedtProofFirst.GetEditText().trimmed()},
                                                          {"LastName", pdedtProofLast.GetEditText().trimmed()},
                                                          {"Phone", phone},
                                                          {"MobilePhone", pdckCell.GetChecked() ? phone : QString()},
                                                          {"Email", EmailAddress.GetEditText()},
                                                          {"Address", pdedtProofAddr1.GetEditText()},
                                                          {"AddressAPT", '|' + pdedtProofAddr2.GetEditText()},
                                                          {"City", pdedtProofCity.GetEditText()},
                                                          {"StateCode", pdedtProofState.GetCDCode()},
                                                          {"PostalCode", ParsePostalCode.GetEditText()}};
        for (const auto& [name, value] : values) person[name].SetAsString(value);
        // Adds what all imported employees get to the values above; it must come before Execute,
        // which sends them.
        source.Fill(person);
        person.Execute();
    }

    template <class Work>
    static void eachChosen(const QTreeWidget& list, const Work& work) {
        // The one place that decides what counts as chosen. countChosen and store both use it, so
        // the number on the tab agrees with what is saved.
        for (int row = 0; row < list.topLevelItemCount(); ++row)
            if (const QTreeWidgetItem& item = *list.topLevelItem(row); item.checkState(0) == Qt::Checked) work(item);
    }

    void ShowOutcome(const QString& message, bool failed) {
        subtitle.setText(QString("Résumé Import Status: ") + (failed ? "Failed / Incomplete" : "OK / Complete"));
        subtitle.setStyleSheet(failed ? "color: red" : "");
        // Messages here use \r for a line break, which is turned into \n for the label.
        detail.setText(QString("The résumé file processed was %1.\nThe résumé was processed in %2 seconds.\n%3")
                           .arg(QFileInfo(FsTargetFile).fileName())
                           .arg(FiCycleTime)
                           .arg(QString(message).replace('\r', '\n')));
        FResumeAsRtf.clear(); // it has had its turn
        // Runs after a failed import too. The text that it returns is shown and also decides
        // whether the employee can be opened from here.
        employeeInformation.setText(db1.ExecuteCommand("EXECUTE VORIC_SOVREN_FINALIZE " + QuotedStr(FNewEmployeeID)).trimmed());
        ResultsEmployee.setEnabled(!employeeInformation.text().isEmpty());
        show(4);
    }
};

} // namespace

void RegisterResumeImport() {
    // Opens without a record, since the employee doesn't exist until the import has stored one.
    RegisterOpener("EM35", [](const Opening&) { ShowScreen<TSingleResumeImportForm>({}); });
}

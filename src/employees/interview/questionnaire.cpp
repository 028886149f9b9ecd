/*
 * Takes a user through the interview questions of one category at a time and writes each answer to
 * the database when its question is left. The questions are read once; choosing a category fills
 * the list, and choosing a row shows its question and answer. Before another question is shown,
 * writeAnswer() compares the text with what InterviewAnswers holds and passes a change to its
 * Write(). Saving therefore only moves the state to which refreshing or closing returns.
 */
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/questions.h"
#include "core/sql.h"
#include "database/database.h"
#include "people/directed_add.h"
#include "platform/rich_text/editor.h"
#include "platform/rich_text/rich_text.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_save.h"
#include "screens/session/security.h"

#include <QAction>
#include <QLabel>
#include <QListWidget>
#include <QMenu>
#include <QPushButton>
#include <QTextDocument>

namespace {

// What an employee has answered. Each answer is written as soon as its question is left, so that nothing of a long talk
// is lost; until the next save all of them can be taken back.
class InterviewAnswers : public FormPart {
public:
    InterviewAnswers(FormFields& form, const QString& employee) : FormPart(form), employee_(employee) {}

    QString To(const QString& question) const { return answers_.value(question); }

    void Write(const QString& question, const QString& answer) { // an empty one is none
        // A question without an answer reads as empty, so leaving it blank touches nothing in the
        // database.
        if (answer == To(question)) return;
        const QString row = QString("WHERE Employee_ID = %1 AND Question_ID = %2").arg(QuotedStr(employee_), QuotedStr(question));
        QString now;
        {
            // The block ends the transaction before the message below is shown; otherwise its
            // locks could last until the user has closed it.
            Transaction transaction;
            // UPDLOCK keeps a second writer from getting past this read until the transaction
            // ends. HOLDLOCK also covers a row that is not there yet, so two users cannot both
            // insert a first answer.
            now = db1.ExecuteCommand(QString("SELECT Answer_Text FROM EmployeeInterview WITH (UPDLOCK, HOLDLOCK) ") + row);
            if (now == To(question)) {
                // Deleting first serves a new, a changed and an emptied answer alike; an empty one
                // simply leaves no row.
                db1.Execute(QString("DELETE FROM EmployeeInterview ") + row);
                if (!answer.isEmpty())
                    db1.Execute(QString("INSERT INTO EmployeeInterview (Question_ID, Answer_Text, Employee_ID) VALUES (%1, %2, %3)")
                                    .arg(QuotedStr(question), QuotedStr(answer), QuotedStr(employee_)));
                transaction.commit();
            }
        }
        // Somebody else has changed the answer since it was read. If "yes" was read, the database
        // now has "no" and the user typed "maybe", nothing is written, "no" is remembered and
        // EAbort stops whatever called for the write. A second try compares with "no" and goes
        // through.
        if (now != To(question)) {
            answers_.insert(question, now); // who goes on has read it
            showError(ChangedByOthers(QString("\r     The answer is now \"%1\"").arg(now)));
            throw EAbort();
        }
        // An empty answer is removed, not kept as an empty entry, because Changed() compares the
        // maps and would see a difference between the two.
        if (answer.isEmpty())
            answers_.remove(question);
        else
            answers_.insert(question, answer);
        Edited();
    }

    void TakeBack() {
        if (!Changed()) return;
        // Keys of both maps are needed. With 1:a and 2:b saved and 1:c and 3:d now, 1 goes back to
        // a, 3 is deleted, 1 comes again without effect and 2 is written anew. keys() returns
        // copies, so Write() may change answers_ during the loop.
        for (const QString& question : answers_.keys() + saved_.keys()) Write(question, saved_.value(question));
    }

    // The key that is passed in is ignored; the answers are those of the employee given to the
    // constructor.
    void Loaded(const QString&) override {
        answers_.clear();
        const ResultSet rows =
            db1.Query(QString("SELECT Question_ID, Answer_Text FROM EmployeeInterview WHERE Employee_ID = ") + QuotedStr(employee_));
        for (int row = 0; row < rows.rowCount(); ++row) answers_.insert(rows.value(row, 0), rows.value(row, 1));
        saved_ = answers_;
    }
    bool Changed() const override { return answers_ != saved_; }
    // The answers are in the database already, so a save only has to make them the state to go
    // back to.
    void Stored(bool) override { saved_ = answers_; }

private:
    const QString employee_;
    QMap<QString, QString> answers_, saved_;
};

// The answer can also be written in a large window of its own. Only its words are kept.
class AnswerEdit : public TQORxMemo {
public:
    using TQORxMemo::TQORxMemo;

protected:
    // Stands above the usual entries. It stays visible but disabled where the answer is read-only
    // or the user lacks the right.
    void fillMenu(QMenu& menu) override {
        menu.addAction("Edit Answer", this, handler([this] { editLarge(); }))
            ->setEnabled(!IsReadOnly() && QORSecurityManager.HasObjectSecurity("EZ01"));
        menu.addSeparator();
        TQORxMemo::fillMenu(menu);
    }

private:
    // The text is turned into rich text for the editor and back into plain text, which drops its
    // formatting. If the editor returns false the answer stays as it was. Nothing is written to
    // the database here; writeAnswer() finds the new text when the question is left.
    void editLarge() {
        QTextDocument answer;
        answer.setPlainText(GetEditText());
        QByteArray content = toRtf(answer);
        if (editRichText(window(), "Edit Answer", "Interview Answer", content)) SetEditText(plainText(content));
    }
};

// Leads a recruiter through the agency's questions, category by category.
class TfrmEmpInterview : public TBaseFormDirectedAdd {
public:
    explicit TfrmEmpInterview(const EmployeeRef& employee, const QString& = {})
        : TBaseFormDirectedAdd("EM09", {"EmployeeInterview", "Employee_ID"}, employee, employee.id), answers(*this, employee.id) {
        FFormName = "frmEmployeeInterview";
    }

private:
    struct Question {
        QString id, category, brief, text, prompt;
    };

    InterviewAnswers answers;
    // Neither this combo nor Memo1 has a column, and both are marked as not saved: the one picks
    // questions, the other shows an answer that InterviewAnswers keeps.
    TQORCombo& pdcbCategory = field<TQORCombo>("pdcbCategory", "&Category", "")
                                  .codes("io_InterviewCategory")
                                  .notSaved()
                                  .onChange([this] { showCategory(); })
                                  .wide();
    QListWidget& lbxCategories = widget("lbxCategories", new QListWidget);
    QLabel& memoQuestion = widget("memoQuestion", new QLabel);
    QLabel& memoPrompt = widget("memoPrompt", new QLabel);
    AnswerEdit& Memo1 = field<AnswerEdit>("Memo1", "Answer", "").notSaved().lines(8).wide();

    std::vector<Question> questions_;
    // The text in Memo1 belongs to this question, so writeAnswer() must run before it changes.
    // Empty means that there is nothing to write.
    QString current_; // the question being answered
    // True while the list is being refilled, so that its row changes do not each show a question.
    bool showing_ = false;

    void FormCreate() override {
        lbxCategories.setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        lbxCategories.setFixedHeight(140);
        memoQuestion.setWordWrap(true);
        setHouseMark(&memoQuestion, "heading", true);
        memoPrompt.setWordWrap(true);
        memoQuestion.setMinimumSize(560, 2 * memoQuestion.fontMetrics().lineSpacing() + 10); // the window is measured before it is filled
        memoPrompt.setMinimumHeight(memoPrompt.fontMetrics().lineSpacing() + 4);
        setHouseMark(&memoPrompt, "quiet", true);
        connect(&lbxCategories, &QListWidget::currentRowChanged, this, handler([this] {
            if (!showing_) showQuestion();
        }));
        static constexpr struct {
            const char *name, *caption, *screen;
        } screens[] = {{"bApplication", "A&pplication", "EM13"},
                       {"bAvailability", "&Availability", "EM12"},
                       {"bEducation", "E&ducation", "VW68"},
                       {"bSummary", "&Summary", "EM10"},
                       {"bEmployers", "E&mployers", "VW69"}};
        for (const auto& [name, caption, screen] : screens) {
            auto& button = widget(name, new QPushButton(QLatin1String(caption)));
            // In a dialog, Enter can press a button that is an auto default; these lead to other
            // screens.
            button.setAutoDefault(false);
            button.setEnabled(!WizardMode() && CanOpen(QLatin1String(screen)) &&
                              QORSecurityManager.HasFormIDSecurity(QLatin1String(screen)));
            connect(&button, &QPushButton::clicked, this,
                    handler([this, screen = screen] { OpenScreen({.screen = QLatin1String(screen), .owner = employee().id}); }));
        }
    }

    void MakeMenu() override {
        TBaseFormDirectedAdd::MakeMenu();
        if (!WizardMode()) AddRecordActions(menu(), TQORContext::Employee, {0, 1, 4, 8, 10, 11, 18, -1}, [this] { return employee().id; });
        const auto add = [this](const char* caption, QKeySequence key, std::function<void()> run) {
            option(QLatin1String(caption), std::move(run))->setShortcut(key);
        };
        add("Previous Category", Qt::CTRL | Qt::Key_P, [this] { stepCategory(-1); });
        add("Next Category", Qt::CTRL | Qt::Key_N, [this] { stepCategory(1); });
        add("Previous Question", Qt::Key_F11, [this] { stepQuestion(-1); });
        add("Next Question", Qt::Key_F12, [this] { stepQuestion(1); });
    }

    // --- The record: all answers together

    bool ReadRecord() override { return !WizardMode(); }
    // Earlier answers were written when their questions were left, so only the open one remains. A
    // conflict does not return false but leaves through the EAbort of Write().
    bool SaveRecord() override {
        writeAnswer();
        return true;
    }

    void AfterLoad() override {
        TBaseFormDirectedAdd::AfterLoad();
        // Memo1 still holds the text from before the load. Without this, showCategory() would
        // begin by writing it as an answer over what has just been read.
        current_.clear();
        if (questions_.empty()) readQuestions();
        // Only a form without a category starts with the first; a refresh stays with the one
        // chosen.
        if (pdcbCategory.GetItemIndex() < 0) pdcbCategory.SetItemIndex(0);
        showCategory();
        Memo1.FocusEdit();
    }

    void SecurityChanged() override {
        TBaseFormDirectedAdd::SecurityChanged();
        pdcbCategory.SetFrozen(false); // who may only read looks at all answers
    }

    // The open answer is written first so that it counts as a change. Merely asking for changes
    // can thus write to the database, or stop with EAbort.
    bool ChangesMade() override {
        writeAnswer();
        return TBaseFormDirectedAdd::ChangesMade();
    }

    // The order matters. The open answer is written so that the prompt takes it into account, and
    // the changes are taken back before the reload, because Loaded() makes whatever is in the
    // database the saved state.
    void bRefreshClick() override {
        writeAnswer();
        if (answers.Changed() && !RefreshPrompt()) return;
        answers.TakeBack();
        TBaseFormDirectedAdd::bRefreshClick();
    }

    // The base is asked first, so nothing is lost if the form stays open. After a save both maps
    // are equal and TakeBack() returns at once. A wizard keeps its answers.
    bool FormCloseQuery() override {
        if (!TBaseFormDirectedAdd::FormCloseQuery()) return false;
        if (!WizardMode()) answers.TakeBack(); // what was not saved
        return true;
    }

    // --- Questions

    void readQuestions() {
        // The order within a category is settled here; showCategory() only filters the list and
        // keeps its sequence.
        const ResultSet rows = db1.Query("SELECT Question_ID, Category, Question_Short, Question_Long, Prompt FROM cfg_employeeInterview "
                                         "ORDER BY Category, Sequence, Question_ID");
        for (int row = 0; row < rows.rowCount(); ++row)
            questions_.push_back({rows.value(row, 0), rows.value(row, 1), rows.value(row, 2), rows.value(row, 3), rows.value(row, 4)});
    }

    // The open answer is written while its row is still in the list, then current_ is cleared so
    // that showQuestion() does not write it again. An empty category has no current row, and the
    // question, prompt and answer are then shown empty.
    void showCategory() {
        writeAnswer();
        current_.clear();
        showing_ = true;
        lbxCategories.clear();
        for (const Question& question : questions_) {
            if (question.category != pdcbCategory.GetCDCode()) continue;
            auto* item = new QListWidgetItem(question.brief, &lbxCategories);
            item->setData(Qt::UserRole, question.id);
            item->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable); // its box only tells
            markAnswered(*item);
        }
        lbxCategories.setCurrentRow(0);
        showing_ = false;
        showQuestion();
    }

    void markAnswered(QListWidgetItem& item) {
        item.setCheckState(answers.To(item.data(Qt::UserRole).toString()).isEmpty() ? Qt::Unchecked : Qt::Checked);
    }

    // When this runs on a row change the list has moved on, but current_ and Memo1 still belong to
    // the old question, so writing comes first. The search result is used only if there is an
    // item, whose id was taken from questions_ and is therefore found.
    void showQuestion() {
        writeAnswer();
        const QListWidgetItem* item = lbxCategories.currentItem();
        current_ = item ? item->data(Qt::UserRole).toString() : QString();
        const auto question =
            std::find_if(questions_.begin(), questions_.end(), [this](const Question& each) { return each.id == current_; });
        memoQuestion.setText(item ? question->text : QString());
        memoPrompt.setText(item ? question->prompt : QString());
        Memo1.Load(answers.To(current_));
        if (isVisible()) Memo1.FocusEdit();
    }

    void writeAnswer() {
        if (current_.isEmpty() || !MayChange()) return;
        const QString answer = Memo1.GetEditText();
        // Stored text "a\r\nb " is compared as "a\nb", so just looking at such an answer does not
        // write it again.
        if (answer == answers.To(current_).replace("\r\n", "\n").trimmed()) return; // a portal's blanks and line ends are no change
        answers.Write(current_, answer);
        // The row is looked up by its id, since the current row may already be that of the next
        // question.
        for (int row = 0; row < lbxCategories.count(); ++row)
            if (lbxCategories.item(row)->data(Qt::UserRole).toString() == current_) markAnswered(*lbxCategories.item(row));
    }

    // Wraps around at both ends: of 5 rows, -1 from row 0 gives (0 - 1 + 5) % 5 = 4, and +1 from
    // row 4 gives 0. Adding count keeps the remainder from being negative. An empty list gives -1,
    // no row.
    static int stepped(int now, int count, int step) { return count ? (now + step + count) % count : -1; }
    void stepQuestion(int step) { lbxCategories.setCurrentRow(stepped(lbxCategories.currentRow(), lbxCategories.count(), step)); }
    void stepCategory(int step) {
        pdcbCategory.SetItemIndex(stepped(pdcbCategory.GetItemIndex(), int(pdcbCategory.Items().size()), step));
        showCategory();
    }
};

} // namespace

// Declared by hand, so it has to match the definition in summary.cpp.
void RegisterInterviewSummary();

void RegisterInterviews() {
    RegisterEmployeeRecords<TfrmEmpInterview>("EM09");
    RegisterInterviewSummary();
}

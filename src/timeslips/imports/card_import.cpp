/*
 * Lists the lines of a chosen file, keeps them checked, and hands those without an error to
 * ImportLines. Everything works on lines_: the derived class fills and checks it, CheckAll counts
 * the errors, and ShowLines draws the list, the error group and the menu from it. ShowLines relies
 * on the last count, so a change to a line needs CheckAll first. FMadeChanges notes edits that are
 * not yet saved; closing and importing ask about them.
 */
#include "timeslips/imports/card_import.h"

#include "controls/grid/sorted_list_view.h"
#include "controls/widgets/side_menu.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "platform/desktop.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QFileDialog>
#include <QFileInfo>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QStandardPaths>

#include <algorithm>

// Must match the order in which ShowLines builds a row: the mark, the line number, then the
// fields.
static constexpr int MarkColumn = 1, LineColumn = 2;

static QString lastFiles() { return GetReadWritePathUser() + "elinks.ini"; }

TBaseCardImport::TBaseCardImport(const Kind& kind) : kind_(kind) {
    FCaptionHeader = kind.caption;
    setWindowTitle(FCaptionHeader);
}

void TBaseCardImport::FormCreating() {
    TBaseScrollForm::FormCreating();
    FileView = &widget("FileView", new TQORSortedListView);
    FileView->setMinimumSize(1110, 300);
    FileView->SetEmptyText("Choose the file: its lines are checked here before they become timecards");
    connect(FileView, &TQORGridSQL::clicked, this, [this] { ShowError(); });
    connect(FileView, &TQORGridSQL::doubleClicked, this, handler([this] { EditSelected(); }));
    FileGroupBox = &group("Errors");
    ErrorTotalLabel = &widget("ErrorTotalLabel", new QLabel);
    ErrorTotalLabel->setProperty("warning", true);
    ErrorLabel = &widget("ErrorLabel", new QLabel);
    ErrorLabel->setWordWrap(true);
    ErrorLabel->setMinimumHeight(50); // three lines
    FileGroupBox->hide();

    menu().addItem("Save", [this] {
        if (SaveFile()) close();
    });
    menu().addItem("File Refresh", [this] { ReadAgain(); });
    menu().addItem("Import", [this] { Import(); });
    for (const char* item : {"Save", "Import"}) menu().Enable(item, false);

    const QString last = TIniFile(lastFiles()).ReadString(kind_.section, "LASTFILE").trimmed();
    // Without a remembered file the field gets the desktop folder. ReadFile reads nothing from it,
    // since a folder is not a file.
    FileAndPath.Load(last.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::DesktopLocation) : last);
}

void TBaseCardImport::FormShowing() {
    TBaseScrollForm::FormShowing();
    FocusFirstField();
}

// Answering Yes closes the window only if the file was really saved; a cancelled save dialog keeps
// it open.
bool TBaseCardImport::FormCloseQuery() {
    const SaveAnswer answer = isHidden() || !FMadeChanges ? SaveAnswer::No : Message5185();
    return answer == SaveAnswer::No || (answer == SaveAnswer::Yes && SaveFile());
}

bool TBaseCardImport::FormKeyDown(QKeyEvent& key) {
    const bool isEnter = key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
    if (!isEnter || !FileView->hasFocus()) return TBaseScrollForm::FormKeyDown(key);
    EditSelected();
    return true;
}

void TBaseCardImport::ChooseFile() {
    const QString folder = GetScreenID() + "_A";
    QString filter = kind_.chosenFilter;
    const QString file = QFileDialog::getOpenFileName(this, windowTitle() + " - Select File",
                                                      OpenDialogFolder(folder, FileAndPath.GetEditText()), kind_.openFilter, &filter);
    // A cancelled dialog returns an empty name, which is no file either, so the present list
    // stays.
    if (!QFileInfo(file).isFile()) return;
    RememberFileOpenDlgFolder(folder, file);
    FileAndPath.Load(file);
    ReadFile(file);
}

// What could not be read leaves an empty list: the lines of the file before would be imported under this one's name.
void TBaseCardImport::ReadFile(const QString& file) {
    FMadeChanges = false;
    if (!QFileInfo(file).isFile()) return;
    // Remembered before it is read, so a file that fails is proposed again the next time.
    TIniFile(lastFiles()).WriteString(kind_.section, "LASTFILE", file);
    QString problem;
    try {
        lines_ = Read(file);
        CheckAll();
    } catch (const EAbort&) { // the user knows why
        lines_.clear();
    } catch (const std::exception& error) {
        lines_.clear();
        problem = error.what();
    }
    // Drawn before the message appears, so that the lines of the file before are gone by then.
    ShowLines();
    if (!problem.isEmpty()) return showError("Error during import: \r\r" + problem);
    if (!lines_.empty()) FileView->setFocus();
}

void TBaseCardImport::CheckAll() {
    const WaitCursor wait;
    // Gets all lines, even after one edit. Check has to reset old errors itself, since the count
    // goes by whether the text is empty.
    Check(lines_);
    FErrorCount = int(std::ranges::count_if(lines_, [](const CardLine& line) { return !line.error.isEmpty(); }));
}

void TBaseCardImport::ShowLines(int selected) {
    QList<QStringList> rows;
    // Fields beyond the named columns are not shown; a derived class can keep its results there.
    for (const CardLine& line : lines_)
        rows.append(QStringList{line.error.isEmpty() ? "" : "\u26A0", QString::number(line.number)} + line.fields.mid(0, Columns().size()));
    // Descending, so that the marked lines stand above the unmarked ones.
    FileView->SetQORSortOrder(QString("%1 DESC").arg(MarkColumn));
    FileView->FillListView(ResultSet::ofTexts(QStringList{"\u26A0", "Line"} + Columns(), rows, QStringList{"Line"} + kind_.numbers),
                           LineColumn, selected ? QString::number(selected) : QString());
    ErrorTotalLabel->setText(QString::number(FErrorCount) + " items will not be imported.");
    // After a failed read the count may still be that of an earlier file; an empty list therefore
    // shows no errors.
    const bool hasErrors = FErrorCount > 0 && !lines_.empty();
    // isVisibleTo also answers properly while the window itself is hidden. Resizing only on a
    // change keeps the window from growing with each check.
    if (hasErrors != FileGroupBox->isVisibleTo(this)) { // the window gives it room; the list keeps its own
        FileGroupBox->setVisible(hasErrors);
        const int room = FileGroupBox->sizeHint().height() + 12;
        resize(width(), height() + (hasErrors ? room : -room));
    }
    for (const char* item : {"Save", "Import"}) menu().Enable(item, !lines_.empty());
}

void TBaseCardImport::CheckAgain() {
    if (lines_.empty()) return;
    CheckAll();
    ShowLines();
}

CardLine* TBaseCardImport::selected() {
    // Looks for the line number and not the row, because the list is sorted. The pointer goes into
    // lines_ and is valid only until that is refilled.
    const auto line = std::ranges::find(lines_, FileView->CellAt(LineColumn).toInt(), &CardLine::number);
    return line == lines_.end() ? nullptr : &*line;
}

void TBaseCardImport::ShowError() {
    const CardLine* line = selected();
    const bool isWrong = line && !line->error.isEmpty();
    ErrorLabel->setText(isWrong ? QString("Line %1 : ").arg(line->number) + line->error : QString());
    ErrorLabel->setToolTip(ErrorLabel->text());
}

void TBaseCardImport::EditSelected() {
    CardLine* line = selected();
    if (!line) return;
    // Kept as a number, since CheckAll hands the whole vector to the derived class and the pointer
    // might not survive that.
    const int number = line->number;
    if (!Edit(*line)) return;
    FMadeChanges = true;
    CheckAll();
    ShowLines(number);
}

bool TBaseCardImport::SaveFile() {
    const QFileInfo source(FileAndPath.GetEditText());
    // Without keepsName only the folder is proposed, with its slash, so the user has to name the
    // file.
    const QString proposed = kind_.keepsName ? source.filePath() : source.path() + '/';
    const QString file = chooseSaveFile(this, windowTitle(), proposed, kind_.saveFilter);
    if (file.isEmpty()) return false;
    // ReplaceFile answers with the problem, or with an empty text on success. After a problem
    // FMadeChanges stays set, and closing asks again.
    if (const QString problem = ReplaceFile(file, Written(lines_).toUtf8()); !problem.isEmpty()) {
        showError(file + "\r\r" + problem);
        return false;
    }
    FMadeChanges = false;
    return true;
}

void TBaseCardImport::Import() {
    if (BatchName.GetEditText().isEmpty()) {
        inform("Please enter a batch name before proceeding with this import.");
        return BatchName.FocusEdit();
    }
    // Declining to save goes on with the import; agreeing and then failing or cancelling stops it.
    if (FMadeChanges && confirm("The original import file has been edited.\r\rWould you like to save these changes to a file?") &&
        !SaveFile())
        return;
    // Checked once more, because what the lines are checked against may have changed since they
    // were listed.
    CheckAll();
    ShowLines();
    if (FErrorCount > 0 && ask({.text = ErrorTotalLabel->text() + "\r\rContinue with the file import?",
                                .type = MessageType::Warning,
                                .buttons = {Answer::Yes, Answer::No},
                                .preferred = Answer::No}) != Answer::Yes)
        return;
    std::vector<StagedLine> good;
    for (const CardLine& line : lines_)
        if (line.error.isEmpty()) good.push_back(Staged(line));
    // ImportLines may take fewer than it was given. Of 40 lines with 3 errors it gets 37; if it
    // takes 35, the report says 5 were not imported.
    const int taken = ImportLines(good, BatchName.GetEditText());
    inform(
        QString("Import Results\r\r%1%2\rItems Not Imported\t%3\r").arg(kind_.imported).arg(taken, 5).arg(int(lines_.size()) - taken, 5));
    FMadeChanges = false; // they are in the batch
    close();
}

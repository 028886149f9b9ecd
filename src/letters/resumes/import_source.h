#pragma once

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "screens/forms/form.h"

#include <array>

class TStoredProcedure;

// A copy of what came by mail, to be read as a file; empty when it can't be written, which the user has been told.
QString CopyOfMailed(const QString& name, const QByteArray& content);

// The first step of a résumé's import: where the document lies, what its employee will be, and what becomes of the file.
// All but the document is as the user chose it last.
class ImportSource {
public:
    explicit ImportSource(TBForm& form) : form_(form) {}
    ~ImportSource() { forgetMail(); }

    void Begin();            // with another document
    bool IsComplete() const; // else the user knows what is missing
    void Remember() const;
    QString Document() const;
    bool GoesIntoHistory() const { return SaveInHistory.GetChecked(); }
    void Fill(TStoredProcedure& person) const;
    QString CleanUp(const QString& document) const; // once it is imported: moves or deletes it. What went wrong, or nothing

private:
    TBForm& form_;
    QString mailed_; // the copy of an attachment: it goes with the window

    QGroupBox& sourceGroup = form_.group(" Source ");
    TQORRadioButton& SourceAsFile =
        form_.field<TQORRadioButton>("SourceAsFile", "File Explorer").left().onChange([this] { fitToSource(); });
    TQORxEdit& SourceDocumentFile =
        form_.field<TQORxEdit>("SourceDocumentFile", "File").wide().pickedOnly().lookup([this] { locateFile(); });
    TQORRadioButton& SourceAsOutlook =
        form_.field<TQORRadioButton>("SourceAsOutlook", "Outlook Folder").left().onChange([this] { fitToSource(); });
    TQORxEdit& SourceDocumentOutlook =
        form_.field<TQORxEdit>("SourceDocumentOutlook", "Attachment").wide().pickedOnly().lookup([this] { locateMail(); });
    TQORCheckbox& SaveInHistory = form_.field<TQORCheckbox>("SaveInHistory", "Save original résumé as a history attachment").left();

    QGroupBox& defaultsGroup = form_.group(" Defaults ");
    TQORCombo& ServiceArea = form_.field<TQORCombo>("ServiceArea", "Service Area").codes("IO_ServiceArea").required();
    TQORCombo& BranchID = form_.field<TQORCombo>("BranchID", "Branch ID").codes("CFG_BRANCHPROFILE").required();
    TQORCombo& Classification = form_.field<TQORCombo>("Classification", "Classification").codes("CodeEmployeeClassification").required();
    TQORCombo& UserOwner = form_.field<TQORCombo>("UserOwner", "User Owner").codes("CFG_USERPROFILE");
    TQORCombo& Source = form_.field<TQORCombo>("Source", "Source").codes("CodeSourceEmployee").required();
    TQORxEdit& SourceComment = form_.field<TQORxEdit>("SourceComment", "Source Comment").length(50);
    TQORCheckbox& Temporary = form_.field<TQORCheckbox>("Temporary", "Temporary").left();
    TQORCheckbox& TemporaryToHire = form_.field<TQORCheckbox>("TemporaryToHire", "Temporary To Hire").right();
    TQORCheckbox& Career = form_.field<TQORCheckbox>("Career", "Career").left();
    TQORCheckbox& Contract = form_.field<TQORCheckbox>("Contract", "Contract").right();

    QGroupBox& handlingGroup = form_.group(" Original Handling ");
    TQORRadioButton& rbLeaveInPlace = form_.field<TQORRadioButton>("rbLeaveInPlace", "Leave").left().onChange([this] { fitToHandling(); });
    TQORRadioButton& rbDestroyAfterImport =
        form_.field<TQORRadioButton>("rbDestroyAfterImport", "Delete").left().onChange([this] { fitToHandling(); });
    TQORRadioButton& rbMoveAfterImport =
        form_.field<TQORRadioButton>("rbMoveAfterImport", "Move").left().onChange([this] { fitToHandling(); });
    TQORxEdit& SaveFolder = form_.field<TQORxEdit>("SaveFolder", "Move To").wide().pickedOnly().lookup([this] { locateFolder(); });

    std::array<std::pair<const char*, TQORCombo*>, 5> combos() const;
    std::array<std::pair<const char*, TQORCheckbox*>, 4> placements() const;
    void fitToSource();
    void fitToHandling();
    void locateFile();
    void locateMail();
    void offerAttachments(const QString& mail);
    void takeMailed(const QString& file);
    void forgetMail();
    void locateFolder();
};

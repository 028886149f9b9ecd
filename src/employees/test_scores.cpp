/*
 * Shows fifty test scores of an employee and a comment on one form, registered under EM08.
 * makeScores creates the fields while the members are initialised and keeps pointers to them in
 * order; FormCreate then names each one by a key from Test_UD_1 to Test_UD_50.
 */
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "people/directed_add.h"
#include "screens/records/named_fields.h"

#include <array>

namespace {

// What each of the fifty results is, the office says.
class TfrmEmpTestScore : public TBaseFormDirectedAdd {
public:
    explicit TfrmEmpTestScore(const EmployeeRef& employee, const QString& = {})
        : TBaseFormDirectedAdd("EM08", {"EmployeeTestScore", "Employee_ID"}, employee, employee.id) {
        FFormName = "frmEmployeeTestScores";
    }

private:
    // Members are initialised in the order they are declared, so the scores are created before the
    // comment.
    std::array<TQORxEdit*, 50> scores = makeScores();
    TQORxMemo& pdmemoComment = field<TQORxMemo>("pdmemoComment", "Comment", "Comment");

    std::array<TQORxEdit*, 50> makeScores() {
        std::array<TQORxEdit*, 50> made;
        for (int i = 0; i < int(made.size()); ++i) {
            // Fields are numbered from 1 and the array from 0: scores[0] is field 1 and is named
            // by Test_UD_1.
            TQORxEdit& score = field<TQORxEdit>(i + 1, "pdeScore", "(user-defined)", "Score_");
            made[i] = &score;
        }
        return made;
    }

    void FormCreate() override {
        for (int i = 0; i < int(scores.size()); ++i) NameFields({{*scores[i], ("Test_UD_" + QByteArray::number(i + 1)).constData()}});
    }
};

} // namespace

void RegisterTestScores() { RegisterEmployeeRecords<TfrmEmpTestScore>("EM08"); }

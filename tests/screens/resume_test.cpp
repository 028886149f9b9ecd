/*
 * Checks that a new resume sends the one before it into the history, and that one without words is
 * refused.
 */
#include "screens/history/resume.h"

#include "platform/rich_text/rich_text.h"
#include "support/session.h"

TEST(Resume, TheOneBeforeStaysInTheHistory) {
    Session session;
    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status) VALUES ('00000007', 'Ann', "
                "'Lee', '1')");
    const auto kept = [] {
        return db1.ExecuteCommand("SELECT COUNT(*) FROM History WHERE Employee_ID = '00000007' AND IsAttachResume = 1");
    };
    EXPECT_TRUE(ReplaceResume("00000007", "C++ since 1999", ResumeSource::Disk));
    EXPECT_EQ(kept(), "0");
    // RTF without any text is refused and adds nothing to the history, so the count of 1 below
    // comes from the next call.
    EXPECT_FALSE(ReplaceResume("00000007", "{\\rtf1 }", ResumeSource::Disk)) << "a scan";
    EXPECT_TRUE(ReplaceResume("00000007", "{\\rtf1 Go}", ResumeSource::Disk));
    EXPECT_EQ(plainText(ReadResume("00000007")).trimmed(), "Go");
    EXPECT_EQ(kept(), "1");
}

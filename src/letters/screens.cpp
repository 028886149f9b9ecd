/*
 * Makes all the screens for letters and resumes known through one call to RegisterLetterScreens.
 * Their functions are declared here and not in headers, so a new screen needs both a declaration
 * and a call.
 */
#include "letters/screens.h"

// Each stands in the file of its screen.
void RegisterMessageComposer();
void RegisterMailBrowser();
void RegisterHistoryTemplates();
void RegisterDocuments();
void RegisterEvaluationForms();
void RegisterResumeTemplates();
void RegisterResumeGenerator();
void RegisterResumeImport();
void RegisterResumeFolder();
void RegisterResumeWords();
void RegisterResumeMappings();

void RegisterLetterScreens() {
    RegisterMessageComposer();
    RegisterMailBrowser();
    RegisterHistoryTemplates();
    RegisterDocuments();
    RegisterEvaluationForms();
    RegisterResumeTemplates();
    RegisterResumeGenerator();
    RegisterResumeImport();
    RegisterResumeFolder();
    RegisterResumeWords();
    RegisterResumeMappings();
}

/*
 * Reads how far an employee's request is and makes the file for the provider. SubmitOnboarding
 * checks the provider and the cipher first, has the database compose the content, enciphers it for
 * EF, and then stores request, log entry and file in one transaction.
 */
#include "employees/onboarding/request.h"

#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"
#include "employees/onboarding/cipher.h"
#include "screens/records/record_changes.h"

OnboardingStatus OnboardingStatus::Read(const QString& employee) {
    const ResultSet row =
        db1.Query(QString("SELECT last_status, (SELECT Name FROM ONBOARDING_STATUS_CODES WHERE onboarding_status_id = last_status) "
                          "FROM ONBOARDING_REQUESTS WHERE EMPLOYEE_ID = ") +
                  QuotedStr(employee));
    return {row.value(0, 0), row.value(0, 1)};
}

// With EF, codes 100, 200 and 500 allow it; another code, or none, doesn't.
bool OnboardingStatus::canResubmit() const {
    return db1.Config(Key::OnboardingProvider) == "EF" && (code == "100" || code == "200" || code == "500");
}

bool SubmitOnboarding(const QString& employee) {
    const QString provider = db1.Config(Key::OnboardingProvider).toUpper();
    const bool isEnciphered = provider == "EF";
    if (!isEnciphered && provider != "VNO") {
        inform(QString("Onboarding service provider \"%1\" is not yet supported").arg(provider));
        return false;
    }
    if (isEnciphered && !HasOnboardingCipher()) {
        inform("The files to support secure transmissions to Efficient Forms have not been installed.");
        return false;
    }
    // The provider becomes part of the procedure's name. The check above lets just two values
    // through, so this is ONBOARDING_EF_REQUEST or ONBOARDING_VNO_REQUEST.
    TStoredProcedure file(QString("ONBOARDING_%1_REQUEST").arg(provider));
    file["EmployeeKey"].SetAsString(employee);
    file.Execute();
    const QString name = file["FileNameAndPath"].GetAsString(), content = file["FileContent"].GetAsString();
    // Enciphering may take up to ten seconds and may raise a ServiceError. Done here, neither
    // holds locks nor leaves a half-made request.
    const QString sent = isEnciphered ? QString::fromUtf8(Encipher(content.toUtf8())) : content; // before anything is locked

    Transaction transaction;
    db1.Execute(QString("EXECUTE ONBOARDING_REQUEST %1 "
                        "INSERT INTO ONBOARDING_LOG (employee_id, message_text, create_timestamp) VALUES (%1, %2, GETDATE())")
                    .arg(QuotedStr(employee), QuotedStr(QString("File %1 created for onboarding.").arg(name))));
    TStoredProcedure write("ONBOARDING_EF_WRITE_OUTBOUND");
    write["FileNameAndPath"].SetAsString(name);
    write["EncryptedFile"].SetAsString(sent);
    write.Execute();
    transaction.commit();
    // After the commit, so that screens which read again see the new status.
    recordChanges.Tell("ONBOARDING_REQUESTS", employee);
    return true;
}

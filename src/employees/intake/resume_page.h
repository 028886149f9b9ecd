/*
 * Fills in the résumé's own steps of a text page: where the content is read, how it is stored and
 * which commands its menu adds.
 */
#pragma once

#include "employees/pages/text_page.h"
#include "screens/history/resume.h"

// The résumé that somebody brings along, stored with him.
class ResumePage : public TextPage {
public:
    ResumePage(FormFields& form, std::function<QString()> whose);

    void Store(const QString& employee) override;
    void Stored(bool added) override;
    void SecurityChanged() override;

private:
    QByteArray Read() override { return ReadResume(employee()); }
    void AddCommands(QMenu& menu) override;
    void readFromDisk();
    QPushButton* read_;
};

#pragma once

#include "matching/match_record.h"

class QMenu;
class TQORGridSQL;

// What a recruiter does with candidates besides offering them work: he writes to them, notes and plans, opens their
// records, and takes them over into orders.
class FollowUp {
public:
    FollowUp(TQORGridSQL& grid, const Match& match) : grid_(grid), match_(match) {}

    QStringList People(bool marked) const;                // or the current one
    void Open(const char* screen, const char* mode = ""); // of the current candidate
    void OpenEmployee();
    void QuickView();
    void ViewHistory() { Open("HT03"); }
    void AddHistory();
    void AddCalendar();
    enum Way { Mail, Text };
    void Write(Way way); // to those who are marked for it

    void AddRecords(QMenu& menu); // the candidate's other records
    void AddActions(QMenu& menu); // for him, or for all who are marked

private:
    QString current() const;
    void plan(const char* mode, bool marked);
    void sendToTempBuddy(bool marked);
    void createOrder(bool marked);
    void addToOrder(bool marked);

    TQORGridSQL& grid_;
    const Match& match_;
};

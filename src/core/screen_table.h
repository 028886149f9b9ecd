#pragma once

#include <QString>

#include <vector>

// What CFG_ScreenSequence says about a screen.
struct ScreenRow {
    int ContextID = 0;     // the group of screens it belongs to
    QString ScreenID;      // "AA01"
    bool Required = false; // a step of the directed add
    int Position = 0;      // within the context
    QString Description;   // the screen's caption
    QString FormName;
};

// All screens, in the order of context and position. Filled after login.
class TScreenSequence {
public:
    void SetRows(std::vector<ScreenRow> rows);
    const std::vector<ScreenRow>& Rows() const { return rows_; }

    const ScreenRow* Find(const QString& screenID) const; // whatever the letter case; nullptr when unknown

    // The neighbouring steps of the directed add; nullptr at its ends.
    const ScreenRow* NextDirectedAddScreen(const QString& screenID) const { return step(screenID, 1); }
    const ScreenRow* PreviousDirectedAddScreen(const QString& screenID) const { return step(screenID, -1); }

private:
    const ScreenRow* step(const QString& screenID, int by) const;
    std::vector<ScreenRow> rows_;
};

extern TScreenSequence ScreenInfo;

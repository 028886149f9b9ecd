#pragma once

#include "controls/form/form_part.h"

#include <QStringList>
#include <functional>

class QPushButton;
class TQORGridSQL;

// Two lists between which rows are moved: what belongs to something, in its order, and what could. Saving the record
// stores the first one.
//
//     TwoLists screens{*this, {.procedure = "GRID_LIST_INDIRECTEDADD", .inside = "Included", .outside = "Not
//     Included",
//                              .key = "ScreenID"}, ...};
class TwoLists : public FormPart {
public:
    struct Look {
        const char* procedure;        // fills the first list, and the other one unless that has its own
        const char *inside, *outside; // their headings
        const char* key;              // the caption of the column that names a row
        const char* fixed = "";       // of the column that is filled for a row that stays where it is
        const char* outsideProcedure = "";
        bool ordered = true;  // rows are moved up and down, too
        const char* one = ""; // "Event": then all rows can be moved at once, and the buttons say what they move
    };
    using Parameters = std::function<QString(const QString& key, bool inside)>;      // of the procedures, as SQL
    using Writer = std::function<void(const QString& key, const QStringList& rows)>; // those that aren't fixed, in order

    TwoLists(FormFields& form, const Look& look, Parameters parameters, Writer write);

    void Focus();                                                   // on the rows that could still be taken in, if there are any
    const QList<QPushButton*>& buttons() const { return buttons_; } // for a menu that offers the same

    void Loaded(const QString& key) override;
    bool Changed() const override { return keys() != stored_; } // what has come back counts for nothing
    void Store(const QString& key) override;
    void Stored(bool) override { stored_ = keys(); }
    void SecurityChanged() override { enable(); }

private:
    QPushButton* button(const QByteArray& hint, const char* icon, Qt::Key key, std::function<void()> click);
    bool movable(int row) const;
    QStringList keys() const { return keysOf(inside_); }
    QStringList keysOf(const TQORGridSQL& list) const; // without those that are fixed
    void moveTo(TQORGridSQL& from, TQORGridSQL& to);
    void moveAll(TQORGridSQL& from, TQORGridSQL& to);
    void moveBy(int rows);
    void enable();

    Look look_;
    Parameters parameters_;
    Writer write_;
    TQORGridSQL &inside_, &outside_;
    QList<QPushButton*> buttons_;
    QPushButton *out_, *in_, *up_, *down_, *allOut_ = nullptr, *allIn_ = nullptr;
    QStringList stored_;
};

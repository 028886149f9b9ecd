/*
 * Keeps the caption overrides of one label group in memory and moves them to and from the
 * QORScreenLabels table. Edits change the memory and note their place in edited_; a save writes
 * just those places and a pending password, in one transaction. SetGroupName has to be followed by
 * ReadQORScreenLabels, as it changes the name alone and leaves the labels and edits of the group
 * before. A group's password lives in the same table, in a row that is never read as a label.
 */
#include "controls/captions/screen_labels.h"

#include "controls/colours.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"

static constexpr QLatin1String helpField("Help for The Screen"), passwordField("PASSWORD"), noCaption("(xx)");

TQORCustomLabelList& LabelList() {
    static TQORCustomLabelList list;
    return list;
}

// Further copies of a screen carry a number behind "_" and share the captions of the first.
TQORCustomLabelList::Place TQORCustomLabelList::placeOf(const QString& screen, const QString& field) {
    // Upper case makes the lookup blind to case: "frmClient_2" and "FRMCLIENT" both give
    // "FRMCLIENT".
    return {screen.section(u'_', 0, 0).toUpper(), field.toUpper()};
}

// The pointer leads into labels_, so it must not be kept across AddLabel, DeleteLabel or a new
// read.
const LabelOverride* TQORCustomLabelList::InstanceLabel(const QString& screen, const QString& field) const {
    if (labels_.isEmpty() || field.trimmed().isEmpty()) return nullptr;
    const auto found = labels_.constFind(placeOf(screen, field));
    return found == labels_.constEnd() ? nullptr : &found->label;
}

void TQORCustomLabelList::AddLabel(const QString& screen, const QString& field, const LabelOverride& label) {
    const Place place = placeOf(screen, field);
    // Replaces whatever override stood at this place. The entry keeps the spelling of the names as
    // given, for the table, while the key is in upper case.
    Entry& entry = labels_[place] = {screen.section(u'_', 0, 0), field, label};
    if (label.caption == noCaption) entry.label.caption.clear();
    edited_.insert(place);
}

void TQORCustomLabelList::DeleteLabel(const QString& screen, const QString& field) {
    const Place place = placeOf(screen, field);
    // A place in edited_ without an entry in labels_ is how the save knows that a row only has to
    // go.
    if (labels_.remove(place)) edited_.insert(place);
}

void TQORCustomLabelList::ChangeLabels(bool assign) {
    assigning_ = assign;
    Q_EMIT changed();
}

void TQORCustomLabelList::SetGroupName(const QString& name) {
    const QString trimmed = name.trimmed();
    group_ = trimmed.compare("DEFAULT", Qt::CaseInsensitive) == 0 ? QString() : trimmed;
    // A password not yet saved was meant for the former group and must not be written for this
    // one.
    newPassword_.reset();
}

QString TQORCustomLabelList::GroupCondition(const QString& group) {
    const bool isDefault = group.isEmpty() || group.compare("DEFAULT", Qt::CaseInsensitive) == 0;
    // In SQL nothing equals NULL, so the default group needs a condition of its own.
    return isDefault ? "LabelGroup IS NULL" : QString("LabelGroup = ") + QuotedStr(group);
}

void TQORCustomLabelList::ReadQORScreenLabels() {
    const ResultSet rows = db1.Query(QString("SELECT ScreenName, FieldName, Caption, FontColor, Visible, ReadOnly, UserRequired FROM "
                                             "QORScreenLabels WHERE %1 AND FieldName <> '%2' AND ScreenName <> '%3'")
                                         .arg(GroupCondition(group_), helpField, passwordField));
    labels_.clear();
    for (int row = 0; row < rows.rowCount(); ++row) {
        const auto yes = [&](int column) { return rows.value(row, column) == QString("1"); };
        QString caption = rows.value(row, 2);
        // The save puts captions in braces: "{Client}" becomes "Client" again, and a caption
        // without them is taken as it is.
        if (caption.startsWith(u'{') && caption.endsWith(u'}')) caption = caption.mid(1, caption.size() - 2);
        AddLabel(rows.value(row, 0), rows.value(row, 1), {caption, colourFromText(rows.value(row, 3)), yes(4), yes(5), yes(6)});
    }
    // AddLabel has marked each row as edited; without this the next save would ask about labels
    // that nobody changed.
    edited_.clear();
    Q_EMIT changed();
}

void TQORCustomLabelList::WriteQORScreenLabels() {
    if (!LabelsChanged()) return;
    const Answer answer = ask({.text = QString("The screen labels for the %1 label group have changed.\n\n"
                                               "Would you like to save these changes?")
                                           .arg(ShownGroupName()),
                               .type = MessageType::Confirmation,
                               .buttons = {Answer::Yes, Answer::No}});
    if (answer != Answer::Yes) {
        // Dropped here because reading anew replaces the labels and the edits but not the
        // password.
        newPassword_.reset();
        return ReadQORScreenLabels();
    }

    const bool saved = runHandler([this] {
        Transaction transaction;
        QString sql;
        for (const Place& place : std::as_const(edited_)) {
            // Each place is deleted first and inserted again only if it still has an override, so
            // new, changed and removed labels all take the same path.
            sql += QString("DELETE FROM QORScreenLabels WHERE %1 AND ScreenName = %2 AND FieldName = %3\n")
                       .arg(GroupCondition(group_), QuotedStr(place.screen.left(50)), QuotedStr(place.field.left(50)));
            const auto found = labels_.constFind(place);
            if (found == labels_.constEnd()) continue;
            const Entry& entry = *found;
            const QString caption = entry.label.caption.left(60);
            const QStringList values{QuotedStr(entry.screen.left(50)),
                                     QuotedStr(entry.field.left(50)),
                                     caption.isEmpty() ? "NULL" : QuotedStr(u'{' + caption + u'}'),
                                     QuotedStr(colourToText(entry.label.colour)),
                                     SQLBit(entry.label.visible),
                                     SQLBit(entry.label.readOnly),
                                     SQLBit(entry.label.required),
                                     NULLorQuotedStr(group_)};
            sql += QString("INSERT INTO QORScreenLabels (ScreenName, FieldName, Caption, FontColor, Visible, "
                           "ReadOnly, UserRequired, LabelGroup) VALUES (%1)\n")
                       .arg(values.join(", "));
        }
        if (!sql.isEmpty()) db1.Execute(sql);
        if (newPassword_) writeGroupPassword(group_, *newPassword_);
        transaction.commit();
    });
    if (!saved) return showError("The screen labels could not be saved. Your changes are kept.");
    newPassword_.reset();
    edited_.clear();
}

// The server keeps no more than a hash; the password itself travels as a parameter and reaches no log.
void writeGroupPassword(const QString& group, const QString& password) {
    db1.Execute(QString("DELETE FROM QORScreenLabels WHERE %1 AND ScreenName = '%2' AND FieldName = '%2'")
                    .arg(TQORCustomLabelList::GroupCondition(group), passwordField));
    // PWDENCRYPT salts its hash, so the same password gives another value each time and
    // PasswordFits has to ask PWDCOMPARE.
    db1.ExecuteWith(QString("INSERT INTO QORScreenLabels (ScreenName, FieldName, Caption, FontColor, Visible, ReadOnly, "
                            "HelpURL, UserRequired, LabelGroup, Password) VALUES ('%1', '%1', '', 'clWindowText', 0, 0, "
                            "'', 0, %2, CONVERT(VARBINARY(256), PWDENCRYPT(?)))")
                        .arg(passwordField, NULLorQuotedStr(group)),
                    {password.trimmed()});
}

void TQORCustomLabelList::SetPassword(const QString& password) { newPassword_ = password; }

bool TQORCustomLabelList::PasswordFits(const QString& password) const {
    // Until the save the table still holds the former password, so the pending one decides.
    if (newPassword_) return password == *newPassword_;
    const ResultSet answer =
        db1.QueryWith(QString("SELECT PWDCOMPARE(?, Password) FROM QORScreenLabels WHERE %1 AND ScreenName = '%2' AND FieldName = '%2'")
                          .arg(GroupCondition(group_), passwordField),
                      {password.trimmed()});
    // A group without a password row gives an empty answer, and then no password fits, not even an
    // empty one.
    return !answer.isEmpty() && answer.value(0, 0) == "1";
}

/*
 * Compares what the database holds now with what a field was read with, and words each difference
 * as a line of one message. The lines begin with a carriage return, so callers can simply string
 * them together for ChangedByOthers.
 */
#include "controls/form/their_changes.h"

#include "controls/fields/check_box.h"

// A long note by its first words; a secret stays one.
static QString lineOf(const TQORPanel& field, QString text) {
    text = text.simplified();
    if (field.A_QORSecret)
        text = "another value";
    else if (qobject_cast<const TQORCheckbox*>(&field))
        text = text == u'1' ? "ticked" : "not ticked";
    else
        text = text.isEmpty() ? "empty" : u'"' + (text.size() > 80 ? text.left(77) + "..." : text) + u'"';
    QString name = field.GetLabel().remove(u'&').simplified();
    if (name.isEmpty()) name = field.A_QORErrorLabel.isEmpty() ? field.A_QORTColumn : field.A_QORErrorLabel;
    // One call fills both places, so a "%2" inside a label stays as it is.
    return QString("\r     %1 is now %2").arg(name, text);
}

QString TheirChange(TQORPanel& field, const QString& now, bool removes) {
    if (!field.A_QORStored || *field.A_QORStored == now) return {};
    // Remembered before the comparison, so the same value raises no objection at the next save.
    field.A_QORStored = now;
    const QString theirs = field.LoadBeneath(now);
    return removes || field.CheckChange() ? lineOf(field, theirs) : QString();
}

QString ChangedByOthers(const QString& lines) {
    return QString("Somebody else has changed this record in the meantime:\r") + lines +
           "\r\rNothing was saved, and what you have typed is still here.\r"
           "Save again to replace their change, or use \"Refresh\" to take it over.";
}

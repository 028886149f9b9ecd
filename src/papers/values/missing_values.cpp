/*
 * Gathers, person by person, the names of values that would stay empty and lets the user decide
 * whether to send; when nothing is lacking it agrees without asking.
 */
#include "papers/values/missing_values.h"

#include "core/messages.h"

bool MayBeSentWithout(const QList<MissingValues>& letters) {
    constexpr int shown = 12;
    QStringList lacking;
    for (const MissingValues& letter : letters)
        if (!letter.names.isEmpty()) lacking.append(letter.person + ": " + letter.names.join(", "));
    if (lacking.isEmpty()) return true;
    // With 15 people on the list, 12 are shown and 3 counted.
    const qsizetype more = lacking.size() - shown;
    return confirm("These values are missing, and their places would stay empty:\r\r" + lacking.mid(0, shown).join('\r') +
                   (more > 0 ? QString("\r... and %1 more").arg(more) : QString()) + "\r\rSend it all the same?");
}

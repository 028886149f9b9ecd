/*
 * Asks whether a freshly typed markup of 10 or more was meant as a percentage and, on a yes,
 * replaces it: 42 becomes 1 + 42 / 100 = 1.42.
 */
#include "terms/markup_question.h"

#include "controls/fields/number_edit.h"
#include "core/messages.h"

bool AskAboutMarkup(TQORNumEdit& markup) {
    const double typed = markup.GetValue(), meant = 1 + typed / 100;
    const bool changes =
        typed >= 10 && markup.GetDataValueChanged() &&
        confirm(QString("A markup is a factor: with %1, an hour is billed at %1 times its pay.\r\n\r\nDid you mean %2, which "
                        "is %1 % more than the pay?")
                    .arg(QString::number(typed), QString::number(meant)));
    if (changes) markup.SetValue(meant);
    return changes;
}

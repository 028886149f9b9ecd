/*
 * Fills a combo with the names of the stored templates and later fetches the chosen one by its
 * name. The combo holds no keys, so the name shown is what finds the row again.
 */
#include "screens/history/message_templates.h"

#include "controls/fields/combo.h"
#include "database/database.h"

void OfferMessageTemplates(TQORCombo& combo, bool withHealthCare) {
    // In SQL a NULL type compared with 'INV' is neither true nor false and would drop the row;
    // 'zz' stands in so that templates without a type are offered.
    QString names = "SELECT DescriptionShort FROM HistoryTemplate WHERE ISNULL(template_type, 'zz') <> 'INV'";
    // The same care for templates without an event. An empty value in the configuration is left
    // out, or it would match them.
    if (!withHealthCare)
        names += " AND ISNULL(HistoryEvent, '') NOT IN (SELECT ValueString FROM QORSYSConfig WHERE ConfigKey LIKE "
                 "'Healthcare\\Events\\%' AND ValueString <> '')";
    combo.SetItems(QStringList("No Template - Manual Entry") + db1.Query(names + " ORDER BY DescriptionShort").texts());
    combo.AllowClear = false;
    combo.SetItemIndex(0);
    combo.ClearChange();
}

std::optional<MessageTemplate> ChosenTemplate(const TQORCombo& combo) {
    // Item 0 is the manual entry and a negative index means no choice; neither has a template.
    if (combo.GetItemIndex() < 1) return {};
    const ResultSet row = db1.QueryWith("SELECT HistorySubject, TemplateText, HistoryEvent FROM HistoryTemplate WHERE DescriptionShort = ?",
                                        {combo.GetEditText()});
    if (row.isEmpty()) return {}; // it was deleted meanwhile
    return MessageTemplate{row.value(0, 0), row.value(0, 1), row.value(0, 2).trimmed()};
}

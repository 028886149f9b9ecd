#include "screens/records/named_fields.h"

#include "controls/fields/panel.h"
#include "database/custom_captions.h"

void NameFields(std::initializer_list<NamedField> fields) {
    for (const NamedField& named : fields) {
        const QString caption = CustomLabel(QLatin1String(named.key), named.unnamed);
        if (!named.ownCaption || !caption.isEmpty()) named.field.SetLabel(caption);
        if (named.ownCaption)
            named.ownCaption->setVisible(caption.isEmpty());
        else if (caption.isEmpty())
            named.field.hide(); // the office has published its fields, and has no use for this one
    }
}

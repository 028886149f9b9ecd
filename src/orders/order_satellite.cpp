/*
 * Sets up what the small order forms share: the order's ID is passed to the base form, and after
 * each load the caption, the summary and the ID box are filled from the owner key.
 */
#include "orders/order_satellite.h"

#include "controls/fields/text_edit.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_context.h"

TBaseOrderSatellite::TBaseOrderSatellite(const char* screenID, RecordTable record, const OrderRef& order, const QString& recordKey,
                                         RecordSummary::What summary)
    : TBaseForm(screenID, record, recordKey, order.id), summary_(widget("mOrderInfo", new RecordSummary(summary))),
      pdeOrderID_(
          field<TQORxEdit>("pdeOrderID", "Order ID").readOnly().notSaved().jump([this] { OpenMaster(TQORContext::Order, ownerKey()); })) {}

void TBaseOrderSatellite::AfterLoad() {
    // Built from FCaptionHeader each time, so a second load does not add a second name.
    setWindowTitle(FCaptionHeader + " - " + CustomerName(TQORContext::Order, ownerKey()));
    summary_.Show(ownerKey());
    // The box is not saved and has no column of its own, so it is filled here.
    pdeOrderID_.Load(ownerKey());
}

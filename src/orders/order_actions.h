#pragma once

class QMenu;
class TQORGridSQL;

// What every list of orders offers for its selected one; its columns say how the order stands.
void OfferOrderActions(QMenu& menu, const TQORGridSQL& orders);

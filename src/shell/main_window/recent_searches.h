#pragma once

class TQORSmoothMenu;

// The searches that the user ran last stand at the end of their menus, fresh each time a menu opens.
void OfferRecentSearches(TQORSmoothMenu& menu);

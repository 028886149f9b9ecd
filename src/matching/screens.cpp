/*
 * Gathers the registrations of the matching screens behind a single call.
 */
#include "matching/screens.h"

#include "matching/prospects/criteria.h"
#include "matching/text_search/windows.h"

void RegisterMatchingScreens() {
    RegisterMatchWindow();
    RegisterQuickView();
    RegisterOrderKindChoice();
    RegisterTextSearches();
    RegisterProspects();
}

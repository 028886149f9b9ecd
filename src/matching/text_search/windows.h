#pragma once

class QString;

// How the windows of text searches open one another.
void LoadZentraSearchCriteriaForm(const QString& search = {}, bool advanced = false); // no search: a new one
void LoadZentraSearchResultsForm(const QString& search, bool refresh);                // it has been run

void RegisterTextSearches();

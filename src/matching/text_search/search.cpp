/*
 * Stores, reads and runs text searches through stored procedures. A search is first saved with
 * AddUpdateRecentSearch, which turns the typed words into a condition and returns a key;
 * ExecuteSearch then runs it by that key alone. If the server rejects the condition, the user may
 * have the same stored search changed to free text and run once more. The library functions keep
 * named searches apart from the recent ones.
 */
#include "matching/text_search/search.h"

#include "core/full_text.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/stored_procedure.h"
#include "matching/search_words.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

namespace {

const char* const unsupported = "Microsoft does not support this type of search at this time. ";

// Both kinds of stored search answer with the same output parameters, so one reader serves them.
// It leaves TextSearch.key empty; GetZentraSearchCriteria sets it afterwards.
TextSearch read(const char* procedure, const char* parameter, const QString& key) {
    TStoredProcedure search(procedure);
    search[parameter].SetAsString(key);
    search.Execute();
    const auto text = [&](const char* name) { return search[name].GetAsString().trimmed(); };
    return {.library = text("LibraryKey"),
            .words = text("PrettySearchText"),
            .condition = text("BooleanSearchText"),
            .places = text("SearchType"),
            .advanced = text("AdvancedQuery") == "1",
            .freeText = text("FreeTextQuery") == "1"};
}

// The condition is passed apart from the search because the callers get it differently: a recent
// search works it out from the words, a library entry takes over the stored one.
void fill(TStoredProcedure& procedure, const TextSearch& search, const QString& condition) {
    procedure["UserID"].SetAsString(db1.UserName());
    procedure["LibraryKey"].SetAsString(search.library);
    procedure["BooleanSearch"].SetAsString(condition);
    procedure["PrettySearchText"].SetAsString(search.words);
    procedure["SearchType"].SetAsString(search.places);
    procedure["FreeTextQuery"].SetAsInteger(search.freeText);
    procedure["AdvancedQuery"].SetAsInteger(search.advanced);
}

// Single quotes travel doubled; C and C++ by the names under which texts hold them.
QString conditionOf(const TextSearch& search) {
    // Plain words are translated into a condition, a free text phrase goes as typed, and an
    // advanced condition passes through the check first.
    const QString condition = !search.advanced  ? ExtractFromPrettySearch(search.words)
                              : search.freeText ? search.words
                                                : CheckAdvancedBooleanSearch(search.words);
    return ReplaceCPlusPlusWithMoreDetails(ReplaceCAndCPlusPlusInCriteria(dquote(condition)));
}

QString ofSearch(const QString& key) { return " WHERE SearchKey = " + QuotedStr(key); }

// Only ignored words, or a form that conditions don't have: the words alone may still find something.
bool runAsFreeText(const QString& key) {
    // A search that already is free text isn't offered the change again, which also ends the
    // recursion: the second run comes here with the flag set.
    if (db1.ExecuteCommand("SELECT FreeTextQuery FROM ZentraSearchRecentSearches" + ofSearch(key)) == "1") {
        inform(QString(unsupported) + "Please enter a different search. ");
        return false;
    }
    if (ask({.text = QString(unsupported) + "Would you like to run this as a Free Text search ?",
             .type = MessageType::Confirmation,
             .buttons = {Answer::Yes, Answer::No, Answer::Cancel}}) != Answer::Yes)
        return false;
    // The condition becomes the words as well, so a later look at the criteria shows what was
    // really run. The flags must be stored before ExecuteSearch, which gets nothing but the key.
    db1.Execute("UPDATE ZentraSearchRecentSearches SET FreeTextQuery = 1, AdvancedQuery = 1, "
                "PrettySearchText = BooleanSearchText" +
                ofSearch(key));
    return ExecuteSearch(key);
}

} // namespace

TextSearch GetZentraSearchCriteria(const QString& key) {
    TextSearch search = read("QORZS_GET_CRITERIA", "SearchKey", key);
    search.key = key;
    return search;
}

TextSearch GetCriteriaFromLibrary(const QString& library) { return read("QORZS_GET_LIBRARY_CRITERIA", "LibraryKey", library); }

QString AddUpdateRecentSearch(const TextSearch& search) {
    const QString condition = conditionOf(search);
    // Empty words and words that leave no condition get different messages; nothing is stored in
    // either case, and the empty key tells the caller.
    if (condition.trimmed().isEmpty()) {
        inform(search.words.trimmed().isEmpty() ? "This search is not valid. Please use the Search Tips for help."
                                                : "This search contains only ignored words. Please use the Search Tips for help.");
        return {};
    }
    TStoredProcedure store("QORZS_ADDUPDATE_RECENTSEARCH");
    fill(store, search, condition);
    store.Execute();
    return store["ReturnKey"].GetAsString().trimmed();
}

// A failure can show itself in two ways, as an exception or as an error left behind by a call that
// returned. Both end at the same evaluation below, unless the user aborted or the server no longer
// answers.
bool ExecuteSearch(const QString& key) {
    HistoryStartJob("2");
    ResumeStartJob("2");
    BiographyStartJob("2");
    try {
        const WaitCursor wait;
        const QuietErrors quiet; // they are told in the user's words
        // Cleared before the run, so that no error of an earlier statement is left in it.
        db1.lastErrors.clear();
        db1.Execute("EXECUTE QORZS_EXEC_CRITERIA " + QuotedStr(key));
        if (!SearchError()) return true;
    } catch (const EUserAbort&) {
        return false;
    } catch (const ESQLError& error) {
        // Without a connection there is no use in asking further, so the error's own text is
        // shown.
        if (!db1.Answers()) return showError(error.text), false;
    }
    const int error = SearchError();
    // This one error leads to the free text offer; for others the user is told the reason.
    if (error == 7619) return runAsFreeText(key);
    inform(WhySearchFailed(error));
    return false;
}

void DeleteSearchCriteria(const QString& key) {
    for (const char* table : {"ZentraSearchRecentSearches", "WORK_ZentraSearchResults"})
        db1.Execute(QString("DELETE FROM ") + table + ofSearch(key));
}

// The search itself has been run; a list that is too long harms nobody.
void AdjustRecentSearches() {
    try {
        const QuietErrors quiet;
        db1.Execute("EXECUTE QORZS_AdjustRecentSearches " + QuotedStr(db1.UserName()));
    } catch (const ESQLError&) {
    }
}

QString AddUpdateSearchLibrary(const TextSearch& search, const QString& description) {
    TStoredProcedure store("QORZS_ADDUPDATE_ZENTRASEARCH_LIBRARY");
    // The condition as stored, with single quotes doubled again, not one worked out anew from the
    // words.
    fill(store, search, dquote(search.condition));
    store["SearchKey"].SetAsString(search.key);
    // 1 asks for a new entry, which is the case exactly when a description was given.
    store["SaveAs"].SetAsInteger(!description.isEmpty());
    store["Description"].SetAsString(description);
    store.Execute();
    return store["ReturnKey"].GetAsString().trimmed();
}

#pragma once

#include <QLatin1String>

// Texts that several screens share. A text that one place uses stands at that place.

// What this client is.
inline constexpr QLatin1String EXE_NAME("Calvane");
inline constexpr QLatin1String EXE_VERSION("Quova");
inline constexpr QLatin1String gCalvaneBuild("27-S8");
inline constexpr QLatin1String gCalvaneWorkstationName("Calvane 17 Quova");
inline constexpr QLatin1String BUILD_VERSION_MAJOR("27");

// A new entry that has not been saved yet, on the maintenance screens.
inline constexpr QLatin1String NEW_KEY("ZZZNEW");
// A résumé that holds nothing.
inline constexpr QLatin1String NADA_RESUME("~NADA~");

// Messages.
inline constexpr QLatin1String
    UPDATE_WORKSTATION_PROMPT("If you haven't done so recently, please login to Calvane again\n"
                              "and check the \"Synchronize Workstation\" box on the login screen.");
inline constexpr QLatin1String UNABLE_TO_LOCATE_POSTAL_CODE(
    "Unable to locate Postal Code. Would you like to add this\nPostal Code to the list of valid Postal Codes ?");
inline constexpr QLatin1String QUIT_WITHOUT_SAVING("Do you want to quit without saving these changes?");
inline constexpr QLatin1String ABOUT_TO_REMOVE_THIS_RECORD(
    "You are about to remove this record.\n\nThere are no related items.\n\nContinue with delete?");
inline constexpr QLatin1String DO_NOT_SERVICE("Disabled because this customer is designated \"Do Not Service\"");
inline constexpr QLatin1String AMOUNT_GREATER_THAN_ZERO("Please enter an amount greater than zero");
inline constexpr QLatin1String
    OTHER_CALENDARS_DENIED("Adding appointments to calendars other than your own is not permitted. \n\n"
                           "Please contact your system administrator.");

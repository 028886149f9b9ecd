#pragma once

class QString;

// Two searches that a match may have besides its criteria; the server narrows its list by them.
void AskWaitingPeriod(const QString& match);     // who has worked little since he was hired
void AskEligibilityReport(const QString& match); // who has a balance of sick or vacation hours, but no work

#pragma once

class TQORNumEdit;

// A markup is a factor of the pay, a margin a percentage of the bill. Who has just typed 42 as a markup is asked
// whether he means 1.42; true: he does, and that is in the field.
bool AskAboutMarkup(TQORNumEdit& markup);

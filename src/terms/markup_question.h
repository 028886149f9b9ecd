#pragma once

class TQORNumEdit;

// A markup is a factor of the pay, a margin a percentage of the bill. Who types 42 as a markup is asked whether he
// means 1.42.
void AskAboutMarkup(TQORNumEdit& markup);

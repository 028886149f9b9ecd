#pragma once

#include "papers/paper_run.h"

// The papers of this folder, read once. Each is named like the screen that prints it.
const Papers& DossierPapers();

// Tells a run who prints: his rights, and what the office has configured.
void GiveCircumstances(PaperRun& run);

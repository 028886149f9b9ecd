#pragma once

void ExploreUserFolder(); // in the desktop's file browser
void ExploreDatabaseFolder();

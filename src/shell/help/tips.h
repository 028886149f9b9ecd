#pragma once

bool ShouldShowTipOfTheDay(); // the user's own choice, if he may see them
void ShowTipOfTheDay();

#pragma once

bool ShouldShowTipOfTheDay(); // the user's own choice
void ShowTipOfTheDay();

/*
 * Lets other code open the window with the search tips.
 */
#pragma once

void ShowSearchTips();

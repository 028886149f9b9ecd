/*
 * Declares a single call, without arguments or result, that shows the search tips.
 */
#pragma once

void ShowSearchTips();

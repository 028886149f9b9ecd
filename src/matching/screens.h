#pragma once

// Registers how the screens of matches are opened.
void RegisterMatchingScreens();

void RegisterMatchWindow(); // answers SeedMatch and MatchLike
void RegisterQuickView();
void RegisterOrderKindChoice(); // of orders for people who were found before

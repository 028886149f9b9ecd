#pragma once

void RegisterAllScreens(); // how each of them is opened; a menu item whose screen nobody registers is grey

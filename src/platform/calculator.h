#pragma once

void ShowCalculator(); // the desktop's own. An open one comes forward, where it knows how to

#pragma once

void EndSession(); // stores what the next one begins with; nothing of it can keep the program from ending

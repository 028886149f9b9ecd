#pragma once

void ShowScreenList(); // all open screens, to pick, arrange and close them

#pragma once

void ShowWebTimecards(); // that employees have entered on the portal
void ShowPayslips();     // of the time-sheet service

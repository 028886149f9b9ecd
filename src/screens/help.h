#pragma once

enum class Manual { User, Administrator, Accounting };

void ShowManual(Manual manual); // in the web-browser screen, from the address that the office has configured

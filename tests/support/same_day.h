#pragma once

#include "support/days.h"
#include "support/test_database.h"

#include <ctime>

extern "C" void BeginClock();

// It is ten o'clock on Wednesday, 12 May 2027, until the process ends: for tests whose plain files tell all days that people read.
struct SameDay {
    SameDay() {
        ::setenv("TZ", "America/Chicago", 1);
        ::tzset();
        std::tm day{};
        day.tm_year = 127, day.tm_mon = 4, day.tm_mday = 12, day.tm_hour = 10, day.tm_isdst = -1;
        ::setenv("CLOCK_FROM", std::to_string(std::mktime(&day)).c_str(), 1);
        ::setenv("LD_PRELOAD", (TestDatabase::build() / "tests/libclock.so").c_str(), 1); // what is started has the same day
        BeginClock();
        today = QDate::currentDate();
    }
};

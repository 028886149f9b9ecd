#pragma once

#include <functional>

class QWidget;

// What the parts of an order's page "Job Posting" know about the order. Its fields are found by their names.
struct PostedJob {
    QWidget& page;
    bool isCareer;
    const char *description, *lowestWage, *highestWage; // what is posted unless the page says more
    std::function<bool()> mayChange;                    // the order is ours to save
};

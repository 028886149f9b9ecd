#pragma once

struct Opening;

// The way on the map that the office uses: from an employee's home to where he works (an assignment), or from the
// branch to a contact.
void ShowRouteMap(const Opening& about);

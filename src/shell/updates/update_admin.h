#pragma once

// The administrator decides when the office moves to a new build: how far the workstations have fetched it, what the
// maker offers, and the change of the database itself.
void AdministerUpdates(bool earlyRelease);

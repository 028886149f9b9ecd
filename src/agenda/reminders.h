#pragma once

// Shows the current user the earliest appointment whose alarm is due and has not rung yet. Called every half minute.
void RemindOfNext();

#pragma once

void ShowInterchangeImport(); // of time-activity files, and of all that can be converted to them

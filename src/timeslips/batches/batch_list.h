#pragma once

void LoadTimecardEntry(); // all batches of time slips

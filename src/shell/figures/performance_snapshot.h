#pragma once

void ShowPerformanceSnapshot(); // key figures of the agency, or of one user, as gauges and as a list

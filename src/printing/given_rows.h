#pragma once

class PaperRun;

void GiveRows(PaperRun& run); // those that take more than a SELECT

#pragma once

void ShowReportList(); // every report of the catalogue, whoever may see it

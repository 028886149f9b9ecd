#pragma once

class QLabel;
class QTableView;

QLabel* addEmptyNote(QTableView& list); // stands there as long as the list has no rows

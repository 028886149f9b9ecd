#pragma once

class QTabWidget;

void fitPageNames(QTabWidget& pages, int room); // closer together where not all of them have room, as on a small screen

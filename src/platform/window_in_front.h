#pragma once

class QWidget;

// The window that gets what is typed: the one that was opened or used last. The desktop follows, some time later. It is
// also the parent of a message, and who closes leads back to the one before. Windows that come unasked
// (Qt::WA_ShowWithoutActivating) wait until somebody goes to them. Whoever has gone to another program meanwhile keeps the
// keyboard there: what opens then lies behind it, and the desktop marks ours.
QWidget* windowInFront();

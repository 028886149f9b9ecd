#pragma once

// Lets windows repaint and a Cancel button be pressed during long work. Other input waits, so nothing else starts.
void pump();

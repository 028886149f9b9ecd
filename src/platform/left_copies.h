#pragma once

// A client that ended badly has left its copies of letters and résumés behind. They go when the next one starts, but for
// those that some program still shows; and none while other clients of this user are at work.
void removeLeftCopies();

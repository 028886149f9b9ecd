#pragma once

class TQORxEdit;

// "IL - 8292", out of the codes of one policy. What is picked counts as typed.
bool LookUpWCCode(TQORxEdit& edit);

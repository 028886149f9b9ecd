#pragma once

// Tells the fields, lists and captions of all screens who is logged in and what the office has configured. After each
// login, when the user, his rights and the settings have been read.
void PrepareFields();

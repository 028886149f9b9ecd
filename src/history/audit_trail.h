#pragma once

struct Opening;

// Who made a record and who changed what in it; `context` is the kind of the record, `owner` its key.
void LoadAuditTrailForm(const Opening& record);

#pragma once

// Makes a batch, or changes what is said about one. The batch's key; 0 when it was given up.
int EditBatchProperties(int batch = 0);

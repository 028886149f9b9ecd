#pragma once

class TQORDatabase;
class UpdatePackages;

void ManageBuilds(TQORDatabase& database, UpdatePackages& packages); // lists, deletes and uploads them

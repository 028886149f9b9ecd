#pragma once

class FormFields;
class QString;
class TEncryptedIniFile;
class TQORGridSQL;

// What people have answered on the intake site comes as a file. It fills a quick application, which is looked at,
// completed and saved like any other: nothing of a file gets into the database by itself.

QString IntakeFault(const TEncryptedIniFile& responses); // why it can't be taken; empty when it can
void FillApplication(FormFields& form, TQORGridSQL& skills, const TEncryptedIniFile& responses);

int YearsOfExperience(const QString& told); // "18M", "3Y", or months; 0: none told

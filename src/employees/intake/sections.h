/*
 * Declares the sections in which an applicant's application, availability, schools and past
 * employers are entered, each adding its fields to what Section does.
 */
#pragma once

#include "employees/intake/section.h"
#include "screens/places/postal_address.h"

// What an applicant tells about himself besides his name and address.

class TQORCombo;
class TQORMaskEdit;
class TQORNumEdit;
class TQORxDate;
class TQORxEdit;
class TQORxPhone;

class ApplicationSection : public Section {
public:
    ApplicationSection(FormFields& form, QWidget& area);

private:
    void LoadNew() override;
    TQORxDate& date_;
};

class AvailabilitySection : public Section {
public:
    AvailabilitySection(FormFields& form, QWidget& area);

private:
    void LoadNew() override;
    // Points to fields that the form made.
    QList<TQORNumEdit*> hours_; // of each day
};

class EducationSection : public Section {
public:
    // Number is 1 or 2.
    EducationSection(FormFields& form, QWidget& area, int number);
    TQORxEdit& pdeInstiName;

private:
    PostalAddress address_;
};

class PastEmployerSection : public Section {
public:
    // Number runs from 1 to 3; it picks the address name.
    PastEmployerSection(FormFields& form, QWidget& area, int number);
    TQORxEdit& pdeCompName;

private:
    PostalAddress address_;
};

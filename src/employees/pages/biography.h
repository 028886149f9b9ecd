#pragma once

#include "employees/pages/text_page.h"

class PicturePanel;
class QuickView;
class TQORCheckbox;

// What is told about an employee, his picture, whether both may be published, and all else about him at a glance.
class EmployeeBiography : public TextPage {
public:
    EmployeeBiography(FormFields& form, std::function<QString()> whose);

    void Loaded(const QString& employee) override;
    bool Changed() const override;
    void Store(const QString& employee) override;
    void Stored(bool added) override;
    void SecurityChanged() override;

private:
    struct TextAndPicture;
    EmployeeBiography(FormFields& form, TextAndPicture& both, std::function<QString()> whose);

    QByteArray Read() override;
    void Shown() override { enableBoxes(); }
    void enableBoxes();

    PicturePanel& picture_;
    TQORCheckbox &publishText_, &publishPicture_;
    QuickView* glance_;
    bool pictureChanged_ = false;
};

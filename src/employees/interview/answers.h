#pragma once

#include "controls/form/form_part.h"

#include <QMap>

// What an employee has answered. Each answer is written as soon as its question is left, so that nothing of a long talk
// is lost; until the next save all of them can be taken back.
class InterviewAnswers : public FormPart {
public:
    InterviewAnswers(FormFields& form, const QString& employee) : FormPart(form), employee_(employee) {}

    QString To(const QString& question) const { return answers_.value(question); }
    void Write(const QString& question, const QString& answer); // an empty one is none
    void TakeBack();

    void Loaded(const QString& employee) override;
    bool Changed() const override { return answers_ != saved_; }
    void Stored(bool) override { saved_ = answers_; }

private:
    const QString employee_;
    QMap<QString, QString> answers_, saved_;
};

#pragma once

#include "controls/form/form_part.h"

#include <QObject>

class JobDetails;
class LateLabel;
class QLabel;
class QPushButton;
class TQORCombo;
class TQORNumEdit;
class TQORxDate;
class TQORxEdit;

// An order on the agency's portal. What shall happen to it there happens with the next save.
class PortalPosting : public QObject, public FormPart {
public:
    PortalPosting(FormFields& form, JobDetails& details);

    TQORxDate &begin, &end;
    TQORxEdit& title;
    TQORNumEdit &rateFrom, &rateTo;
    TQORCombo& replyTo;

    void Loaded(const QString& key) override;
    bool Changed() const override { return action_ != None; }
    bool Refuses() override;
    void Store(const QString& key) override { order_ = key; }
    void Stored(bool added) override;

private:
    enum Action : char { None = 'X', Submit = 'S', Post = 'P', Remove = 'R' };
    void addAction(const char* caption, Action action);
    void choose(Action action);
    QString follow(); // the portal; gives what the user is told about it
    void demandDetails(bool isWanted);
    void enableActions(const QString& standing);
    void showPlace(QLabel& label) const;

    JobDetails& details_;
    LateLabel &place_, &status_;
    QPushButton& actions_;
    Action action_ = None;
    QString order_;
};

#pragma once

#include "controls/form/form_part.h"
#include "platform/web_service.h"

#include <QObject>

class JobDetails;
class LateLabel;
class PortalPosting;
class QGroupBox;
class QLabel;
class QUrl;
class TQORHoverLabel;
class TQORxDate;
class WebView;

// What it wants to know about the order. The order's fields are found by their names.
struct PostedJob {
    QWidget& page;
    bool isCareer;
    const char *description, *lowestWage, *highestWage; // what is posted unless the page says more
};

// An order at the job-posting service. It is sent to the service's own page, where the recruiter finishes it; the
// page that he reaches then tells how it ended.
class ServicePosting : public QObject, public FormPart {
public:
    ServicePosting(FormFields& form, QGroupBox& group, const PostedJob& job, const JobDetails& details, const PortalPosting& portal);

    void Loaded(const QString& key) override;
    void Forget();
    void OwnerChanged(); // only web publishers' orders are posted

private:
    void showStatus(QLabel& label);
    void proposeExpiry();
    void post();
    ServiceFields describeJob(int company) const;
    QString chosenSites() const;
    void openPage(const QString& address, const ServiceFields& fields);
    void arrived(const QUrl& address);
    void closePage();
    void inactivate();
    QString owner() const;
    bool eventFilter(QObject* page, QEvent* event) override;

    const PostedJob job_;
    const JobDetails& details_;
    const PortalPosting& portal_;
    QGroupBox& group_;
    TQORxDate& expires_;
    TQORxDate &posted_, &inactivated_, &updated_; // the status tells them
    LateLabel& status_;
    TQORHoverLabel &send_, &takeDown_;
    WebView* page_ = nullptr;
    QString order_;
};

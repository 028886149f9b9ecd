#pragma once

#include "controls/form/form_fields.h"
#include "orders/posting/job_details.h"
#include "orders/posting/portal_posting.h"
#include "orders/posting/service_posting.h"

#include <QGroupBox>

// The page from which an order is published as a job, on the agency's portal and at a posting service.
struct JobPosting {
    JobPosting(FormFields& form, const PostedJob& job)
        : commonGroup(form.group("Common Details")), details(form), portalGroup(form.group("Linqo Details")), portal(form, details),
          serviceGroup(form.group("Data Frenzy Details")), service(form, serviceGroup, job, details, portal) {}

    void Forget() { // how the order stands of which this one is a copy
        portal.Loaded({});
        service.Forget();
    }

    QGroupBox& commonGroup;
    JobDetails details;
    QGroupBox& portalGroup;
    PortalPosting portal;
    QGroupBox& serviceGroup;
    ServicePosting service;
};

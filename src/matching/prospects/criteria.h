#pragma once

#include <QString>

#include <optional>

// One condition of a prospect list.
struct ProspectCriterion {
    int item = 0; // what it asks about, a row of ZSCriteria
    QString description, condition, value, value2;
    int group = 0; // 0: must hold; of each other group one has to
    QString GroupText() const { return group == 0 ? QString("Required") : "Group " + QString::number(group); }
    bool operator==(const ProspectCriterion&) const = default;
};
std::optional<ProspectCriterion> EditProspectCriterion(const ProspectCriterion& criterion); // none: he gave it up

// The name, the options and the criteria of a list. Its key, or that of the new one; empty: nothing was saved.
QString EditProspectList(const QString& list);

struct ChosenList {
    QString list; // empty: none; a new one has no key yet
    bool modify = false;
};
std::optional<ChosenList> ManageProspectLists();

void RegisterProspects();

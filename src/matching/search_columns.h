#pragma once

// What employees are searched by, as far as the program has to know it: the catalogue's numbers.
namespace SearchFor {
enum Column {
    CurrentAssignments = 59,
    AllAssignments = 61,
    Branch = 62,
    PostalCode = 70,
    ServiceArea = 73,
    Skill = 87,
    WorkedForCustomer = 126,
    CareerServiceArea = 128,
    Status = 129,
    DOT = 130,
    Temporary = 141,
    TemporaryToHire = 142,
    Career = 143,
    Contract = 144,
    OtherPlacement = 145,
    PlacementComment = 146,
    ResumeWords = 170,
    WeeklyHours = 172,
    ResidencePostalCode = 189,
    AvailabilityPercentage = 266,
    CustomSchedule = 281,
    WorksForCustomer = 315
};
}

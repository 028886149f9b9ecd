/*
 * Holds the stock sentences for the notes and tasks of the demo data, one list for each occasion
 * on which such a text is written. There is no logic here: the lists are plain text with marks in
 * braces, to be replaced before a sentence is shown. By the sentences around them, {E} is the
 * employee, {C} the contact at the customer, {O} the customer's firm, {T} a job title and {D} a
 * day. The marks differ from list to list. A const object stays local to its file unless declared
 * extern first, so a new list needs that declaration in words.h.
 */
#include "words.h"

namespace demo {

// Impressions from a first talk with an applicant. The marks in use are {E} and {T}. One mark may
// occur twice in a sentence, as {E} does in the first, so a replacement that stops at the first
// hit would leave braces in the text.
const Words interviews = {"Interviewed {E}. Calm, speaks clearly, knows the work of a {T}. I would put {E} in front of any customer.",
                          "{E} came in without an appointment. Clean, on time, brought both IDs. Good fit for {T} jobs. Check references.",
                          "Interview with {E}. Wants first shift, has a car, can start at once. Test results are in the record.",
                          "{E} knows the trade, but has changed jobs often. Start with something short.",
                          "Talked with {E} for half an hour. Friendly, a little shy, excellent hands. Ask again about weekends."};

// Calls with people who look for work or may want other work. Some entries need {T} or {D} besides
// {E}, so all three must be at hand whichever entry is picked, and {D} has to be a day after the
// call. The first entry consists of two literals that the language joins, hence the space after
// "Will". A comma forgotten between two entries would join them in the same way, without an error.
const Words employeeCalls = {"Called {E}. Still looking, prefers first shift and nothing north of the river. Will "
                             "take $1 less for a place near the train.",
                             "Left a message for {E} about an opening. Try again after 4 PM.",
                             "{E} can start within a week. Needs to know the parking situation.",
                             "Talked with {E} about overtime. Happy to work Saturdays, no Sundays.",
                             "{E} turned down a job, too far without a car. Keep for something on the bus line.",
                             "{E} has a new phone. Record changed.",
                             "Asked {E} for a current resume. The one on file ends two years ago.",
                             "{E} recommends a friend with the same skills. Sent the application link.",
                             "Second call to {E}, no answer. Sent a text message.",
                             "{E} came in for the skills test. Better than last time, results are in the record.",
                             "{E} wants permanent work in the long run. Told about temp-to-hire orders.",
                             "{E} is away until {D} and calls us when back.",
                             "{E} asked which papers we still need. Only the second identification.",
                             "{E} would like to hear of work as {T} only, nothing else any more."};

// Each entry names {C}; {O} and {D} come up in a few. "Call again on {D}" and "known by {D}" make
// sense with a day that is still ahead when the note is written. The entry on the no-show runs
// over two literals and needs the space before the first closing quote.
const Words customerCalls = {
    "{C} is new in the job and wants to know how we check references. Sent the two-page summary.",
    "Short call. {C} has all the people {O} needs until the end of the quarter.",
    "{C} asks whether we also do background checks for their own people. Will send a price.",
    "Went through last month's invoices with {C}. One rate was old, corrected from this week on.",
    "{C} would rather have the same two people again than new ones. Noted it for the next order.",
    "Showed {C} how hours can be approved on the web. Starts with one department.",

    "Stopped by with doughnuts. {C} showed me the new line. They will need six people in spring.",
    "{C} is happy with our people, not with the time cards. Sent the web time card brochure.",
    "Called {C} to ask about the summer. Budget will be known by {D}, call then.",
    "{C} says the other agency is 50 cents cheaper. Explained what our markup covers. Keeps the order with us.",
    "Lunch with {C}. Two people retire this year, one of them in accounting. Possible career order.",
    "{C} complained about a no-show this morning. Apologized, sent a replacement within two hours and credited the "
    "first hour.",
    "Left a message for {C}. Assistant says mornings are best.",
    "Walked the plant with {C}. Wrote down shoes, glasses and hearing protection for the work site record.",
    "{C} asked for a quote for ten packers, four weeks, second shift. Sent it the same day.",
    "{C} has moved to another building. New address is in the record.",
    "{C} will not need anybody this month. Call again on {D}.",
    "Presented our evaluation results to {C}. 94 of 100. Asked for a letter that we may show."};

// Talks about an order before or while it is being filled. No entry has {E}, so a note can be
// drawn here when nobody has been sent yet; a new sentence with {E} would end that. One entry
// needs {T}.
const Words orderNotes = {"Asked {C} about the parking and the dress code. Both are in the order now.",
                          "{C} wants to see everybody for ten minutes before the first day.",
                          "Three people are interested. {C} prefers somebody who lives close.",
                          "{C} confirms rates and hours by mail.",
                          "{C} needs the {T} by Monday at the latest. The last one left without notice.",
                          "Sent two resumes to {C}. Will hear tomorrow.",
                          "{C} raised the pay by a dollar. Called everybody who had turned it down.",
                          "Went through the list with {C}: no experience needed, but must be able to stand all day.",
                          "{C} extends the order by four weeks.",
                          "Background check is back and clear. Told {C}."};

// In each entry the person has turned up, so the list does not suit an assignment that is still to
// begin or one where nobody came. {C} appears in some entries, {E} in all of them.
const Words firstDays = {"First day. {E} arrived early and found the supervisor. All good.",
                         "{E} is there. The badge comes tomorrow, {C} signed {E} in by hand.",
                         "{C} says {E} works as if it were the second month.",
                         "{E} came ten minutes late, the bus. Takes the earlier one from tomorrow on."};

// Calls during an assignment. Most entries need both {E} and {C}, a few just one of them. Several
// speak of time already worked, such as 90 days, a last pay stub or being late twice in a week, so
// they read oddly for somebody who has just begun; firstDays has the sentences for that. No
// sentence says he or she, so that it fits whoever is put in.
const Words assignmentCalls = {"{E} called in sick, fever. Told {C} and found cover for today. Back tomorrow.",
                               "{E} asks for a raise after 90 days. Attendance is perfect. Will talk to {C}.",
                               "{E} was ten minutes late twice this week. Talked about it, child care is settled now.",

                               "{C} has put {E} on the newer line. Two others learn from {E} now.",
                               "{E} asks for the early shift next month, the child starts school. {C} will see.",
                               "Everything in order. {E} would like to work some Saturdays, {C} keeps that in mind.",
                               "{C}: {E} is quick, but forgets the glasses. Reminded {E}, sent a second pair.",
                               "{E} has a cold and comes anyway. Told {E} to stay home for a day, {C} agrees.",
                               "Talked with both. {C} praises {E}, {E} praises the canteen.",
                               "{E} had a question about the last pay stub: the overtime of the holiday week. Explained it.",
                               "{C} moves to another hall next week. {E} knows the new gate and the new parking lot.",
                               "Checked in with {C}. {E} learns quickly and asks good questions.",
                               "{C} wants {E} to stay two weeks longer. {E} agrees.",
                               "{E} says the work is heavier than described. {C} will rotate people every two hours.",
                               "{C} thinks about hiring {E}. Explained the fee and the hours that count toward it.",
                               "Hours for last week were missing. {C} approves them today."};

// Things still to be done, so they are worded as requests and have no full stop, unlike the notes
// above, which tell what has happened. Two entries share a row, which makes a missing comma easy
// to overlook. {T} occurs in one of them.
const Words personTasks = {"Ask {E} how the first week was",  "Tell {E} about the opening for a {T}",
                           "Get a copy of {E}'s certificate", "Call {E} about next week",
                           "Check references of {E}",         "Remind {E} of the safety class",
                           "Ask {E} for a current resume",    "Send {E} the papers for the first day"};

} // namespace demo

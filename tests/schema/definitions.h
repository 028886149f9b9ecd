#pragma once

#include "two_records.h"

#include <regex>

// What the text of a procedure, view, function or trigger tells of the values that it asks for.

// The columns and parameters that it compares, each with the values that it names there.
using Compared = std::map<std::string, std::set<std::string>>;

inline Compared comparedIn(const std::string& definition) {
    static const std::regex literal("'[^']*'|\\d+"), when("WHEN ('[^']*'|\\d+)"), chosen("\\bCASE (?:\\w+\\.)?(@?\\w+) "),
        compared("(?:\\b(?:WHERE|AND|OR|ON|WHEN|IF|NOT) |\\()(?:\\w+\\()*(?:\\w+\\.)?(@?\\w+)\\)?(?:, '?\\w*'?\\))* "
                 "(?:NOT )?(?:=|<>|<=|>=|<|>|LIKE|IN|IS|BETWEEN)(?: \\(?((?:'[^']*'|\\d+)(?:, (?:'[^']*'|\\d+))*))?");
    const std::sregex_iterator end;
    Compared all;
    const auto note = [&](const std::string& name, const std::string& list, const std::regex& one, std::size_t group) {
        std::set<std::string>& values = all[lower(name)];
        for (std::sregex_iterator each(list.begin(), list.end(), one); each != end; ++each) values.insert((*each)[group]);
    };
    for (std::sregex_iterator each(definition.begin(), definition.end(), compared); each != end; ++each)
        note((*each)[1], (*each)[2], literal, 0);
    static const std::regex limited("[ (](?:\\w+\\.)?(@?\\w+) (?:<=|>=|<|>) (\\d+)"); // also what is just above
    for (std::sregex_iterator each(definition.begin(), definition.end(), limited); each != end; ++each)
        all[lower((*each)[1])].merge(std::set{(*each)[2].str(), std::to_string(std::stoi((*each)[2]) + 1)});
    static const std::regex joined("(?:=|<>) \\w+\\.(\\w+)"); // also what a code is looked up by
    for (std::sregex_iterator each(definition.begin(), definition.end(), joined); each != end; ++each) all[lower((*each)[1])];
    for (std::sregex_iterator each(definition.begin(), definition.end(), chosen); each != end; ++each) {
        const std::size_t from = std::size_t(each->position());
        note((*each)[1], definition.substr(from, definition.find("END", from) - from), when, 1);
    }
    return all;
}

// The columns that it measures each column against.
inline Compared measuresIn(const std::string& definition) {
    static const std::regex measured("(\\w+)\\)* (?:<=|>=|<|>) (?:\\w+\\()*(?:\\w+\\.)?([A-Z]\\w+)\\b(?!\\()");
    Compared all;
    for (std::sregex_iterator each(definition.begin(), definition.end(), measured), end; each != end; ++each)
        all[lower((*each)[1])].insert(lower((*each)[2])), all[lower((*each)[2])].insert(lower((*each)[1]));
    return all;
}

// The columns that it compares each parameter with.
inline Compared partnersIn(const std::string& definition) {
    static const std::regex like("(\\w+) LIKE @"), first("(\\w+)\\)? (?:=|<>|<=|>=|<|>|LIKE) (?:\\w+\\()?(@\\w+)"),
        last("(@\\w+)\\)? (?:=|<>|<=|>=|<|>|IN) \\(?(?:\\w+\\.)?([A-Z]\\w+)");
    const std::sregex_iterator end;
    Compared all;
    for (std::sregex_iterator each(definition.begin(), definition.end(), first); each != end; ++each)
        all[lower((*each)[2])].insert(lower((*each)[1]));
    for (std::sregex_iterator each(definition.begin(), definition.end(), last); each != end; ++each)
        all[lower((*each)[1])].insert(lower((*each)[2]));
    for (std::sregex_iterator each(definition.begin(), definition.end(), like); each != end; ++each)
        all["@find"].insert(lower((*each)[1])); // what is typed is made a pattern first
    return all;
}

// The screens whose right it asks for.
inline std::set<std::string> rightsIn(const std::string& definition) {
    static const std::regex right("(?:RightTo|MaySee)\\('(\\w+)'\\)");
    std::set<std::string> all;
    for (std::sregex_iterator each(definition.begin(), definition.end(), right), end; each != end; ++each) all.insert((*each)[1]);
    return all;
}

inline std::set<std::string> wordsOf(const std::string& text) {
    std::set<std::string> words;
    std::string word;
    for (const char letter : text + ' ')
        if (std::isalnum(static_cast<unsigned char>(letter)) || letter == '_')
            word += char(std::tolower(letter));
        else if (!word.empty())
            words.insert(std::exchange(word, ""));
    return words;
}

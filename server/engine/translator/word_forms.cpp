/*
 * Turns one word into a full-text query that matches any of its forms. basesOf strips endings to
 * guess the words it may come from, and formsOf inflects each of these, then sorts, removes
 * doubles and joins them with OR. Words under three letters, or with anything but a to z, are only
 * lowered and quoted.
 */
#include "engine/translator/full_text.h"

#include "engine/values/text_order.h"

#include <algorithm>
#include <vector>

// The forms of an English word by its rules: weld, welds, welded, welding. What nobody writes among them does no harm.

namespace engine {
namespace {

bool isVowel(char c) { return std::string_view("aeiou").find(c) != std::string_view::npos; }

bool hisses(const std::string& word) { // boxes, not boxs
    return word.ends_with("s") || word.ends_with("x") || word.ends_with("z") || word.ends_with("ch") || word.ends_with("sh");
}

bool doubles(const std::string& word) { // plan, planned
    const std::size_t size = word.size();
    // One vowel between consonants at the end: "plan" doubles, "rain" does not.
    return size > 2 && !isVowel(word[size - 3]) && isVowel(word[size - 2]) && !isVowel(word.back()) &&
           std::string_view("wxy").find(word.back()) == std::string_view::npos;
}

bool isSyllable(const std::string& word) { return std::ranges::count_if(word, isVowel) == 1; }

std::vector<std::string> basesOf(const std::string& word) {
    std::vector<std::string> bases{word};
    const auto add = [&](std::string base) {
        // A stripped base needs three letters and a vowel or y, so "string" does not yield "str".
        if (base.size() > 2 && std::ranges::any_of(base, [](char c) { return isVowel(c) || c == 'y'; })) bases.push_back(std::move(base));
    };
    const auto without = [&](std::size_t end) { return word.substr(0, word.size() - end); };
    if (word.ends_with("ies") || word.ends_with("ied"))
        add(without(3) + "y");
    else if (word.ends_with("es") && hisses(without(2)))
        add(without(2));
    if (word.ends_with("s") && !word.ends_with("ss")) add(without(1));
    for (const std::string_view end : {"ed", "ing"}) {
        // Leaves a stem of at least two letters, which the look at its last two below needs.
        if (!word.ends_with(end) || word.size() < end.size() + 2) continue;
        const std::string stem = without(end.size());
        if (!doubles(stem) || !isSyllable(stem)) add(stem); // rated comes from rate, not from rat
        add(stem + "e");
        // Undoes the doubling: "planned" leaves "plann", then "plan".
        if (stem.back() == stem[stem.size() - 2]) add(stem.substr(0, stem.size() - 1));
    }
    return bases;
}

} // namespace

std::string formsOf(std::string_view given) {
    const std::string word = lowerText(given);
    const bool plain = word.size() > 2 && std::ranges::all_of(word, [](char c) { return c >= 'a' && c <= 'z'; });
    std::vector<std::string> forms{word};
    if (plain)
        for (const std::string& base : basesOf(word)) {
            const std::string stem = base.substr(0, base.size() - 1);
            // "study" becomes "studies", but "play" becomes "plays".
            const bool changesY = base.back() == 'y' && !isVowel(stem.back());
            forms.insert(forms.end(), {base, changesY ? stem + "ies" : base + (hisses(base) ? "es" : "s")});
            if (base.back() == 'e') {
                forms.insert(forms.end(), {base + "d", stem + "ing"});
            } else {
                forms.insert(forms.end(), {changesY ? stem + "ied" : base + "ed", base + "ing"});
                if (doubles(base)) forms.insert(forms.end(), {base + base.back() + "ed", base + base.back() + "ing"});
            }
        }
    // unique drops only equal neighbours, so the sort must come first.
    std::ranges::sort(forms);
    forms.erase(std::unique(forms.begin(), forms.end()), forms.end());
    std::string all;
    // "weld" gives ("weld" OR "welded" OR "welding" OR "welds").
    for (const std::string& form : forms) all += (all.empty() ? "(\"" : " OR \"") + form + "\"";
    return all + ")";
}

} // namespace engine

/*
 * Picks the name, address, telephone and email of a resume's writer out of its lines. The finder
 * keeps its result and its place in the text as shared state, so its steps run in one order: the
 * email comes first because it helps to judge names, and the line of the name then decides where
 * telephone and address are looked for first. Names compete by points and telephones by their
 * labels, while a town is taken from the first line that passes the tests. What rests on weak
 * signs is still returned, but its sure flag stays false.
 */
#include "letters/resumes/parser/findings.h"

#include <QRegularExpression>

using Pattern = QRegularExpression;
static constexpr auto AnyCase = Pattern::CaseInsensitiveOption;

namespace {

QString lettersOf(const QString& text) { // as they stand in an address for mail
    QString letters;
    // The decomposition has split an accented letter into its plain letter and its marks, and the
    // marks fall out here: "Nguyễn" gives "nguyen". A word in another script gives an empty
    // string.
    for (const QChar c : text.normalized(QString::NormalizationForm_KD).toLower())
        if (c.unicode() < 128 && c.isLetter()) letters += c;
    return letters;
}

QString withoutLabel(QString address) {
    static const Pattern label("^(?:(?:mailing |home |street )?address:?|street:)\\s*|^I (?:live|reside) (?:at|on) ", AnyCase);
    return address.remove(label);
}

class PersonFinder {
public:
    PersonFinder(const QList<ResumeLine>& lines, const ResumeWords& words) : lines_(lines), words_(words) {}

    ReadPerson Find() {
        findEmail();
        findName();
        findTelephone();
        findAddress();
        return person_;
    }

private:
    static bool isHead(const ResumeLine& line) { return line.section == ResumeSection::Head || line.section == ResumeSection::Contact; }

    void findEmail() {
        // The lookbehind keeps a match from starting inside a word. Without it "noreply@" would be
        // refused at its n and then be found again from its o on.
        static const Pattern email("(?<![\\w.+%-])(?!no-?reply|do-?not-?reply)[\\w.+%-]+@[\\w-]+(?:\\.[\\w-]+)+",
                                   AnyCase | Pattern::UseUnicodePropertiesOption); // not a job board's
        // Two passes: an address in the head or among the contacts wins over one further down,
        // even if that one stands earlier. Those of references are left out of both.
        for (const bool inHead : {true, false})
            for (const ResumeLine& line : lines_)
                if (person_.email.isEmpty() && line.section != ResumeSection::References && isHead(line) == inHead)
                    person_.email = email.match(line.text).captured();
    }

    // --- The name

    void findName() {
        // A candidate needs more than this, and the first line alone gives just 25.
        int best = 25; // standing first makes no name
        largest_ = 0;
        for (const ResumeLine& line : lines_) largest_ = qMax(largest_, line.size);
        // A size that more than two lines share is that of the plain text or of the headings and
        // says nothing about a name. Two are allowed, as first and last name may have a line each.
        // With 0, isLargest is false for every line.
        if (std::count_if(lines_.begin(), lines_.end(), [this](const ResumeLine& line) { return line.size == largest_; }) > 2) largest_ = 0;
        for (qsizetype i = 0; i < lines_.size(); ++i) {
            if (lines_[i].section == ResumeSection::References || lines_[i].isBullet) continue;
            QString text = lines_[i].text;
            // The step forward keeps the second line from being tried again by itself; from here
            // on i is that second line.
            if (isNameInTwoLines(i)) text += ' ' + lines_[++i].text;
            static const Pattern label("^(?:name|candidate|applicant|resume of|r\\x{E9}sum\\x{E9} of|curriculum vitae of|from)\\b:?\\s*",
                                       AnyCase),
                told("\\b[Mm]y name is ((?:\\p{Lu}(?:\\.|[\\p{L}'-]+)\\s*){2,4})"),
                lastFirst("^([\\w.' -]+), ([\\w-]+)((?: [\\w-]+)?)(?: [A-Z]\\.?)?(?=$|\\t)", Pattern::UseUnicodePropertiesOption);
            // The split below cuts at tabs, and "Ann" and "Marlowe" apart would both fail in
            // tryName, which wants two words or more.
            if (static const Pattern apart("^(\\p{Lu}[\\p{L}'.-]+)\\t(\\p{Lu}[\\p{L}'.-]+)$"); i == 0)
                text.replace(apart, "\\1 \\2"); // by two blanks
            // Put like a labelled line, so that the label test below sees it and the name gets the
            // points of a label.
            if (const auto name = told.match(text); name.hasMatch()) text = "Name: " + name.captured(1);
            const bool isLabelled = label.match(text).hasMatch();
            text.remove(label);
            // "Marlowe, Ann B." becomes "Ann Marlowe": the initial behind is matched but not
            // captured. This has to come before the split, which would cut at the comma.
            if (const auto turned = lastFirst.match(text); turned.hasMatch() && isLastFirst(turned, i < 3))
                text = turned.captured(2) + turned.captured(3) + ' ' + turned.captured(1);
            // What may stand around a name without being part of it: a number at the end, a
            // nickname in quotes, brackets, forms of address and ranks. A rank goes only if two
            // more words follow, so that "Major Baker" keeps its first name.
            static const Pattern aside("\\s\\(?\\+?\\d[\\d() .-]{6,}$|\"[^\"]*\"|\\([^)]*\\)|^(?:\\p{Lu}\\p{Ll}{1,3}\\. )+(?=\\S+ "
                                       ")|\\b(?:mr|mrs|ms|dr)\\.\\s|^(?:mr|mrs|ms|dr|prof)\\s",
                                       AnyCase),
                between("\\t|\\||,| - | / |<"),
                rank("^(?:pvt|pfc|spc|cpl|sgt|ssg|ssgt|sfc|msg|msgt|sgm|lt|cpt|capt|maj|ltc|col|gen|private|corporal|sergeant|lieutenant|"
                     "captain|major|colonel|general)\\b\\.?\\s+(?=\\S+ \\S)",
                     AnyCase);
            const QStringList parts = text.remove(aside).remove(rank).split(between);
            for (const QString& part : parts) tryName(part.simplified(), i, isLabelled, part == parts[0], best);
        }
        // No candidate passed, so best is still 25 and a name found here stays unsure.
        if (person_.lastName.isEmpty()) findOnlyName();
        person_.sureName = best >= 60 && !isTurned_;
        // Runs last, because a form that names both parts overrules whatever the points have
        // chosen.
        findNameInForm();
    }

    // "Last name: Marlowe   First name: Ann"
    void findNameInForm() {
        static const Pattern last("\\b(?:last name|family name|surname)\\s*[:\\t]\\s*([^\\t:]+?)(?:\\t|$)", AnyCase),
            first("\\b(?:first name|given names?|forename)\\s*[:\\t]\\s*([^\\t:]+?)(?:\\t|$)", AnyCase);
        QString lastName, firstName;
        // The two labels may stand in different lines, so what was found is kept from line to
        // line. Until both are there nothing is changed, and the line that completes the pair
        // becomes the name's line.
        for (qsizetype i = 0; i < lines_.size() && i < 12; ++i) {
            if (lastName.isEmpty()) lastName = last.match(lines_[i].text).captured(1);
            if (firstName.isEmpty()) firstName = first.match(lines_[i].text).captured(1);
            if (lastName.isEmpty() || firstName.isEmpty()) continue;
            nameLine_ = i;
            person_.lastName = AsName(lastName.trimmed() + " x").chopped(2);
            person_.firstName = AsName(firstName.trimmed() + " x").chopped(2);
            person_.sureName = true;
            return;
        }
    }

    // The word is lowered before it is looked up, so the lists have to be in lower case.
    bool isFirstName(const QString& word) const { return words_.firstNames.contains(word.toLower()); }
    bool isLastName(const QString& word) const { // the lists know no accents
        return words_.lastNames.contains(word.toLower()) || words_.lastNames.contains(lettersOf(word));
    }

    // "Marlowe, Ann", "DE LA CRUZ, Jose"; but "Ann Marlowe, RN".
    bool isLastFirst(const QRegularExpressionMatch& turned, bool isTop) const {
        QStringList before = turned.captured(1).split(' ', Qt::SkipEmptyParts);
        // What follows the comma may be letters behind a name, or a state as in "Joliet, IL".
        if (words_.letters.contains(turned.captured(2).toLower()) || !StateCode(turned.captured(2)).isEmpty()) return false;
        // A known first name behind the comma and none before it is enough in any line. Without
        // that, the last test wants one of the top lines, a single word before the comma apart
        // from particles, and no word of a title or company.
        if (isFirstName(turned.captured(2)) && !isFirstName(before[0])) return true;
        while (before.size() > 1 && words_.particles.contains(before[0].toLower())) before.removeFirst();
        return isTop && before.size() == 1 && !WordsIn(turned.captured(), words_.titles) && !WordsIn(turned.captured(), words_.companies);
    }

    // How he is reached stands near his name.
    bool isNearContact(qsizetype line) const {
        // An at sign or ten digits grouped as a telephone number, in this line or the six below
        // it.
        static const Pattern contact("@|\\d{3}\\)?[ ./-]*\\d{3} ?[.-]? ?\\d{4}");
        for (qsizetype i = line; i < lines_.size() && i < line + 7; ++i)
            if (contact.match(lines_[i].text).hasMatch()) return true;
        return false;
    }

    bool isLargest(qsizetype line) const { return largest_ > 0 && lines_[line].size == largest_; }

    bool isNameInTwoLines(qsizetype line) const {
        // One or two words, the first with a capital. Both lines must have the largest letters,
        // and since findName drops a size that more than two lines share, there are no others of
        // that size.
        static const Pattern name("^\\p{Lu}[\\p{L}.'-]*(?: [\\p{L}.'-]+)?$");
        const auto isPart = [this](qsizetype i) {
            return isLargest(i) && name.match(lines_[i].text).hasMatch() && !WordsIn(lines_[i].text, words_.titles);
        };
        return line + 1 < lines_.size() && isPart(line) && isPart(line + 1);
    }

    void findOnlyName() { // some have one name only
        // A word of three letters or more with a capital, or two or more letters of a script that
        // has no capitals. A lone word proves little, so it must also be the first line or the
        // largest, and have a telephone or email near it.
        static const Pattern word("^(?:\\p{Lu}[\\p{L}'-]{2,}|\\p{Lo}{2,})$"), paper("^(?:resume|cv|r\\x{E9}sum\\x{E9})$", AnyCase);
        for (qsizetype i = 0; i < lines_.size() && i < 8; ++i)
            if (const QString& text = lines_[i].text; (i == 0 || isLargest(i)) && word.match(text).hasMatch() &&
                                                      !paper.match(text).hasMatch() && isNearContact(i) && !WordsIn(text, words_.titles) &&
                                                      !WordsIn(text, words_.companies)) {
                nameLine_ = i;
                person_.lastName = AsName(text + " x").chopped(2);
                return;
            }
    }

    bool inEmail(const QString& word) const {
        // The part behind the last dot is cut off first, so that "com" or "org" can't confirm a
        // name; the rest of the domain counts. Words with fewer than three plain letters would
        // turn up by chance.
        return lettersOf(word).size() > 2 && lettersOf(person_.email.section('.', 0, -2)).contains(lettersOf(word));
    }

    bool endsEmail(const QString& word) const { // "mai.nguyen"
        static const Pattern end("[._-]([A-Za-z]+)\\d*@");
        return end.match(person_.email).captured(1).toLower() == lettersOf(word);
    }

    // Where the last name begins.
    qsizetype lastNameOf(QStringList& parts) const {
        // Long words are judged from their fourth letter on, so "McALLISTER" is judged by
        // "LLISTER". A single letter is an initial and not loud, and a script without capitals
        // fails the last comparison.
        const auto isLoud = [](const QString& word) { // also "McALLISTER"
            const QString end = word.mid(word.size() > 4 ? 3 : 0);
            return word.size() > 1 && end == end.toUpper() && end != end.toLower();
        };
        // The last word isn't loud, which also ends the loop below. The example becomes "Wei Lin
        // ZHANG" and 2 is returned. The test for a dot keeps "J.R. Marlowe" as it is. The caller's
        // list is changed, so it must use the new order with the returned index.
        if (!isLoud(parts.last()) && isLoud(parts[0]) && !parts[0].contains('.')) { // "ZHANG Wei Lin"
            qsizetype loud = 1;
            while (isLoud(parts[loud])) ++loud;
            parts = parts.mid(loud) + parts.mid(0, loud);
            return parts.size() - loud;
        }
        // A last name in front isn't enough, as many words are both. It takes a second sign: three
        // words or more whose last is in no list and not in the email, or an email that ends with
        // the first word.
        const bool mayBeTurned = isLastName(parts[0]) && !isFirstName(parts[0]);
        const bool isUnusual = parts.size() > 2 && !isLastName(parts.last()) && !isFirstName(parts.last()) && !inEmail(parts.last());
        if (mayBeTurned && (isUnusual || endsEmail(parts[0]))) { // "Nguyễn Thị Ánh"
            parts.append(parts.takeFirst());
            return parts.size() - 1;
        }
        // Takes the particles before the last word along, but stops at 1 so that a first name
        // remains. If "van" and "der" are in the list, "Anna van der Berg" goes from 3 to 1.
        qsizetype from = parts.size() - 1;
        while (from > 1 && words_.particles.contains(parts[from - 1].toLower())) --from;
        // With "Ana" before it, the example has "Silva" at 4 and "e" at 3. That leads to
        // "Nascimento" at 2 and, if "do" is a particle, to 1.
        if (from > 2 && (parts[from - 1] == "e" || parts[from - 1] == "y")) { // "do Nascimento e Silva"
            from -= 2;
            while (from > 1 && words_.particles.contains(parts[from - 1].toLower())) --from;
            return from;
        }
        if (from < 2) return from;
        const QString before = parts[from - 1], last = parts.mid(from).join(' ');
        static const Pattern spanish("[\\x{E1}\\x{E9}\\x{ED}\\x{F3}\\x{FA}\\x{F1}]|ez\\b", AnyCase);
        // Three words or more are left here, and the question is whether the one before the last
        // is a middle name or a first of two last names. The email decides if it has that word and
        // not the last one.
        const bool isNamedByMail = isLastName(before) && inEmail(before) && !lettersOf(person_.email).contains(lettersOf(last));
        const bool isOwnName = isLastName(before) || (spanish.match(before).hasMatch() && !isFirstName(lettersOf(before)));
        // Otherwise both must look like last names and something in the whole must look Spanish:
        // "Ana Gómez Ruiz" gives 1 if "Ruiz" is in the list, while "Ann Baker Marlowe" keeps 2.
        const bool areTwo = isOwnName && isLastName(last) && !isFirstName(before) && spanish.match(parts.join(' ')).hasMatch();
        if (!isNamedByMail && !areTwo) return from;
        while (from > 2 && words_.particles.contains(parts[from - 2].toLower())) --from;
        return from - 1;
    }

    // "María del Carmen", "Thị Ánh"; but "Robert James" is Robert.
    bool belongTogether(const QStringList& given) const {
        const auto isParticle = [](const QString& word) { return word == "del" || word == "de"; };
        // Words of one or two letters count as usual, so the initial in "Ann B. Marlowe" doesn't
        // hold the given names together.
        const auto isUsual = [this](const QString& word) { return word.size() < 3 || isFirstName(word) || isLastName(word); };
        return std::ranges::any_of(given, isParticle) || std::ranges::none_of(given, isUsual);
    }

    void tryName(const QString& text, qsizetype line, bool isLabelled, bool isFirst, int& best) {
        static const Pattern name("^[\\p{L}][\\p{L}.'-]*(?: [\\p{L}.'-]+){1,4}$"),
            capitals("^(?:[\\p{Lu}][\\p{L}.'-]*|[\\p{Ll}]{2,3})(?: (?:[\\p{Lu}][\\p{L}.'-]*|[\\p{Ll}]{1,3}))*$"),
            paper("v[i\\x{ED}]tae|\\bresume\\b|r\\x{E9}sum\\x{E9}|\\bapplication\\b", AnyCase);
        // Two to five words. They begin with capitals, except for short ones like "de", or the
        // whole is in small letters, as some write their names.
        if (!name.match(text).hasMatch() || (text != text.toLower() && !capitals.match(text).hasMatch())) return;
        // Letters behind the name are dropped with or without dots, "RN" like "R.N.", as long as
        // two words remain.
        QStringList parts = text.split(' ');
        while (parts.size() > 2 && words_.letters.contains(QString(parts.last()).remove('.').toLower())) parts.removeLast();

        // Kept because lastNameOf may put the words in another order; comparing it with the new
        // first word tells whether it did.
        const QString begin = parts[0];
        const qsizetype from = lastNameOf(parts);
        const QString last = parts.mid(from).join(' ');
        const bool hasInitial = parts[0].size() == 1 || (parts[0].size() == 2 && parts[0].endsWith('.')); // "J. R. Marlowe"
        // A last name in capitals, as in "ZHANG Wei Lin", is a clear sign and doesn't count as
        // turned. The other reasons to turn a name are guesses, and isTurned_ then keeps it from
        // being sure.
        const bool isTurned = parts[0] != begin && begin != begin.toUpper();
        const QString first = hasInitial || isTurned || belongTogether(parts.mid(0, from)) ? parts.mid(0, from).join(' ') : parts[0];
        const bool isKnown = inEmail(last);
        const bool isUsual = parts.size() == 2 && isFirstName(first) && isLastName(last); // "Tom Baker"
        // Some last names are also trades, so a title or company word rules a candidate out unless
        // the email has its last name or both words are known names.
        if (!isKnown && !isUsual && (WordsIn(text, words_.titles) || WordsIn(text, words_.companies) || paper.match(text).hasMatch()))
            return;

        // "Ann Marlowe" in the second line, with "Ann" in the list and "marlowe" in the email,
        // gets 30 + 20 here and 35 below: 85, where 60 make it sure. From the sixth line on the
        // place gives nothing.
        int points = (isFirstName(first) ? 30 : 0) + (isLastName(last) ? 15 : 0) + (isLabelled ? 15 : 0) + qMax(0, 25 - 5 * int(line));
        points += isKnown ? 35 : inEmail(first) ? 25 : 0;
        if (text == text.toUpper()) points += 10;
        // In the first line of the head, large letters make 25 + 40 = 65, which is sure. A
        // telephone or email nearby makes 25 + 15 = 40, which is taken but not sure. Without
        // either sign the first line still gets the 15 if headings follow.
        if (isFirst && text != text.toLower()) { // a name that no list has
            if (isLargest(line))
                points += 40;
            else if (line < 3 && (isNearContact(line) || (line == 0 && lines_.last().part > 0)))
                points += 15;
        }
        if (!isHead(lines_[line]) && !isLargest(line))
            points -= lines_[line].section == ResumeSection::Skills ? 10 : 20; // some begin with a list of skills
        // Of two equal candidates the earlier one stays.
        if (points <= best) return;
        best = points;
        isTurned_ = isTurned;
        nameLine_ = line;
        QStringList written = AsName(first + ' ' + last).split(' ');
        // A word in capitals beside others that aren't is put right by itself. The added " A"
        // leaves it in capitals for AsName and is cut off again; words with dots, such as
        // initials, are left alone.
        for (QString& word : written)
            if (word.size() > 1 && word == word.toUpper() && word != word.toLower() && !word.contains('.'))
                word = AsName(word + " A").chopped(2); // "Soo-jin LEE"
        const QString whole = written.join(' ');
        // The blanks in first tell where it ends: "J. R." has one, so the words 0 and 1 are the
        // first name and the rest is the last. This relies on AsName keeping the number of words.
        person_.firstName = whole.section(' ', 0, first.count(' '));
        person_.lastName = whole.section(' ', first.count(' ') + 1);
    }

    // The lines from the name on, then those above it.
    QList<qsizetype> fromName() const {
        // Line numbers in the order of search, not the lines themselves. If no name was found
        // nameLine_ is 0, and this is the plain order from the top.
        QList<qsizetype> order;
        for (qsizetype i = nameLine_; i < lines_.size(); ++i) order.append(i);
        for (qsizetype i = nameLine_ - 1; i >= 0; --i) order.append(i);
        order.removeIf([this](qsizetype i) { return lines_[i].section == ResumeSection::References; });
        return order;
    }

    // --- Where he can be reached

    void findTelephone() {
        // The patterns that end in $ are matched against the text before a number, so they see the
        // label right in front of it. The digits come out in three groups, without a leading 1.
        static const Pattern number("(?<![\\d-])(?:\\+?1[ .-]?)?\\(?(\\d{3})\\)?[ ./-]*(\\d{3}) ?[.-]? ?(\\d{4})(?!\\d)"),
            mobile("(?:\\bcell(?:ular)?|\\bmobile|\\bc)\\W*(?:phone)?\\W*$", AnyCase), fax("(?:\\bfax|\\bf)\\W*$", AnyCase),
            work("(?:\\bwork|\\boffice|\\bbusiness|\\bo|\\bw)\\W*(?:phone)?\\W*$", AnyCase), abroad("\\+(?!1\\b)\\d{1,3}[ .-]*$"),
            mobileBehind("^\\s*\\((?:cell|mobile|c|m)\\)", AnyCase), other("supervisor|manager:|reference", AnyCase);
        int best = 0;
        for (const qsizetype i : fromName()) {
            const QString& text = lines_[i].text;
            // Numbers among the jobs are still considered as long as nothing better than a work
            // telephone was found.
            if (other.match(text).hasMatch() || (best >= 95 && lines_[i].section == ResumeSection::Jobs)) continue; // his boss's
            for (auto all = number.globalMatch(text); all.hasNext();) {
                const auto match = all.next();
                const QString before = text.left(match.capturedStart());
                if (fax.match(before).hasMatch() || abroad.match(before).hasMatch()) continue;
                const bool isMobile = mobile.match(before).hasMatch() || mobileBehind.match(text.mid(match.capturedEnd())).hasMatch();
                // A mobile telephone beats an unlabelled one, and both beat one at work, which is
                // kept as a last resort and isn't sure. Of equals the first in the order of search
                // stays.
                const int sure = isMobile ? 98 : work.match(before).hasMatch() ? 65 : 95;
                if (sure <= best) continue;
                best = sure;
                person_.sureTelephone = sure > 65;
                person_.isCell = isMobile;
                person_.telephone = match.captured(1) + match.captured(2) + match.captured(3);
            }
            // A good number doesn't end the search at once: a mobile one within eight lines of the
            // name may still replace it.
            if (best >= 95 && i > nameLine_ + 8) return;
        }
    }

    void findAddress() {
        // The groups are town, state and postal code: "Springfield, IL 62701-1234" gives
        // "Springfield", "IL" and "62701". The patterns of states and codes must have no capturing
        // groups of their own, or these numbers would shift. Without a code, something that can
        // end an address has to follow the state.
        static const Pattern town("(?:^|[\\t|,]|\\s-)\\s*(\\p{L}[\\p{L}.' -]*?)(?:,\\s*|\\s+-\\s+|\\s+)\\(?(" + StatePattern() +
                                      ")\\b\\.?\\)?(?:,?\\s*(?:USA?|United States|Canada))?(?:,?\\s*(?:[|-]\\s*)?(" + PostalCodePattern() +
                                      ")(?:-\\d{4})?\\b|(?=\\s*(?:$|[\\t|;/]|-\\s|,?\\s*(?:[(+\\d]|\\S+@))))",
                                  AnyCase);
        QList<qsizetype> order = fromName();
        static const Pattern home("^(?:home|permanent)(?: address)?:\\s*\\d+ \\p{L}", AnyCase); // beside the one where he works
        const auto isHome = [this](qsizetype i) { return home.match(lines_[i].text).hasMatch(); };
        // Brings a labelled home address to the front. If there is none, find_if returns the end
        // and the order stays as it is.
        std::rotate(order.begin(), std::find_if(order.begin(), order.end(), isHome), order.end());
        // The first pass takes just towns with a postal code, wherever they stand in the order;
        // the second those without, under stricter rules.
        for (const bool withCode : {true, false})
            for (qsizetype n = 0; n < order.size() && person_.town.isEmpty(); ++n) {
                const ResumeLine& line = lines_[order[n]];
                const bool isOthers = line.section == ResumeSection::Jobs || line.section == ResumeSection::Schools;
                // Here n counts places in the order of search. Jobs and schools have towns of
                // their own, so their lines count only when near the name.
                if (n >= 14 && isOthers) continue;
                static const Pattern labels("\\b(?:(?:city|town)[/, ]+state(?:[/, &]+zip)?(?: "
                                            "code)?|city|town|state|province|zip|(?:zip|postal) code): *|^(?:city|town)\\t|^I live in ",
                                            AnyCase); // of a form
                const auto match = town.match(QString(line.text).remove(labels));
                if (!match.hasMatch() || match.captured(3).isEmpty() == withCode || (!withCode && !isPlace(match))) continue;
                if (!withCode && FindPeriod(line.text)) continue; // where he worked
                if (!withCode && !isHead(line) && (order[n] < nameLine_ || order[n] > nameLine_ + 3)) continue;
                person_.town = AsName(match.captured(1).section(" - ", -1).trimmed()); // "Welder - Joliet, IL"
                person_.state = StateCode(match.captured(2));
                person_.postalCode = plainCode(match.captured(3));
                townLine_ = order[n];
                // Kept for takeStreet, in case no line has a street in the usual form.
                beforeTown_ = line.text.left(line.text.indexOf(match.captured(1)));
            }
        if (townLine_ < 0) return findForeignAddress();
        // Its own line first, then upwards, then the one below. townLine_ must be set by now,
        // since findStreet and isUnit compare with it.
        for (const qsizetype i : {townLine_, townLine_ - 1, townLine_ - 2, townLine_ - 3, townLine_ + 1})
            if (i >= 0 && i < lines_.size() && person_.street.isEmpty()) findStreet(lines_[i].text, i);
        // Settled before takeStreet has its turn, because what that takes is too loose to be sure.
        // The postal code may have come from findStreet.
        person_.sureAddress = !person_.street.isEmpty() && !person_.postalCode.isEmpty();
        if (person_.street.isEmpty()) takeStreet(beforeTown_);
        if (person_.street.isEmpty() && !person_.postalCode.isEmpty() && townLine_ > 0 && townLine_ - 1 != nameLine_)
            takeStreet(lines_[townLine_ - 1].text);
    }

    // Whatever stands right before the town and has a number: "Highway 12, Mile 4", "N4502 County Road K".
    void takeStreet(QString text) {
        static const Pattern other("@|\\d{3}\\)?[ ./-]*\\d{3} ?[.-]? ?\\d{4}|www|//", AnyCase), digit("\\d"), end("[\\s,|-]+$");
        text = text.section('|', -1).isEmpty() ? text : text.section('|', -1, -1, QString::SectionSkipEmpty);
        text = withoutLabel(text).remove(end).replace('\t', ", ").trimmed();
        // Returns without touching the street, so a caller may try one text after another.
        if (!digit.match(text).hasMatch() || other.match(text).hasMatch() || FindPeriod(text) || text.size() > 50) return;
        // "Highway 12 North Frontage Road, Mile 4" has its comma at 30 and becomes street and
        // unit; "Highway 12, Mile 4" is short and stays whole. With -1, left() returns the whole
        // text.
        const qsizetype comma = text.size() > 30 ? text.lastIndexOf(',', 30) : -1; // there are two lines for it
        person_.street = text.left(comma).trimmed();
        if (comma > 0) person_.unit = text.mid(comma + 1).trimmed();
    }

    // "22 Larkfield Road, Leeds LS6 2QT, United Kingdom", "Gartenstr. 12, 70563 Stuttgart". Its code stays away: here it would be
    // another town's.
    void findForeignAddress() {
        static const Pattern code("\\s*\\b[\\w-]*\\d[\\w-]*\\b\\s*"), digit("\\d"), label("^\\p{L}+:?\\t(?=.*\\d)"),
            townAbroad("^\\d{4,5} \\p{Lu}[\\p{L}. -]+$|^\\p{Lu}[\\p{L} -]+ [A-Z]{1,2}\\d[A-Z\\d]? \\d[A-Z]{2}$");
        for (qsizetype i = 0; i < lines_.size() && i < nameLine_ + 10; ++i) {
            if (!isHead(lines_[i]) || FindPeriod(lines_[i].text)) continue;
            QStringList parts = PartsOf(QString(lines_[i].text).remove(label));
            const auto country =
                std::find_if(parts.begin(), parts.end(), [](const QString& part) { return IsCountry(QString(part).remove(code)); });
            const auto isTown = [this](const QString& part) { return townAbroad.match(part).hasMatch() && !WordsIn(part, words_.streets); };
            // Either a known country, or a part shaped like "70563 Stuttgart" or "Leeds LS6 2QT"
            // that has no word of a street in it.
            if (country == parts.end() && std::ranges::none_of(parts, isTown)) continue;
            // The country goes with whatever follows it. If there was none, country is the end and
            // nothing is erased.
            parts.erase(country, parts.end());
            QString above = i > 0 && i - 1 != nameLine_ ? lines_[i - 1].text : QString();
            if (parts.isEmpty()) { // the country has a line of its own
                parts = PartsOf(above);
                above = i > 1 && i - 2 != nameLine_ ? lines_[i - 2].text : QString();
            }
            if (parts.isEmpty()) continue;
            // In "22 Larkfield Road, Leeds LS6 2QT" the last part has digits and is the town at
            // once. In "Rua Nova 12, Porto, Minho" the search starts at "Minho" and stops at
            // "Porto", since the part before that has a digit.
            qsizetype town = parts.size() - 1; // the one with the code, or the first of town and province
            while (town > 0 && !digit.match(parts[town]).hasMatch() && !digit.match(parts[town - 1]).hasMatch()) --town;
            // The line above comes first and the parts before the town after it, so these win if
            // they have a number. When the town is the first part the second call gets an empty
            // text and changes nothing.
            if (town == 0 || !digit.match(parts[town]).hasMatch()) takeStreet(above);
            person_.town = AsName(QString(parts[town]).remove(code).trimmed());
            takeStreet(parts.mid(0, town).join(", "));
            return;
        }
    }

    // Without a postal code "I have worked in" would be a town in Indiana.
    static bool isPlace(const QRegularExpressionMatch& match) {
        const QString town = match.captured(1), state = match.captured(2);
        static const Pattern comma("[,(]");
        static const QSet<QString> isWord{"al", "de", "hi", "in", "la", "ma", "me", "oh", "ok", "on", "or", "pa"};
        // A comma or bracket before the state is enough. Without one it must be a code of two
        // letters: "Joliet IL" passes, and so does "joliet il" when it is all small, but "worked
        // in" doesn't, as "in" is also a word.
        const bool isApart = match.captured().left(match.capturedStart(2) - match.capturedStart()).contains(comma);
        return town.count(' ') < 4 &&
               (isApart || (state.size() == 2 &&
                            (state == state.toUpper() || (match.captured() == match.captured().toLower() && !isWord.contains(state)))));
    }

    void findStreet(const QString& text, qsizetype line) {
        static const Pattern between("\\t|\\||,|\\s-\\s|:\\s"),
            street("^(?:\\d+[A-Z]?(?:-\\d+)?(?: \\d/\\d)?(?: [NSEW] \\d+)?(?: (?:[\\p{L}\\d][\\w.'-]*|1/2)){1,6}|p\\.? ?o\\.? box "
                   "\\w+|(?:r\\.?r\\.?|rural route) "
                   "?#?\\d+(?: box \\w+)?)$",
                   AnyCase | Pattern::UseUnicodePropertiesOption),
            french("(?<=\\d),(?= (?:rue|av|avenue|boul|boulevard|ch|chemin|place|rang|route)\\b)", AnyCase), // "4521, rue Saint-Denis"
            number("\\d{3}[ .-]?\\d{4}$|^\\d+ (?:years|months)", AnyCase);
        static const Pattern rural("\\bbox\\b|^r\\.?r\\.? |^rural ", AnyCase); // its number is no unit's
        static const Pattern unitInside = [this] {
            QStringList units;
            for (const QString& unit : words_.units)
                if (unit != "#") units.append(Pattern::escape(unit));
            // One or two units at the end, such as "Bldg 2 Apt 4". The sign # has a branch of its
            // own, because a word boundary right behind it would refuse "# 4".
            const QString one = "(?:(?:" + units.join('|') + ")\\b\\.?\\s*#?\\w{1,5}|#\\s*\\w{1,5})";
            return Pattern("\\s+(" + one + "(?:\\s+" + one + ")?)$", AnyCase);
        }();
        // The French comma has to go before the split, or the number would be parted from its
        // street.
        const QStringList parts = withoutLabel(text).remove(french).split(between);
        for (qsizetype i = 0; i < parts.size(); ++i) {
            QString found = parts[i].simplified();
            // A telephone number or "12 years experience" also begins with digits followed by
            // more.
            if (number.match(found).hasMatch() || FindPeriod(found)) continue;
            QString unit;
            if (const auto inside = unitInside.match(found); inside.hasMatch() && !rural.match(found).hasMatch()) {
                unit = inside.captured(1);
                found.truncate(inside.capturedStart());
            }
            if (!street.match(found).hasMatch() && !(line != nameLine_ && isStreet(found))) continue;
            // The unit is looked for in the street's own part, then behind it, before it and in
            // the next line; the first found stays. value() gives an empty string beyond either
            // end of the list, so the neighbours need no check.
            if (const QString next = parts.value(i + 1).simplified(); unit.isEmpty() && isUnit(next, line)) {
                const QString value = parts.value(i + 2).simplified(); // "Apt: 4" of a form
                // "Apt: 4" was split at its colon. "Apt" alone names a kind, so the part behind it
                // is added: "Apt 4". If that part names a unit itself, it is taken alone.
                unit = !words_.units.contains(next.toLower()) || value.isEmpty() ? next : namesUnit(value) ? value : next + ' ' + value;
            }
            if (const QString before = parts.value(i - 1).simplified(); unit.isEmpty() && namesUnit(before)) unit = before;
            // The next line must lie above the town's, or the town itself could be taken for a
            // unit.
            if (unit.isEmpty() && line + 1 < townLine_ && namesUnit(lines_[line + 1].text)) unit = lines_[line + 1].text;
            person_.street = found == found.toLower() ? AsName(found) : found;
            person_.unit = unit == unit.toLower() ? AsName(unit) : unit;
            // Fills in a code that stands apart from the town, in the line of the street.
            if (static const Pattern code('^' + PostalCodePattern() + '$'); person_.postalCode.isEmpty())
                for (const QString& part : parts)
                    if (code.match(part.trimmed()).hasMatch()) person_.postalCode = plainCode(part);
            return;
        }
    }

    static QString plainCode(const QString& text) {
        // One form for comparing and storing: "m5v 2t6" becomes "M5V2T6".
        static const Pattern between("[\\s-]");
        return QString(text).remove(between).toUpper();
    }

    bool isStreet(const QString& text) const { // "One Market Plaza"
        static const Pattern inWords("^(?:one|two|three|four|five|six|seven|eight|nine|ten)\\s+\\S", AnyCase);
        return inWords.match(text).hasMatch() && WordsIn(text, words_.streets) == 3;
    }

    bool namesUnit(const QString& text) const { return text.size() <= 20 && (text.startsWith('#') || WordsIn(text, words_.units)); }

    bool isUnit(const QString& text, qsizetype line) const {
        if (text.isEmpty() || text.contains('@') || text.size() > 20) return false;
        if (namesUnit(text)) return true;
        // In the line right above the town, a short text behind the street counts as a unit even
        // without a known word, such as "Rear Building". The test for an empty text at the top
        // makes at(0) valid here.
        return line + 1 == townLine_ && text.count(' ') < 3 && !text.at(0).isDigit() && !text.startsWith('('); // between street and town
    }

    // References, so lines and words must outlive the finder.
    const QList<ResumeLine>& lines_;
    const ResumeWords& words_;
    ReadPerson person_;
    // -1 means that no town with a state was found, which sends findAddress to the foreign form.
    qsizetype nameLine_ = 0, townLine_ = -1;
    bool isTurned_ = false; // the last name stood first, as far as one can tell
    QString beforeTown_;    // in its line
    double largest_ = 0;    // letters, when few lines have them
};

} // namespace

// A new finder for each resume, since its members hold what was found and are not reset by Find.
ReadPerson FindPerson(const QList<ResumeLine>& lines, const ResumeWords& words) { return PersonFinder(lines, words).Find(); }

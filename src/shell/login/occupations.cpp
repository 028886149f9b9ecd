/*
 * Builds the files of an occupational code tree in memory from the IO_DOTCODE list. Codes are
 * first gathered into groups by their first three characters. The table of titles is then walked
 * in order, and a title that has codes below it becomes a line of the tree, followed at the second
 * level by its groups. The result holds the tree, a list of occupations by title, and a file of
 * full groups for each leading digit in use.
 */
#include "shell/login/occupations.h"

#include "core/code_lists.h"

#include <QMap>

#include <utility>

namespace {

// As the United States Department of Labor has divided all occupations. 0 and 1 are one category.
constexpr std::pair<const char*, const char*> titles[] = {
    {"0", "Professional, technical and managerial occupations"},
    {"00", "Architecture, engineering and surveying"},
    {"01", "Architecture, engineering and surveying"},
    {"02", "Mathematics and physical sciences"},
    {"03", "Computer-related occupations"},
    {"04", "Life sciences"},
    {"05", "Social sciences"},
    {"07", "Medicine and health"},
    {"09", "Education"},
    {"1", "Professional, technical and managerial occupations"},
    {"10", "Museum, library and archival sciences"},
    {"11", "Law and jurisprudence"},
    {"12", "Religion and theology"},
    {"13", "Writing"},
    {"14", "Art"},
    {"15", "Entertainment and recreation"},
    {"16", "Administrative specializations"},
    {"18", "Managers and officials"},
    {"19", "Miscellaneous professional, technical and managerial occupations"},
    {"2", "Clerical and sales occupations"},
    {"20", "Stenography, typing, filing and related occupations"},
    {"21", "Computing and account-recording"},
    {"22", "Production and stock clerks"},
    {"23", "Information and message distribution"},
    {"24", "Miscellaneous clerical occupations"},
    {"25", "Sales, services"},
    {"26", "Sales, consumable commodities"},
    {"27", "Sales, other commodities"},
    {"29", "Miscellaneous sales occupations"},
    {"3", "Service occupations"},
    {"30", "Domestic service"},
    {"31", "Food and beverage preparation and service"},
    {"32", "Lodging and related service"},
    {"33", "Barbering, cosmetology and related service"},
    {"34", "Amusement and recreation service"},
    {"35", "Miscellaneous personal service"},
    {"36", "Apparel and furnishings service"},
    {"37", "Protective service"},
    {"38", "Building and related service"},
    {"4", "Agricultural, fishery, forestry and related occupations"},
    {"40", "Plant farming"},
    {"41", "Animal farming"},
    {"42", "Miscellaneous agricultural occupations"},
    {"44", "Fishery"},
    {"45", "Forestry"},
    {"46", "Hunting and trapping"},
    {"5", "Processing occupations"},
    {"50", "Processing of metal"},
    {"51", "Ore refining and foundry"},
    {"52", "Processing of food, tobacco and related products"},
    {"53", "Processing of paper"},
    {"54", "Processing of petroleum, coal and gas"},
    {"55", "Processing of chemicals, plastics, synthetics, rubber and paint"},
    {"56", "Processing of wood"},
    {"57", "Processing of stone, clay and glass"},
    {"58", "Processing of leather and textiles"},
    {"59", "Other processing occupations"},
    {"6", "Machine trades occupations"},
    {"60", "Metal machining"},
    {"61", "Other metalworking"},
    {"62", "Mechanics and machinery repairers"},
    {"63", "Mechanics and machinery repairers"},
    {"64", "Paperworking"},
    {"65", "Printing"},
    {"66", "Wood machining"},
    {"67", "Machining of stone, clay and glass"},
    {"68", "Textile occupations"},
    {"69", "Other machine trades"},
    {"7", "Benchwork occupations"},
    {"70", "Fabrication, assembly and repair of metal products"},
    {"71", "Fabrication and repair of scientific, medical and photographic apparatus"},
    {"72", "Assembly and repair of electrical equipment"},
    {"73", "Fabrication and repair of products made from assorted materials"},
    {"74", "Painting and decorating"},
    {"75", "Fabrication and repair of plastics, synthetics and rubber"},
    {"76", "Fabrication and repair of wood products"},
    {"77", "Fabrication and repair of sand, stone, clay and glass products"},
    {"78", "Fabrication and repair of textile and leather products"},
    {"79", "Other benchwork occupations"},
    {"8", "Structural work occupations"},
    {"80", "Metal fabricating"},
    {"81", "Welders and cutters"},
    {"82", "Electrical assembling, installing and repairing"},
    {"84", "Painting, plastering, waterproofing and cementing"},
    {"85", "Excavating, grading and paving"},
    {"86", "Construction"},
    {"89", "Other structural work"},
    {"9", "Miscellaneous occupations"},
    {"90", "Motor freight"},
    {"91", "Other transportation"},
    {"92", "Packaging and materials handling"},
    {"93", "Extraction of minerals"},
    {"95", "Production and distribution of utilities"},
    {"96", "Amusement, motion pictures, radio and television"},
    {"97", "Graphic art work"},
};

} // namespace

// Depends on QMap keeping its keys sorted: groups with a common beginning lie side by side, and
// the occupations come out in the order of their titles.
QMap<QString, QByteArray> OccupationFiles() {
    QMap<QString, QStringList> groups; // "201": "201362010=Legal secretary"
    QMap<QString, QString> all;        // by title
    for (const Code& code : IOS("IO_DOTCODE").codes) {
        // A code shorter than three characters forms a group under its whole text.
        groups[code.code.left(3)].append(code.code + u'=' + code.description);
        // The title is the key, so of two codes with the same title only the later one stays in
        // this list. The groups keep both.
        all.insert(code.description, code.code + u'\t' + code.description);
    }
    // Without codes there are no files at all, rather than files with nothing in them.
    if (all.isEmpty()) return {};

    QString tree;
    QMap<QChar, QString> categories;
    // The tree follows the order of the table, so a category has to stand before its divisions, as
    // "2" does before "20".
    for (const auto& [code, title] : titles) {
        const QString division = QString::fromLatin1(code);
        // Finds the first group that isn't below the division. For "20" that may be "201", which
        // begins with it, so the title is used. If the next group is "211", nothing belongs to
        // "20" and its line is left out.
        const auto first = groups.lowerBound(division);
        if (first == groups.end() || !first.key().startsWith(division)) continue;
        // The indent is the depth: none for "2", one tab for "20", and two for the groups below.
        tree += QString(division.size() - 1, u'\t') + division + " - " + QLatin1String(title) + u'\n';
        // A category gets its heading only. Its groups are added by the two-digit divisions, and
        // adding them here too would list each twice. A group whose first two digits have no
        // title, such as 06, therefore appears only in the list by title.
        if (division.size() < 2) continue;
        // The first key with another beginning ends the division, since sorted keys can't return
        // to it.
        for (auto group = first; group != groups.end() && group.key().startsWith(division); ++group) {
            // A group is called by what it holds.
            QStringList names;
            // At most three titles name a group, with the codes cut off. Four occupations A, B, C
            // and D give "A, B, C, ...", while two give "A, B".
            for (const QString& occupation : group->mid(0, 3)) names.append(occupation.section(u'=', 1));
            // All the values go into one arg() call, so a percent sign in a title isn't taken for
            // a placeholder.
            tree += QString("\t\t%1 - %2%3\n").arg(group.key(), names.join(", "), group->size() > 3 ? ", ..." : QString());
            // Each group becomes a section, such as "[201]" followed by its "code=title" lines.
            // The first digit picks the file, so 0 and 1 are kept apart although they share a
            // title.
            categories[division[0]] += QString("[%1]\n%2\n").arg(group.key(), group->join(u'\n'));
        }
    }
    QMap<QString, QByteArray> files{{"DOTCODE.INI", tree.toUtf8()}, {"DOTCODEA.INI", QStringList(all.values()).join(u'\n').toUtf8()}};
    // Digit 2 gives DOTCODE2.INI. The titles all begin with digits, so no category can replace
    // DOTCODEA.INI.
    for (auto category = categories.begin(); category != categories.end(); ++category)
        files.insert(QString("DOTCODE%1.INI").arg(category.key()), category->toUtf8());
    return files;
}

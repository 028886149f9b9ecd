// The parser's own parts; others call parse().
#pragma once

#include "platform/rich_text/code_pages.h"
#include "platform/rich_text/rtf_content.h"
#include "platform/rich_text/rtf_tokens.h"

#include <unordered_map>

namespace rtf {

constexpr int deepestTable = 6;

// Where the characters of a group go.
enum class Place { Body, Fonts, Colors, Lists, LevelText, OldList, Picture, Instruction, Marker, Drop };

// What there is to do when a group ends; from Header on, it is a story of its own.
enum class Ending { None, Field, Picture, LevelText, OldList, Header, Footer, FirstHeader, FirstFooter, Footnote, TextBox };

struct State {
    Place place = Place::Body;
    Ending ending = Ending::None;
    Letters letters;
    Lines lines;
    int tableDepth = 0;
    int charactersAfterUnicode = 1;
    const CodePage* page = nullptr;
    bool symbols = false;
    bool nestedRow = false;
};

struct OpenTable {
    Table table;
    Row row;
    Flow cell;
};

// A run of paragraphs with its tables: the body, a header, a footnote, a text box.
struct Story {
    Flow body;
    std::vector<OpenTable> tables;
    Paragraph paragraph;
    QString marker;
    bool newPage = false;

    Flow& container(int depth) {
        while (int(tables.size()) < depth) tables.emplace_back();
        return depth == 0 ? body : tables[size_t(depth) - 1].cell;
    }
    void closeTables(int depth) {
        while (int(tables.size()) > depth) {
            OpenTable open = std::move(tables.back());
            tables.pop_back();
            if (!open.cell.empty()) open.row.cells.emplace_back().content = std::move(open.cell);
            if (!open.row.cells.empty()) open.table.rows.push_back(std::move(open.row));
            if (open.table.rows.empty()) continue;
            container(int(tables.size())).emplace_back().table = std::make_shared<Table>(std::move(open.table));
        }
    }
};

// Reads an RTF text token by token; the tables of rtf_words.cpp say what each control word does.
class Parser {
public:
    explicit Parser(const QByteArray& rtf) : tokens_(rtf) {
        stories_.emplace_back();
        state_.page = &CodePage::number(1252);
    }
    Content run();

private:
    using Action = void (*)(Parser&, int value, bool hasValue);
    using Words = std::unordered_map<std::string_view, Action>;
    static const Words& destinations();
    static const Words& bodyWords();
    static const Words& characterWords();
    static const Words& tableWords();
    static const Words& setupWords(Place place);

    void open();
    void close();
    void word(const Token& token);
    void skipGroup();
    void byte(unsigned char byte);
    void characters(std::string_view bytes);
    void flushBytes();
    void text(const QString& text);
    void bodyText(const QString& text);

    void endParagraph(int depth);
    void endCell(int depth);
    void endRow(int depth);
    void startStory(Ending ending);
    void endStory(Ending ending);
    void newPage();
    void endPicture();
    void endLevelText();
    void endOldList();
    void startResult();
    void endField();
    void pageNumber();
    void useFont(int font);
    void fontName(const QString& text);
    bool isFirstSection() const { return stories_.front().body.empty(); }
    Row& rowLayout() { return rowLayouts_[state_.nestedRow ? 1 : 0]; }
    ListLevel& level() {
        if (lists_.empty()) lists_.emplace_back();
        if (lists_.back().levels.empty()) lists_.back().levels.emplace_back();
        return lists_.back().levels.back();
    }
    Picture& picture() {
        if (content_.pictures.empty()) content_.pictures.emplace_back();
        return content_.pictures.back();
    }

    struct List {
        int id = 0;
        std::vector<ListLevel> levels;
    };

    Tokens tokens_;
    Content content_;
    State state_;
    std::vector<State> groups_;
    std::vector<Story> stories_;
    QStringList instructions_; // of the fields that are open; null once the result has begun
    QByteArray bytes_;         // of characters that take several
    qsizetype skip_ = 0;

    std::vector<List> lists_;
    QHash<int, int> overrides_; // \ls to the list's own number
    int overridden_ = 0;
    bool inOverrides_ = false;
    QString levelText_;
    ListLevel oldList_; // made the way of the first word processors
    int lastOldList_ = 0;

    Row rowLayouts_[2];
    Cell cellLayout_;
    int cellBorders_ = 0;                                               // sides of the row's cells that have a line
    enum class Border { Other, OfCell, Below } border_ = Border::Other; // that the next words are about

    QHash<int, int> fontPages_;
    int definedFont_ = 0, defaultFont_ = -1, documentPage_ = 1252;
    QString fontName_;
    int red_ = -1, green_ = 0, blue_ = 0;
    int hexDigit_ = -1;
    Flow headers_, notes_, footers_; // of later sections: they stand in the text
    QStringList marginTexts_;
    int lastNote_ = 0;
};

} // namespace rtf

/*
 * Builds a small PDF by hand: the lines become a text stream, the stream goes into five numbered
 * objects, and the place of each object is noted for the table at the end.
 */
#include "invoice_copy.h"

#include <cstdio>

namespace demo {

engine::Blob writePdf(const std::vector<std::string>& lines) {
    std::string text = "BT /F1 11 Tf 72 720 Td 16 TL\n";
    for (const std::string& line : lines) {
        text += '(';
        for (const char c : line) {
            // Brackets delimit a PDF string, so they and the backslash need a backslash before
            // them.
            if (c == '(' || c == ')' || c == '\\') text += '\\';
            text += c;
        }
        text += ") Tj T*\n";
    }
    text += "ET";
    // The order gives the numbers: references such as "4 0 R" count from 1 here.
    const std::string objects[] = {
        "<< /Type /Catalog /Pages 2 0 R >>",
        "<< /Type /Pages /Kids [3 0 R] /Count 1 >>",
        "<< /Type /Page /Parent 2 0 R /MediaBox [0 0 612 792] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>",
        "<< /Length " + std::to_string(text.size()) + " >>\nstream\n" + text + "\nendstream",
        "<< /Type /Font /Subtype /Type1 /BaseFont /Courier >>",
    };
    std::string file = "%PDF-1.4\n", places = "0000000000 65535 f \n";
    int number = 0;
    for (const std::string& object : objects) {
        char place[24];
        // An entry must be exactly 20 bytes long. The first object starts after the 9 bytes of the
        // header, hence 0000000009.
        std::snprintf(place, sizeof place, "%010zu 00000 n \n", file.size());
        places += place;
        file += std::to_string(++number) + " 0 obj\n" + object + "\nendobj\n";
    }
    // Five objects and the free entry 0 make 6.
    const std::string size = std::to_string(number + 1), start = std::to_string(file.size());
    file += "xref\n0 " + size + '\n' + places + "trailer << /Size " + size + " /Root 1 0 R >>\nstartxref\n" + start + "\n%%EOF\n";
    return {file.begin(), file.end()};
}

} // namespace demo

/*
 * Draws a simple face and returns it as a complete BMP file in memory. drawPortrait first picks
 * the colours and proportions, then writes the headers and the palette, and last asks colourAt for
 * each pixel. A pixel is one byte, an index into the palette.
 */
#include "portrait.h"

#include <array>
#include <cmath>

namespace demo {

namespace {

constexpr int width = 120, height = 150; // a multiple of four: rows need no padding

// The values are palette indexes, so their order must match the palette in drawPortrait.
enum Colour : std::uint8_t { Wall, Clothes, Skin, Hair, Eyes, Lips };
using Rgb = std::uint32_t;

constexpr Rgb walls[] = {0xdfe7ee, 0xe9e4da, 0xdde8dd, 0xe8dfe6};
constexpr Rgb clothes[] = {0x35506b, 0x7a3b3b, 0x3f5f48, 0x4b4b55, 0xb08a3e, 0x6b6f9c};
constexpr Rgb skins[] = {0xf0cfb4, 0xe0b08c, 0xc68f66, 0x9a6642, 0x6f4630};
constexpr Rgb hairs[] = {0x2a211d, 0x57392a, 0x8a5f37, 0xb9b2a8, 0xc9a05c};

bool inside(int x, int y, double left, double top, double wide, double high) { // an ellipse
    const double a = (x - left - wide / 2) / (wide / 2), b = (y - top - high / 2) / (high / 2);
    return a * a + b * b <= 1;
}

// Lowest byte first, as BMP wants it: 78 in four bytes becomes 78, 0, 0, 0.
void number(engine::Blob& file, std::uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) file.push_back(std::uint8_t(value >> (8 * i)));
}

} // namespace

engine::Blob drawPortrait(Chance& chance) {
    const std::array<Rgb, 6> palette{chance.pick(walls), chance.pick(clothes), chance.pick(skins), chance.pick(hairs), 0x2b2b2b, 0xa8524a};
    const bool isLong = chance.percent(50);
    // Centres the face on x = 60: a width of 50 starts at 35.
    const int face = chance.between(46, 54), head = 60 - face / 2;
    // Tests from front to back, and the first hit wins. Eyes and lips must come before the skin
    // that surrounds them.
    const auto colourAt = [&](int x, int y) -> Colour {
        for (const int side : {-1, 1})
            if (inside(x, y, 60 + side * 10 - 3, 62, 5, 6)) return Eyes;
        if (y > 81 && inside(x, y, 51, 76, 18, 10)) return Lips;
        if (y > 46 + std::abs(x - 60) / 6 && inside(x, y, head, 32, face, 66)) return Skin;
        if (inside(x, y, head - 5, 24, face + 10, isLong ? 92 : 52)) return y < 112 ? Hair : Clothes;
        if (x > 49 && x < 71 && y > 88 && y < 114) return Skin; // the neck
        return inside(x, y, 8, 104, 104, 110) ? Clothes : Wall;
    };

    engine::Blob file{'B', 'M'};
    // 14 bytes of file header, 40 of info header and 4 per colour: 54 + 24 = 78.
    const int colours = int(palette.size()), start = 54 + 4 * colours;
    number(file, std::uint32_t(start + width * height), 4);
    number(file, 0, 4);
    number(file, std::uint32_t(start), 4);
    number(file, 40, 4); // the header that follows
    number(file, width, 4);
    number(file, height, 4);
    number(file, 1, 2);
    number(file, 8, 2); // bits of a pixel
    for (const int none : {0, 0, 0, 0}) number(file, std::uint32_t(none), 4);
    number(file, std::uint32_t(colours), 4);
    number(file, 0, 4);
    for (const Rgb colour : palette) number(file, colour, 4);
    // A positive height means that the bottom row comes first.
    for (int y = height - 1; y >= 0; --y) // from below
        for (int x = 0; x < width; ++x) file.push_back(colourAt(x, y));
    return file;
}

} // namespace demo

/*
 * Reads single pictures, drawn or made of pixels, and packs them onto pages with an index of where
 * each one lies. ReadSheetPicture turns a picture into RGBA pixels and its size in interface
 * units. MakeSheet sorts the pictures, picks one page width, gives each a place in rows from top
 * to bottom, and only then creates the pages and copies the pixels. Entries keep the order of the
 * sorted pictures, which the copying relies on.
 */
#include "pack/sheet.h"

#include "engine/base/text.h"
#include "engine/gui/pictures.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <mutex>

namespace pack {

namespace {
constexpr float PixelsPerUnit = 1.5f;
// Maximum width and height of a page, unless a single picture is larger. The start would stop for more than a frame
// while a driver creates a larger texture.
constexpr int LongestSide = 1024;
constexpr int Rim = 6; // transparent pixels between pictures, so that mipmaps do not mix them

// Returns the size of a drawing: that of its viewBox, or else its width and height.
engine::Vec2 UnitsOf(std::string_view svg)
{
    const auto value = [&](std::string_view name) {
        const size_t at = svg.find(name);
        if (at == svg.npos) return std::string_view();
        const size_t from = svg.find('"', at) + 1;
        return svg.substr(from, svg.find('"', from) - from);
    };
    const std::vector<std::string_view> numbers = engine::Words(value("viewBox="));
    if (numbers.size() == 4) return {engine::ToFloat(numbers[2]), engine::ToFloat(numbers[3])};
    // The space before each name keeps attributes such as `stroke-width=` from matching.
    return {engine::ToFloat(value(" width=")), engine::ToFloat(value(" height="))};
}
}

SheetPicture ReadSheetPicture(const std::string& name, std::string_view bytes)
{
    const bool isDrawing = bytes.find("<svg") != bytes.npos;
    engine::Vec2 units = isDrawing ? UnitsOf(bytes) : engine::Vec2{};
    if (isDrawing && (units.X <= 0 || units.Y <= 0)) engine::Fail("the drawing needs a viewBox");

    static std::mutex lock; // protects the first call of the image library, which initialises the library
    SDL_Surface* plain = nullptr;
    {
        const std::lock_guard guard(lock);
        SDL_RWops* file = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
        // Rounds up to whole pixels: 25 units make 37.5 and so 38 pixels, while the size in units
        // stays 25.
        SDL_Surface* read = isDrawing ? IMG_LoadSizedSVG_RW(file, int(std::ceil(units.X * PixelsPerUnit)),
                                                            int(std::ceil(units.Y * PixelsPerUnit)))
                                      : IMG_Load_RW(file, 0);
        SDL_RWclose(file);
        if (!read) engine::Fail("cannot read the picture: {0}", IMG_GetError());
        plain = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0);
        SDL_FreeSurface(read);
    }
    SheetPicture picture{name, Picture(plain->w, plain->h), units.X, units.Y};
    if (!isDrawing) {
        picture.UnitsWide = float(plain->w) / PixelsPerUnit;
        picture.UnitsHigh = float(plain->h) / PixelsPerUnit;
    }
    for (int y = 0; y < plain->h; ++y) {
        // Copies row by row, because a surface may pad its rows: the pitch can be more than 4
        // bytes times the width.
        const auto* row = static_cast<const uint8_t*>(plain->pixels) + size_t(y) * size_t(plain->pitch);
        std::copy_n(row, size_t(plain->w) * 4, picture.Image.Pixels[size_t(y * plain->w)].data());
    }
    SDL_FreeSurface(plain);
    return picture;
}

std::string MakeSheet(std::vector<SheetPicture> pictures)
{
    // Similar heights next to each other waste little space in a row. The name decides between
    // equal heights, so the order of the input does not matter as long as names differ.
    std::sort(pictures.begin(), pictures.end(), [](const SheetPicture& a, const SheetPicture& b) {
        return a.Image.Height != b.Image.Height ? a.Image.Height > b.Image.Height : a.Name < b.Name;
    });
    double area = 0;
    int widest = 0;
    for (const SheetPicture& picture : pictures) {
        area += double(picture.Image.Width + Rim) * double(picture.Image.Height + Rim);
        widest = std::max(widest, picture.Image.Width + 2 * Rim);
    }
    // Doubles until a square page holds the area plus a tenth, or LongestSide is reached. Four
    // pictures of 100 by 100 need 4 * 106 * 106 * 1.1 = 49438 pixels, so the width becomes 256.
    int width = 64;
    while (width < LongestSide && (width < widest || double(width) * width < area * 1.1)) width *= 2;
    width = std::max(width, widest);

    engine::gui::PictureSheet sheet;
    std::vector<int> heights;
    int x = Rim, y = Rim, row = 0, page = 0;
    // The keys point to pixels inside `pictures`, so that vector must not change while they are in
    // use. The width belongs to the key because the same bytes can make a 2 by 8 or a 4 by 4
    // picture.
    std::map<std::pair<int, std::string_view>, size_t> placed;
    for (const SheetPicture& picture : pictures) { // highest pictures first; equal ones share a position
        const auto& pixels = picture.Image.Pixels;
        const std::string_view bytes(reinterpret_cast<const char*>(pixels.data()), pixels.size() * 4);
        const auto [same, isNew] = placed.emplace(std::pair(picture.Image.Width, bytes), sheet.Entries.size());
        if (!isNew) {
            auto entry = sheet.Entries[same->second];
            entry.Name = picture.Name;
            entry.UnitsWide = picture.UnitsWide;
            entry.UnitsHigh = picture.UnitsHigh;
            sheet.Entries.push_back(entry);
            continue;
        }
        const int pictureWidth = picture.Image.Width, pictureHeight = picture.Image.Height;
        if (x + pictureWidth + Rim > width) {
            x = Rim;
            y += row + Rim;
            row = 0;
        }
        // Without `y > Rim`, a first picture higher than LongestSide would leave an empty page
        // before it.
        if (y + pictureHeight + Rim > LongestSide && y > Rim) {
            ++page;
            x = y = Rim;
            row = 0;
        }
        sheet.Entries.push_back(
            {picture.Name, page, x, y, pictureWidth, pictureHeight, picture.UnitsWide, picture.UnitsHigh});
        x += pictureWidth + Rim;
        row = std::max(row, pictureHeight);
        heights.resize(size_t(page) + 1);
        // A page ends below its last row. Four different pictures of 100 by 100 on a width of 256
        // make two rows, and the page is 218 high.
        heights[size_t(page)] = y + row + Rim;
    }
    std::vector<Picture> pages;
    for (const int height : heights) pages.emplace_back(width, height);
    // Pictures that share a position write the same pixels there again.
    for (size_t i = 0; i < pictures.size(); ++i) {
        const auto& entry = sheet.Entries[i];
        Picture& onto = pages[size_t(entry.Page)];
        for (int line = 0; line < entry.Height; ++line) {
            for (int column = 0; column < entry.Width; ++column) {
                auto pixel = pictures[i].Image.Pixels[size_t(line * entry.Width + column)];
                // Multiplies the colour by alpha, which itself stays as it is: 200 at alpha 128
                // becomes 100.
                for (size_t c = 0; c < 3; ++c) pixel[c] = uint8_t(pixel[c] * pixel[3] / 255);
                onto.Pixels[size_t((entry.Y + line) * width + entry.X + column)] = pixel;
            }
        }
    }
    for (const Picture& one : pages) sheet.Pages.push_back(one.Png());
    return sheet.Write();
}

}

/*
 * Builds a PNG in memory: it prefixes each row, compresses all rows together and wraps the result
 * in chunks.
 */
#include "engine/draw/png.h"

#include <cstdint>
#include <zlib.h>

namespace engine {

std::string WritePng(int width, int height, const void* pixels, int effort)
{
    const size_t row = size_t(width) * 4;
    std::string rows;
    rows.reserve(size_t(height) * (row + 1));
    for (int y = 0; y < height; ++y) {
        // Each row starts with its filter type, 0 for unfiltered, so a row of 2 pixels takes 9
        // bytes.
        rows += '\0';
        rows.append(static_cast<const char*>(pixels) + size_t(y) * row, row);
    }
    uLongf size = compressBound(uLong(rows.size()));
    std::string packed(size, '\0');
    compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(rows.data()),
              uLong(rows.size()), effort);
    packed.resize(size);

    std::string png = "\x89PNG\r\n\x1a\n";
    const auto number = [](uint32_t value) {
        return std::string{char(value >> 24), char(value >> 16), char(value >> 8), char(value)};
    };
    const auto chunk = [&](const std::string& kind, const std::string& data) {
        // The checksum covers the kind and the data, but not the length.
        const std::string whole = kind + data;
        png += number(uint32_t(data.size())) + whole;
        png += number(uint32_t(crc32(0, reinterpret_cast<const Bytef*>(whole.data()), uInt(whole.size()))));
    };
    // The length 5 keeps the zero bytes, at which a plain literal would end.
    chunk("IHDR", number(uint32_t(width)) + number(uint32_t(height)) + std::string("\x08\x06\0\0\0", 5));
    chunk("IDAT", packed);
    chunk("IEND", "");
    return png;
}

}

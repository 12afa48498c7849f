/*
 * Collects pictures of the running app and joins them into one PNG. Each picture passes through a
 * file in a temporary folder, and Save copies them line by line into a grid whose cells have the
 * size of the first picture.
 */
#include "game/dev/sheet.h"

#include "engine/app/app.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

namespace game {

void Sheet::AddPicture(engine::App& app)
{
    const engine::TemporaryFolder folder;
    const std::string file = folder.Path + "/picture.png";
    if (!app.SavePicture(file)) engine::Fail("there is no picture without a display");
    m_Pictures.push_back(engine::Picture::Read(engine::ReadFile(file).value()));
}

void Sheet::Save(const std::string& file) const
{
    // Rounds up: 7 pictures give rows of 4 and 3, and the unused last cell keeps its zero bytes.
    const int count = int(m_Pictures.size()), row = count > 6 ? (count + 1) / 2 : count;
    if (count == 0) return;
    const int width = m_Pictures[0].Width, height = m_Pictures[0].Height;
    engine::Picture sheet{row * width, (count + row - 1) / row * height, {}};
    sheet.Pixels.resize(size_t(sheet.Width) * sheet.Height * 4);
    for (int i = 0; i < count; ++i) {
        for (int y = 0; y < height; ++y) {
            const auto from = m_Pictures[i].Pixels.begin() + std::ptrdiff_t(y) * width * 4;
            // Counted in pixels, 4 bytes each.
            const auto to = std::ptrdiff_t(i / row * height + y) * sheet.Width + i % row * width;
            std::copy(from, from + width * 4, sheet.Pixels.begin() + to * 4);
        }
    }
    SavePng(sheet, file);
}

}

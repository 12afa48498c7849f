#include "game/dev/sheet.h"

#include "engine/app/app.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

namespace game {

void Sheet::Take(engine::App& app)
{
    const engine::TemporaryFolder folder;
    const std::string file = folder.Path + "/picture.png";
    if (!app.SavePicture(file)) engine::Fail("there is no picture without a display");
    const engine::Picture picture = engine::Picture::Read(engine::ReadFile(file).value());
    engine::Picture sheet{m_Pictures.Width + picture.Width, picture.Height, {}};
    for (int y = 0; y < picture.Height; ++y) {
        for (const engine::Picture* part : {static_cast<const engine::Picture*>(&m_Pictures), &picture}) {
            const auto row = part->Pixels.begin() + std::ptrdiff_t(y) * part->Width * 4;
            if (part->Width > 0) sheet.Pixels.insert(sheet.Pixels.end(), row, row + part->Width * 4);
        }
    }
    m_Pictures = std::move(sheet);
}

void Sheet::Save(const std::string& file) const { SavePng(m_Pictures, file); }

}

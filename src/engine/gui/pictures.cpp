#include "engine/gui/pictures.h"

#include "engine/base/text.h"
#include "engine/draw/texture.h"

#include <cstring>

namespace engine::gui {

namespace {
constexpr uint32_t Mark = 0x31434950; // "PIC1"

struct Writer {
    std::string Bytes;
    void Number(uint32_t value) { Bytes.append(reinterpret_cast<const char*>(&value), sizeof value); }
    void Text(std::string_view text) { Number(uint32_t(text.size())), Bytes += text; }
};

struct Reader {
    std::string_view Bytes;
    uint32_t Number()
    {
        uint32_t value = 0;
        std::memcpy(&value, Take(sizeof value).data(), sizeof value);
        return value;
    }
    std::string_view Take(size_t count)
    {
        if (count > Bytes.size()) Fail("the pictures end too early");
        const std::string_view taken = Bytes.substr(0, count);
        Bytes.remove_prefix(count);
        return taken;
    }
    std::string_view Text() { return Take(Number()); }
};
}

std::string PictureSheet::Write() const
{
    Writer writer;
    writer.Number(Mark);
    writer.Number(uint32_t(Entries.size()));
    for (const Entry& entry : Entries) {
        writer.Text(entry.Name);
        for (const int value : {entry.Page, entry.X, entry.Y, entry.Width, entry.Height, int(entry.UnitsWide * 16),
                                int(entry.UnitsHigh * 16)})
            writer.Number(uint32_t(value));
    }
    writer.Number(uint32_t(Pages.size()));
    for (const std::string& page : Pages) writer.Text(page);
    return std::move(writer.Bytes);
}

std::shared_ptr<PictureSheet> PictureSheet::Read(const std::string&, std::string_view bytes)
{
    auto sheet = std::make_shared<PictureSheet>();
    Reader reader{bytes};
    if (reader.Number() != Mark) Fail("these are no pictures of the interface");
    for (uint32_t count = reader.Number(); count > 0; --count) {
        Entry entry;
        entry.Name = reader.Text();
        for (int* value : {&entry.Page, &entry.X, &entry.Y, &entry.Width, &entry.Height})
            *value = int(reader.Number());
        entry.UnitsWide = float(reader.Number()) / 16;
        entry.UnitsHigh = float(reader.Number()) / 16;
        sheet->Entries.push_back(std::move(entry));
    }
    for (uint32_t count = reader.Number(); count > 0; --count) sheet->Pages.emplace_back(reader.Text());
    for (const Entry& entry : sheet->Entries) {
        if (entry.Page < 0 || size_t(entry.Page) >= sheet->Pages.size()) Fail("{0} lies on no page", entry.Name);
    }
    return sheet;
}

const std::vector<std::shared_ptr<Texture>>& PictureSheet::Textures() const
{
    if (m_Textures.empty()) {
        for (const std::string& page : Pages)
            m_Textures.push_back(std::make_shared<Texture>(Picture::Read(page), Filter::Smooth));
    }
    return m_Textures;
}

Pictures::Sheet& Pictures::Open(const std::string& package)
{
    if (const auto known = m_Sheets.find(package); known != m_Sheets.end()) return known->second;
    Sheet& sheet = m_Sheets[package];
    const std::string name = "Assets/GameMain/UI/" + package + ".pics";
    if (The<Assets>().Has(name))
        sheet.Loaded = The<Assets>().Load<PictureSheet>(name);
    else
        sheet.IsRead = true;
    return sheet;
}

void Pictures::Frame()
{
    for (auto& [package, sheet] : m_Sheets) {
        if (sheet.IsRead || !sheet.Loaded.IsDone()) continue;
        sheet.IsRead = true;
        const PictureSheet* loaded = sheet.Loaded.Get();
        if (!loaded) continue;
        ++m_Rounds;
        const auto& textures = loaded->Textures();
        for (const PictureSheet::Entry& entry : loaded->Entries) {
            const auto& page = textures[size_t(entry.Page)];
            const float width = float(page->Width()), height = float(page->Height());
            sheet.Found.try_emplace(entry.Name, PictureRef{page, float(entry.X) / width, float(entry.Y) / height,
                                                           float(entry.X + entry.Width) / width,
                                                           float(entry.Y + entry.Height) / height,
                                                           Vec2{entry.UnitsWide, entry.UnitsHigh}});
        }
    }
}

bool Pictures::IsLoading(const std::string& package) { return !Open(package).IsRead; }

const PictureRef* Pictures::Find(const std::string& address, const std::string& language)
{
    const size_t slash = address.find('/');
    if (slash == std::string::npos) return nullptr;
    const Sheet& sheet = Open(address.substr(0, slash));
    const std::string name = address.substr(slash + 1);
    if (address.starts_with("Location/")) { // the picture of this language, whatever the address ends in
        std::string plain = name;
        for (const char* end : {"_cn", "_tw", "_en"}) {
            if (plain.ends_with(end)) plain.resize(plain.size() - 3);
        }
        const auto found = sheet.Found.find(plain + "_" + language);
        if (found != sheet.Found.end()) return &found->second;
        if (const auto any = sheet.Found.find(plain); any != sheet.Found.end()) return &any->second;
    }
    auto found = sheet.Found.find(name);
    if (found == sheet.Found.end()) found = sheet.Found.find("plain"); // not drawn yet
    return found == sheet.Found.end() ? nullptr : &found->second;
}

void Pictures::Set(const std::string& address, PictureRef picture)
{
    const size_t slash = address.find('/');
    Open(address.substr(0, slash)).Found.insert_or_assign(address.substr(slash + 1), std::move(picture));
    ++m_Rounds;
}

}

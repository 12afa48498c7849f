/*
 * Turns packed picture packages into texture regions that widgets look up by address. The first
 * request for a package starts loading its file in the background. Frame later notices the
 * finished sheet, converts each entry's pixel rectangle into texture coordinates and raises the
 * load count, which tells widgets to search again. Until then, Find returns null or a picture
 * added with Set, so Frame has to run regularly for loaded packages to appear.
 */
#include "engine/gui/pictures.h"

#include "engine/base/fields.h"
#include "engine/base/text.h"
#include "engine/draw/texture.h"

namespace engine::gui {

namespace {
constexpr std::string_view FileSignature = "pictures 2\n";
constexpr std::string_view Placeholder = "plain";

// Without a display only the size is needed. It is read from the header of the PNG file.
std::shared_ptr<Texture> ReadPage(const std::string& png)
{
    // A PNG header stores the width at byte 16 and the height at byte 20, each in four bytes with
    // the highest first: 0, 0, 4, 0 gives 4 * 256 = 1024. Data shorter than 24 bytes goes to
    // Picture::Read even without a display, so the reads below stay inside the string.
    if (HasDisplay() || png.size() < 24) return std::make_shared<Texture>(Picture::Read(png), Filter::Smooth);
    const auto number = [&png](size_t at) {
        int value = 0;
        for (size_t i = at; i < at + 4; ++i) value = value << 8 | uint8_t(png[i]);
        return value;
    };
    return std::make_shared<Texture>(number(16), number(20));
}
}

void PictureSheet::Entry::Fields(Archive& a)
{
    a("name", Name)("page", Page)("x", X)("y", Y)("width", Width)("height", Height);
    a("unitsWide", UnitsWide)("unitsHigh", UnitsHigh);
}
void PictureSheet::Fields(Archive& a) { a("entries", Entries)("pages", Pages); }

std::string PictureSheet::Write() const { return std::string(FileSignature) + WriteBinary(*this); }

std::shared_ptr<PictureSheet> PictureSheet::Read(const std::string&, std::string_view bytes)
{
    if (!bytes.starts_with(FileSignature)) Fail("not a picture file of the interface");
    auto sheet = std::make_shared<PictureSheet>();
    ReadBinary(bytes.substr(FileSignature.size()), *sheet);
    // Page numbers are checked here because Frame uses them as indices without a check.
    for (const Entry& entry : sheet->Entries) {
        if (entry.Page < 0 || size_t(entry.Page) >= sheet->Pages.size())
            Fail("{0} refers to a page that does not exist", entry.Name);
    }
    for (const std::string& page : sheet->Pages) sheet->m_Textures.push_back(ReadPage(page));
    return sheet;
}

Pictures::Sheet& Pictures::Open(const std::string& package)
{
    if (const auto known = m_Sheets.find(package); known != m_Sheets.end()) return known->second;
    Sheet& sheet = m_Sheets[package];
    const std::string name = "Assets/GameMain/UI/" + package + ".pics";
    // A package without a file counts as read at once, so IsLoading does not report it as loading
    // forever.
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
        // Set before the null check, so that a failed load is not examined again in each frame.
        sheet.IsRead = true;
        const PictureSheet* loaded = sheet.Loaded.Get();
        if (!loaded) continue;
        ++m_LoadCount;
        const auto& textures = loaded->Textures();
        for (const PictureSheet::Entry& entry : loaded->Entries) {
            const auto& page = textures[size_t(entry.Page)];
            const float width = float(page->Width()), height = float(page->Height());
            // An entry at x 256 with width 128 on a page 1024 wide covers 0.25 to 0.375.
            // try_emplace keeps a picture that Set has already stored under the same name.
            sheet.ByName.try_emplace(entry.Name, TextureRegion{page, float(entry.X) / width, float(entry.Y) / height,
                                                               float(entry.X + entry.Width) / width,
                                                               float(entry.Y + entry.Height) / height,
                                                               Vec2{entry.UnitsWide, entry.UnitsHigh}, false,
                                                               entry.Name == Placeholder});
        }
    }
}

Loading Pictures::Load(const std::string& package) { return Open(package).Loaded; }
bool Pictures::IsLoading(const std::string& package) { return !Open(package).IsRead; }

std::string_view WithoutLanguage(std::string_view name)
{
    const bool isOfOne = name.ends_with("_cn") || name.ends_with("_tw") || name.ends_with("_en");
    return isOfOne ? name.substr(0, name.size() - 3) : name;
}

const TextureRegion* Pictures::Find(const std::string& address, const std::string& language)
{
    const size_t slash = address.find('/');
    if (slash == std::string::npos) return nullptr;
    const Sheet& sheet = Open(address.substr(0, slash));
    const std::string name = address.substr(slash + 1);
    // Use the picture of the current language, whatever language the address names.
    if (address.starts_with("Location/")) {
        // For "Location/gate_cn" and language "en" this tries gate_en, then gate. If both are
        // missing, the search below still tries gate_cn before the placeholder.
        const std::string plain(WithoutLanguage(name));
        const auto found = sheet.ByName.find(plain + "_" + language);
        if (found != sheet.ByName.end()) return &found->second;
        if (const auto any = sheet.ByName.find(plain); any != sheet.ByName.end()) return &any->second;
    }
    auto found = sheet.ByName.find(name);
    // If the package does not contain the picture yet, show the placeholder.
    if (found == sheet.ByName.end()) found = sheet.ByName.find(Placeholder);
    return found == sheet.ByName.end() ? nullptr : &found->second;
}

void Pictures::Set(const std::string& address, TextureRegion picture)
{
    const size_t slash = address.find('/');
    Open(address.substr(0, slash)).ByName.insert_or_assign(address.substr(slash + 1), std::move(picture));
    ++m_LoadCount;
}

}

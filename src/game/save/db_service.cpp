#include "game/save/db_service.h"

#include "engine/app/texts.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/services.h"
#include "game/save/save_writer.h"

#include <algorithm>
#include <filesystem>

namespace game {

using namespace engine;
namespace fs = std::filesystem;

namespace {

// Part of the file format: changing it makes all saved games unreadable.
constexpr std::string_view EncryptionSalt("Cinderhold keeps its embers warm through winter", 46);

constexpr const char* CopySuffix = ".old"; // added to the name of the previous file
std::string CopyOf(const std::string& path) { return path + CopySuffix; }

bool IsSave(const fs::path& path) // also true for the previous file (.old) and a temporary file (.new)
{
    const fs::path end = path.extension();
    return end == ".txt" || (path.stem().extension() == ".txt" && (end == ".old" || end == ".new"));
}

}

std::string GetXorBytes(std::string bytes)
{
    for (size_t i = 0; i < bytes.size(); ++i) bytes[i] ^= EncryptionSalt[i % EncryptionSalt.size()];
    return bytes;
}

DBService::DBService() = default;
DBService::~DBService() = default;

void DBService::SetFolder(const std::string& folder)
{
    m_Writer = nullptr;
    m_Folder = folder;
    m_AreCopiesKept = false;
    m_Newest.Clear();
    m_Lock = nullptr;
    if (folder.empty()) return;
    std::error_code error;
    fs::create_directories(folder, error);
    if (error == std::errc::file_exists) // the folder is a link without a target, maybe on a drive not mounted yet
        Fail("{0}",
             Text("text_save_folder", folder, make_error_code(std::errc::no_such_file_or_directory).message()));
    m_Lock = std::make_unique<FolderLock>(folder);
    std::vector<fs::path> files;
    for (const auto& file : fs::directory_iterator(folder, error)) files.push_back(file.path());
    // A folder can be listed although its files are not accessible.
    if (!error) std::ignore = fs::status(folder + "/.", error);
    if (error && error != std::errc::no_such_file_or_directory)
        Fail("{0}", Text("text_save_folder", folder, error.message()));
    FinishReplacing(folder);
    for (fs::path path : files) {
        if (IsSave(path) && fs::is_directory(path, error)) { // a folder with this name would prevent every save
            Log(Level::Warning, "{0} is a folder, renamed to {1}", path.string(), engine::RenameUnusable(path));
            continue;
        }
        // A .new file without its final file: the program was killed while it replaced the file, so the renaming is
        // finished now. If the .old file is missing too, this was the first save; it is incomplete and ignored.
        if (path.extension() != ".new" || !IsSave(path)) continue;
        const fs::path temporary = path;
        path.replace_extension();
        if (fs::is_regular_file(temporary, error) && fs::exists(CopyOf(path), error) && !fs::exists(path, error))
            fs::rename(temporary, path, error);
    }
}

std::string DBService::GetDBFilePath(const std::string& module) const
{
    return (fs::path(m_Folder) / (module + ".txt")).generic_string();
}

bool DBService::HasModule(const std::string& module) const
{
    FinishWriting(module);
    return Read(GetDBFilePath(module)) || LoadPrevious(module);
}

std::string DBService::Load(const std::string& module) const
{
    if (auto text = LoadNewest(module)) return std::move(*text);
    Fail("DBService => 加载模块{0}文件不存在！", module);
}

std::optional<std::string> DBService::LoadNewest(const std::string& module) const
{
    FinishWriting(module);
    return Read(GetDBFilePath(module));
}

std::optional<std::string> DBService::LoadPrevious(const std::string& module) const
{
    FinishWriting(module);
    return Read(CopyOf(GetDBFilePath(module)));
}

std::optional<std::string> DBService::Read(const std::string& path) const
{
    if (m_Folder.empty()) return {}; // this run saves nothing
    try {
        auto bytes = ReadFile(path);
        if (bytes) bytes = GetXorBytes(std::move(*bytes));
        return bytes;
    } catch (const std::exception& error) {
        LogOnce(Level::Warning, "{0}", error.what());
        return ""; // damaged, not missing: the caller renames the file and uses the previous one
    }
}

bool DBService::Write(const std::string& module, const std::string& text) const
{
    if (m_Lock->IsFolderReplaced()) return false; // SwitchToReplacedFolder handles the new folder
    const std::string path = GetDBFilePath(module), copy = CopyOf(path);
    std::error_code error;
    const bool isCopyKept = m_AreCopiesKept && fs::exists(copy, error);
    return WriteFile(path, GetXorBytes(text), isCopyKept ? "" : copy);
}

void DBService::KeepCopies(bool areKept) { m_AreCopiesKept = areKept; }

bool DBService::Save(const std::string& module, const std::string& text)
{
    if (m_Folder.empty()) return true; // this run saves nothing
    CancelWriting(module);
    TakeFailed();
    m_Newest.Set(module, text);
    m_Unsaved.Set(module, text);
    return m_Transactions > 0 || WriteUnsaved();
}

DBService::Transaction::Transaction() { ++The<DBService>().m_Transactions; }
DBService::Transaction::~Transaction()
{
    auto& files = The<DBService>();
    if (--files.m_Transactions == 0) files.WriteUnsaved();
}

bool DBService::WriteUnsaved()
{
    if (m_Unsaved.Count() == 1) { // a single file needs no journal
        const auto [module, text] = *m_Unsaved.begin();
        if (Write(module, text)) m_Unsaved.Remove(module);
    }
    if (SaveUnsaved()) return true;
    for (const auto& [module, text] : m_Unsaved)
        LogOnce(Level::Error, "{0} could not be saved, trying again later", GetDBFilePath(module));
    return false;
}

void DBService::SaveSoon(const std::string& module, std::string text)
{
    if (m_Folder.empty()) return;
    TakeFailed();
    m_Newest.Set(module, text);
    if (!m_Unsaved.IsEmpty() || m_Transactions > 0) { // save this text later, together with the other unsaved texts
        CancelWriting(module); // discard the module's older text: it must not be written after the new one
        return m_Unsaved.Set(module, std::move(text));
    }
    if (!m_Writer)
        m_Writer = std::make_unique<SaveWriter>(
            [this](const std::string& name, const std::string& newest) { return Write(name, newest); });
    m_Writer->Put(module, std::move(text));
}

void DBService::TakeFailed()
{
    if (!m_Writer) return;
    for (const auto& [module, text] : m_Writer->TakeFailed()) {
        m_Unsaved.Set(module, text);
        LogOnce(Level::Error, "{0} could not be saved, trying again later", GetDBFilePath(module));
    }
}

void DBService::FinishWriting(const std::string& module) const
{
    if (m_Writer) m_Writer->Finish(module);
}
void DBService::CancelWriting(const std::string& module)
{
    if (m_Writer) m_Writer->Cancel(module);
}

bool DBService::SaveUnsaved()
{
    if (m_Transactions > 0) return false;
    TakeFailed();
    return SwitchToReplacedFolder() && (m_Unsaved.IsEmpty() || Replace(m_Unsaved));
}

bool DBService::HasForeignSaves() const
{
    if (m_Folder.empty() || !m_Lock->IsFolderReplaced()) return false;
    std::error_code error;
    const fs::directory_iterator files(m_Folder, error);
    return std::any_of(begin(files), end(files), [](const auto& file) { return IsSave(file.path()); });
}

// Returns false if another folder with saved games has replaced the original one; then nothing may be written. If the
// new folder has no saved games, all modules are marked to be written there.
bool DBService::SwitchToReplacedFolder()
{
    if (m_Folder.empty() || !m_Lock->IsFolderReplaced()) return true;
    if (HasForeignSaves()) return false;
    auto lock = std::make_unique<FolderLock>(m_Folder); // creates the folder
    // folder inaccessible or replaced again: try again later
    if (lock->IsFolderReplaced()) return false;
    m_Writer = nullptr; // ends the thread that writes, because it uses the lock; m_Newest keeps all unsaved texts
    m_Lock = std::move(lock);
    m_Unsaved = m_Newest;
    return true;
}

void DBService::ClearModule(const std::string& module)
{
    CancelWriting(module);
    m_Newest.Remove(module);
    std::error_code error;
    fs::remove(GetDBFilePath(module), error);
    fs::remove(CopyOf(GetDBFilePath(module)), error);
    m_Unsaved.Remove(module);
}

void DBService::RenameUnusable(const std::string& module, bool withPrevious)
{
    const std::string path = GetDBFilePath(module);
    for (const char* kind : {"", ".old"}) {
        if (*kind && !withPrevious) continue;
        if (const std::string newPath = engine::RenameUnusable(path + kind); !newPath.empty())
            Log(Level::Warning, "{0} is damaged and was kept as {1}", path + kind, newPath);
    }
    NoteDamage(module, !withPrevious);
}

void DBService::NoteDamage(const std::string& module, bool hasCopy)
{
    const DamagedModule damage{module, hasCopy};
    if (!Contains(m_Damaged, damage)) m_Damaged.push_back(damage);
}

void DBService::NoteMissing(const std::string& module)
{
    if (Contains(Split(m_ExpectedModules, ' '), module)) NoteDamage(module, false);
}

std::string DBService::Modules() const
{
    std::vector<std::string> modules;
    std::error_code error;
    for (const auto& file : fs::directory_iterator(m_Folder, error)) {
        if (file.path().extension() == ".txt") modules.push_back(file.path().stem().string());
    }
    return Join(modules, " ");
}

std::vector<DamagedModule> DBService::TakeDamaged() { return std::exchange(m_Damaged, {}); }

bool DBService::Replace(const OrderedMap<std::string, std::string>& texts, Files files)
{
    if (m_Folder.empty()) return true;
    if (!SwitchToReplacedFolder()) return false;
    for (const auto& [module, text] : texts) {
        CancelWriting(module);
        files.emplace_back(module + ".txt", GetXorBytes(text));
    }
    if (!ReplaceFiles(m_Folder, files, m_AreCopiesKept ? "" : CopySuffix)) return false;
    const auto written = texts; // copied: `texts` may be m_Unsaved itself
    for (const auto& [module, text] : written) {
        m_Newest.Set(module, text);
        m_Unsaved.Remove(module);
    }
    return true;
}

// ---- JSON texts inside JSON text ----

std::string WrapModule(std::string_view json)
{
    std::string out = "{";
    size_t valueBegin = 0;
    int depth = 0;
    for (size_t i = 0; i < json.size(); ++i) {
        const char c = json[i];
        if (c == '"') {
            const size_t begin = i;
            for (++i; json[i] != '"'; ++i)
                if (json[i] == '\\') ++i;
            if (depth == 1 && valueBegin == 0) { // the text that ends here is a key
                out += json.substr(begin, i + 1 - begin);
                out += ':';
                valueBegin = i + 2;
            }
            continue;
        }
        if (c == '{' || c == '[') ++depth;
        const bool isEnd = (c == '}' || c == ']') && depth-- == 1;
        if (valueBegin && (isEnd || (c == ',' && depth == 1))) {
            AppendJsonText(out, json.substr(valueBegin, i - valueBegin));
            if (!isEnd) out += ',';
            valueBegin = 0;
        }
    }
    return out + "}";
}

OrderedMap<std::string, std::string> ModuleMembers(std::string_view text)
{
    const Json json = ParseJson(text);
    if (json.Kind != engine::JsonKind::Object) Fail("not a saved module");
    OrderedMap<std::string, std::string> keys;
    for (const auto& [key, value] : json.Members) {
        if (value.Kind != engine::JsonKind::Text) Fail("{0}: a text was expected", key);
        keys.Set(key, value.Text);
    }
    return keys;
}

std::string JoinMembers(const OrderedMap<std::string, std::string>& keys)
{
    std::string out = "{";
    for (const auto& [key, value] : keys) {
        if (out.size() > 1) out += ',';
        AppendJsonText(out, key);
        out += ':';
        out += value.empty() ? "null" : value;
    }
    return out + "}";
}

}

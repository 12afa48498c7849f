#include "game/save/db_service.h"

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/services.h"
#include "game/save/save_writer.h"

#include <filesystem>

namespace game {

using namespace engine;
namespace fs = std::filesystem;

namespace {

// Part of the file format: whoever changes it loses every player's progress.
constexpr std::string_view EncryptionSalt("Cinderhold keeps its embers warm through winter", 46);

bool Move(const std::string& from, const std::string& to)
{
    std::error_code error;
    fs::rename(from, to, error);
    return !error;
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
    if (folder.empty()) return;
    std::error_code error;
    fs::create_directories(folder, error);
    FinishReplacing(folder);
    // A program that was killed while a new file took its place: it does so now. Where there is no older copy yet, it
    // was killed while it wrote the very first file, and half a file is none.
    for (const auto& file : fs::directory_iterator(folder, error)) {
        fs::path place = file.path();
        if (place.extension() != ".new" || place.stem().extension() != ".txt") continue;
        place.replace_extension();
        const bool isWhole = file.is_regular_file(error) && fs::exists(place.string() + ".old", error);
        if (isWhole && !fs::exists(place, error)) Move(file.path(), place);
    }
}

std::string DBService::GetDBFilePath(const std::string& module) const
{
    return (fs::path(m_Folder) / (module + ".txt")).generic_string();
}

bool DBService::HasModule(const std::string& module) const
{
    FinishWriting(module);
    return Read(GetDBFilePath(module)) || LoadOld(module);
}

std::string DBService::Load(const std::string& module) const
{
    FinishWriting(module);
    if (auto text = Read(GetDBFilePath(module))) return std::move(*text);
    Fail("DBService => 加载模块{0}文件不存在！", module);
}

std::optional<std::string> DBService::LoadOld(const std::string& module) const
{
    FinishWriting(module);
    return Read(GetDBFilePath(module) + ".old");
}

std::optional<std::string> DBService::Read(const std::string& path) const
{
    if (m_Folder.empty()) return {}; // a run that keeps nothing
    try {
        auto bytes = ReadFile(path);
        if (bytes) bytes = GetXorBytes(std::move(*bytes));
        return bytes;
    } catch (const std::exception& error) {
        LogOnce(Level::Warning, "{0}", error.what());
        return ""; // damaged, not missing: it is set aside, and the good copy serves
    }
}

bool DBService::WriteNew(const std::string& module, const std::string& text) const
{
    return WriteFile(GetDBFilePath(module) + ".new", GetXorBytes(text));
}

// The new file takes its place. Killed between the two renames, the next start puts it there.
bool DBService::Settle(const std::string& module)
{
    const std::string path = GetDBFilePath(module);
    if (fs::exists(path) && !Move(path, path + ".old")) return false;
    return Move(path + ".new", path);
}

bool DBService::Save(const std::string& module, const std::string& text)
{
    if (m_Folder.empty()) return true; // a run that keeps nothing
    DropWriting(module);
    if (WriteNew(module, text) && Settle(module)) {
        m_Waiting.Remove(module);
        return true;
    }
    Keep(module, text);
    return false;
}

void DBService::Keep(const std::string& module, const std::string& text)
{
    m_Waiting.Set(module, text);
    LogOnce(Level::Error, "{0} could not be saved", GetDBFilePath(module));
}

void DBService::SaveSoon(const std::string& module, std::string text)
{
    if (m_Folder.empty()) return;
    if (!m_Writer)
        m_Writer = std::make_unique<SaveWriter>([this](const std::string& name, const std::string& newest) {
            return WriteNew(name, newest) && Settle(name);
        });
    m_Waiting.Remove(module);
    m_Writer->Put(module, std::move(text));
}

void DBService::FinishWriting(const std::string& module) const
{
    if (m_Writer) m_Writer->Finish(module);
}
void DBService::DropWriting(const std::string& module)
{
    if (m_Writer) m_Writer->Drop(module);
}

bool DBService::SaveWaiting()
{
    if (m_Writer) {
        for (const auto& [module, text] : m_Writer->TakeFailed()) Keep(module, text);
    }
    const auto waiting = m_Waiting;
    bool isWritten = true;
    for (const auto& [module, text] : waiting) isWritten &= Save(module, text);
    return isWritten;
}

void DBService::ClearModule(const std::string& module)
{
    DropWriting(module);
    std::error_code error;
    fs::remove(GetDBFilePath(module), error);
    fs::remove(GetDBFilePath(module) + ".old", error);
    m_Waiting.Remove(module);
}

void DBService::SetAside(const std::string& module, bool withOld)
{
    const std::string path = GetDBFilePath(module);
    for (const char* kind : {"", ".old"}) {
        if (*kind && !withOld) continue;
        if (const std::string aside = engine::SetAside(path + kind); !aside.empty())
            Log(Level::Warning, "{0} is damaged and was kept as {1}", path + kind, aside);
    }
    NoteDamage(module, !withOld);
}

void DBService::NoteDamage(const std::string& module, bool hasCopy)
{
    const DamagedModule damage{module, hasCopy};
    if (std::find(m_Damaged.begin(), m_Damaged.end(), damage) == m_Damaged.end()) m_Damaged.push_back(damage);
}

std::vector<DamagedModule> DBService::TakeDamaged() { return std::exchange(m_Damaged, {}); }

bool DBService::Replace(const OrderedMap<std::string, std::string>& texts, Files files)
{
    if (m_Folder.empty()) return true;
    for (const auto& [module, text] : texts) {
        DropWriting(module);
        files.emplace_back(module + ".txt", GetXorBytes(text));
    }
    if (!ReplaceFiles(m_Folder, files)) return false;
    for (const auto& [module, text] : texts) m_Waiting.Remove(module);
    return true;
}

// ---- Text in text ----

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
            if (depth == 1 && valueBegin == 0) { // a key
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

OrderedMap<std::string, std::string> ModuleKeys(std::string_view text)
{
    const Json json = ParseJson(text);
    if (json.Is != Json::Kind::Object) Fail("this is no saved module");
    OrderedMap<std::string, std::string> keys;
    for (const auto& [key, value] : json.Members) {
        if (value.Is != Json::Kind::Text) Fail("{0}: a text was expected", key);
        keys.Set(key, value.Text);
    }
    return keys;
}

std::string JoinKeys(const OrderedMap<std::string, std::string>& keys)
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

std::string UnwrapModule(std::string_view text)
{
    const auto keys = ModuleKeys(text);
    for (const auto& [key, value] : keys) ParseJson(value); // each must stand by itself
    return JoinKeys(keys);
}

}

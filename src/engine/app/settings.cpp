/*
 * Holds settings as texts in memory and writes them as JSON when Save finds a change. SetFolder
 * chooses the file and fills the values; Put, Remove and ReplaceAll only set m_IsChanged, which a
 * successful Save clears. An empty m_File turns Save into a no-op that reports success.
 */
#include "engine/app/settings.h"

#include "engine/base/fields.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

#include <filesystem>

namespace engine {

namespace fs = std::filesystem;

static std::string BackupPath(const std::string& file) { return file + ".old"; }

Settings::~Settings()
{
    if (m_IsChanged) Save();
}

void Settings::SetFolder(const std::string& folder)
{
    m_File = folder.empty() ? "" : folder + "/" + FileName;
    m_Values.Clear();
    m_IsChanged = false;
    m_Lock = nullptr;
    if (folder.empty()) return;
    m_Lock = std::make_shared<FolderLock>(folder);
    TryCall("finishing the last save", [&] { FinishReplacing(folder); });
    const std::string newest = m_File;
    // The first file that can be read wins; missing ones are skipped. If none is readable, the
    // settings start empty.
    for (const std::string& file : {newest, newest + ".new", BackupPath(newest)}) { // .new: renaming was interrupted
        try {
            const auto text = ReadFile(file);
            if (!text) continue;
            ReadJson(*text, m_Values);
            return;
        } catch (const std::exception& error) {
            LogOnce(Level::Warning, "settings: file not readable, trying the previous one: {0}", error.what());
            // Reading may have stored some values before it threw; they must not mix with those of
            // the next file.
            m_Values.Clear();
            if (RenameUnusable(file).empty()) m_File.clear(); // file could not be renamed: never overwrite it
        }
    }
}

void Settings::Put(const std::string& name, std::string value)
{
    std::string& known = m_Values[name];
    // operator[] has just created an empty text for an unknown name, so storing "" there looks
    // like no change. The test for an empty value makes sure that the new entry is still saved.
    m_IsChanged |= known != value || value.empty();
    known = std::move(value);
}

void Settings::Remove(const std::string& name) { m_IsChanged |= m_Values.Remove(name); }

void Settings::ReplaceAll(const OrderedMap<std::string, std::string>& values)
{
    m_Values = values;
    m_IsChanged = true;
}

bool Settings::Save()
{
    if (m_File.empty()) return true;
    if (m_Lock->IsFolderReplaced()) {
        std::error_code error;
        if (fs::exists(m_File, error)) {
            LogOnce(Level::Warning, "{0} appeared during the run and is not overwritten", m_File);
            return false;
        }
        const auto lock = std::make_shared<FolderLock>(fs::path(m_File).parent_path()); // creates the folder
        if (lock->IsFolderReplaced()) return false; // the folder cannot be used: try again in the next Save
        m_Lock = lock;
        // The new folder has no settings file yet, so all values must be written even if none has
        // changed since the last Save.
        m_IsChanged = true;
    }
    if (!m_IsChanged) return true;
    if (!WriteFile(m_File, WriteJson(m_Values), BackupPath(m_File))) {
        LogOnce(Level::Warning, "settings: file not writable, changes are kept in memory");
        return false;
    }
    m_IsChanged = false;
    return true;
}

}

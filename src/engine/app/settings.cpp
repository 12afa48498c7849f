#include "engine/app/settings.h"

#include "engine/base/fields.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

namespace engine {

static std::string CopyOf(const std::string& file) { return file + ".old"; }

Settings::~Settings()
{
    if (m_IsChanged) Save();
}

void Settings::SetFolder(const std::string& folder)
{
    m_File = folder.empty() ? "" : folder + "/" + FileName;
    m_Values.Clear();
    m_IsChanged = false;
    if (folder.empty()) return;
    Guard("the last saving", [&] { FinishReplacing(folder); });
    const std::string newest = m_File;
    for (const std::string& file : {newest, newest + ".new", CopyOf(newest)}) { // the second one was on its way
        try {
            const auto text = ReadFile(file);
            if (!text) continue;
            ReadJson(*text, m_Values);
            return;
        } catch (const std::exception& error) {
            LogOnce(Level::Warning, "the settings cannot be read: {0}", error.what());
            m_Values.Clear();
            if (SetAside(file).empty()) m_File.clear(); // they may be good: nothing is written over them
        }
    }
}

void Settings::Put(const std::string& name, std::string value)
{
    std::string& known = m_Values[name];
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
    if (m_File.empty() || !m_IsChanged) return true;
    if (!WriteFile(m_File, WriteJson(m_Values), CopyOf(m_File))) {
        LogOnce(Level::Warning, "the settings could not be written");
        return false;
    }
    m_IsChanged = false;
    return true;
}

}

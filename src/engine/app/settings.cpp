#include "engine/app/settings.h"

#include "engine/base/fields.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

namespace engine {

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
    FinishReplacing(folder);
    try {
        if (const auto text = ReadFile(m_File)) ReadJson(*text, m_Values);
    } catch (const std::exception& error) {
        m_Values.Clear();
        SetAside(m_File);
        Log(Level::Warning, "the settings cannot be read and were set aside: {0}", error.what());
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
    if (!WriteFile(m_File, WriteJson(m_Values))) {
        LogOnce(Level::Warning, "the settings could not be written");
        return false;
    }
    m_IsChanged = false;
    return true;
}

}

#pragma once
#include "engine/base/ordered_map.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

// The player's files: one for each module, its JSON text scrambled.
namespace game {

class DBService {
public:
    void SetFolder(const std::string& folder);
    std::string GetDBFilePath(const std::string& module) const;

    bool HasModule(const std::string& module) const;   // the file, or the good copy that is kept beside it
    std::string Load(const std::string& module) const; // missing: an error with the module's name
    std::optional<std::string> LoadOld(const std::string& module) const; // the last good one before this

    // Written beside, flushed, then put in place; the former file stays as the good copy. False: it could not be
    // written. The text is then kept and tried again by the next Save and by SaveWaiting.
    bool Save(const std::string& module, const std::string& text);
    bool SaveWaiting();
    void ClearModule(const std::string& module); // both files

    // What cannot be read is kept under a name with the date, for whoever can still mend it.
    void SetAside(const std::string& module, bool withOld);

    // Modules that were damaged, and writes that failed: the player is told once, when there is somewhere to tell it.
    std::vector<std::string> TakeDamaged();
    std::vector<std::string> TakeUnwritten();

    // For a restore: all are written beside the old files first, and put in place only if all could be.
    bool Replace(const engine::OrderedMap<std::string, std::string>& texts, std::string& reason);

private:
    std::optional<std::string> Read(const std::string& path) const;
    bool WriteNew(const std::string& module, const std::string& text) const;
    bool Settle(const std::string& module);

    std::string m_Folder = ".";
    engine::OrderedMap<std::string, std::string> m_Waiting;
    std::vector<std::string> m_Damaged, m_Unwritten;
    std::set<std::string> m_Told;
};

std::string GetXorBytes(std::string bytes); // scrambles and unscrambles

// A module's text holds each key's value as text in text: {"TaskLevel":"3"}. "Item" alone is written bare.
std::string WrapModule(std::string_view json);
std::string UnwrapModule(std::string_view text);                                // an error when it is no such text
engine::OrderedMap<std::string, std::string> ModuleKeys(std::string_view text); // key to JSON text
std::string JoinKeys(const engine::OrderedMap<std::string, std::string>& keys); // as one JSON object

}

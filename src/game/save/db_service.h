#pragma once
#include "engine/base/ordered_map.h"

#include <atomic>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {
class FolderLock;
}

// The player's files: one for each module, its JSON text scrambled.
namespace game {

class SaveWriter;

struct DamagedModule {
    std::string Module;
    bool HasCopy = false; // the one before serves. False: that was damaged too, and what still fits of them serves
    bool operator==(const DamagedModule&) const = default;
};

class DBService {
public:
    DBService();
    ~DBService();
    // Throws if the folder cannot be read, or if a link in its path has no target, as before its drive is mounted.
    void SetFolder(const std::string& folder);
    std::string GetDBFilePath(const std::string& module) const;

    bool HasModule(const std::string& module) const;   // the file, or the good copy that is kept beside it
    std::string Load(const std::string& module) const; // missing: an error with the module's name
    std::optional<std::string> LoadNewest(const std::string& module) const;
    std::optional<std::string> LoadOld(const std::string& module) const; // the last good one before this

    // Writes a temporary file, flushes and renames it; the previous file stays as a backup. False: writing failed.
    // The next Save or SaveWaiting then writes all unsaved modules or none, so that no price is paid without its
    // goods.
    bool Save(const std::string& module, const std::string& text);
    bool SaveWaiting(); // true: everything is on the disk
    // True if the folder was replaced during the run by one that contains saves, for example by a drive mounted late.
    // Nothing is written there. A new folder without saves receives all modules.
    bool HasForeignSaves() const;
    // Collects everything saved while it exists, and writes it when the last one ends: all modules or none. For deals
    // that change several modules: a program that dies at any moment leaves neither a price without its goods nor
    // goods without their price. What an exception leaves behind is written too: memory has changed already.
    class Transaction {
    public:
        Transaction();
        ~Transaction();
        Transaction(const Transaction&) = delete;
    };
    void KeepCopies(bool areKept); // as they are: until a start has shown that the newest files are good
    // For what only counts: comes back at once, and the text follows within a second. Whatever else is done with that
    // module, and the end of the run, waits until it is written.
    void SaveSoon(const std::string& module, std::string text);
    void ClearModule(const std::string& module); // both files

    // What cannot be read is kept under a name with the date, for whoever can still mend it.
    void SetAside(const std::string& module, bool withOld);
    void NoteDamage(const std::string& module, bool hasCopy);
    void NoteMissing(const std::string& module);                      // a loss if it was there in the last run
    std::string Modules() const;                                      // that have a file
    void Expect(const std::string& modules) { m_Expected = modules; } // what Modules said in the last run
    std::vector<DamagedModule> TakeDamaged(); // for the player, when there is somewhere to tell it

    // For a restore: all modules at once, and files of other kinds that belong to them, by name. Killed at any
    // moment, the next start finds all old ones or all new ones. False: nothing has changed.
    using Files = std::vector<std::pair<std::string, std::string>>;
    bool Replace(const engine::OrderedMap<std::string, std::string>& texts, Files others = {});

private:
    std::optional<std::string> Read(const std::string& path) const;
    bool Write(const std::string& module, const std::string& text) const;
    bool WriteWaiting();
    bool FollowFolder();
    void TakeFailed();
    void FinishWriting(const std::string& module) const;
    void DropWriting(const std::string& module);

    std::string m_Folder;                                   // "": keeps nothing
    std::unique_ptr<engine::FolderLock> m_Lock;             // of the folder that was read
    engine::OrderedMap<std::string, std::string> m_Newest;  // text of each module saved in this run
    engine::OrderedMap<std::string, std::string> m_Waiting; // texts not on the disk yet
    std::atomic<bool> m_AreCopiesKept = false;              // also read by the writer's thread
    int m_Transactions = 0;                                 // open ones
    std::vector<DamagedModule> m_Damaged;
    std::string m_Expected;
    std::unique_ptr<SaveWriter> m_Writer; // from the first SaveSoon on
};

std::string GetXorBytes(std::string bytes); // scrambles and unscrambles

// A module's text holds each key's value as text in text: {"TaskLevel":"3"}. "Item" alone is written bare.
std::string WrapModule(std::string_view json);
engine::OrderedMap<std::string, std::string> ModuleKeys(std::string_view text); // key to JSON text
std::string JoinKeys(const engine::OrderedMap<std::string, std::string>& keys); // as one JSON object

}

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

// Reads and writes the saved games: one file per module, its JSON text obfuscated.
namespace game {

class SaveWriter;

struct DamagedModule {
    std::string Module;
    // True: the previous file is used. False: that file was damaged too, and only the readable parts of both are
    // used.
    bool HasCopy = false;
    bool operator==(const DamagedModule&) const = default;
};

class DBService {
public:
    DBService();
    ~DBService();
    // Throws if the folder cannot be read, or if its path has a link without a target, such as a drive not mounted
    // yet.
    void SetFolder(const std::string& folder);
    std::string GetDBFilePath(const std::string& module) const;

    bool HasModule(const std::string& module) const;   // true if the module's file or its previous version exists
    std::string Load(const std::string& module) const; // throws if the file is missing
    std::optional<std::string> LoadNewest(const std::string& module) const;
    std::optional<std::string> LoadPrevious(const std::string& module) const; // the previous version of the file

    // Writes a temporary file, flushes and renames it; the previous file stays as a backup. False: writing failed.
    // The next attempt then writes all unsaved modules or none, so that no price is paid without its goods.
    bool Save(const std::string& module, const std::string& text);
    bool SaveUnsaved(); // true: all modules are saved on the disk
    // True if the folder was replaced during the run by one that contains saves, for example by a drive mounted late.
    // Nothing is written there. A new folder without saves receives all modules.
    bool HasForeignSaves() const;
    // While a Transaction exists, saved modules are only collected. When the last one ends, all of them are written
    // or none. Used when a purchase changes several modules: if the program is killed, the player has neither paid
    // without receiving the goods nor received them without paying. An exception also ends the transaction and writes
    // the modules, because the changes in memory remain.
    class Transaction {
    public:
        Transaction();
        ~Transaction();
        Transaction(const Transaction&) = delete;
    };
    // True: keeps the previous files unchanged until the newest files have proved to be readable.
    void KeepCopies(bool areKept);
    // For counters that change often: returns at once; another thread writes the text within a second. Other calls
    // for the same module, and the end of the program, wait until it is written.
    void SaveSoon(const std::string& module, std::string text);
    void ClearModule(const std::string& module); // deletes the file and its previous version

    // Renames unreadable files to a name with the date, so that they can still be repaired by hand.
    void RenameUnusable(const std::string& module, bool withPrevious);
    void NoteDamage(const std::string& module, bool hasCopy);
    void NoteMissing(const std::string& module); // reports the module as damaged if it had a file in the last run
    std::string Modules() const;                 // names of all modules with a file, separated by spaces
    // Stores what Modules() returned in the last run, so that files that have disappeared since can be reported.
    void ExpectModules(const std::string& modules) { m_ExpectedModules = modules; }
    std::vector<DamagedModule> TakeDamaged(); // returns damaged modules to report to the player, each only once

    using Files = std::vector<std::pair<std::string, std::string>>; // names and contents
    // Replaces all modules at once, together with other files that belong to them, to restore an archive. If the
    // program is killed, the next start finds either all old files or all new ones. False: nothing has changed.
    bool Replace(const engine::OrderedMap<std::string, std::string>& texts, Files others = {});

private:
    std::optional<std::string> Read(const std::string& path) const;
    bool Write(const std::string& module, const std::string& text) const;
    bool WriteUnsaved();
    bool SwitchToReplacedFolder();
    void TakeFailed();
    void FinishWriting(const std::string& module) const;
    void CancelWriting(const std::string& module);

    std::string m_Folder;                                   // empty: nothing is saved
    std::unique_ptr<engine::FolderLock> m_Lock;             // lock of m_Folder
    engine::OrderedMap<std::string, std::string> m_Newest;  // text of each module saved in this run
    engine::OrderedMap<std::string, std::string> m_Unsaved; // texts not on the disk yet
    std::atomic<bool> m_AreCopiesKept = false;              // also read by the writer's thread
    int m_Transactions = 0;                                 // number of open transactions
    std::vector<DamagedModule> m_Damaged;
    std::string m_ExpectedModules;
    std::unique_ptr<SaveWriter> m_Writer; // created by the first SaveSoon
};

std::string GetXorBytes(std::string bytes); // obfuscates a text, or restores it

// Converts plain JSON to the text of a module, in which each value is JSON inside a string: {"TaskLevel":"3"}. Not
// for the module "Item", whose text is plain JSON.
std::string WrapModule(std::string_view json);
// returns keys and their JSON values
engine::OrderedMap<std::string, std::string> ModuleMembers(std::string_view text);
std::string JoinMembers(const engine::OrderedMap<std::string, std::string>& keys); // returns one JSON object

}

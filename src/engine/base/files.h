#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace engine {

// None: there is no such file. An error: it cannot be read, or nobody can look whether it is there.
std::optional<std::string> ReadFile(const std::string& path);

// Beside it first, flushed, then put in its place, so that a crash leaves the old one or the new one. False: it could
// not be written, and the old one stands. With a copy the former file stays as that; killed between the two renames,
// the file is missing, and PATH.new is whole.
bool WriteFile(const std::string& path, const std::string& bytes, const std::string& copy = "");

// Several files of a folder, by name, that belong together: killed at any moment, all are the old ones, or all become
// the new ones when the next run calls FinishReplacing before it reads any. False: nothing has changed. The former
// files stay under their names with `copyEnd` behind them; "": they are not kept.
bool ReplaceFiles(const std::string& folder, const std::vector<std::pair<std::string, std::string>>& files,
                  const std::string& copyEnd = "");
void FinishReplacing(const std::string& folder, const std::string& copyEnd = "");

// A file that cannot be used stays under a name with the date, for whoever can still mend it. That name; "": it could
// not be moved.
std::string SetAside(const std::string& path);

// Locks a folder against other programs and notices when its path leads to another folder.
class FolderLock {
public:
    // Creates the folder if it is missing. Waits up to `patience` seconds for another program to release it.
    explicit FolderLock(const std::string& folder, float patience = 0);
    FolderLock(const FolderLock&) = delete;
    ~FolderLock();
    bool IsTaken() const { return m_IsTaken; } // another program has it
    // True if the path no longer leads to the locked folder, because a drive was mounted there or because the folder
    // was moved or deleted.
    bool IsReplaced() const;

private:
    const std::string m_Folder;
    int m_File; // −1: the folder could not be opened
    bool m_IsTaken = false;
};

// A new folder among the machine's temporary files, which goes with all that is in it.
struct TemporaryFolder {
    explicit TemporaryFolder(const std::string& in = ""); // none: where the system keeps such
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder();
    const std::string Path;
};

}

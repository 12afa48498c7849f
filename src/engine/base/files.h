#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace engine {

// Returns the file's bytes; nullopt: the file does not exist. Throws if the file cannot be read or if its folder is
// not accessible.
std::optional<std::string> ReadFile(const std::string& path);

// Writes PATH.new, flushes it and renames it, so that a crash leaves either the old or the new file. False: writing
// failed, the old file is unchanged. With `backupPath`, the old file is kept under that name; if the program is
// killed between the two renames, PATH is missing and PATH.new is complete.
bool WriteFile(const std::string& path, const std::string& bytes, const std::string& backupPath = "");

// Replaces several files of a folder, given by name and content, all or none. If the program is killed before all are
// replaced, the next run completes or cancels the replacement: it must call FinishReplacing before it reads the
// files. False: nothing has changed, or the disk failed between two files: then save all of them again. The old files
// are kept with `backupSuffix` appended to their names; "": not kept.
bool ReplaceFiles(const std::string& folder, const std::vector<std::pair<std::string, std::string>>& files,
                  const std::string& backupSuffix = "");
// Returns false if some files could not be replaced yet.
bool FinishReplacing(const std::string& folder, const std::string& backupSuffix = "");

// Renames an unusable file by appending the date, so that it can be repaired by hand. Returns the new name; "":
// renaming failed.
std::string RenameUnusable(const std::string& path);

// Locks a folder against other programs and notices when its path leads to another folder.
class FolderLock {
public:
    // Creates the folder if it is missing. Waits up to `timeout` seconds for another program to release it.
    explicit FolderLock(const std::string& folder, float timeout = 0);
    FolderLock(const FolderLock&) = delete;
    ~FolderLock();
    bool IsLockedByOther() const { return m_IsLockedByOther; } // true: another program has locked the folder
    // True if the path no longer leads to the locked folder, because a drive was mounted there or because the folder
    // was moved or deleted.
    bool IsFolderReplaced() const;

private:
    const std::string m_Folder;
    int m_File; // handle of the folder; −1: the folder could not be opened
    bool m_IsLockedByOther = false;
};

// Creates a temporary folder. The destructor deletes it with all its files.
struct TemporaryFolder {
    explicit TemporaryFolder(const std::string& parent = ""); // "": the system's temporary folder
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder();
    const std::string Path;
};

}

/*
 * Reads whole files and replaces them by writing the new content beside the old and renaming it
 * into place. Replacing several files adds a list of their names, whose existence decides that the
 * replacement is carried through and not dropped. FinishReplacing does this second half both for
 * ReplaceFiles and for a start after a crash, so it has to cope with a replacement that stopped
 * halfway. The folder classes release what they hold in their destructors.
 */
#include "engine/base/files.h"

#include "engine/base/text.h"

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <random>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace engine {

namespace fs = std::filesystem;

std::optional<std::string> ReadFile(const std::string& path)
{
    std::error_code error;
    const fs::file_status found = fs::status(path, error);
    if (found.type() == fs::file_type::not_found) return {};
    // A failed status query ends here too, for example when the folder may not be searched,
    // because the type is then not that of a regular file.
    if (!fs::is_regular_file(found)) Fail("{0} cannot be read", path);
    std::string bytes(fs::file_size(path), '\0');
    std::ifstream file(path, std::ios::binary);
    // An empty file passes, since reading 0 bytes from an open stream succeeds. A file that shrank
    // after its size was taken fails.
    if (!file.read(bytes.data(), std::streamsize(bytes.size()))) Fail("{0} cannot be read", path);
    return bytes;
}

namespace {

void FlushFolderOf(const std::string& path) // makes a rename survive a power failure
{
    const int folder = open(fs::path(path).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);
    close(folder);
}

}

bool WriteFile(const std::string& path, const std::string& bytes, const std::string& backupPath)
{
    std::error_code error;
    if (const fs::path folder = fs::path(path).parent_path(); !folder.empty()) fs::create_directories(folder, error);
    const std::string newPath = path + ".new";
    std::FILE* file = std::fopen(newPath.c_str(), "wb");
    if (!file) return false;
    // Each call stands before `&& isWritten`, so it runs even after a failure and the file is
    // closed in any case. fflush hands the bytes to the system and fsync brings them to the disk.
    // Both must precede the rename, or a power failure could leave the final name with incomplete
    // content.
    bool isWritten = std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size();
    isWritten = std::fflush(file) == 0 && isWritten;
    isWritten = fsync(fileno(file)) == 0 && isWritten;
    isWritten = std::fclose(file) == 0 && isWritten;
    const bool isCopied = isWritten && !backupPath.empty() && fs::exists(path, error);
    // The old file is moved, not copied, so `path` is missing until the next rename.
    if (isCopied) fs::rename(path, backupPath, error);
    if (isWritten && !error) fs::rename(newPath, path, error);
    if (isWritten && !error) {
        FlushFolderOf(path);
        return true;
    }
    // If the second rename failed, the old file returns to its place. If the first one failed,
    // `path` still exists and there is nothing to undo.
    if (isCopied && !fs::exists(path, error)) fs::rename(backupPath, path, error);
    fs::remove(newPath, error);
    return false;
}

namespace {
constexpr const char* NewFileSuffix = ".coming"; // appended to the name of a new file until it replaces the old one
std::string JournalPath(const std::string& folder) { return folder + "/Replace.list"; }
}

bool ReplaceFiles(const std::string& folder, const std::vector<std::pair<std::string, std::string>>& files,
                  const std::string& backupSuffix)
{
    bool areWritten = true;
    std::error_code error;
    for (const auto& [name, bytes] : files) {
        const std::string file = folder + "/" + name;
        // A folder with the name of a target would make the later rename fail, so it is refused
        // before the list is written.
        areWritten = areWritten && !fs::is_directory(file, error) && WriteFile(file + NewFileSuffix, bytes);
    }
    // Once this list of the new files is written, the replacement is completed even after a crash: the next start
    // calls FinishReplacing, which reads the list.
    areWritten =
        areWritten && WriteFile(JournalPath(folder), Join(files, "\n", [](const auto& file) { return file.first; }));
    // FinishReplacing comes first in the condition so that it also runs after a failure. If there
    // is no list, it deletes the new files written so far.
    return FinishReplacing(folder, backupSuffix) && areWritten;
}

bool FinishReplacing(const std::string& folder, const std::string& backupSuffix)
{
    std::error_code error;
    const std::string path = JournalPath(folder);
    if (fs::is_directory(path, error)) RenameUnusable(path); // rename a folder that blocks the journal's path
    const bool hasJournal = fs::exists(path, error);
    if (error) return false; // folder not accessible: unknown whether a replacement was interrupted
    const auto list = hasJournal ? ReadFile(path) : std::nullopt;
    const std::string names = list.value_or("");
    for (const std::string_view name : Split(names, '\n')) {
        const std::string file = folder + "/" + std::string(name);
        // A missing new file means that an earlier call has already put it in place. If the
        // program stopped after the first of two files, the next call skips that one and renames
        // the second.
        if (name.empty() || !fs::exists(file + NewFileSuffix, error)) continue;
        // After a stop between these two renames the old file is already gone from its name, so
        // the next call leaves its backup alone.
        if (!backupSuffix.empty() && fs::exists(file, error)) fs::rename(file, file + backupSuffix, error);
        fs::rename(file + NewFileSuffix, file, error);
        if (error) return false; // renaming failed: the next call tries again
    }
    // new files of interrupted replacements, which the list at JournalPath does not name
    std::vector<fs::path> leftovers;
    // Has to follow the renames above, since it would find the listed files too. Searching inside
    // the name also catches the `.coming.new` files of WriteFile. Deletion waits until the
    // iteration is over, because it is unspecified how an iterator treats entries removed
    // meanwhile.
    for (const auto& file : fs::directory_iterator(folder, error)) {
        if (file.path().filename().string().find(NewFileSuffix) != std::string::npos)
            leftovers.push_back(file.path());
    }
    for (const fs::path& file : leftovers) fs::remove(file, error);
    if (!list) return true;
    // The renames must be on disk before the list disappears; otherwise a power failure could
    // bring back old files with no list to finish from.
    FlushFolderOf(path);
    fs::remove(path, error);
    return true;
}

std::string RenameUnusable(const std::string& path)
{
    const std::string dated = path + "." + Replace(DateTime::MachineNow().Text().substr(0, 19), ":", "-");
    std::string newPath = dated;
    std::error_code error;
    // A rename would overwrite an existing file, so a second one with the same date gets `-2`, the
    // next `-3`.
    for (int i = 2; fs::exists(newPath, error); ++i) newPath = Format("{0}-{1}", dated, i);
    fs::rename(path, newPath, error);
    return error ? "" : newPath;
}

FolderLock::FolderLock(const std::string& folder, float timeout) : m_Folder(folder)
{
    std::error_code error;
    fs::create_directories(folder, error);
    m_File = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Tries at least once, even with a timeout of 0. A timeout of 0.25 allows four attempts with
    // 0.1 seconds between them.
    for (;; timeout -= 0.1f) {
        // Waiting makes sense only for EWOULDBLOCK. If the folder could not be opened or locking
        // failed for another reason, the result is false at once.
        m_IsLockedByOther = m_File >= 0 && flock(m_File, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
        if (!m_IsLockedByOther || timeout <= 0) return;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}

FolderLock::~FolderLock()
{
    // Closing the handle also releases the lock.
    if (m_File >= 0) close(m_File);
}

bool FolderLock::IsFolderReplaced() const
{
    struct stat named = {}, locked = {};
    if (stat(m_Folder.c_str(), &named) != 0) return errno == ENOENT;
    // Inode numbers are unique only within one device, so both are compared. The handle still
    // leads to the locked folder after that folder was moved.
    return m_File < 0 || fstat(m_File, &locked) != 0 || named.st_ino != locked.st_ino ||
           named.st_dev != locked.st_dev;
}

TemporaryFolder::TemporaryFolder(const std::string& parent)
    : Path(((parent.empty() ? fs::temp_directory_path() : fs::path(parent)) /
            Format("cinderhold-{0}", std::random_device()()))
               .string())
{
    fs::create_directories(Path);
}

TemporaryFolder::~TemporaryFolder()
{
    std::error_code error;
    // The overload with an error code reports failures without throwing, which a destructor must
    // not do.
    fs::remove_all(Path, error);
}

}

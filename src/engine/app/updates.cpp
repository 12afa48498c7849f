/*
 * Downloads, checks and installs content updates in a folder next to the game's delivered files.
 * At the start, SetFolder repairs the folders, counts unconfirmed starts and mounts an update
 * whose files are valid. Later FetchList obtains the list of a new version, Check compares it with
 * the content in use, and DownloadMissing fetches what differs. A new version is assembled in Next
 * and takes the place of Now by renaming folders, after which Mount checks it again. The lists of
 * installed and available files and the queue of downloads are shared by these steps, so they must
 * run in this order.
 */
#include "engine/app/updates.h"

#include "engine/base/assets.h"
#include "engine/base/fields.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/web/web.h"

#include <filesystem>
#include <zlib.h>

namespace engine {

namespace fs = std::filesystem;

void Updates::File::Fields(Archive& a)
{
    a("Name", Name)("Length", Length)("Hash", Hash)("ZipLength", ZipLength)("ZipHash", ZipHash);
}
void Updates::List::Fields(Archive& a) { a("Version", Version)("Files", Files)("Release", Release); }

// The conversion to int makes checksums with the highest bit set negative: 0xFFFFFFFF becomes -1.
// Lists must store the hashes in this signed form to compare equal.
int Updates::HashOf(std::string_view bytes) { return int(PackFile::CheckSum(bytes)); }

std::string Updates::Zip(std::string_view bytes)
{
    // compressBound gives the size for the worst case; compress then puts the real length into
    // `length`, and the string is cut to it.
    std::string zipped(compressBound(uLong(bytes.size())), '\0');
    uLongf length = uLongf(zipped.size());
    compress(reinterpret_cast<Bytef*>(zipped.data()), &length, reinterpret_cast<const Bytef*>(bytes.data()),
             uLong(bytes.size()));
    zipped.resize(length);
    return zipped;
}

namespace {

constexpr int MaxFileBytes = 256 << 20;

// Names from a list are appended to folder paths when files are written, so a name such as
// "Assets/../List.json" must be refused before it is used.
bool IsSafe(const std::string& name) // true: `name` leads to a file inside the Assets folder
{
    if (!name.starts_with("Assets/") || name.find('\\') != name.npos || name.find('\0') != name.npos) return false;
    for (const std::string_view part : Split(name, '/')) {
        if (part.empty() || part == "." || part == "..") return false;
    }
    return true;
}

}

// Subfolders of Update: Now (the update in use), Next (the update that is being downloaded), Old (the previous
// update, kept during an installation) and Refused (an update with which the game did not start). The file Starts
// exists until an update is known to work. It has one character for each start that crashed, and one for the current
// start.
void Updates::SetFolder(const std::string& folder, const std::string& release)
{
    m_Folder = folder + "/Update";
    m_Release = release;
    std::error_code error;
    // Old without Now means that the game stopped between the two renames in DownloadAndInstall.
    // This must run before Old is deleted, or the only installed update would be lost.
    if (!fs::exists(m_Folder + "/Now", error) && fs::exists(m_Folder + "/Old", error))
        fs::rename(m_Folder + "/Old", m_Folder + "/Now", error); // undo an installation that was interrupted
    fs::remove_all(m_Folder + "/Old", error);
    fs::remove_all(m_Folder + "/Next", error);
    // Without this file nothing is counted. Example: an empty file becomes "1" at the first start
    // and "11" at the second if the first crashed; after another crash, the third start finds two
    // characters and disables the update.
    if (fs::exists(m_Folder + "/Starts", error)) {
        std::string starts;
        TryCall("an update's starts", [&] { starts = ReadFile(m_Folder + "/Starts").value_or(""); });
        // Returns without Mount, so this run uses the delivered content.
        if (starts.size() > 1) return void(DisableUpdate()); // the game crashed twice with this update
        WriteFile(m_Folder + "/Starts", starts + "1");
    }
    Mount();
}

bool Updates::DisableUpdate()
{
    std::error_code error;
    const std::string now = m_Folder + "/Now", refused = m_Folder + "/Refused";
    if (m_Folder.empty() || !fs::exists(now, error)) return false;
    Log(Level::Warning, "update {0}: the game does not start with it, using the delivered content",
        ReadList(now).Version);
    // A folder cannot be renamed onto one that has files, so the former refused update goes first.
    // The new one is kept because FetchList compares its version with the list on the server.
    fs::remove_all(refused, error);
    fs::rename(now, refused, error);
    fs::remove(m_Folder + "/Starts", error);
    return !error;
}

void Updates::ConfirmUpdate()
{
    std::error_code error;
    // Without the file, SetFolder no longer counts starts, so later crashes do not disable the
    // update.
    if (!m_Folder.empty()) fs::remove(m_Folder + "/Starts", error);
}

void Updates::ReportNormalExit()
{
    TryCall("an update's starts", [&] {
        const auto starts = m_Folder.empty() ? std::nullopt : ReadFile(m_Folder + "/Starts");
        // Takes back the character that SetFolder added for this start: "11" becomes "1". After
        // ConfirmUpdate there is no file and nothing is written.
        if (starts && !starts->empty()) WriteFile(m_Folder + "/Starts", starts->substr(1));
    });
}

Updates::List Updates::ReadList(const std::string& folder)
{
    List list;
    try {
        if (const auto text = ReadFile(folder + "/List.json")) ReadJson(*text, list);
    } catch (const std::exception& error) {
        Log(Level::Warning, "{0}: {1}", folder, error.what());
        // Returns a new list because the one above may be partly filled when the JSON is invalid.
        return {};
    }
    return list;
}

// Uses the installed update if all its files are valid. Otherwise the game uses the delivered content.
void Updates::Mount()
{
    // Cleared first, so m_Installed keeps version 0 unless every check below succeeds.
    // DownloadAndInstall relies on this, as the errors do not leave this method.
    m_Installed = {};
    const std::string now = m_Folder + "/Now";
    try {
        List list = ReadList(now);
        if (list.Version == 0) return;
        if (list.Release != m_Release) Fail("it was made for release \"{0}\"", list.Release);
        for (const File& file : list.Files) {
            const auto bytes = ReadFile(now + "/" + file.Name);
            if (bytes && (int(bytes->size()) != file.Length || HashOf(*bytes) != file.Hash))
                Fail("{0} is damaged", file.Name);
            // A file may be absent from the update's folder if the content that Assets finds
            // already has the right length and hash.
            if (!bytes && !IsUpToDate(file)) Fail("{0} is missing", file.Name);
        }
        // The path of Now stays the same for each update, so one mount is enough for the whole
        // run.
        if (!m_IsMounted) The<Assets>().Mount(now);
        m_IsMounted = true;
        m_Installed = std::move(list);
    } catch (const std::exception& error) {
        Log(Level::Warning, "update not usable, using the delivered content: {0}", error.what());
        if (!m_IsMounted) return;
        std::error_code failed;
        // The folder is already mounted here, so its files must go, or assets could still be read
        // from the rejected update.
        fs::remove_all(now, failed);
    }
}

void Updates::SetAddress(const std::string& url)
{
    if (!url.starts_with("https://")) Fail("updates need an https address, not {0}", url);
    // Fetch adds its own slash before the name, so those at the end are removed.
    m_Address = url;
    while (m_Address.ends_with('/')) m_Address.pop_back();
}

// `bytes` is a reference that is written after the wait for the server, so the caller must keep
// the string alive until this routine ends.
Routine Updates::Fetch(std::string name, int length, int hash, int zipLength, int zipHash, std::string& bytes)
{
    if (length < 0 || zipLength < 0 || length > MaxFileBytes || zipLength > MaxFileBytes)
        Fail("{0} is too large", name);
    const WebOptions options{.MaxSeconds = 60, .MaxSilentSeconds = 5, .MaxBytes = size_t(zipLength)};
    const WebReply reply = co_await The<Web>().Get(m_Address + "/" + UrlEncode(name, "/") + ".z", options);
    m_IsServerSilent = reply.IsTimedOut;
    if (!reply.IsOk()) Fail("{0}: {1}", name, reply.Error.empty() ? std::to_string(reply.Status) : reply.Error);
    // Checks the compressed bytes before unpacking them; the unpacked bytes are checked again
    // below, against their own length and hash.
    if (int(reply.Body.size()) != zipLength || HashOf(reply.Body) != zipHash)
        Fail("{0} was damaged during the download", name);
    bytes.assign(size_t(length), '\0');
    uLongf unzipped = uLongf(length);
    const int result = uncompress(reinterpret_cast<Bytef*>(bytes.data()), &unzipped,
                                  reinterpret_cast<const Bytef*>(reply.Body.data()), uLong(reply.Body.size()));
    if (result != Z_OK || unzipped != uLongf(length) || HashOf(bytes) != hash)
        Fail("{0} was damaged during the download", name);
}

Loading Updates::FetchList(int length, int hash, int zipLength, int zipHash)
{
    const LoadPromise promise;
    m_Scope.Run([=, this]() -> Routine {
        try {
            std::string text;
            co_await Fetch("List", length, hash, zipLength, zipHash, text);
            List list;
            ReadJson(text, list);
            for (const File& file : list.Files) {
                if (!IsSafe(file.Name)) Fail("\"{0}\" is not a valid asset name", file.Name);
            }
            const List refused = ReadList(m_Folder + "/Refused");
            // The same version is accepted again if a different release of the game refused it.
            if (refused.Version == list.Version && refused.Release == m_Release)
                Fail("the game did not start with update {0}", list.Version);
            // Replaces whatever the server sent, since Mount compares this field with the running
            // release.
            list.Release = m_Release;
            m_Available = std::move(list);
            promise.Succeed();
        } catch (const std::exception& error) {
            promise.Fail(error.what());
        }
    });
    return promise.Loading();
}

bool Updates::IsUpToDate(const File& file) const
{
    try {
        const auto bytes = The<Assets>().Bytes(file.Name);
        return bytes && int(bytes->size()) == file.Length && HashOf(*bytes) == file.Hash;
    } catch (const std::exception&) {
        return false; // damaged: the update replaces it
    }
}

UpdateCheckLoading Updates::Check()
{
    const LoadPromise promise;
    const auto check = std::make_shared<UpdateCheckResult>();
    m_Scope.Run([=, this]() -> Routine {
        co_await NextFrame{};
        // Without a fetched list, the installed one is checked, which finds files of it that are
        // missing or damaged.
        if (m_Available.Version == 0) m_Available = m_Installed;
        m_ToDownload.clear();
        for (const File& file : m_Available.Files) {
            if (IsUpToDate(file)) continue;
            m_ToDownload.push_back(file);
            check->Bytes += file.Length;
            check->ZippedBytes += file.ZipLength;
        }
        check->DownloadCount = int(m_ToDownload.size());
        for (const File& file : m_Installed.Files)
            check->RemovedCount += std::none_of(m_Available.Files.begin(), m_Available.Files.end(),
                                                [&](const File& next) { return next.Name == file.Name; });
        // no files to download, but a new list of files
        if (m_ToDownload.empty() && m_Available.Version != m_Installed.Version) {
            // A separate promise, so a failed installation does not fail the check. The caller can
            // tell by IsCurrent whether the new version is in use.
            const LoadPromise taken;
            co_await DownloadAndInstall(taken);
        }
        promise.Succeed();
    });
    return {promise.Loading(), check};
}

Loading Updates::DownloadMissing()
{
    // Works through the files that the last Check collected, so Check must have finished before.
    const LoadPromise promise;
    m_Scope.Run([=, this] { return DownloadAndInstall(promise); });
    return promise.Loading();
}

Routine Updates::DownloadAndInstall(LoadPromise promise)
{
    const std::string next = m_Folder + "/Next", now = m_Folder + "/Now", old = m_Folder + "/Old";
    std::error_code error;
    try {
        fs::remove_all(next, error);
        for (size_t i = 0; i < m_ToDownload.size(); ++i) {
            // A copy, because a Check during the download would clear the list.
            const File file = m_ToDownload[i];
            std::string bytes;
            co_await Fetch(file.Name, file.Length, file.Hash, file.ZipLength, file.ZipHash, bytes);
            if (!WriteFile(next + "/" + file.Name, bytes)) Fail("{0} could not be written", file.Name);
            promise.SetProgress(float(i + 1) / float(m_ToDownload.size()));
        }
        // copy the files that have not changed since the installed update
        for (const File& file : m_Available.Files) {
            // A file that was just downloaded is not replaced by its former version. One that is
            // in neither folder is left out here, and Mount then looks for it in the other
            // content.
            const auto bytes =
                fs::exists(next + "/" + file.Name, error) ? std::nullopt : ReadFile(now + "/" + file.Name);
            if (!bytes || HashOf(*bytes) != file.Hash) continue;
            if (!WriteFile(next + "/" + file.Name, *bytes)) Fail("{0} could not be kept", file.Name);
        }
        if (!WriteFile(next + "/List.json", WriteJson(m_Available))) Fail("the list could not be written");
        // Written before the folders change places, so a crash right after the installation
        // already has a file in which starts are counted.
        WriteFile(m_Folder + "/Starts", "1");
        // Now is moved away rather than deleted: if the second rename does not happen, SetFolder
        // can bring it back from Old at the next start.
        if (fs::exists(now, error)) fs::rename(now, old);
        fs::rename(next, now);
        fs::remove_all(old, error);
        Mount();
        // Mount logs its errors instead of throwing them, so the version is the sign that it
        // accepted the update.
        if (m_Installed.Version != m_Available.Version) Fail("the update is incomplete");
        promise.Succeed();
    } catch (const std::exception& failed) {
        fs::remove_all(next, error);
        promise.Fail(failed.what());
    }
}

}

#pragma once
#include "engine/base/fields.h"
#include "engine/base/loading.h"
#include "engine/base/routine.h"
#include "engine/base/scope.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct UpdateCheckResult {
    int RemovedCount = 0, DownloadCount = 0;
    int64_t Bytes = 0, ZippedBytes = 0; // total size of the files to download
};

class UpdateCheckLoading : public Loading {
public:
    UpdateCheckLoading(Loading loading, std::shared_ptr<UpdateCheckResult> check)
        : Loading(std::move(loading)), m_Check(std::move(check))
    {}
    const UpdateCheckResult& Result() const { return *m_Check; }

private:
    std::shared_ptr<UpdateCheckResult> m_Check;
};

// Downloads new content from a server and uses it instead of the delivered files. A file is accepted only if its
// length and hash are right, and an update only if it is complete: until then, the game uses the former content. Only
// the release of the game that downloaded an update uses it. An update with which the game does not start is disabled
// and never downloaded again. The server provides ADDRESS/List.z, a list in JSON, and the files as
// ADDRESS/Assets/….z; all are compressed with zlib.
class Updates {
public:
    struct File {
        std::string Name;
        int Length = 0, Hash = 0, ZipLength = 0, ZipHash = 0; // lengths in bytes; hashes: CRC-32
        void Fields(Archive& a);
    };
    struct List {
        int Version = 0;
        std::vector<File> Files; // all files of the game's content
        std::string Release;     // release of the game that downloaded the list
        void Fields(Archive& a);
    };

    // Uses the update that was downloaded earlier. Must be called before the first asset is loaded.
    void SetFolder(const std::string& folder, const std::string& release = "");
    bool DisableUpdate(); // call if the game cannot start with the update; false: no update
    void ConfirmUpdate(); // confirms that the game has started with the update
    // called at a normal exit: this start then does not count as a crash
    void ReportNormalExit();
    void SetAddress(const std::string& url); // throws if the address is not https
    bool IsCurrent(int version) const { return m_Installed.Version == version; }

    Loading FetchList(int length, int hash, int zipLength, int zipHash);
    UpdateCheckLoading Check(); // finds out which files must be downloaded; no files: installs the update at once
    Loading DownloadMissing();
    bool IsServerSilent() const { return m_IsServerSilent; } // true: the last download timed out, do not try again

    static int HashOf(std::string_view bytes);
    static std::string Zip(std::string_view bytes); // compresses a file, for programs that create updates

private:
    Routine Fetch(std::string name, int length, int hash, int zipLength, int zipHash, std::string& bytes);
    Routine DownloadAndInstall(LoadPromise promise);
    bool IsUpToDate(const File& file) const;
    static List ReadList(const std::string& folder); // returns version 0 if the folder contains no list
    void Mount();

    std::string m_Folder, m_Address, m_Release;
    List m_Installed, m_Available;
    std::vector<File> m_ToDownload;
    bool m_IsMounted = false, m_IsServerSilent = false;
    Scope m_Scope;
};

}

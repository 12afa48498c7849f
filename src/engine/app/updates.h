#pragma once
#include "engine/base/fields.h"
#include "engine/base/loading.h"
#include "engine/base/routine.h"
#include "engine/base/scope.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct UpdateCheck {
    int Removed = 0, Wanted = 0;
    int64_t Bytes = 0, ZippedBytes = 0; // of the wanted
};

class UpdateChecking : public Loading {
public:
    UpdateChecking(Loading loading, std::shared_ptr<UpdateCheck> check)
        : Loading(std::move(loading)), m_Check(std::move(check))
    {}
    const UpdateCheck& Result() const { return *m_Check; }

private:
    std::shared_ptr<UpdateCheck> m_Check;
};

// New content from a server, laid over what the game was delivered with. A file counts only when its length and hash
// are right, and an update only as a whole: until the last file is there the former content stays. It serves the
// release that fetched it, and one with which the game does not start is set aside and never fetched again.
//     ADDRESS/List.z, ADDRESS/Assets/….z: zlib, the list as JSON
class Updates {
public:
    struct File {
        std::string Name;
        int Length = 0, Hash = 0, ZipLength = 0, ZipHash = 0; // CRC-32
        void Fields(Archive& a);
    };
    struct List {
        int Version = 0;
        std::vector<File> Files; // all that the game has
        std::string Release;     // for which it was fetched
        void Fields(Archive& a);
    };

    // Before the first asset: what was updated earlier counts from here on.
    void SetFolder(const std::string& folder, const std::string& release = "");
    bool SetAside(); // the game cannot start with it: the next start goes without. False: there is none
    void Keep();     // the game has started with it
    void EndStart(); // the run ends normally: this start is no crash
    void SetAddress(const std::string& url); // https only: an error for any other
    bool IsCurrent(int version) const { return m_Now.Version == version; }

    Loading FetchList(int length, int hash, int zipLength, int zipHash);
    UpdateChecking Check(); // the list fetched last against what is here; what it no longer names goes
    Loading FetchWanted();

    static int HashOf(std::string_view bytes);
    static std::string Zip(std::string_view bytes); // for whoever makes an update

private:
    Routine Fetch(std::string name, int length, int hash, int zipLength, int zipHash, std::string& bytes);
    Routine FetchAll(Answer answer);
    bool IsHere(const File& file) const;
    static List ReadList(const std::string& folder); // version 0: there is none
    void Mount();

    std::string m_Folder, m_Address, m_Release;
    List m_Now, m_Next;
    std::vector<File> m_Wanted;
    bool m_IsMounted = false;
    Scope m_Scope;
};

}

/*
 * Brings the game content up to date before the preload, as a chain of states. The first asks the
 * version server which content is newest, sets the download address and fetches the file list if
 * it is outdated. The second checks how many files must be downloaded, and the third downloads
 * them. Version requests and downloads that fail are logged, and the start goes on with the
 * current content.
 */
#include "engine/app/updates.h"
#include "engine/web/web.h"
#include "game/core/constants.h"
#include "game/core/setting_manager.h"
#include "game/data/config/game_config.h"
#include "game/run/procedures.h"

namespace game {

namespace Key = Constant::ProcedureData;

void VersionInfo::Fields(Archive& a)
{
    a("ForceGameUpdate", ForceGameUpdate)("LatestGameVersion", LatestGameVersion);
    a("InternalResourceVersion", InternalResourceVersion)("GameResourceUpdateUrl", GameResourceUpdateUrl);
    a("VersionListLength", VersionListLength)("VersionListHashCode", VersionListHashCode);
    a("VersionListZipLength", VersionListZipLength)("VersionListZipHashCode", VersionListZipHashCode);
}

void ProcedureCheckVersion::OnEnter()
{
    ProcedureBase::OnEnter();
    RunRoutine([this]() -> Routine {
        bool isDone = false;
        // At most two attempts. If the server already counts as silent, the loop ends without
        // another request, so the player does not wait for a second timeout.
        for (int tries = 0; tries < 2 && !isDone && !The<engine::Updates>().IsServerSilent(); ++tries)
            co_await RequestVersion(isDone);
        if (isDone)
            Change<ProcedureCheckResource>();
        else
            Change<ProcedurePreload>();
    });
}

// Failures are caught here and leave `isDone` false, which lets the caller's loop try again. The
// reference stays valid because the calling routine waits for this one.
Routine ProcedureCheckVersion::RequestVersion(bool& isDone)
{
    try {
        const engine::WebOptions soon{.MaxSeconds = 4}; // short timeout in seconds, because the player is waiting
        const engine::WebReply reply = co_await The<engine::Web>().Get(GameConfig().CHECK_VERSION_URL, soon);
        if (!reply.IsOk())
            engine::Fail("{0}", reply.Error.empty() ? "status " + std::to_string(reply.Status) : reply.Error);
        VersionInfo latest;
        engine::ReadJson(reply.Body, latest);
        auto& updates = The<engine::Updates>();
        // Version 1.2.3 becomes 1_2_3; with resource version 7 the address ends in
        // /1_2_3_7/Android.
        const std::string version = engine::Replace(The<SettingManager>().GetGameVersion(), ".", "_");
        updates.SetAddress(
            Format("{0}/{1}_{2}/Android", latest.GameResourceUpdateUrl, version, latest.InternalResourceVersion));
        // With current content no list is fetched, but the address is set anyway, because
        // ProcedureCheckResource runs in both cases.
        if (!updates.IsCurrent(latest.InternalResourceVersion)) {
            const Loading list = updates.FetchList(latest.VersionListLength, latest.VersionListHashCode,
                                                   latest.VersionListZipLength, latest.VersionListZipHashCode);
            co_await list;
            if (list.IsFailed()) engine::Fail("{0}", list.Reason());
        }
        isDone = true;
    } catch (const std::exception& error) {
        Log(engine::Level::Info, "version server not available, starting with the current content: {0}",
            error.what());
    }
}

void ProcedureCheckResource::OnEnter()
{
    ProcedureBase::OnEnter();
    RunRoutine([this]() -> Routine {
        const engine::UpdateCheckResult check = co_await The<engine::Updates>().Check();
        // Nothing to download, so the update state is skipped and its two data entries are not
        // set.
        if (check.DownloadCount == 0) co_return Change<ProcedurePreload>();
        Data().Set(Key::NeedUpdateResourceCount, check.DownloadCount);
        Data().Set(Key::NeedUpdateResourceZipLength, std::to_string(check.ZippedBytes));
        Change<ProcedureUpdateResource>();
    });
}

void ProcedureUpdateResource::OnEnter()
{
    ProcedureBase::OnEnter();
    // Set by ProcedureCheckResource for the change to this state; removed so that they do not
    // outlast it.
    Data().Remove(Key::NeedUpdateResourceCount);
    Data().Remove(Key::NeedUpdateResourceZipLength);
    RunRoutine([this]() -> Routine {
        for (int tries = 0; tries < 2; ++tries) {
            const Loading fetched = The<engine::Updates>().DownloadMissing();
            co_await fetched;
            if (!fetched.IsFailed()) break;
            Log(engine::Level::Info, "update not downloaded, starting with the current content: {0}",
                fetched.Reason());
            // A failed download is repeated once, but not when the server is silent. Each way out
            // of the loop leads to the preload.
            if (The<engine::Updates>().IsServerSilent()) break;
        }
        Change<ProcedurePreload>();
    });
}

}

/*
 * Packs the progress and a table of settings into one text with a checksum, sends it to the
 * platform and restores it from there. Both directions are asynchronous: a request is registered
 * with PlatformRequests, the platform is called, and UpLoadAllDataSuccess or DealArchives later
 * ends the request, which leads to its callback. Begin must come first, because Text and Restore
 * work on the features it stores. A download changes nothing until the player agrees, and a
 * successful restore ends in a restart.
 */
#include "game/sdk/cloud_archive.h"

#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "game/core/adverts.h"
#include "game/core/common_utility.h"
#include "game/core/constants.h"
#include "game/core/db_modules.h"
#include "game/core/dialogs.h"
#include "game/core/scene_events.h"
#include "game/core/setting_keys.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/lobby_forms.h"
#include "game/save/check_sum.h"
#include "game/save/saved_feature.h"
#include "game/sdk/platform_requests.h"
#include "game/sdk/reports.h"
#include "game/sdk/talvora.h"

namespace game {

namespace Setting = Constant::Setting;
using engine::Text;

namespace {

constexpr float ArchiveTimeLimit = 30; // seconds until an upload or download fails

using Keys = ArchivedTexts;                    // one member of the archive: its keys and their values
using Members = OrderedMap<std::string, Keys>; // key: module name; value: the module's keys

// Types of the settings in the archive. `Existence`: only the existence of the setting matters. If it is missing, the
// archive contains "False", and Restore removes the setting.
enum class Kind { Flag, Existence, Integer, Number, SentOnly };
struct ArchivedSetting {
    const char* Key;
    Kind Type;
};
// Both GetSettingData and SetSettingData walk this table, so a new row is sent and restored
// without further code. Its Kind decides the default text, the check and whether it is restored at
// all.
constexpr ArchivedSetting Settings[] = {{Setting::MusicMuted, Kind::Flag},
                                        {Setting::SoundMuted, Kind::Flag},
                                        {Setting::QualityLevel, Kind::Integer},
                                        {Setting::FrameRateMode, Kind::Integer},
                                        {Setting::Version, Kind::SentOnly},
                                        {Setting::IsUpateDB, Kind::Flag},
                                        {Setting::BattleSpeedMultiple, Kind::Number},
                                        {Setting::IsDataInited, Kind::Flag},
                                        {Setting::IsVisitedSpider, Kind::Existence},
                                        {Setting::IsVisitedMiniGun, Kind::Existence},
                                        {Setting::IsTeachedMiniGun, Kind::Existence},
                                        {Setting::IsTeachedSpider, Kind::Existence},
                                        {Setting::IsTeachedRunaway, Kind::Existence},
                                        {Setting::IsCameraEntranceUsedSpider, Kind::Existence},
                                        {Setting::IsCameraEntanceUseedMiniGun, Kind::Existence},
                                        {Setting::IsCameraEntanceUsedRunaway, Kind::Existence},
                                        {Setting::IsPlotUsedRunaway, Kind::Existence},
                                        {Setting::IsPlotUsedRoadOfTrial, Kind::Existence},
                                        {Setting::DefaultUseAdsTicketTip, Kind::Existence},
                                        {Setting::IsInterstitialShow, Kind::Existence}};

Keys GetSettingData()
{
    const auto& stored = The<engine::Settings>();
    Keys texts;
    for (const auto& [key, kind] : Settings) {
        // The defaults must pass the checks in SetSettingData. A BattleSpeedMultiple that was
        // never set is sent as "1", for example, and a restore then stores that "1" on the other
        // device.
        const char* missing = kind == Kind::Integer    ? "0"
                              : kind == Kind::Number   ? "1"
                              : kind == Kind::SentOnly ? ""
                                                       : "False";
        texts.Set(key, stored.Get(key, missing));
    }
    return texts;
}

Keys SetSettingData(const Keys& archived) // returns a copy of this device's settings with the archived values
{
    // Starting from all local settings keeps those that are not in the table. A key that the
    // archive lacks keeps its local value too, whereas "False" for an Existence setting removes
    // it.
    Keys settings = The<engine::Settings>().All();
    for (const auto& [key, kind] : Settings) {
        const std::string* text = archived.Find(key);
        if (!text || kind == Kind::SentOnly) continue;
        // The parsed numbers are dropped, since the text itself is stored. Parsing here is a
        // check, made while the device's settings are still untouched.
        if (kind == Kind::Integer) engine::ToInt(*text);
        if (kind == Kind::Number) engine::ToFloat(*text);
        const bool isFlag = kind == Kind::Flag || kind == Kind::Existence;
        if (isFlag && *text != "True" && *text != "False") engine::Fail("{0}: invalid flag \"{1}\"", key, *text);
        if (kind == Kind::Existence && *text == "False")
            settings.Remove(key);
        else
            settings.Set(key, *text);
    }
    return settings;
}

}

void CloudArchive::Begin(std::vector<SavedBase*> features)
{
    m_Features = std::move(features);
    m_Scope.Begin();
    m_Scope.On<ArchiveUploadRequest>([this] { UpLoadAllDbData(); });
}

// ---- Upload

std::string CloudArchive::Text() const
{
    // Restore reads each member as Keys, an object whose values are strings. The item module's
    // text T therefore becomes an object with a single key, the module's own name, and T as its
    // value. Restore takes T out again with keys.Get(module).
    ArchivedTexts members = CollectArchivedTexts(m_Features);
    // The only module that is plain JSON; all others have JSON inside strings.
    if (std::string* bag = members.Find(Constant::DBModule::Item))
        *bag = engine::WriteJson(Keys{{Constant::DBModule::Item, *bag}});
    members.Set(Setting::Settings, engine::WriteJson(GetSettingData()));
    return AddCheckSum(JoinMembers(members), CheckSumKind::Archive);
}

void CloudArchive::UpLoadAllDbData()
{
    // FinishUpload(false) also answers a player who asked for the upload: it removes the mask and
    // passes false on. For a background upload it does nothing.
    if (!The<ChapterManager>().IsStagePassed(Const::StageId::CHAPTER_SIMPLE_1_5)) return FinishUpload(false);
    auto& requests = The<PlatformRequests>();
    // An upload that is already running lacks the newest data, so another one must follow.
    m_IsUpLoadDue = requests.Find(PlatformRequests::Kind::Upload);
    // If no upload is running, the line above has just cleared the flag, so the upload below
    // starts with nothing due.
    if (m_IsUpLoadDue) return;
    Log(engine::Level::Info, "上传游戏存档");
    // Registered before the platform is called, so that even an immediate answer finds its
    // request.
    requests.Begin(PlatformRequests::Kind::Upload, ArchiveTimeLimit, [this](Outcome outcome, const std::string&) {
        // The outcome of an outdated upload is dropped, and a waiting callback gets the result of
        // the upload that follows. If the player asks during a background upload, for example, the
        // answer comes from the second upload. This relies on Find no longer reporting the ended
        // request at this point; otherwise the new upload would only be marked as due again.
        if (m_IsUpLoadDue) return UpLoadAllDbData();
        FinishUpload(outcome == Outcome::Done);
    });
    UpLoadGameDBInfo(Text(), GameData);
}

void CloudArchive::UpLoadAllDbData(std::function<void(bool isSaved)> callBack)
{
    // Without a network the player sees a text, and `callBack` is not called.
    if (!HasNetwork()) return CommonUtility::FlyUIText(engine::Text("text_Manualupload_Nonetwork"));
    ShowWaitingMask(true, MaskType::UPLOADARCHIVES, ArchiveTimeLimit);
    // Stored before the upload starts, because UpLoadAllDbData can finish within the call when the
    // stage is not passed yet.
    m_UpLoadCallBack = std::move(callBack);
    UpLoadAllDbData();
}

void CloudArchive::UpLoadDbData(const std::string& data, const std::string& dBModule)
{
    if (!data.starts_with('{')) engine::Fail("{0}: not a saved module", dBModule);
    // An empty object must not get a comma after the inserted member. For a module M, {"a":1}
    // becomes {"dBModule":"M","a":1}, and {} becomes {"dBModule":"M"}.
    const bool isEmpty = data.find_first_not_of(" \t\r\n", 1) == data.find('}');
    std::string text = data;
    text.insert(1, "\"dBModule\":" + engine::WriteJson(dBModule) + (isEmpty ? "" : ","));
    UpLoadGameDBInfo(text, dBModule);
}

void CloudArchive::UpLoadAllDataSuccess(bool isSuccess)
{
    The<PlatformRequests>().End(PlatformRequests::Kind::Upload, isSuccess ? Outcome::Done : Outcome::Failed);
}

void CloudArchive::FinishUpload(bool isSuccess)
{
    // The member is emptied before the call, so the callback may start another upload with a
    // callback of its own.
    const auto callBack = std::exchange(m_UpLoadCallBack, nullptr);
    if (!callBack) return; // the mask on the screen belongs to another request
    ShowWaitingMask(false);
    callBack(isSuccess);
}

// ---- Download

void CloudArchive::DownAllDbData()
{
    if (!HasNetwork()) return CommonUtility::FlyUIText(engine::Text("text_Manualdownload_Nonetwork"));
    auto& requests = The<PlatformRequests>();
    // A second request during a download is ignored; the first one keeps its mask and its
    // callback.
    if (requests.Find(PlatformRequests::Kind::Download)) return;
    ShowWaitingMask(true, MaskType::DOWNLOADARCHIVES, ArchiveTimeLimit);
    requests.Begin(PlatformRequests::Kind::Download, ArchiveTimeLimit,
                   [this](Outcome outcome, const std::string& archive) {
                       // The mask goes first, whatever the outcome, because a failure text or a
                       // question may follow.
                       ShowWaitingMask(false);
                       if (outcome != Outcome::Done) return ShowFailure();
                       if (!archive.empty()) AskToRestore(archive); // empty: nothing has been uploaded yet
                   });
    DownGameDBInfo(GameData);
}

void CloudArchive::DealArchives(bool isSuccess, const std::string& archive)
{
    The<PlatformRequests>().End(PlatformRequests::Kind::Download, isSuccess ? Outcome::Done : Outcome::Failed,
                                archive);
}

void CloudArchive::AskToRestore(const std::string& archive)
{
    // The archive is captured by value because the answer comes after this function has returned.
    // The clock pauses once the dialog is open. Cancel resumes it, but the confirmation leaves it
    // paused for RestoreAndRestart.
    ConfirmOnTop({.ConfirmCallBack = [this, archive] { RestoreAndRestart(archive); },
                  .CancelCallback = [] { The<engine::Clock>().Resume(); },
                  .OpenCompleteCallback = [] { The<engine::Clock>().Pause(); },
                  .Title = engine::Text("text_settings_title_prompt"),
                  .Content = engine::Text("text_Manualupload_describe1"),
                  .CancelText = engine::Text("text_downloadsuccess_Cancel"),
                  .OkText = engine::Text("text_downloadsuccess_download"),
                  .BackKeyAnswer = ConfirmTipsFormData::Cancel});
}

void CloudArchive::ShowFailure() { CommonUtility::FlyUIText(engine::Text("text_Manualdownload_fail")); }

void CloudArchive::RestoreAndRestart(const std::string& archive)
{
    ShowWaitingMask(true, MaskType::USEARCHIVES);
    const auto restore = [this, archive] {
        std::string reason;
        const bool isRestored = Restore(archive, reason);
        ShowWaitingMask(false);
        if (!isRestored) {
            Log(engine::Level::Warning, "archive not restored: {0}", reason);
            // The clock is still paused from the question. Only a failure resumes it here; after a
            // success it stays paused until the restart.
            The<engine::Clock>().Resume();
            return ShowFailure();
        }
        ConfirmOnTop({.ConfirmCallBack = [] { Fire(ShutdownRequest{ShutdownType::Restart}); },
                      .PanelStatus = ConfirmTipsFormData::OneButton,
                      .Title = engine::Text("text_settings_title_prompt"),
                      .Content = engine::Text("text_downloadsuccess_describe2"),
                      .OkText = engine::Text("text_downloadsuccess_Sure")});
    };
    // Real time is needed because the question has paused the clock.
    m_Scope.After(0.2f, restore, engine::Time::Real); // show the waiting mask before the disk blocks the game
}

bool CloudArchive::Restore(const std::string& archive, std::string& reason)
{
    Keys settings;
    ArchivedTexts texts;
    // Everything is parsed and checked into local copies first. An exception leads to false with
    // its text as the reason, before RestoreArchive has touched a module or a setting.
    try {
        Members members;
        engine::ReadJson(RemoveCheckSum(archive), members);
        if (members.IsEmpty()) engine::Fail("the archive is empty");
        if (const Keys* archived = members.Find(Setting::Settings)) settings = SetSettingData(*archived);
        // Reverses the packing in Text: the item module's own text is taken out of its wrapper,
        // and the others are written as JSON again.
        for (const auto& [module, keys] : members)
            texts.Set(module, module == Constant::DBModule::Item ? keys.Get(module) : engine::WriteJson(keys));
    } catch (const std::exception& error) {
        reason = error.what();
        return false;
    }
    return RestoreArchive(m_Features, texts, reason, settings);
}

}

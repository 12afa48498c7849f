/*
 * Leads from the launch of the program to the lobby through a chain of procedures, each of which
 * moves on with Change once its work is done. The content is found first, then tables, texts and
 * pictures are loaded, then the features are created, and the lobby's scene comes last. This order
 * is needed because the features read the tables while they start. If something essential cannot
 * be loaded, FailStart takes the place of the next step.
 */
#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "engine/draw/drawing.h"
#include "engine/gui/gui.h"
#include "engine/gui/pictures.h"
#include "game/core/asset_names.h"
#include "game/core/check_db.h"
#include "game/core/date_time.h"
#include "game/core/form_ids.h"
#include "game/core/launch_page.h"
#include "game/core/scene_change.h"
#include "game/core/setting_manager.h"
#include "game/core/time_stamp.h"
#include "game/data/config/game_config.h"
#include "game/dev/cheats.h"
#include "game/lobby/chapter_map.h"
#include "game/run/features.h"
#include "game/run/first_run.h"
#include "game/run/procedure_init_resource.h"
#include "game/sdk/cloud_archive.h"
#include "game/sdk/sdk_component.h"
#include "game/ui/screen_click_effect.h"

#include <filesystem>

namespace game {

using engine::TextAsset;

void ProcedureLaunch::OnEnter()
{
    ProcedureBase::OnEnter();
    isGetWebTime = false;
    The<LaunchPageComponent>().ShowLaunchPage();
    The<GameConfigComponent>().InitAssetData();
    The<TimeStampComponent>().InitAssetData();
    The<CheckDBComponent>().SettingVersion();
    The<SettingManager>().Begin();
    The<engine::Gui>().Sources.Language = engine::PictureSuffix(The<engine::Texts>().CurrentLanguage());
    // The callback only sets a flag, and OnUpdate then changes the procedure. So it makes no
    // difference whether the answer comes within this call or many frames later, as long as the
    // flag was reset before.
    The<TimeStampComponent>().GetServerTime([this] { isGetWebTime = true; });
}

void ProcedureLaunch::OnUpdate(float, float)
{
    if (isGetWebTime) Change<ProcedureSplash>();
}

void ProcedureSplash::OnUpdate(float, float)
{
    // With an error code, is_regular_file returns false instead of throwing, so a path that cannot
    // be examined is treated like loose files.
    std::error_code none;
    const auto& content = Owner().Options().Content;
    if (content.empty() || !std::filesystem::is_regular_file(content.front(), none))
        Change<ProcedurePreload>(); // content in loose files (during development) is never updated
    else if (GameConfig().CHECK_VERSION_URL.empty())
        Change<ProcedureInitResource>();
    else
        Change<ProcedureCheckVersion>();
}

void ProcedureInitResource::OnEnter()
{
    ProcedureBase::OnEnter();
    std::vector<std::string> missing;
    for (const std::string* list :
         {&AssetUtility::GetDataTableListAsset(), &AssetUtility::GetFGUIPackageListAsset()}) {
        // Both lists are tested before the failure is reported, so one message names everything
        // that is absent.
        if (!The<engine::Assets>().Has(*list)) missing.push_back(*list);
    }
    // OnUpdate goes on only if this is true; after a failure the procedure stays where it is.
    m_IsInitResourceComplete = missing.empty();
    if (!missing.empty()) FailStart(missing);
}

void ProcedureInitResource::OnUpdate(float, float)
{
    if (m_IsInitResourceComplete) Change<ProcedurePreload>();
}

// ---- Load everything that the game later uses without waiting

template <class T>
static void ReadList(const engine::Asset<TextAsset>& file, const std::string& name, T& list)
{
    try {
        engine::ReadJson(file->Text, list);
    } catch (const std::exception& error) {
        // Puts the file's name in front of the reader's message, which on its own need not tell
        // which list is broken.
        engine::Fail("{0}: {1}", name, error.what());
    }
}

// Returns the tables that are missing or have no rows. Features adapt saves to the tables when they load them, so a
// start without a table would cost the player progress for good.
static std::vector<std::string> FindEmptyTables()
{
    std::vector<std::string> empty;
    const auto& tables = The<engine::Tables>();
    // Goes through the registered row classes and not through the list file, so a table that was
    // left out of that list is noticed too.
    for (const std::string& rowClass : tables.Classes.Names()) {
        // For example, "DRUIForm" becomes "UIForm", the name under which the table is stored.
        const std::string name = rowClass.substr(2); // without "DR"
        const engine::TableRows* table = tables.Find(name);
        if (!table || table->Rows.empty())
            empty.push_back(Format("the table {0} {1}", name, table ? "has no rows" : "is missing"));
    }
    if (The<engine::Texts>().IsEmpty()) empty.push_back("the file Localization has no texts");
    return empty;
}

void ProcedurePreload::OnEnter()
{
    ProcedureBase::OnEnter();
    RunRoutine([this] { return Load(); });
}

Routine ProcedurePreload::Load()
{
    auto& assets = The<engine::Assets>();
    auto& tables = The<engine::Tables>();
    const auto list = assets.Load<TextAsset>(AssetUtility::GetDataTableListAsset());
    co_await list;
    // Without this list it is unknown which tables to load, so the start ends here.
    if (list.IsFailed()) co_return FailStart({list.Reason()});

    engine::OrderedMap<std::string, std::string> names;
    ReadList(list, AssetUtility::GetDataTableListAsset(), names);
    LoadGate gate("loading the game's data");
    for (const auto& [key, name] : names) {
        // The texts are not a table of rows and are loaded separately below. A table that is
        // already present is not loaded twice.
        if (name == "Localization" || tables.Find(name)) continue;
        gate.Await(name, tables.Load(name, AssetUtility::GetDataTableAsset(name)));
    }
    gate.Await("Localization", The<engine::Texts>().Load(AssetUtility::GetLocalizationAsset("Localization")));
    // All loads were started before this single wait, so they can overlap, and the gate gathers
    // every failure for one report.
    co_await gate;
    if (!gate.Failures().empty()) co_return FailStart(gate.Failures());
    // A file can load without an error and still have no rows, so this check is needed in addition
    // to the failures of the gate.
    if (const auto empty = FindEmptyTables(); !empty.empty()) co_return FailStart(empty);
    co_await LoadPictures();
    // The loop after this does one piece of drawing preparation per frame until none is left, so
    // the program keeps showing frames meanwhile.
    The<ScreenClickEffectComponent>().CreatePool();
    while (The<engine::Drawing>().PrepareNext()) co_await NextFrame{};
    Change<ProcedurePrepare>();
}

// Loads all pictures, so that every page opens complete. A package that cannot be read is logged and skipped.
Routine ProcedurePreload::LoadPictures()
{
    const auto list = The<engine::Assets>().Load<TextAsset>(AssetUtility::GetFGUIPackageListAsset());
    co_await list;
    // Unlike the list of tables, a picture list that fails to load does not stop the start:
    // co_return only ends this routine, and Load continues.
    if (list.IsFailed()) co_return Log(engine::Level::Error, "{0}", list.Reason());
    std::vector<std::string> packages;
    ReadList(list, AssetUtility::GetFGUIPackageListAsset(), packages);
    LoadGate gate("loading the interface's pictures");
    for (const std::string& package : packages) gate.Await(package, The<engine::Gui>().Pictures().Load(package));
    co_await gate;
    for (const std::string& failure : gate.Failures()) Log(engine::Level::Error, "{0}", failure);
}

// ---- Create the features and preload pages of the lobby

void ProcedurePrepare::OnEnter()
{
    ProcedureBase::OnEnter();
    // The ticks may begin before the features exist, because TickFeatures returns at once until
    // StartFeatures has finished.
    The<DateTimeComponent>().Begin(TickFeatures);
    // Must come before the steps below: the archive receives pointers to the features, and
    // PrepareInitData grants heroes and items through their managers.
    StartFeatures();
    The<CloudArchive>().Begin(ArchivedFeatures());
    The<SDKComponent>().InitSDK({});
    PrepareInitData();
    Test::PrepareTestData();
    PreloadUI();
}

void ProcedurePrepare::PreloadUI()
{
    auto& forms = The<engine::Forms>();
    // The gate is created here and not with the procedure, so OnUpdate has to test whether it
    // exists before asking whether it is open.
    m_Gate.emplace("preloading forms");
    for (const UIFormId form :
         {UIFormId::MenuReadyBattleForm, UIFormId::RoleForm, UIFormId::RecruitForm, UIFormId::MallForm,
          UIFormId::DailyMissionForm, UIFormId::OpenBoxForm, UIFormId::OffLineRewardForm}) {
        if (forms.Has(form)) m_Gate->Await(FormName(form), forms.Preload(form));
    }
    // Opens a form that covers the areas beside the game's picture. A desktop window can become wide at any time.
    const Vec2 window = Owner().WindowSize();
    // Without a desktop window, only the shape counts. At 1080 x 1920 the limit is 1152, so no
    // mask is opened; at 1536 x 2048 it is 1228.8, and the mask is needed.
    if ((Owner().HasWindow() || window.X > window.Y * 0.6f) && forms.Has(UIFormId::IpadMaskForm))
        forms.Open(UIFormId::IpadMaskForm);
    if (forms.Has(UIFormId::MaskForm)) forms.Open(UIFormId::MaskForm);
}

void ProcedurePrepare::OnUpdate(float, float)
{
    if (m_Gate && m_Gate->IsOpen()) Change<ProcedureChangeScenePrepareToMenu>();
}

void ProcedureChangeScenePrepareToMenu::OnEnter()
{
    ProcedureBase::OnEnter();
    RunRoutine([this]() -> Routine {
        SceneChange change{.SceneName = "MainUIAnimTest"};
        std::vector<std::string> failures;
        co_await ChangeScene(change, failures);
        if (!failures.empty()) co_return FailStart(failures);
        auto& map = The<ChapterMap>();
        // Done on the first way into the lobby only; the return from a battle calls InitSceneCtrl
        // without it.
        map.RecordSceneAllData();
        map.InitSceneCtrl();
        while (!map.BattleLineLoadComplet()) co_await NextFrame{};
        // Reached only when the map is complete, so the menu can rely on it from its first frame.
        Change<ProcedureMenu>();
    });
}

}

/*
 * Drives the game from code, frame by frame, and sets up stages, heroes and teams for such runs.
 * Player owns the App, which is null until Start, so Start must come before frames and waits. The
 * waits go through RunUntil, which calls the virtual Frame, so an overriding Frame takes part in
 * them. EnterStage just fires an event; the caller has to wait for its effect, as ToStage does.
 */
#include "game/dev/player.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "game/core/engine_names.h"
#include "game/core/queries.h"
#include "game/core/scene_events.h"
#include "game/core/test_component.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/dev/press.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/mode_rules.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/run/game_entry.h"
#include "game/save/db_service.h"
#include "game/save/views/role_view.h"

#include <cstdlib>
#include <filesystem>
#include <set>

namespace game {

namespace fs = std::filesystem;

void BeginUnguided(engine::App& app)
{
    GameEntry::Begin(app);
    The<Test::TestComponent>().IsGuide = false;
}

engine::RunOptions Headless(uint64_t seed)
{
    // DataFolder is not set here: if it is empty, Player::Start fills it in. Designated
    // initializers must keep the order in which RunOptions declares its fields.
    return {.HasWindow = false,
            .Seed = seed,
            .Date = engine::DateTime(2024, 5, 1, 10),
            .Content = {"build/assets"},
            .Begin = BeginUnguided};
}

void HideDisplay()
{
    // SDL reads these variables when it starts video and audio, and they hold for the whole
    // process. The 1 replaces values that are already set.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
}

engine::RunOptions WithPictures(engine::RunOptions options, int width, int height)
{
    HideDisplay();
    // draws only frames to be saved, as each can take a second
    options.HasWindow = options.DrawsOnlySavedPictures = true;
    options.Width = width;
    options.Height = height;
    return options;
}

// Members are destroyed in reverse order of declaration, so without this body m_Folder would go
// before App.
Player::~Player() { App = nullptr; } // end the game before its folder is deleted, because it saves at the end

void Player::Start(engine::RunOptions options)
{
    if (options.DataFolder.empty()) options.DataFolder = Folder();
    App = std::make_unique<engine::App>(std::move(options));
}

bool Player::Frame() { return App->Frame(1 / 60.f); }

void Player::Frames(int count)
{
    for (int i = 0; i < count; ++i) Frame();
}

bool Player::RunUntil(const std::function<bool()>& condition, float seconds)
{
    // The condition is tested before each frame, so one that already holds costs no frame. With
    // seconds = 1, frames 0 to 60 run, and the test after them is the last. If the game ends, the
    // result is false without another test.
    for (int frame = 0; !condition(); ++frame) {
        if (frame > int(seconds * 60) || !Frame()) return false;
    }
    return true;
}

void Player::WaitFor(const char* what, const std::function<bool()>& condition)
{
    if (RunUntil(condition, Timeout)) return;
    std::string open;
    for (const engine::Form* form : The<engine::Forms>().OpenedForms()) open += " " + form->Name();
    engine::Fail("waited {0} seconds for {1}; open forms:{2}", Timeout, what, open);
}

void Player::WaitForForm(UIFormId form)
{
    WaitFor(std::string(FormName(form)).c_str(), [form] { return The<engine::Forms>().Find(form) != nullptr; });
}

void Player::WaitForLobby() { WaitFor("the lobby", IsLobbyOpen); }

void Player::ClearLobby()
{
    // CloseFormOverLobby closes one form at a time; the three frames let the game react before the
    // next look. MenuForm must be open, or WidgetAt throws.
    do Frames(3);
    while (CloseFormOverLobby());
}

void Player::ToStage(int stageId)
{
    WaitForLobby();
    EnterStage(stageId);
    WaitForForm(UIFormId::BattleForm);
}

void Player::CopySavesTo(const std::string& folder) const
{
    const std::string& saves = App->Options().DataFolder;
    std::set<std::string> modules;
    for (const auto& file : fs::directory_iterator(saves)) {
        const std::string name = file.path().filename().string();
        // The module is the text before the first point, so several files of one module give one
        // entry; a name without a point counts whole.
        modules.insert(name.substr(0, name.find('.')));
    }
    for (const std::string& module : modules) The<DBService>().HasModule(module); // waits until the save is on disk
    fs::create_directories(folder);
    fs::copy(saves, folder, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
}

BattleModeEnum ModeOf(int stageId)
{
    // Find gives null for an id that is no daily stage, so an unknown id also counts as CHAPTER.
    const auto* daily = engine::Rows<DRDailyMissionStage>().Find(stageId);
    // The numbers of DailyMissionType and BattleModeEnum are the same.
    return daily ? BattleModeEnum(GetDailyMissionType(daily->DailyMissionId)) : BattleModeEnum::CHAPTER;
}

std::vector<int> AllStages()
{
    std::vector<int> stages;
    for (const auto* stage : GetDRChapterStageList()) {
        if (stage->Id != The<Test::TestComponent>().TEST_STAGE_ID) stages.push_back(stage->Id);
    }
    for (const auto* mission : GetDRDailyMissionBaseAll()) {
        if (mission->UnlockPlayerLevel < 0) continue; // players cannot enter this mission
        for (const auto* stage : GetDRDailyMissionStagesByID(mission->Id)) stages.push_back(stage->Id);
    }
    return stages;
}

std::vector<int> TeamsFor(int stageId)
{
    const BattleModeEnum mode = ModeOf(stageId);
    const bool isChapter = mode == BattleModeEnum::CHAPTER;
    return GetModeRules(mode).TeamsOf(isChapter ? The<ChapterManager>().GetVOStageInfo(stageId) : VOStageInfo());
}

int TeamFor(int stageId) { return TeamsFor(stageId).front(); }

void EnterStage(int stageId)
{
    auto& heroes = The<NewRoleManager>();
    // Puts the first unlocked hero into each empty team; teams that have a hero stay as they are.
    for (const int team : TeamsFor(stageId)) {
        if (heroes.IsTeamEmpty(team)) heroes.AddToTeam(heroes.GetUnlockRoleInfoList().at(0).RoleId, team);
    }
    const BattleModeEnum mode = ModeOf(stageId);
    if (mode == BattleModeEnum::CHAPTER)
        The<ChapterManager>().SetCurrentStage(stageId);
    else
        ChooseDailyStage(GetDRDailyMissionStage(stageId).DailyMissionId, stageId);
    // Fired last, because the teams and the chosen stage have to be set before the battle is
    // entered.
    Fire(EnterToBattle{mode});
}

void UnlockHero(int hero)
{
    if (!The<NewRoleManager>().IsRoleUnLock(hero)) The<NewRoleManager>().RewardRoleUnlock(hero, "player");
}

void SetLevel(int hero, int level)
{
    // Makes sure that the hero has a record before it is changed through the pointer.
    UnlockHero(hero);
    DBNewRoleInfo& saved = *The<NewRoleManager>().GetDBRoleInfo(hero);
    saved.roleLevel = saved.weaponInfo->weaponLevel = level;
}

void JoinTeam(int hero, int team)
{
    if (!The<NewRoleManager>().IsInTeam(hero, team)) The<NewRoleManager>().AddToTeam(hero, team);
}

}

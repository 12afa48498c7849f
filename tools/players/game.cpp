#include "players/game.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/base/calendar.h"
#include "engine/base/clock.h"
#include "engine/gui/gui.h"
#include "engine/gui/widget.h"
#include "engine/input/input.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/damage_control.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_story.h"
#include "game/battle/enemies/boss_enemy.h"
#include "game/core/enums/heroes.h"
#include "game/core/enums/items.h"
#include "game/core/enums/states.h"
#include "game/core/enums/teams.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/queries.h"
#include "game/core/test_component.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/dev/aim_gun.h"
#include "game/dev/follow_dots.h"
#include "game/dev/follow_guide.h"
#include "game/dev/press.h"
#include "game/dev/self_play.h"
#include "game/dev/steer.h"
#include "game/dev/tower_choices.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/chapter_map.h"
#include "game/lobby/mode_rules.h"
#include "game/lobby/new_guide_manager.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/run/game_entry.h"
#include "game/run/procedures.h"
#include "game/save/views/role_view.h"
#include "game/sdk/sdk_component.h"

#include <algorithm>
#include <climits>
#include <filesystem>
#include <utility>

using namespace game;
using engine::The;
using engine::Vec2;
using engine::Vec3;

static constexpr int RecruitTicket = 1003;
static constexpr int FirstHero = HeroId::Daric;
static constexpr int FightsADay = 8; // fights until the next day begins, about a quarter of an hour
static constexpr int TeamSlots = 3;  // slots of a team, without those of lent heroes

const char* Name(Tactic tactic)
{
    static constexpr const char* names[] = {"steps back", "waits too long", "stands still",
                                            "fetches",    "looks out",      "untrained"};
    return names[size_t(tactic)];
}

namespace {
struct TestAdverts : SdkChannel { // adverts that are always available and always watched to the end
    SdkValue Call(const std::string& method, const std::vector<SdkValue>&) override
    {
        if (method == "videoIsReady" || method == "interstitialIsReady") return true;
        if (method == "showInterstitialAd")
            engine::RunOnGameThread([this] { Listener(SdkFlag::Interstitial, 4, ""); });
        if (method == "showVideo") {
            for (const int code : {4, 1}) // results from the platform: 4: the advert has started, 1: it was watched
                engine::RunOnGameThread([this, code] { Listener(SdkFlag::Video, code, ""); });
        }
        return {};
    }
};
}

Game::Game(uint64_t seed, bool isGuided, Habits habits, const std::string& home) : m_Habits(habits)
{
    constexpr float ToRead = 30; // maximum number of hints that the player reads in a row
    Timeout += ToRead * m_Habits.ReadingSeconds;
    engine::RunOptions options = Headless(seed);
    if (isGuided) options.Begin = GameEntry::Begin;
    if (m_Habits.TakesPictures) options = WithPictures(std::move(options), 540, 1080);
    options.DataFolder = home;
    Start(std::move(options));
}

Game::Game(uint64_t seed, const std::string& saves)
{
    std::filesystem::copy(saves, Folder(), std::filesystem::copy_options::recursive);
    Start(Headless(seed));
}

void Game::LeaveBattle()
{
    WaitFor("the end of the battle", [this] { return !App->Procedures().IsIn<ProcedureBattle>(); });
}

// Returns the stage that a player has reached when this daily mission unlocks, at least 1-8.
static int StageAtUnlock(const DRDailyMissionStage& daily)
{
    constexpr int LastBeforeMissions = 1081;
    int level = 1, experience = 0;
    bool isOpen = false;
    for (const DRChapterStage* stage : GetDRChapterStageList()) {
        if (isOpen && level >= daily.UnlockPlayerLevel) return stage->Id;
        isOpen |= stage->Id == LastBeforeMissions;
        for (const auto& reward : stage->RewardCommon) {
            if (reward.at(1) == int(ItemIdEnum::PLAYER_EXP)) experience += reward.at(2);
        }
        for (int need; experience >= (need = GetDRPlayerLevelByLevel(level).PlayerEXP); ++level) experience -= need;
    }
    return GetDRChapterStageList().back()->Id;
}

void Game::ToBattle(int stageId, int reached)
{
    const auto* daily = engine::Rows<DRDailyMissionStage>().Find(stageId);
    if (reached == 0) reached = daily ? StageAtUnlock(*daily) : stageId;
    for (const DRChapterStage* stage : GetDRChapterStageList()) { // grants the rewards of all stages before `reached`
        if (stage->Id == reached) break;
        The<ChapterManager>().StagePass(stage->Id);
        for (const auto& reward : stage->RewardCommon) {
            if (reward.at(1) != int(ItemIdEnum::PLAYER_EXP)) The<ItemManager>().AddItem(reward[1], reward.at(2), "");
        }
        The<ItemManager>().AddItem(int(ItemIdEnum::Bill), 150, ""); // bills that the player collects in a stage
    }
    PressAndWait("", 1);
    Train({FirstHero});
    if (daily) FillMissionTeams(GetDRChapterStage(reached).TryRole.at(0).at(0), TeamsFor(stageId));
    ToStage(stageId);
}

// Fills the teams for a daily mission, which lends no heroes: with FirstHero and a second hero of the same level. If
// the mission has two teams, the first team only accepts heroes of the profession Guard, so Carl joins it. Players
// own Carl from player level 7 on.
void Game::FillMissionTeams(int second, const std::vector<int>& teams)
{
    constexpr int Guard = HeroId::Carl;
    auto& heroes = The<NewRoleManager>();
    const auto join = [&](int hero, int team) {
        UnlockHero(hero);
        if (hero != FirstHero) {
            const DBNewRoleInfo& first = *heroes.GetDBRoleInfo(FirstHero);
            heroes.GetDBRoleInfo(hero)->roleLevel = first.roleLevel;
            heroes.GetDBRoleInfo(hero)->weaponInfo->weaponLevel = first.weaponInfo->weaponLevel;
        }
        JoinTeam(hero, team);
    };
    if (teams.size() > 1) join(Guard, teams.front());
    join(FirstHero, teams.back());
    join(second == Guard && teams.size() > 1 ? HeroId::Julia : second, teams.back());
    heroes.LoadText(heroes.ModuleText()); // loading the saved text again unlocks the skills of the new levels
}

void Game::ToBattle(int stageId, const std::vector<int>& heroes, int level)
{
    auto& test = The<Test::TestComponent>();
    test.IsTestData = test.IsEnableRoleAllSkill = true;
    // Also unlocks the heroes that the stage would lend. Stages lend no owned heroes, so only `heroes` fight.
    std::vector<int> all = heroes;
    for (const auto& lent : engine::Rows<DRChapterStage>().Get(stageId).TryRole) all.push_back(lent.at(0));
    for (const int hero : all) SetLevel(hero, level);
    for (const int hero : heroes) JoinTeam(hero, TeamFor(stageId));
    ToStage(stageId);
}

void Game::ToMission(int stageId, int power)
{
    auto& owned = The<NewRoleManager>();
    const auto teams = TeamsFor(stageId);
    for (const int team : teams) {
        const auto strength = [&] {
            int sum = 0;
            for (const auto& hero : owned.GetCurrentTeamRoleInfoList(team)) sum += hero ? hero->RoleCE : 0;
            return sum;
        };
        const bool areGuards = teams.size() > 1 && team == teams.front();
        for (const int hero :
             areGuards ? std::vector<int>{HeroId::Carl} : std::vector<int>{FirstHero, HeroId::Julia}) {
            UnlockHero(hero);
            if (strength() < power) JoinTeam(hero, team);
        }
        for (int level = 1; strength() < power && level < 100; ++level) {
            for (const int hero : owned.GetTeam(team).HeroIdsBySlot()) {
                if (hero != 0) SetLevel(hero, level);
            }
        }
    }
    owned.LoadText(owned.ModuleText());
    ToStage(stageId);
}

// Follows the guide to the next battle, or to the end of the guide. Only presses what the guide shows, and closes
// pages that open automatically.
void Game::FollowGuideToBattle()
{
    int quiet = 0; // time in the lobby without a step of the guide, in half seconds
    WaitFor("the guide's next battle", [&] {
        // Call FollowGuide again in the battle: it releases the joystick if the guide's last step still holds it.
        if (The<engine::Forms>().Find(UIFormId::BattleForm)) {
            FollowGuide();
            return true;
        }
        if (m_Frames % 30 != 0 || !HasRead() || GoBack()) return false;
        if (IsGuideComplete(NewGuideId::Farewell)) return IsLobbyOpen();
        quiet = FollowGuide() || !IsLobbyOpen() ? 0 : quiet + 1;
        // After four half seconds without a guide step, the player opens the map.
        const bool isAlone = quiet > 3 && !CloseFormOverLobby();
        engine::Widget* map = isAlone ? &WidgetAt("MenuForm.bottomCom.battle") : nullptr;
        if (map && WidgetAt("MenuForm").PageIndex("SwitchPanel") == 0 && CanPress(*map)) PressWidget(*map);
        return false;
    });
}

// True: the player has had enough time to read the current text.
bool Game::HasRead()
{
    if (m_Habits.ReadingSeconds <= 0) return true;
    int page = 0;
    for (const UIFormId form :
         {UIFormId::NewGuideForm, UIFormId::BattleTeachingForm, UIFormId::PlotForm, UIFormId::FinishForm})
        page = 2 * page + (The<engine::Forms>().Find(form) != nullptr);
    if (page > 0) page += 16 * The<NewGuideManager>().WillGuideId();
    if (page != std::exchange(m_Page, page)) m_PageSince = m_Frames;
    return page == 0 || float(m_Frames - m_PageSince) >= m_Habits.ReadingSeconds * 60;
}

void Game::TapAgain()
{
    using EventType = engine::InputEvent::Type;
    constexpr int Soon = 9; // frames between the two taps of a double tap
    auto& input = The<engine::Input>();
    if (m_Frames == m_AgainAt) {
        input.Feed({.Kind = EventType::TouchDown, .Position = m_Again});
        input.Feed({.Kind = EventType::TouchUp, .Position = m_Again});
        return;
    }
    for (const engine::Touch& touch : input.Touches()) {
        const bool isTap = touch.IsHandled && touch.Phase == engine::Touch::State::Ended;
        if (isTap && m_Frames > m_AgainAt + Soon) {
            m_Again = touch.Position;
            m_AgainAt = m_Frames + Soon;
        }
    }
}

bool Game::GoBack()
{
    if (m_Pages >= m_Habits.PageToLeave) return false;
    engine::Widget* back = nullptr;
    for (const auto& [form, button] :
         {std::pair{UIFormId::MenuReadyBattleForm, "ReturnBtn"}, {UIFormId::RoleEquipCultivateForm, "backBtn"}}) {
        engine::Form* page = The<engine::Forms>().Find(form);
        if (page && CanPress(page->RootWidget()->At(button))) back = &page->RootWidget()->At(button);
    }
    const bool isNew = !std::exchange(m_WasOnPage, back != nullptr) && back;
    if (!isNew || ++m_Pages < m_Habits.PageToLeave) return false;
    PressWidget(*back);
    return true;
}

void Game::GiveUp()
{
    using EventType = engine::InputEvent::Type;
    WaitFor("the pause button", [] {
        engine::Widget& pause = WidgetAt("BattleForm.btnPause");
        return CanPress(pause) && !The<engine::Gui>().IsNew(pause);
    });
    for (const EventType what : {EventType::KeyDown, EventType::KeyUp})
        The<engine::Input>().Feed({.Kind = what, .Key = engine::KeyCode::Escape});
    WaitForForm(UIFormId::PauseForm);
    PressAndWait("", 1);
    PressAndWait("PauseForm.window.botton_pause_GiveUp", 1);
}

int Game::ToNextBattle(bool hasLost)
{
    const bool isCareful = m_Habits.IsCareful || hasLost; // after a defeat, players follow the defeat page's advice
    if (++m_Fights % FightsADay == 0)
        The<engine::Calendar>().Set(The<engine::Calendar>().Now() + engine::TimeSpan::Hours(24));
    WaitFor("the start", [] { return IsGuideOn.HasHandler(); });
    if (IsGuideOn() && !IsGuideComplete(NewGuideId::Farewell)) {
        FollowGuideToBattle();
        if (The<engine::Forms>().Find(UIFormId::BattleForm)) return The<ChapterManager>().GetCurrentStageId();
    }
    if (m_Habits.WatchesAdverts && !std::exchange(m_HasAdverts, true))
        The<SDKComponent>().InitSDK({}, std::make_unique<TestAdverts>());
    WaitForLobby();
    if (WidgetAt("MenuForm").PageIndex("SwitchPanel") == 0) PressAndWait("MenuForm.bottomCom.battle", 1);
    PressAndWait("", 1); // wait until the page has faded in
    TakeNewLevels();
    if (!m_Habits.NeverTrains) Train(HeroesToTrain(isCareful));
    while (CloseFormOverLobby()) PressAndWait("", 0.5f); // an offer can appear after training
    if (isCareful) {
        FollowDots();
        OpenTrunks(HeroesToTrain(true));
        Recruit();
    }
    if (m_Habits.TakesPictures) LookAround();
    ChooseDifficulty();
    auto& chapters = The<ChapterManager>();
    if (chapters.GetStageToPlay(The<ChapterMap>().GetSelectDiff()) == 0) return 0;
    // Wait while the camera moves to the next chapter.
    if (!The<ChapterMap>().CheckSceneChapterProgress()) PressAndWait("MenuForm.main.beginBattle", 3);
    PressAndWait("MenuForm.main.beginBattle", 1);
    WaitFor("the end of the instructions", [] { return !The<engine::Forms>().Find(UIFormId::BattleTeachingForm); });
    FillTeam(isCareful);
    PressAndWait("MenuReadyBattleForm.BottomPanel.BattleBtn", 0.5f);
    if (The<engine::Forms>().Find(UIFormId::CommonConfirmTipsForm)) // refuse the offer to add heroes
        PressAndWait("CommonConfirmTipsForm.window.btnCancel", 0);
    WaitForForm(UIFormId::BattleForm);
    return chapters.GetCurrentStageId();
}

// Switches to the other difficulty if its next stage is easier, judged by the recommended power.
void Game::ChooseDifficulty()
{
    auto& chapters = The<ChapterManager>();
    const auto power = [&](int difficulty) {
        const int next = chapters.GetStageToPlay(difficulty);
        return next == 0 ? INT_MAX : GetDRChapterStage(next).RecommendBattle;
    };
    const int now = The<ChapterMap>().GetSelectDiff(), other = StageDifficulty::Other(now);
    if (power(other) < power(now))
        PressAndWait(
            now == StageDifficulty::Normal ? "MenuForm.main.switchDiff.normal" : "MenuForm.main.switchDiff.diff", 2);
}

int Game::CurrentTeam() const
{
    return The<ChapterMap>().GetSelectDiff() == StageDifficulty::Normal ? TeamId::Main : TeamId::HardStages;
}

int Game::TeamPower(int stage) const
{
    int sum = 0;
    for (const auto& hero : The<NewRoleManager>().GetCurrentTeamRoleInfoList(TeamFor(stage)))
        sum += hero ? hero->RoleCE : 0;
    return sum;
}

void Game::FillTeam(bool isWholeTeam)
{
    auto& heroes = The<NewRoleManager>();
    const int team = CurrentTeam();
    const auto isEnough = [&] {
        return isWholeTeam ? heroes.IsTeamFull(team, TeamSlots) : !heroes.IsTeamEmpty(team);
    };
    const std::string page = "MenuReadyBattleForm.";
    if (isEnough()) return;
    PressAndWait(page + "TeamPanel.RoleSelectList.Role_0", 1);
    WidgetAt(page + "RoleLibPanel.RoleLibList").SetScrollPosition(0);
    for (int tries = 0;
         tries < TeamSlots && !isEnough() && WidgetAt(page + "RoleLibPanel.RoleLibList").CellCount() > 0; ++tries)
        PressAndWait(page + "RoleLibPanel.RoleLibList.0", 1);
    PressAndWait(page + "ReturnBtn", 1);
}

// Uses the free draw of the day, then draws ten heroes at once as often as the player can pay.
void Game::Recruit()
{
    auto& forms = The<engine::Forms>();
    if (!IsUnlocked(Function::Relic)) return; // the recruiting page unlocks together with relics
    PressAndWait("MenuForm.bottomCom.role", 1);
    PressAndWait("RoleForm.recruit", 1);
    for (const char* draw : {"RecruitForm.btnFree", "RecruitForm.btnTen", "RecruitForm.btnTen"}) {
        if (!forms.Find(UIFormId::RecruitForm) || !CanPress(WidgetAt(draw))) continue;
        const bool isFree = std::string_view(draw).ends_with("Free");
        if (!isFree && The<ItemManager>().GetItemNum(RecruitTicket) < 10) break;
        PressAndWait(draw, 1);
        while (forms.Find(UIFormId::OpenBoxForm)) PressAndWait("OpenBoxForm.bg", 1);
        if (forms.Find(UIFormId::RecruitGetRoleForm)) PressAndWait("RecruitGetRoleForm.btnSkip", 4);
        forms.Close(UIFormId::CommonGetRewardForm); // a touch beside the rewards closes the page
        PressAndWait("", 1);
    }
    while (CloseFormOverLobby()) PressAndWait("", 0.5f);
    PressAndWait("MenuForm.bottomCom.battle", 1);
}

void Game::FollowDots()
{
    constexpr int max = 80;
    RedDotPresser dots;
    for (int pressed = 0; pressed < max; ++pressed) {
        const bool isSomething = dots.PressNext() || CloseFormOverLobby();
        if (!isSomething) break;
        PressAndWait("", 0.8f);
    }
    while (CloseFormOverLobby()) PressAndWait("", 0.5f);
    PressAndWait("MenuForm.bottomCom.battle", 1);
}

void Game::LookAround()
{
    auto& forms = The<engine::Forms>();
    for (const char* tab : {"relic", "role", "shop", "adventure"}) {
        const std::string path = std::string("MenuForm.bottomCom.") + tab;
        if (WidgetAt(path).PageIndex() != 0) PressAndWait(path, 2);
    }
    for (int card = 0; forms.Find(UIFormId::DailyMissionForm) && card < WidgetAt("DailyMissionForm.list").CellCount();
         ++card) {
        WidgetAt("DailyMissionForm.list").ScrollTo(card);
        const std::string mission = engine::Format("DailyMissionForm.list.{0}.click", card);
        if (CanPress(WidgetAt(mission))) PressAndWait(mission, 2);
        for (const UIFormId page : {UIFormId::DailyMissionDetailsForm, UIFormId::TrialLandForm}) forms.Close(page);
        PressAndWait("", 0.5f);
    }
    PressAndWait("MenuForm.bottomCom.battle", 1);
}

void Game::TakeNewLevels()
{
    while (CloseFormOverLobby()) PressAndWait("", 0.5f);
    for (const VOPlayerLevelRewardInfo& level : The<PlayerManager>().GetPlayerLevelRewardInfoList()) {
        if (level.State != RewardState::Ready) continue;
        // The page of player levels scrolls to the first level whose reward can be collected.
        PressAndWait("MenuForm.main.top.top.playerLevel.playerLevelBtn", 2);
        PressAndWait(engine::Format("PlayerLevelForm.list.Level_{0}.collect", level.PlayerLevel), 2);
        while (The<engine::Forms>().Find(UIFormId::CommonGetRewardForm)) { // close one popup for each reward
            The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
            PressAndWait("", 0.5f);
        }
        PressAndWait("PlayerLevelForm.close", 1);
    }
}

// Returns the first hero and, if `isWholeTeam`, the other members of the team.
std::vector<int> Game::HeroesToTrain(bool isWholeTeam) const
{
    std::vector<int> heroes{FirstHero};
    for (const int team : {TeamId::Main, TeamId::HardStages}) {
        for (const int hero : The<NewRoleManager>().GetTeam(team).HeroIdsBySlot()) {
            const bool isNew = hero != 0 && !Contains(heroes, hero);
            if (isWholeTeam && isNew) heroes.push_back(hero);
        }
    }
    return heroes;
}

void Game::Train(const std::vector<int>& heroes)
{
    if (WidgetAt("MenuForm.bottomCom.role").PageIndex() == 0) return; // hero page still locked
    PressAndWait("MenuForm.bottomCom.role", 1);
    for (const int hero : heroes) TrainOne(hero);
    PressAndWait("MenuForm.bottomCom.battle", 1);
}

// Buys all upgrades for the hero and its weapon that the player can pay.
void Game::TrainOne(int hero)
{
    const std::string page = "RoleEquipCultivateForm.";
    PressAndWait("RoleForm.List.unlockedList.Role_" + std::to_string(hero), 1);
    for (const auto& [tab, panel] :
         {std::pair{"roleBtn", "rolePanel.upBtnPanel"}, {"armsBtn", "armsPanel.armsUpLevel"}}) {
        const std::string button = page + panel + ".upBtn";
        PressAndWait(page + "bottomPanel." + tab, 0.5f);
        for (const char* steps : {"upStar", "upLevel"}) {
            if (!WidgetAt(button).IsShown()) break; // upgrade still locked
            PressAndWait(page + panel + ".tabs." + steps, 0.1f);
            while (WidgetAt(button).IsShown() && WidgetAt(button).PageIndex("CtrlEnable") == 1) {
                PressAndWait(button, 1.1f);
                TakeBreakThrough();
            }
        }
    }
    PressAndWait(page + "backBtn", 1);
}

// Confirms a new star or a breakthrough, and closes the page that shows the result.
void Game::TakeBreakThrough()
{
    auto& forms = The<engine::Forms>();
    for (const UIFormId star : {UIFormId::UpgradeSuccessTipsForm, UIFormId::WeaponStarUpSuccessTipsForm})
        forms.Close(star); // a touch anywhere closes this page
    if (!forms.Find(UIFormId::RoleLevelUpTipsForm)) return;
    PressAndWait("RoleLevelUpTipsForm.SureBtn", 2.5f);
    PressAndWait("RoleLevelUpSuccessTipsForm.mainPanel.close", 3);
}

void Game::PressAndWait(const std::string& path, float seconds)
{
    // Do not repeat this tap: TapsTwice applies only to taps that the guide asks for.
    const bool tapsTwice = std::exchange(m_Habits.TapsTwice, false);
    if (!path.empty()) {
        RunUntil([&] { return !The<engine::Gui>().IsNew(WidgetAt(path)); }, 1); // players press what they have seen
        Press(path);
    }
    Run(seconds);
    m_Habits.TapsTwice = tapsTwice;
}

bool Game::Frame(Tactic tactic)
{
    constexpr float far = 3, near = 2.2f; // metres that players keep from enemies; most enemies attack from 1.3 m
    // All players run in this mode; those with StandsStill do not avoid enemies.
    if (The<BattleManager>().IsInBattle(BattleModeEnum::RUNAWAY))
        Steer(RunawayDirection(tactic == Tactic::StandsStill ? 0 : tactic == Tactic::WaitsTooLong ? near : far));
    else if (tactic != Tactic::StandsStill && The<BattleManager>().IsInBattle(BattleModeEnum::MINIGUN))
        AimGun(); // instead of steering: both use the same finger
    else if (tactic != Tactic::StandsStill && The<BattleManager>().IsInBattle(BattleModeEnum::STORY))
        Steer(FollowStory(tactic == Tactic::WaitsTooLong ? near : far));
    else if (const Vec2 offset = tactic == Tactic::StandsStill ? Vec2() : FollowArrow(); offset != Vec2{})
        Steer(offset);
    else if (tactic == Tactic::Fetches)
        Steer(Fetch());
    else if (tactic == Tactic::AvoidsDanger)
        Steer(AvoidDanger());
    else if (tactic != Tactic::StandsStill)
        Steer(Retreat(tactic == Tactic::WaitsTooLong ? near : far));
    const bool hasRead = HasRead();
    if (hasRead) CloseInstructions();
    if (!Player::Frame()) engine::Fail("the game has ended");
    if (EachFrame) EachFrame();
    if (m_Habits.TapsTwice) TapAgain();
    if (++m_Frames % 30 != 0 || !hasRead) return true;
    ChooseInTower(IsBrave);
    if (The<engine::Forms>().Find(UIFormId::PlotForm)) Press("PlotForm.bg");
    const bool isOver = The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr;
    if (isOver && m_Habits.WatchesAdverts && !m_HasDoubled) {
        engine::Widget& more = WidgetAt("FinishForm.DoubleRewardBtn");
        if (more.IsShown() && CanPress(more)) {
            PressWidget(more);
            return m_HasDoubled = true;
        }
    }
    m_HasDoubled &= isOver;
    if (The<engine::Forms>().Find(UIFormId::AdsTicketForm)) { // the player has a ticket that replaces the advert
        engine::Widget& ticket = WidgetAt("AdsTicketForm.TipPanel.UseBtn");
        if (CanPress(ticket)) PressWidget(ticket);
        return true;
    }
    LeaveFinishForm();
    return true;
}

static std::string DescribeBattle()
{
    std::string all =
        engine::Format("{0} enemies to kill", The<BattleManager>().BattleEnemyManager().TargetEnemyNumber());
    for (const Enemy* enemy : The<BattleManager>().BattleEnemyManager().GetAllEnemy()) {
        const Vec3 at = enemy->Object().Position();
        all += engine::Format(", {0} at {1} {2}", enemy->GetEnemyData().TypeId, at.X, at.Z);
        if (!enemy->IsCanSelected()) all += " not selectable";
        if (enemy->IsCharm) all += " attracted by a decoy";
        if (enemy->BTree().IsPaused()) all += " with a paused behaviour tree";
    }
    for (const RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) {
        const Vec3 at = hero->Object().Position();
        all += engine::Format("; hero {0} at {1} {2}", hero->Object().Name(), at.X, at.Z);
    }
    all += engine::Format("; {0} s of {1}, open:", The<engine::Clock>().GameTime(), The<engine::Clock>().RealTime());
    for (const engine::Form* form : The<engine::Forms>().OpenedForms()) all += " " + form->Name();
    if (const auto* story = dynamic_cast<const BattleModeStory*>(&The<BattleManager>().Battle()))
        all += engine::Format("; HP of the car: {0}", story->CurrentCarHp());
    return all;
}

Fight Game::PlayFight(Tactic tactic)
{
    constexpr int longest = 60 * 60 * 10;
    BattleModeBase& battle = The<BattleManager>().Battle();
    const double began = The<engine::Clock>().GameTime();
    const int stage = battle.StageConfig().StageId;
    Fight fight{.Stage = The<ChapterManager>().GetCurrentStageId()};
    int frames = 0, around = 0, came = 0;                                // came: number of heroes that took part
    const bool isAtGun = battle.BattleMode() == BattleModeEnum::MINIGUN; // true: measure the barricade's health
    const engine::Ref<DamageControl> barricade = isAtGun ? The<engine::World>().First<DamageControl>() : nullptr;
    const float whole = barricade ? barricade->Hp() : 1;
    engine::Scope events;
    events.On<BattleAirDropGetResponseEvent>([&fight] { ++fight.CollectedItems; });
    events.On<BattleRoleComposeActivatedResponseEventArgs>([&fight] { ++fight.CollectedItems; });
    for (; !The<BattleManager>().IsBattleFinish(); ++frames) {
        if (frames > longest && tactic == Tactic::Untrained) break;
        if (frames > longest) engine::Fail("stage {0} does not end: {1}", stage, DescribeBattle());
        const auto heroes = battle.BattleRoleGroup().GetAllAliveRoles();
        came = std::max(came, int(heroes.size()));
        fight.DeadHeroes = came - int(heroes.size());
        fight.Health = fight.DeadHeroes > 0 ? 0 : 1;
        fight.TeamHealth = 0;
        for (const RoleBase* hero : heroes) {
            fight.Health = std::min(fight.Health, hero->HpRatio());
            fight.TeamHealth += hero->HpRatio() / float(came);
        }
        if (barricade) fight.Health = fight.TeamHealth = barricade->Hp() / whole;
        around += EnemiesInSight();
        if (frames % 30 == 0 && IsBossThere()) fight.BossSeconds += 0.5f;
        Frame(tactic);
    }
    fight.EnemiesOnScreen = float(around) / float(std::max(frames, 1));
    fight.Won = The<BattleManager>().IsBattleFinish() &&
                battle.BattleFinishResult() == BattleFinishResultEnum::MISSION_SUCESS;
    fight.Seconds = float(The<engine::Clock>().GameTime() - began);
    return fight;
}

bool Game::IsBossThere()
{
    const auto bosses = The<engine::World>().All<BossEnemy>();
    return std::any_of(bosses.begin(), bosses.end(),
                       [](const BossEnemy* boss) { return boss->IsActive() && !boss->IsDead(); });
}

int Game::EnemiesInSight()
{
    constexpr float Screen = 11; // metres from the leader to the edge of the screen
    BattleModeBase& battle = The<BattleManager>().Battle();
    const auto heroes = battle.BattleRoleGroup().GetAllAliveRoles();
    if (heroes.empty()) return 0;
    const auto near = battle.BattleEnemyManager().GetEnemyBySight(heroes.front()->Object().Position(), Screen);
    return int(std::count_if(near.begin(), near.end(), [](const Enemy* enemy) { return !enemy->IsDead(); }));
}

// Returns the direction away from enemies within `distance`, slightly towards the team's start position. Without such
// enemies, returns the result of Approach.
Vec2 Game::Retreat(float distance)
{
    BattleModeBase& battle = The<BattleManager>().Battle();
    const auto heroes = battle.BattleRoleGroup().GetAllAliveRoles();
    if (heroes.empty()) return {};
    const Vec3 leaderPosition = heroes.front()->Object().Position();
    Vec3 offset;
    for (const Enemy* enemy : battle.BattleEnemyManager().GetEnemyBySight(leaderPosition, distance)) {
        if (enemy->IsDead()) continue;
        const Vec3 from = (leaderPosition - enemy->Object().Position()).Horizontal();
        offset += Normalize(from) / std::max(Length(from), 0.3f);
    }
    if (offset == Vec3{}) return Approach();
    const Vec3 out = (leaderPosition - The<BattleManager>().GetMainRolePoint()).Horizontal();
    offset = Normalize(offset) - out * (Length(out) / 100);
    return Normalize(Vec2{offset.X, offset.Z});
}

Vec2 Game::Approach()
{
    constexpr float InReach = 7; // metres: maximum distance at which heroes can shoot
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader) return {};
    const Vec3 leaderPosition = leader->Object().Position();
    for (const Enemy* enemy : The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(leaderPosition, 40)) {
        if (enemy->EnemyKind() != EnemyType::OTHER) continue;
        const Vec3 position = enemy->Object().Position();
        return Distance(position, leaderPosition) > InReach ? DirectionTo(position) : Vec2();
    }
    return {};
}

// Some enemies wait or fight out of range. If the leader has had no enemy in range for ten seconds, the player
// follows the arrow to them.
Vec2 Game::FollowArrow()
{
    constexpr float Far = 80;         // metres from the leader in which the player looks for enemies
    constexpr int Patience = 10 * 60; // frames without an enemy in range before the player follows the arrow
    const BattleManager& battle = The<BattleManager>();
    const RoleBase* leader = battle.IsInBattle(BattleModeEnum::CHAPTER) ? battle.GetMainRole() : nullptr;
    if (!leader) return {};
    const Vec3 leaderPosition = leader->Object().Position();
    const float range = leader->GetRoleData().GetWeaponRange();
    m_Alone = battle.BattleEnemyManager().GetValidEnemyBySightCount(leaderPosition, range) > 0 ? 0 : m_Alone + 1;
    if (m_Alone < Patience) return {};
    const auto all = battle.BattleEnemyManager().GetValidEnemyBySight(leaderPosition, Far);
    const auto far = [leaderPosition](const Enemy* enemy) {
        return Distance(enemy->Object().Position(), leaderPosition);
    };
    const auto nearest =
        std::min_element(all.begin(), all.end(), [&](const Enemy* a, const Enemy* b) { return far(a) < far(b); });
    return nearest == all.end() ? Vec2() : DirectionTo((*nearest)->Object().Position());
}

// Returns the direction to the nearest crate or recruit.
Vec2 Game::Fetch()
{
    constexpr float ArrivalDistance = 0.5f; // metres at which the player has reached the crate or recruit
    BattleModeBase& battle = The<BattleManager>().Battle();
    const RoleBase* leader = battle.BattleRoleGroup().GetMainRole();
    GuidePoints finds = battle.AirDrops().GetCurrentAirDropPositionDict();
    for (const GuidePoint& recruit : battle.RoleCompose().GetAllRoleComposeEntityPos()) finds.push_back(recruit);
    if (!leader || finds.empty()) return Retreat(3);
    const Vec3 leaderPosition = leader->Object().Position().Horizontal();
    const auto far = [leaderPosition](const GuidePoint& point) {
        return Distance(point.Position.Horizontal(), leaderPosition);
    };
    const auto& nearest = *std::min_element(
        finds.begin(), finds.end(), [&](const GuidePoint& a, const GuidePoint& b) { return far(a) < far(b); });
    return far(nearest) < ArrivalDistance ? Retreat(3) : RoundTheCrowd(DirectionTo(nearest.Position));
}

// Chooses the direction with the fewest enemies among those that lead to the goal.
Vec2 Game::RoundTheCrowd(Vec2 wanted)
{
    constexpr float Seen = 7, Step = 0.8f; // metres: search radius for enemies; distance between checked points
    constexpr int Steps = 4;
    const Vec3 leaderPosition = The<BattleManager>().GetMainRole()->Object().Position().Horizontal();
    const auto others = The<BattleManager>().BattleEnemyManager().GetEnemyBySight(leaderPosition, Seen);
    const auto danger = [&](Vec3 offset) {
        float sum = 0;
        for (int i = 1; i <= Steps; ++i) {
            const Vec3 there = leaderPosition + offset * (Step * float(i));
            if (!The<engine::Navigation>().Nearest(there, 0.2f)) return 1e9f; // the point is not walkable
            for (const Enemy* enemy : others) {
                const float distance = Distance(enemy->Object().Position().Horizontal(), there);
                if (!enemy->IsDead()) sum += 1 / (0.2f + distance * distance);
            }
        }
        return sum / float(Steps) - Dot(Vec2{offset.X, offset.Z}, wanted);
    };
    Vec2 best;
    float min = 1e8f;
    for (float angle = 0; angle < 360; angle += 15) {
        const Vec3 offset = engine::AngleAxis(angle, engine::Up) * engine::Forward;
        if (const float its = danger(offset); its < min) {
            min = its;
            best = {offset.X, offset.Z};
        }
    }
    return best;
}

Vec2 Game::AvoidDanger()
{
    const Vec2 off = DirectionOutOfDanger();
    return off == Vec2{} ? Fetch() : off;
}

Vec2 Game::FollowStory(float distance)
{
    // Metres to the nearest enemy: the player steps back below Close, and collects recruits above Quiet.
    constexpr float Close = 1.8f, Quiet = 7;
    auto& story = dynamic_cast<BattleModeStory&>(The<BattleManager>().Battle());
    const Vec2 offset = StoryDirection();
    if (!story.MissingGears().empty()) return offset == Vec2{} ? offset : Normalize(offset + Retreat(Close) * 0.7f);
    if (story.StoryMode() == BattleModeStory::SearchPart) return Retreat(distance);
    // The enemies attack the car, so the player goes there and shoots. While no enemy is near, the player collects
    // recruits.
    const bool isQuiet = Retreat(Quiet) == Vec2{};
    return isQuiet && !story.RoleCompose().GetAllRoleComposeEntityPos().empty() ? Fetch() : offset;
}

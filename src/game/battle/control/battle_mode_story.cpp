/*
 * Runs a story battle in rounds, each made of a part in which a car is guarded and a part in which
 * gears are searched for. Preload sets up the part named by m_StoryMode; after the fight,
 * PrepareNextPart switches the mode and PhaseAfter leads back to the loading. The health of the
 * car, the number of gears and the surviving heroes are carried from part to part. Handlers and
 * delays hang on m_PartScope, so they belong to one part. m_IsPartOver ends a part, whereas
 * BattleFinish decides the whole battle.
 */
#include "game/battle/control/battle_mode_story.h"

#include "engine/app/entity.h"
#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/control/story_car.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud/battle_story_form.h"
#include "game/battle/hud/guide_panel.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/battle_enemy_manager_story.h"
#include "game/battle/population/role_events.h"
#include "game/battle/queries.h"
#include "game/core/form_ids.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/battles.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/data/tables.h"
#include "game/save/views/role_view.h"

namespace game {

// The car starts with the health of the first round and keeps its damage afterwards.
// m_CurrentCarHp reads m_Rounds, so the class must declare m_Rounds before it.
BattleModeStory::BattleModeStory()
    : BattleModeDaily(BattleModeEnum::STORY),
      m_GuardScene(
          The<SceneConfigComponent>().GetStoryGuardModeSceneConfig(m_Stage.SceneConfigIdList.at(0)).baseInfo),
      m_Rounds(GetDRBattleBaseStoryList(m_Stage.BattleIdList)), m_CurrentCarHp(m_Rounds.at(0)->CarHp)
{
    m_CommonInfo = m_GuardScene.commonInfo;
    auto enemies = std::make_unique<BattleEnemyManagerStory>(*this);
    // A second pointer to the same manager, kept for the calls that only the story manager has.
    // m_BattleEnemyManager owns the object, so replacing it would leave this pointer dangling.
    m_StoryEnemies = enemies.get();
    m_BattleEnemyManager = std::move(enemies);
}

void BattleModeStory::InitLogic()
{
    StartPhases<BattlePhasePreload, BattlePhaseEntrance, BattlePhasePrePlot, BattlePhaseReady, BattlePhaseBattle,
                BattlePhaseNextPlot, BattlePhasePartChange, BattlePhaseFinish>();
}

// A result skips the closing dialogue and the change of part. Without one, the battle passes
// through both and then loads the next part.
std::type_index BattleModeStory::PhaseAfter(std::type_index phase) const
{
    if (phase == typeid(BattlePhaseBattle) && IsBattleFinish()) return typeid(BattlePhaseFinish);
    return phase == typeid(BattlePhasePartChange) ? typeid(BattlePhasePreload) : typeid(void);
}

// m_RoundIndex counts from 1, so with two rounds this is true during both parts of round 2.
bool BattleModeStory::IsLastRound() const { return m_RoundIndex >= int(m_Rounds.size()); }

// Round 2 reads m_Rounds[1]. The index 0, before the first guard part, is an error.
const DRBattleBaseStory& BattleModeStory::GetCurrentBattleConfig() const
{
    if (m_RoundIndex < 1 || m_RoundIndex > int(m_Rounds.size())) engine::Fail("找不到对应的战斗配置!");
    return *m_Rounds[size_t(m_RoundIndex - 1)];
}

// The first round sets the target for the whole battle, because m_GotCollectionNum also runs on
// across the rounds.
int BattleModeStory::TargetCollectionNum() const { return m_Rounds.front()->TargetGearNumber; }

// The second scene of the stage. Its configuration is loaded by PreloadGuard, so a guard part must
// come before the first call.
const SaveSearchModeSceneConfigInfo& BattleModeStory::SearchScene() const
{
    return The<SceneConfigComponent>().GetStorySearchModeSceneConfig(m_Stage.SceneConfigIdList.at(1)).baseInfo;
}

// ---- Start of a part

void BattleModeStory::Preload(LoadGate& gate)
{
    // Cleared first, since the flag from the previous part would end the new fight at once.
    m_IsPartOver = false;
    m_StoryMode == GuardPart ? PreloadGuard(gate) : PreloadSearch();
    PlaceHeroes(gate);
    PreloadMonsters(gate, m_BattleEnemyManager->Plan().Monsters());
    m_BattleEnemyManager->CreateFirstGroup();
    // A gear can be created only now, because PreloadSearch fills the list of points from which
    // its position is taken.
    m_StoryMode == GuardPart ? ShowCar(gate) : CreateCollectionEntity();
    if (m_PhaseIndex > 0) The<BattleManager>().PlayBgMusic(true); // the change of scene stopped the music
}

void BattleModeStory::PreloadGuard(LoadGate& gate)
{
    // Raised before the row is read, as GetCurrentBattleConfig uses it. The search that follows
    // keeps the same number, so both parts share one row.
    ++m_RoundIndex;
    m_CollectionPoints.BeginRound();
    const DRBattleBaseStory& row = GetCurrentBattleConfig();
    EnemyPlan plan(row);
    plan.Rule = EnemyPlan::KillRule::WaveEnemies;
    plan.Triggers = row.TriggerRefresh;
    plan.TriggerLibraries = row.TriggerRefreshLib;
    plan.AreTriggersAlike = true;
    plan.MaxActive = GameConfig().BATTLE_ENEMY_MAX_LIMIT_STORY_GUARD;
    plan.IsNeedActiveEnemyLessLimitCreateEnemy = false;
    BeginPart(m_GuardScene.commonInfo, plan);
    m_BattleItems.Init(row.DropBattleItemLib, row.DropBattleItemRate);
    m_BattleItems.Preload(gate);

    // Loaded during the guard part already, because PrepareNextPart needs the scene's name and
    // PreloadSearch its settings without waiting.
    const Loading search =
        The<SceneConfigComponent>().LoadSceneConfig(m_Stage.SceneConfigIdList.at(1), BattleMode(), SearchPart);
    gate.Await("the scene configuration of the search", search);
    m_PartScope.When(search, [this](const Loading& loaded) {
        if (loaded.IsFailed()) AbortToLobby(engine::Text("text_core_noscene"));
    });
    m_PartScope.On<Story::BattleStoryCarHpUpdateResponseEventArgs>([this](const auto& event) {
        m_CurrentCarHp = event.CurrentHp;
        ShowForm([this](BattleStoryForm& form) { form.SetCarInfo(m_CurrentCarHp, m_Rounds.front()->CarHp); });
        // The tip depends on the answer of BattleFinish, so it is not shown when the result is not
        // accepted.
        if (m_CurrentCarHp < 1 && BattleFinish(BattleFinishResultEnum::MISSION_FAILURE))
            TipManger::StoryGuardCarFail(); // shown now: this part of the battle may end in this step
    });
    m_PartScope.On<BattleEnemyDeadResponseEventArgs>([this] {
        // The division is made in float: 3 of 12 kills give 0.25, where whole numbers would give
        // 0.
        const float killed = float(m_UI.GetKilledEnemyNumber()), target = float(m_UI.GetTargetEnemyNumber());
        ShowForm([=](BattleStoryForm& form) { form.SetCurRoundProgress(killed / target); });
    });
}

void BattleModeStory::PreloadSearch()
{
    const DRBattleBaseStory& row = GetCurrentBattleConfig();
    EnemyPlan plan; // no waves: in this part, the player searches for gears and need not kill enemies
    plan.Rule = EnemyPlan::KillRule::WaveEnemies;
    plan.NormalLibraries = {row.MonsterType};
    plan.Triggers = row.TriggerRefresh;
    plan.TriggerLibraries = row.TriggerRefreshLib;
    plan.AreTriggersAlike = true;
    BeginPart(SearchScene().commonInfo, plan);
    // Time and created gears count per search. The number of collected gears is left alone,
    // because it belongs to the whole battle.
    m_PassedTime = 0;
    m_CurRoundCollectionCreateNum = 0;
    // Filled by the first search only; later ones go on with the points already listed.
    if (m_CollectionPoints.IsEmpty())
        m_CollectionPoints.InitAllCollectionBornPos(SearchScene().CollectionRefreshPointNameList);
    m_PartScope.On<BattleStorySearchCollectionGotRequestEventArgs>(
        [this](const auto& event) { OnCollectionGot(event); });
}

// From the second round on, only surviving heroes take part, with the health they had left.
void BattleModeStory::PlaceHeroes(LoadGate& gate)
{
    auto team = GetCurrentTeamRoleInfoList(m_StoryMode);
    // Each part has its own team and its own list of survivors; the modes 1 and 2 use the places 0
    // and 1.
    const auto& survivors = m_Survivors[m_StoryMode - 1];
    // An empty list means that this team has not fought yet, so it starts complete.
    if (survivors.empty()) return PlaceTeam(gate, std::move(team));
    const Vec3 start = ChooseStart();
    const std::vector<Vec3> positions = BattleRoleGroupBase::GetInitRoleResetPointOffsetList(int(survivors.size()));
    PlaceTeam(gate, std::move(team), {}, RoleCreateType::Normal);
    for (size_t i = 0; i < survivors.size(); ++i) {
        // If there are more heroes than offsets, the others stand on the starting point itself.
        const Vec3 position = start + (i < positions.size() ? positions[i] : Vec3());
        gate.Await(Format("hero {0}", survivors[i].RoleId),
                   m_BattleRoleGroup.CreateRole(survivors[i], position, RoleCreateType::Normal));
    }
}

void BattleModeStory::ShowCar(LoadGate& gate)
{
    const engine::SceneObject* marker = FindRandomPoint(m_GuardScene.CarShowPointNameList);
    if (!marker) engine::Fail("当前场景中找不到{0}!", "CarShowPointNameList");
    // Gets the present health and the full health separately, so a car damaged in an earlier round
    // appears damaged.
    auto car = engine::MakePooled<BattleStoryGuardCarEntityData>(m_CurrentCarHp, m_Rounds.front()->CarHp);
    car->Position = marker->Position();
    car->Rotation = marker->Rotation();
    // Serves as the guide point during the fight and as the place from which WhyLost measures the
    // leader's distance.
    m_Car = {{car->Id, car->Position, GuardedCarIcon}};
    gate.Await("the car", The<engine::Entities>().Show<BattleStoryGuardCarEntity>(car));
}

// ---- Dialogues

Plot BattleModeStory::PrePlot() const
{
    // Dialogue groups in Plot.tsv. The three indexes, each minus 1: number of rounds in this story battle, current
    // round, current part of the round.
    static constexpr int groups[2][2][2] = {{{250, 260}}, {{200, 210}, {220, 240}}};
    const size_t rounds = m_Rounds.size();
    // The table covers one or two rounds, so longer battles have no dialogue here. In a battle of
    // two rounds, round 2 with mode 1 reads groups[1][1][0], which is 220.
    if (rounds > 2) return {};
    return {groups[rounds - 1][m_RoundIndex - 1][m_StoryMode - 1], GetPlotRoleIdList()};
}

Plot BattleModeStory::NextPlot() const
{
    if (m_Rounds.size() != 2) return {};
    constexpr int AfterSearch = 211, AfterLastGuard = 230; // dialogue groups in Plot.tsv
    // The guard part of round 1 yields 0, as no dialogue follows it. A search gets here only when
    // its time ran out in round 1, because the search of the last round ends with a result.
    const int group = m_StoryMode == SearchPart ? AfterSearch : m_RoundIndex == 2 ? AfterLastGuard : 0;
    return {group, GetPlotRoleIdList()};
}

// Returns the first hero of each team: these two speak.
std::vector<int> BattleModeStory::GetPlotRoleIdList() const
{
    std::vector<int> speakers;
    for (const int team : {GuardPart, SearchPart}) {
        const auto heroes = GetCurrentTeamRoleInfoList(team);
        // A team without heroes contributes 0, so the second speaker keeps his place in the list.
        speakers.push_back(heroes.empty() ? 0 : heroes.front()->RoleId);
    }
    return speakers;
}

// ---- The fight

void BattleModeStory::OnCountdownOver()
{
    m_StoryMode == GuardPart ? TipManger::StartGuard() : TipManger::StartCollection();
}

void BattleModeStory::StartFight()
{
    BattleModeDaily::StartFight();
    m_Timer = {}; // stops the battle's timer, because only the search part has a time limit
    // Set here so that the first update does not count the time spent on loading and dialogue.
    m_PreviousUpdate = The<engine::Clock>().GameTime();
    if (m_StoryMode == SearchPart) PointToGear(); // the dialogue phase reset the arrow to the scene's default point
    const Loading form = The<engine::Forms>().Open(UIFormId::BattleStoryForm, BattleStoryFormData{m_StoryMode});
    // The form opens with a delay, and ShowForm does nothing until then. The current values are
    // therefore filled in once it is there.
    m_PartScope.When(form, [this] {
        ShowForm([this](BattleStoryForm& form) {
            form.SetPhaseInfo(m_StoryMode, m_PhaseIndex, int(m_Rounds.size()));
            form.SetCarInfo(m_CurrentCarHp, m_Rounds.front()->CarHp);
            form.UpdateUiCollectInfo(m_GotCollectionNum, TargetCollectionNum());
        });
    });
}

// Callers need not know whether the form is open: without it the change is dropped. The values
// themselves are kept in members, from which StartFight fills a newly opened form.
void BattleModeStory::ShowForm(const std::function<void(BattleStoryForm&)>& show) const
{
    if (auto* form = dynamic_cast<BattleStoryForm*>(The<engine::Forms>().Find(UIFormId::BattleStoryForm)))
        show(*form);
}

void BattleModeStory::OnTimerIntervalUpdate()
{
    const double now = The<engine::Clock>().GameTime();
    // Stores the new time and takes the old one in a single step: from 12.0 to 12.5, elapsed is
    // 0.5.
    const float elapsed = float(now - std::exchange(m_PreviousUpdate, now));
    // While time is stopped, the search advances by 0. m_PreviousUpdate still moves on, so the
    // stopped time is not added later.
    if (m_StoryMode == SearchPart) Search(IsTimeStopActive() ? 0 : elapsed);
    ShowGuidePoints();
}

void BattleModeStory::ShowGuidePoints()
{
    if (!The<BattleManager>().GetMainRole()) return;
    const auto show = [](GuideTypeEnum type, GuidePoints points) {
        Fire(BattleShowGuidePointEventArgs{type, std::move(points)});
    };
    // Arrows to enemies appear in the guard part only, because the search does not require kills.
    if (m_StoryMode == GuardPart)
        show(GuideTypeEnum::LittleMonster,
             m_BattleEnemyManager->GetEnemyPoints({EnemyType::NORMAL, EnemyType::SPECIAL}));
    show(GuideTypeEnum::StoryCollection, m_StoryMode == GuardPart ? m_Car : m_Collection);
    show(GuideTypeEnum::RoleCompose, m_RoleCompose.GetAllRoleComposeEntityPos());
}

// Ends the part in which the heroes guard a car, after a pause. The car can still be destroyed during the pause.
void BattleModeStory::OnAllEnemiesDead()
{
    constexpr float PauseSeconds = 3;
    TipManger::GuardSuccess();
    // Ends only this part and gives the battle no result, because a search follows.
    m_PartScope.After(PauseSeconds, [this] { m_IsPartOver = true; });
}

void BattleModeStory::OnWaveSpawned(float seconds)
{
    m_PartScope.Run([this, seconds]() -> Routine {
        // Cuts the fraction and counts down to 0: 3.7 shows 3, 2, 1, 0, one step each second. The
        // routine belongs to the part and does not outlast it.
        for (int remaining = int(seconds); remaining >= 0; --remaining) {
            ShowForm([remaining](BattleStoryForm& form) { form.SetGuardNextWaveEnemyCDTime(remaining); });
            co_await Seconds{1};
        }
    });
}

bool BattleModeStory::IsFightOver() const
{
    // In the guard part a result ends the fight immediately. In the search only giving up does,
    // since Search pays the rewards and holds the picture for a moment before it sets
    // m_IsPartOver.
    const bool isEndedByResult = m_StoryMode == GuardPart || BattleFinishResult() == BattleFinishResultEnum::GIVE_UP;
    return m_IsPartOver || (isEndedByResult && IsBattleFinish());
}

void BattleModeStory::EndFight()
{
    // Counts the finished parts; from 1 on, Preload starts the music again.
    ++m_PhaseIndex;
    // Only the gear's guide point is removed. m_Car stays, because WhyLost may still need the
    // position.
    m_Collection.clear();
    m_BattleItems.Clear();
    The<engine::Forms>().Close(UIFormId::BattleStoryForm);
}

std::string BattleModeStory::PrepareNextPart()
{
    // Must come before the mode changes, or the survivors would be stored under the other team.
    m_Survivors[m_StoryMode - 1] = m_BattleRoleGroup.GetMementos();
    m_StoryMode = m_StoryMode == GuardPart ? SearchPart : GuardPart;
    return m_StoryMode == GuardPart ? m_GuardScene.commonInfo.sceneName : SearchScene().commonInfo.sceneName;
}

std::string BattleModeStory::WhyLost() const
{
    if (BattleFinishResult() != BattleFinishResultEnum::MISSION_FAILURE) return BattleModeDaily::WhyLost();
    // This result has two causes: the car was destroyed or the search ran out of time. A car with
    // health left means the search.
    if (m_CurrentCarHp >= 1) return engine::Text("text_defeat_search");
    constexpr float Near = 15; // metres: the heroes only guarded the car if the leader is closer to it than this
    const RoleBase* leader = m_BattleRoleGroup.GetMainRole();
    // Without a leader, the team does not count as near.
    const bool wasNear = leader && Distance(leader->Object().Position(), m_Car.front().Position) < Near;
    int power = 0;
    for (const auto& hero : m_BattleRoleGroup.InitRoleList()) power += hero->RoleCE;
    const bool isWeak = power < StageConfig().RecommendBattle;
    // Weakness is named only if the leader stayed with the car. At 10 metres, with a power of 900
    // against a recommended 1000, the text is text_defeat_guards; at 20 metres it is
    // text_defeat_lorry.
    return engine::Text(wasNear && isWeak ? "text_defeat_guards" : "text_defeat_lorry");
}

std::string BattleModeStory::HowClose() const
{
    if (m_StoryMode == GuardPart) return BattleModeDaily::HowClose();
    return engine::Text("text_defeat_gears", m_GotCollectionNum, TargetCollectionNum());
}

// ---- The search

void BattleModeStory::Search(float elapsed)
{
    constexpr float PauseSeconds = 2; // real seconds in which the player sees the result of the search
    const DRBattleBaseStory& row = GetCurrentBattleConfig();
    // Taken before the elapsed time is added, so an overrun takes effect at the next update.
    const bool isTimeOver = m_PassedTime > float(row.TimeLimit);
    if (IsBattleFinish()) {
        // This branch runs at each update after the result; the exchange lets only the first one
        // pay the rewards and start the pause.
        if (!std::exchange(m_IsEnding, true)) {
            PayRewards();
            m_PartScope.After(
                PauseSeconds, [this] { m_IsPartOver = true; }, engine::Time::Real);
        }
        return;
    }
    // Tested before the time, so a team that has its last gear still wins if the time is over in
    // the same update.
    if (m_GotCollectionNum >= TargetCollectionNum()) {
        BattleFinish(BattleFinishResultEnum::MISSION_SUCESS);
        TipManger::CollectSuccess();
    } else if (isTimeOver && IsLastRound()) {
        BattleFinish(BattleFinishResultEnum::MISSION_FAILURE);
    } else if (isTimeOver && !m_IsPartOver) {
        // In an earlier round, running out of time costs no victory: the part ends without a
        // result and the next round can bring the missing gears. m_IsPartOver keeps the tip from
        // appearing twice.
        TipManger::StoryCollectFail();
        m_IsPartOver = true;
    }
    if (isTimeOver) return;
    m_PassedTime += elapsed;
    ShowForm([this, &row](BattleStoryForm& form) {
        // Both displays use whole seconds: with a limit of 60 and 12.7 seconds passed, the form
        // shows 48 and a progress of 0.2.
        form.SetCollectCDTime(row.TimeLimit - int(m_PassedTime));
        form.SetCurRoundProgress(float(int(m_PassedTime)) / float(row.TimeLimit));
    });
    m_BattleEnemyManager->ActivationEnemy(GameConfig().BATTLE_ENEMY_ACTIVE_COUNT);
    m_CreateEnemyGroupTime += elapsed;
    // Tries to add a group once the interval is exceeded. With an interval of 10 and steps of 0.5,
    // that is the 21st step, at 10.5. Stopped time adds nothing, so no groups build up meanwhile.
    if (m_CreateEnemyGroupTime <= GameConfig().BATTLE_STORY_SEARCH_CREATE_ENEMY_GROUP_INTERVAL) return;
    m_CreateEnemyGroupTime = 0;
    m_StoryEnemies->TryCreateSearchModeEnemy();
}

void BattleModeStory::CreateCollectionEntity()
{
    const auto gear = std::make_shared<BattleStorySearchCollectionEntityData>();
    gear->Position = m_CollectionPoints.GetSortNextCollectionBornPos(GetCurrentBattleConfig().CollectSort);
    const Loading shown = The<engine::Entities>().Show<BattleStorySearchCollectionEntity>(gear);
    ++m_CurRoundCollectionCreateNum;
    // Replaces the list, as one gear at a time is on offer. The guide point works from now on,
    // while the arrow has to wait until the entity can be found by its id.
    m_Collection = {{gear->Id, gear->Position}};
    m_PartScope.When(shown, [this] { PointToGear(); });
}

void BattleModeStory::PointToGear()
{
    auto* gear = m_Collection.empty() ? nullptr : The<engine::Entities>().Find<SceneEntity>(m_Collection.front().Id);
    // Without a gear the arrow receives no target. The extra sign on the gear is given only until
    // the first one has been collected.
    Fire(UIRoleMoveDirArgs{BattleRoleForwardTipsEnum::SET_DIR, nullptr, gear ? &gear->Object() : nullptr});
    if (gear && m_GotCollectionNum == 0) Fire(BattleGearSignEventArgs{gear});
}

void BattleModeStory::OnCollectionGot(const BattleStorySearchCollectionGotRequestEventArgs&)
{
    ++m_GotCollectionNum;
    // Emptied before the next step, so that PointToGear does not aim at the gear just taken.
    m_Collection.clear();
    // A new gear appears only below both limits. With a target of 5 and an upper limit of 3, this
    // round ends its supply after the third gear, and the other two must come from a later round.
    if (m_GotCollectionNum < TargetCollectionNum() &&
        m_CurRoundCollectionCreateNum < GetCurrentBattleConfig().RefreshGearUpperLimit)
        CreateCollectionEntity();
    else
        PointToGear();
    ShowForm([this](BattleStoryForm& form) { form.SetCollectInfo(m_GotCollectionNum, TargetCollectionNum()); });
}

}

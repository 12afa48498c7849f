/*
 * Runs a battle in which the team follows a road to its end. Preload places the team, four
 * companions with their own attackers, the things to pick up and the destination. During the
 * fight, a timer measures the remaining path and sends the guide points to the display. The event
 * for reaching the destination wins the battle at once, whatever enemies remain. A victory passes
 * through BattlePhaseRunawayOutrance, where the heroes walk away during a cutscene; any other
 * result goes straight to the finish.
 */
#include "game/battle/control/battle_mode_runaway.h"

#include "engine/app/entity.h"
#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/motion/timeline.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/effects.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/battle_enemy_manager_runaway.h"
#include "game/battle/population/runaway_things.h"
#include "game/battle/queries.h"
#include "game/core/common_utility.h"
#include "game/core/setting_keys.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/drops.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/data/tables.h"
#include "game/lobby/mode_rules.h"
#include "game/save/views/role_view.h"
#include "game/scene/camera_moves.h"

namespace game {

using engine::SceneObject;

namespace {

constexpr int RunawayStartEffect = 10026, RunawayEndEffect = 10027; // effects at the start and at the end of the road

// The heroes leave the scene on foot while a cutscene plays.
class BattlePhaseRunawayOutrance : public BattlePhaseBase {
public:
    void OnEnter() override
    {
        Owner().PayRewards(); // pay the rewards now: the cutscene is long
        m_WaitTimer = 0;
        // Starts as true so that a scene without a usable cutscene does not hold up the battle:
        // the early return below leaves it set, and OnUpdate goes on after the wait.
        m_IsTimeLineComplete = true;
        Owner().UI().ShowBattleForm(false);
        HideRings();
        // Stays empty if the scene has no exit point. The heroes then do not walk, and
        // GatherWinners receives no goal.
        std::optional<Vec3> goal;
        if (const SceneObject* out = The<engine::World>().Find("结束点/OutPoint")) {
            goal = out->Position();
            for (RoleBase* hero : Owner().BattleRoleGroup().GetAllAliveRoles())
                hero->MoveToDestination(*goal, MoveSpeed);
        }
        const SceneObject* cutscenes = The<engine::World>().Find("TimeLine");
        const SceneObject* marker = cutscenes ? cutscenes->Find("T3") : nullptr;
        auto* cutscene = marker ? marker->Get<engine::Timeline>() : nullptr;
        // A cutscene without length counts as missing.
        if (!cutscene || cutscene->Duration() <= 0) return;
        m_IsTimeLineComplete = false;
        // Releases the camera from the leader, who is walking away while the cutscene plays.
        Owner().Scene().CameraFollow(nullptr);
        cutscene->SetRealTime(true);
        // Registered before Play, so that the stop cannot be missed. Until it comes, OnUpdate does
        // not count, and the wait therefore begins after the cutscene.
        cutscene->WhenStopped(m_Scope, [this, goal] {
            m_IsTimeLineComplete = true;
            The<engine::Clock>().SetSpeed(1); // WaitDuration is in game time, but the winners pose in real time
            m_Scope.Run([this, goal] { return GatherWinners(0, goal); });
        });
        cutscene->Object().SetActive(true);
        cutscene->Play();
    }
    void OnUpdate(float elapsed, float) override
    {
        // The time is added only once the cutscene is complete, because && skips its right side
        // before that. With steps of 0.5 seconds, the sixth reaches exactly 3 and is not enough;
        // the seventh continues.
        if (m_IsTimeLineComplete && (m_WaitTimer += elapsed) > WaitDuration) Continue();
    }

private:
    // Speed of the leaving heroes in metres per second; seconds between the cutscene and the next phase.
    static constexpr float MoveSpeed = 3, WaitDuration = 3;
    bool m_IsTimeLineComplete = false;
    float m_WaitTimer = 0;
};

// Finds a node whose children serve as positions. A node without children fails like a missing
// one, so callers can draw a random child without checking for an empty list.
const SceneObject& RequirePoints(const char* name)
{
    const SceneObject* root = The<engine::World>().Find(name);
    if (!root || root->Children().empty()) engine::Fail("当前场景中找不到NPC角色点{0}!", name);
    return *root;
}

}

BattleModeRunaway::BattleModeRunaway()
    : BattleModeDaily(BattleModeEnum::RUNAWAY), m_Row(GetDRBattleBaseRunaway(m_StageConfig.BattleId))
{
    const auto& scene = The<SceneConfigComponent>().GetRunawayModeSceneConfig(m_StageConfig.SceneConfigId).baseInfo;
    m_CommonInfo = scene.commonInfo;
    m_EndPointName = scene.endPointName;
    // Preload casts the manager to this type without a check, so another kind of manager must not
    // be put here.
    m_BattleEnemyManager = std::make_unique<BattleEnemyManagerRunaway>(*this, m_Row);
}

void BattleModeRunaway::Init()
{
    BattleModeDaily::Init();
    m_Scope.On<BattleRunawayPickThingGetResponseEvent>([this](const auto& event) { OnPickThingGet(event.TypeId); });
    // Success depends on the destination alone; the enemies still alive are not asked about.
    m_Scope.On<BattleRunawayReachDestinationResponseEvent>(
        [this] { BattleFinish(BattleFinishResultEnum::MISSION_SUCESS); });
    // Adapts the control stick when the camera turns. CameraPosType names the side from which the camera looks at the
    // heroes.
    m_Scope.On<VcamLookatFront>([this] { SetCameraPosType(CameraPosType::STRAIGHT_BACKWARD); });
    // The sides are swapped because a camera that looks to the right stands to the left of the
    // heroes.
    m_Scope.On<VcamLookatRight>([this] { SetCameraPosType(CameraPosType::STRAIGHT_LEFT); });
    m_Scope.On<VcamLookatLeft>([this] { SetCameraPosType(CameraPosType::STRAIGHT_RIGHT); });
}

void BattleModeRunaway::InitLogic()
{
    StartPhases<BattlePhasePreload, BattlePhaseEntrance, BattlePhasePrePlot, BattlePhaseReady, BattlePhaseBattle,
                BattlePhaseRunawayOutrance, BattlePhaseFinish>();
}

// Only a victory shows the heroes leaving. After any other result the cutscene phase is skipped;
// typeid(void) keeps the order given in InitLogic.
std::type_index BattleModeRunaway::PhaseAfter(std::type_index phase) const
{
    return phase == typeid(BattlePhaseBattle) && !IsWon() ? typeid(BattlePhaseFinish) : typeid(void);
}

FinishCamera BattleModeRunaway::GetFinishCamera() const
{
    // victory: no camera movement after the cutscene
    return {.DoesMove = !IsWon(), .SlowSeconds = 2, .NormalSeconds = 2};
}

std::string BattleModeRunaway::HowClose() const
{
    // Shows the distance that UpdateDistance stored last, so it can be slightly older than the
    // moment of defeat.
    return engine::Text("text_defeat_distance", m_UI.RemainingDistance());
}

// ---- Before the fight

void BattleModeRunaway::Preload(LoadGate& gate)
{
    BeginPart(m_CommonInfo, BattleEnemyManagerRunaway::PlanOf(m_Row));
    m_BattleItems.Init(m_Row.DropBattlItemLib, m_Row.DropBattleItemRate);
    m_BattleItems.Preload(gate);
    // The team comes before the companions, because Companions leaves out the heroes it finds in
    // the team's list.
    PlaceTeam(gate, GetCurrentTeamRoleInfoList(GetModeRules(BattleMode()).TeamOf(m_StageConfig)));
    The<EffectManager>().AddGameEffect(RunawayStartEffect, GameEffectData::Endless, m_Scene.MainRolePoint());
    PlaceCompanions(gate);
    PlaceEnemiesOfCompanions();
    // Joins the monsters of the manager with those listed for the stage, so that both are loaded
    // before the fight.
    auto monsters = static_cast<BattleEnemyManagerRunaway&>(*m_BattleEnemyManager).Monsters();
    monsters.insert(m_Stage.MonsterInfo.begin(), m_Stage.MonsterInfo.end());
    PreloadMonsters(gate, monsters);
    PlacePickThings(gate);
    PlaceDestination(gate);
}

// Takes the first four configured heroes who are not in the team. With heroes 1 to 6 configured
// and 2 and 5 in the team, the result is 1, 3, 4, 6. PlaceCompanions and PrePlot both call this
// and get the same heroes, as long as the team's list does not change between the calls.
std::vector<int> BattleModeRunaway::Companions() const
{
    constexpr size_t Count = 4;
    std::vector<int> companions = GameConfig().BATTLE_RUNAWAY_NPC_ROLES;
    for (const auto& hero : m_BattleRoleGroup.InitRoleList()) std::erase(companions, hero->RoleId);
    // Checked before resize, which would otherwise fill a short list with heroes of id 0.
    if (companions.size() < Count) engine::Fail("BATTLE_RUNAWAY_NPC_ROLES names too few heroes");
    companions.resize(Count);
    return companions;
}

// Places four much stronger heroes who defend the road behind the team.
void BattleModeRunaway::PlaceCompanions(LoadGate& gate)
{
    constexpr int Level = 100, Star = 4, SkillLevel = 1;
    const auto points = RequirePoints("角色点").Children();
    const std::vector<int> companions = Companions();
    for (size_t i = 0; i < companions.size(); ++i) {
        const int hero = companions[i];
        // Each companion needs a point of his own. Further points in the scene stay unused.
        if (i >= points.size())
            engine::Fail("角色点 has {0} points for {1} companions", int(points.size()), int(companions.size()));
        gate.Await(
            Format("companion {0}", hero),
            m_BattleRoleGroup.CreateRole(std::make_shared<VONewRoleInfo>(hero, Level, Star, Level, Star, SkillLevel),
                                         points[i]->Position(), RoleCreateType::Npc, 0));
    }
}

void BattleModeRunaway::PlaceEnemiesOfCompanions()
{
    constexpr int Count = 20, Monster = 10010;
    const auto points = RequirePoints("Wave9-1").Children();
    for (int i = 0; i < Count; ++i) {
        const auto data = engine::MakePooled<EnemyData>(Monster);
        data->BronType = EnemyBronType::CLIMBOUT;
        data->BeCreateType = EnemyBeCreateType::NPC;
        // Each enemy draws its point independently, so several of the twenty can start at the same
        // one.
        data->Position = The<engine::Random>().OneOf(points)->Position();
        m_BattleEnemyManager->CreateSingleEnemy(data);
    }
}

// An entry names a point and the type of thing to put there: "A" and "3" place a thing of type 3
// at the child A of the pick-up node. An entry whose point is not in this scene is skipped, while
// an entry with fewer than two texts throws.
void BattleModeRunaway::PlacePickThings(LoadGate& gate)
{
    for (const Texts& thing : m_Row.PickThingConfig) {
        const SceneObject* point = The<engine::World>().Find("拾取物点/" + thing.at(0));
        if (!point) continue;
        const auto data = std::make_shared<BattleRunawayPickThingData>(ToInt(thing.at(1)));
        data->Position = point->Position();
        gate.Await("a pick-up", The<engine::Entities>().Show<BattleRunawayPickThing>(data));
    }
    const Texts& groups = m_Row.DropBattleItemPointGroup;
    // One group of points is drawn for the whole battle. An empty list, an empty name or a missing
    // node all lead to no fixed item drops.
    const std::string group = groups.empty() ? "" : The<engine::Random>().OneOf(groups);
    const SceneObject* node = group.empty() ? nullptr : The<engine::World>().Find("战斗道具点/" + group);
    if (node) m_BattleItems.CreateFixedPointDrop(*node);
}

void BattleModeRunaway::PlaceDestination(LoadGate& gate)
{
    const SceneObject* end = m_EndPointName.empty() ? nullptr : The<engine::World>().Find(m_EndPointName);
    if (!end) return; // without an end point, the battle cannot be won
    // Stored before the effect and the entity are created, since both use it. UpdateDistance also
    // measures to this point.
    m_DestinationPoint = end->Position();
    The<EffectManager>().AddGameEffect(RunawayEndEffect, GameEffectData::Endless, m_DestinationPoint);
    const auto data = std::make_shared<BattleRunawayDestinationData>();
    data->Position = m_DestinationPoint;
    gate.Await("the destination", The<engine::Entities>().Show<BattleRunawayDestinationEntity>(data));
}

// Activates all enemies, because the entrance cutscene shows them.
void BattleModeRunaway::OnLoaded() { m_BattleEnemyManager->ActivationEnemyAll(); }

// Removes the active enemies again, including those that OnLoaded activated for the cutscene.
void BattleModeRunaway::OnEntered() { m_BattleEnemyManager->ClearAllActiveEnemy(); }

int BattleModeRunaway::GetStartPlotId() const
{
    constexpr int Farewell = 270;
    // The flag is set by OnPlotRead, so the dialogue keeps its id until the player has read it
    // once. After that, 0 stands for no dialogue.
    return The<engine::Settings>().Get(Constant::Setting::IsPlotUsedRunaway, false) ? 0 : Farewell;
}

Plot BattleModeRunaway::PrePlot() const
{
    std::vector<int> speakers = Companions();
    const auto& team = m_BattleRoleGroup.InitRoleList();
    // The leader speaks first and the companions follow. An empty team puts 0 in the first place,
    // so the companions keep the places 1 to 4.
    speakers.insert(speakers.begin(), team.empty() ? 0 : team.front()->RoleId);
    return {GetStartPlotId(), std::move(speakers)};
}

void BattleModeRunaway::OnPlotRead()
{
    The<engine::Settings>().Set(Constant::Setting::IsPlotUsedRunaway, true);
    // Saved at once, so that a battle broken off later does not bring the dialogue back.
    The<engine::Settings>().Save();
}

// ---- During the fight

void BattleModeRunaway::OnTimerIntervalUpdate()
{
    // UpdateDistance uses the leader without a check of its own and relies on this one.
    if (!The<BattleManager>().GetMainRole()) return;
    UpdateDistance();
    // Fires even when a list is empty, which tells the receiver that no such point is left.
    const auto show = [](GuideTypeEnum type, GuidePoints points) {
        Fire(BattleShowGuidePointEventArgs{type, std::move(points)});
    };
    show(GuideTypeEnum::EliteMonster, m_BattleEnemyManager->GetEnemyPoints({EnemyType::ELITE}));
    show(GuideTypeEnum::BossMonster, m_BattleEnemyManager->GetEnemyPoints({EnemyType::BOSS}));
    show(GuideTypeEnum::AirBox, m_AirDrops.GetCurrentAirDropPositionDict());
    show(GuideTypeEnum::RoleCompose, m_RoleCompose.GetAllRoleComposeEntityPos());
}

// Measures the way along the road instead of the straight line. Corners at (0,0,0), (3,0,4) and
// (3,0,10) give 5 + 6 = 11. Fewer than two corners give 0, and fractions are cut off, so 11.9 is
// shown as 11.
void BattleModeRunaway::UpdateDistance()
{
    const Vec3 position = The<BattleManager>().GetMainRole()->Object().Position();
    // The path may lead through closed areas, so a stretch that is still closed does not force a
    // detour into the distance.
    The<engine::Navigation>().FindPath(position, m_DestinationPoint, m_DesNavMeshPath,
                                       engine::ClosedAreas::GoThrough);
    float length = 0;
    for (size_t i = 1; i < m_DesNavMeshPath.size(); ++i)
        length += Distance(m_DesNavMeshPath[i - 1], m_DesNavMeshPath[i]);
    m_UI.UpdateDistance(int(length));
}

void BattleModeRunaway::OnPickThingGet(int typeId)
{
    constexpr int FoundEffect = 10019; // id of the effect on the leader when the team picks something up
    std::vector<Reward> rewards;
    // The second number of an entry is the item, and the third and fourth are the limits of the
    // random amount: 1, 5, 2, 4 gives item 5 with an amount drawn between the limits 2 and 4. The
    // first number is not read here.
    for (const Ints& reward : GetDRRunawayPickItem(typeId).Reward)
        rewards.push_back({ItemReward, reward.at(1), CommonUtility::GetMathRandomLR(reward.at(2), reward.at(3))});
    m_Rewards.AddBattleRewardList(rewards);
    // The reward is already stored at this point; without a leader only the effect is left out.
    if (RoleBase* leader = The<BattleManager>().GetMainRole()) leader->AddGameEffect(FoundEffect, 2);
}

}

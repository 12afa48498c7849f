/*
 * Tracks each enemy of a battle from request to death. A requested enemy is an id in m_Pending,
 * moves to m_CreateEnemyList when its entity is shown, and to m_ActivedEnemyList when it is woken;
 * enemies of triggers skip the waiting list. A death takes it out of the active list, reports the
 * kill to the mode and may refill the wave. Init has to run first, since it opens the scopes in
 * which the event handlers and routines live.
 */
#include "game/battle/population/battle_enemy_manager.h"

#include "engine/app/entity.h"
#include "engine/base/random.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/data/config/game_config.h"
#include "game/data/sceneconfig/scene_config.h"

#include <algorithm>

namespace game {

namespace {
constexpr const char* BORN_POS_ROOT = "BornPosRoot";

// Returns true for scenes in which the player would see from afar how zombies climb out of the ground.
bool IsNeedOutSightCreateEnemyScene(const std::string& scene)
{
    return scene == "Dust_OilField" || scene == "SpiderLand" || scene == "Wharf_02";
}

// Tolerates null, which a tracked entry yields once its body is removed. The limit itself is
// outside: with a sight of 5, a squared distance of 25 no longer counts.
bool IsInSight(const Enemy* enemy, const Vec3& center, float sight)
{
    return enemy && DistanceSquared(enemy->Object().Position(), center) < sight * sight;
}

// Walks the list itself and not a copy, so `call` must not add or remove tracked enemies.
template <class Tracked, class F>
void EachInSight(const std::vector<Tracked>& enemies, const Vec3& center, float sight, F call)
{
    for (const Tracked& tracked : enemies) {
        if (Enemy* enemy = tracked.Entity.Get(); IsInSight(enemy, center, sight)) call(*enemy);
    }
}
}

void BattleEnemyManagerBase::Clear()
{
    StopAcceptingEnemies();
    // The list is emptied before the enemies are hidden, so a RemoveEnemy call during the loop
    // finds no entry and counts no kill.
    for (const TrackedEnemy& tracked : std::exchange(m_ActivedEnemyList, {})) {
        if (tracked.Entity) tracked.Entity->HideSelf(true);
    }
    m_Scope.End();
}

void BattleEnemyManagerBase::Init(EnemyPlan plan)
{
    Clear();
    // m_Spawning is nested in m_Scope and m_Triggers in m_Spawning, so they are opened from the
    // outside in. The kill counters are not reset here, because they run on over the parts of a
    // battle.
    m_Scope.Begin();
    m_Spawning.Begin();
    m_Triggers.Begin();
    m_Plan = std::move(plan);
    m_Waves.Reset();
    m_TriggerTime = 0;
    m_TriggerRuns.clear();
    // Without the root object in the scene, the points stay empty instead of keeping those of the
    // previous part.
    m_SpawnPoints = {};
    if (const engine::SceneObject* root = The<engine::World>().Find(BORN_POS_ROOT)) m_SpawnPoints.Read(*root);
    const Texts& scenes = GameConfig().STANDOUT_SCENES;
    m_IsStandOut = Contains(scenes, The<BattleManager>().SceneName());

    // The event reports shown entities of other kinds too; AddEnemy ignores the null that the cast
    // gives for them.
    m_Spawning.On<engine::EntityShown>(
        [this](const engine::EntityShown& event) { AddEnemy(engine::FastCast<Enemy>(event.Entity.Get())); });
    // Belongs to m_Scope and not to m_Spawning, so that deaths still count after
    // StopAcceptingEnemies.
    m_Scope.On<BattleEnemyDeadResponseEventArgs>([this](const auto& event) { OnEnemyDead(event); });
    m_Spawning.On<BattleEnemyCreateRequestEventArgs>([this](const BattleEnemyCreateRequestEventArgs& event) {
        // The id is pending from the request on, so HasEnemiesLeft stays true during the delay and
        // the battle does not look finished.
        m_Pending.push_back(event.EnemyData->Id);
        // Captures the event by value, because a delayed call runs after the handler has returned.
        // It takes the id out of m_Pending first, since CreateSingleEnemy adds the same id again.
        const auto create = [this, event] {
            std::erase(m_Pending, event.EnemyData->Id);
            if (event.IsAutoCreate) return CreateEnemyByAuto(event.EnemyData);
            event.EnemyData->Position = NearestReachable(event.EnemyData->Position);
            CreateSingleEnemy(event.EnemyData);
        };
        event.Delay > 0 ? (void)m_Spawning.After(event.Delay, create) : create();
    });
    m_Scope.On<BattleEnemyClearByDirectionRequestEventArgs>(
        [this](const auto& event) { ClearEnemies(event.StartPoint, event.ClearDirection, event.ClearType); });
    m_Spawning.On<BattleEnemyTriggerCreateRequestEventArgs>([this](const auto& event) { CreateTriggerEnemy(event); });
    m_Spawning.On<BattleEnemyTargetNumUpdateRequestEventArgs>([this](const auto& event) {
        // Only under the rule All do enemies added during the battle change the number still to
        // kill.
        if (m_Plan.Rule == EnemyPlan::KillRule::All) m_Battle.CountAddedEnemies(event.ChangeNumber);
    });
    // m_SpawnPoints was built anew above, so the groups recorded in the battle's common info have
    // to be enabled here, after the points are read.
    for (const SaveMonsterBornInfo& born : m_Battle.CommonInfo().bornInfoList)
        m_SpawnPoints.EnableGroup(born.bornGroupName);
}

void BattleEnemyManagerBase::StopAcceptingEnemies()
{
    m_Waves.StopCreateEnemyByFightTime();
    // Ending the scope first stops delayed requests and the waking of waiting enemies, so nothing
    // new arrives while the lists below are emptied. Active enemies are not touched.
    m_Spawning.End();
    // Enemies that are still loading have no tracked entity yet, so they are hidden by id.
    for (const int id : std::exchange(m_Pending, {})) The<engine::Entities>().Hide(id);
    for (const TrackedEnemy& tracked : std::exchange(m_CreateEnemyList, {})) {
        if (tracked.Entity) tracked.Entity->HideSelf(true);
    }
}

// Asks the mode's verdict, not the lists here, which do not know of enemies that are yet to be
// requested.
int BattleEnemyManagerBase::TargetEnemyNumber() const { return m_Battle.Verdict().RemainingEnemies(); }

bool BattleEnemyManagerBase::HasEnemiesLeft() const
{
    // Entries that do not count or have lost their body do not keep the battle going. Pending ids
    // are not filtered this way: while one is loading, the answer is true.
    const auto isThere = [](const TrackedEnemy& tracked) { return tracked.IsCounted && tracked.Entity; };
    const auto isRunning = [](const auto& run) { return run && !run->IsOver(); };
    return std::any_of(m_ActivedEnemyList.begin(), m_ActivedEnemyList.end(), isThere) ||
           std::any_of(m_CreateEnemyList.begin(), m_CreateEnemyList.end(), isThere) || !m_Pending.empty() ||
           m_Waves.HasPendingSpawns() || std::any_of(m_TriggerRuns.begin(), m_TriggerRuns.end(), isRunning);
}

bool BattleEnemyManagerBase::StartNextWave()
{
    // Entries without a body would otherwise still count in GetActivatedEnemyNumber and take up
    // room under the limit of active enemies.
    for (auto* list : {&m_CreateEnemyList, &m_ActivedEnemyList})
        std::erase_if(*list, [](const TrackedEnemy& tracked) { return !tracked.Entity; });
    if (!m_Waves.HasMoreWaves()) return false;
    m_Waves.StartCreateEnemyByFightTime();
    return true;
}

// ---- Creating enemies

void BattleEnemyManagerBase::CreateSingleEnemy(std::shared_ptr<EnemyData> enemyData)
{
    if (enemyData->Position.Y > 1 && enemyData->BronType == EnemyBronType::CLIMBOUT)
        enemyData->BronType = EnemyBronType::STANDOUT; // on a roof, enemies cannot climb out of the ground
    // Entered before Show, so HasEnemiesLeft covers the enemy for the whole time it loads.
    m_Pending.push_back(enemyData->Id);
    const Loading showing = The<engine::Entities>().Show(enemyData->ClassName, enemyData);
    m_Spawning.When(showing, [this, enemyData](const Loading& shown) {
        std::erase(m_Pending, enemyData->Id);
        // An enemy that failed to load can never be killed, so the mode has to be told.
        if (shown.IsFailed()) OnMissing(*enemyData, shown.Reason());
    });
}

void BattleEnemyManagerBase::OnMissing(const EnemyData& enemyData, const std::string& reason)
{
    // Enemies whose death would not count are not reported, as the mode does not wait for them.
    if (IsCounted(enemyData)) m_Battle.CountMissingEnemy(Format("monster {0}: {1}", enemyData.TypeId, reason));
}

// Type OTHER never counts. Under the rule WaveEnemies, only enemies created as NATURE count: one
// spawned by a trigger counts under All but not under WaveEnemies.
bool BattleEnemyManagerBase::IsCounted(const EnemyData& enemyData) const
{
    if (enemyData.EnemyType == EnemyType::OTHER) return false;
    return m_Plan.Rule != EnemyPlan::KillRule::WaveEnemies || enemyData.BeCreateType == EnemyBeCreateType::NATURE;
}

std::shared_ptr<EnemyData> BattleEnemyManagerBase::MakeData(int monsterId) const
{
    auto data = engine::MakePooled<EnemyData>(monsterId);
    // Ids 10 and 11 give sounds 1 and 2. Without abs, a negative odd id would give 0, because -3 %
    // 2 is -1.
    if (data->EnemyType == EnemyType::NORMAL) data->SoundType = 1 + std::abs(data->Id) % 2; // two voices alternate
    data->BronType = m_IsStandOut ? EnemyBronType::STANDOUT : EnemyBronType::CLIMBOUT;
    return data;
}

int BattleEnemyManagerBase::CreateEnemyByGroup(const std::string& bornGroupName, int enemyNumber,
                                               const std::function<std::shared_ptr<EnemyData>()>& make)
{
    const std::vector<Vec3>* points = m_SpawnPoints.Group(bornGroupName);
    // An unknown group spawns nothing, and the 0 tells the caller so.
    if (!points) return 0;
    for (const Vec3& point : SpawnPoints::RandomPoints(*points, enemyNumber)) {
        // Each enemy needs data of its own, since the position is written into it and the entity
        // is shown with it.
        const auto data = make();
        data->Position = point;
        CreateSingleEnemy(data);
    }
    // This is the number requested. An enemy that fails to load later is reported through
    // OnMissing and does not change it.
    return enemyNumber;
}

void BattleEnemyManagerBase::CreateEnemyByAuto(std::shared_ptr<EnemyData> enemyData, const std::vector<Vec3>& points)
{
    // Overwrites any position that the data already had.
    enemyData->Position = points.empty() ? GetAutoCreatePoint(*enemyData) : The<engine::Random>().OneOf(points);
    CreateSingleEnemy(std::move(enemyData));
}

// Returns `position`, or the nearest position that heroes can reach. An enemy spawned by another one beside a wall
// could otherwise appear inside or behind the wall, and the battle would never end.
Vec3 BattleEnemyManagerBase::NearestReachable(Vec3 position) const
{
    constexpr float Far = 8; // metres around `position` in which to search for walkable ground
    const BattleManager& battle = The<BattleManager>();
    // In MINIGUN battles, the heroes do not walk to the enemies.
    if (!battle.GetMainRole() || battle.IsInBattle(BattleModeEnum::MINIGUN)) return position;
    auto& navigation = The<engine::Navigation>();
    std::vector<Vec3> path;
    // If there is no walkable ground within range, the path search below uses the original
    // position.
    const Vec3 ground = navigation.Nearest(position, Far).value_or(position);
    // The path starts at the team and passes through closed areas, so an enemy behind one still
    // counts as reachable and stays there.
    switch (navigation.FindPath(battle.TeamPosition(), ground, path, engine::ClosedAreas::GoThrough)) {
    case engine::PathKind::Complete:
        // Height is ignored and small shifts are tolerated: ground 0.3 m to the side keeps
        // `position`, ground 2 m to the side replaces it.
        return Distance(position.Horizontal(), ground.Horizontal()) > 0.5f ? ground : position;
    // The path ends before the goal, so its last point is as far as the heroes get.
    case engine::PathKind::Partial: return path.back();
    default: return position;
    }
}

Vec3 BattleEnemyManagerBase::GetAutoCreatePoint(const EnemyData& enemyData)
{
    const GameConfigInfo& config = GameConfig();
    const Vec3 from = The<BattleManager>().TeamPosition();
    // Tested before the enemy type, so in these scenes special and elite enemies use the same ring
    // as the others.
    if (IsNeedOutSightCreateEnemyScene(The<BattleManager>().SceneName())) {
        const Ints& ring = config.BATTLE_AUTO_CREATE_OUT_SIGHT_DISTANCE_LIST;
        return m_SpawnPoints.RandomInRing(from, float(ring.at(0)), float(ring.at(1)), 100);
    }
    if (enemyData.EnemyType == EnemyType::SPECIAL || enemyData.EnemyType == EnemyType::ELITE)
        return m_SpawnPoints.RandomInRing(from, float(config.BATTLE_AUTO_CREATE_DISTANCE_SHORT_ELITE),
                                          float(config.BATTLE_AUTO_CREATE_DISTANCE_LONG_ELITE),
                                          float(config.BATTLE_AUTO_CREATE_PERCENT_BETWEEN_DISTANCE_ELITE));
    return m_SpawnPoints.RandomInRing(from, float(config.BATTLE_AUTO_CREATE_DISTANCE_SHORT),
                                      float(config.BATTLE_AUTO_CREATE_DISTANCE_LONG),
                                      float(config.BATTLE_AUTO_CREATE_PERCENT_BETWEEN_DISTANCE));
}

// ---- Accepting, activating and removing enemies

bool BattleEnemyManagerBase::AddEnemy(Enemy* enemy)
{
    if (!enemy) return false;
    const int id = enemy->Id();
    // A second call for the same id succeeds without a second entry, which would make the enemy
    // count twice.
    const auto isThere = [id](const TrackedEnemy& tracked) { return tracked.Id == id; };
    if (std::any_of(m_CreateEnemyList.begin(), m_CreateEnemyList.end(), isThere) ||
        std::any_of(m_ActivedEnemyList.begin(), m_ActivedEnemyList.end(), isThere))
        return true;
    const EnemyData& data = enemy->GetEnemyData();
    // Enemies of triggers become active at once, without passing through ActivationEnemy and its
    // limit.
    const bool isAwake = data.BeCreateType == EnemyBeCreateType::TRIGGER;
    if (isAwake) enemy->EnemyToBeBorn();
    (isAwake ? m_ActivedEnemyList : m_CreateEnemyList).push_back({id, data.EnemyType, IsCounted(data), enemy});
    // Called after the enemy is listed, so an override can already find it through the queries.
    OnEnemyAdded(*enemy);
    return true;
}

void BattleEnemyManagerBase::ActivationEnemy(int number)
{
    if (m_CreateEnemyList.empty() || IsEnemyNumMax()) return;
    m_Activation.Begin();
    m_Activation.Run([this, number]() -> Routine {
        // The number is fixed at the start, but the list can shrink between steps, hence the check
        // inside the loop. An entry whose body is gone uses up one step and wakes nobody.
        for (int remaining = std::min(number, int(m_CreateEnemyList.size())); remaining > 0; --remaining) {
            if (m_CreateEnemyList.empty()) co_return;
            // Copied, because the erase below would leave a reference to the front pointing at the
            // wrong entry.
            const TrackedEnemy next = m_CreateEnemyList.front();
            m_CreateEnemyList.erase(m_CreateEnemyList.begin());
            if (next.Entity) {
                // Listed first, so the enemy already counts as active while EnemyToBeBorn runs.
                m_ActivedEnemyList.push_back(next);
                next.Entity->EnemyToBeBorn();
            }
            co_await NextStep{};
        }
    });
}

bool BattleEnemyManagerBase::RemoveEnemy(int entityId)
{
    const auto found = std::find_if(m_ActivedEnemyList.begin(), m_ActivedEnemyList.end(),
                                    [entityId](const TrackedEnemy& tracked) { return tracked.Id == entityId; });
    if (found == m_ActivedEnemyList.end()) return false;
    // Copied before the erase, which invalidates `found`. The entry is gone before the mode counts
    // the kill, so HasEnemiesLeft no longer includes this enemy at that moment.
    const TrackedEnemy removed = *found;
    m_ActivedEnemyList.erase(found);
    // The enemy has been removed here as well; false only means that it neither counts as a kill
    // nor refills the wave.
    if (removed.Type == EnemyType::OTHER) return false;
    if (removed.IsCounted) m_Battle.CountKill();
    // Uses the number after the removal: with a limit of 5, the death that leaves 4 active enemies
    // calls Refill, the one that leaves 5 does not.
    if (GetActivatedEnemyNumber() < GameConfig().BATTLE_ENEMY_MIN_LIMIT) m_Waves.Refill();
    return true;
}

void BattleEnemyManagerBase::OnEnemyDead(const BattleEnemyDeadResponseEventArgs& dead)
{
    if (m_Battle.IsBattleFinish()) return void(RemoveEnemy(dead.EntityId)); // pays nothing and is not counted
    // NPC enemies stay out of the statistics but are still removed and pass through DropReward.
    // The counters rise before RemoveEnemy, so whatever the mode does on the kill already sees
    // them.
    if (dead.BeCreateType != EnemyBeCreateType::NPC) {
        ++m_KillEnemyNums[dead.EnemyType];
        ++m_KillNumber;
    }
    RemoveEnemy(dead.EntityId);
    m_Battle.DropReward(dead);
}

void BattleEnemyManagerBase::ClearAllActiveEnemy()
{
    for (const TrackedEnemy& tracked : m_ActivedEnemyList) {
        if (tracked.Entity) tracked.Entity->EnemyDie();
    }
}

void BattleEnemyManagerBase::ClearEnemies(Vec3 startPoint, int direction, int type)
{
    using Request = BattleEnemyClearByDirectionRequestEventArgs;
    // Compares one horizontal axis and includes the start point itself. An unknown direction
    // selects no enemy.
    const auto isOnSide = [&](Vec3 p) {
        switch (direction) {
        case Request::Ahead: return p.Z >= startPoint.Z;
        case Request::Behind: return p.Z <= startPoint.Z;
        case Request::Left: return p.X <= startPoint.X;
        case Request::Right: return p.X >= startPoint.X;
        default: return false;
        }
    };
    // Loops over a copy, because RemoveEnemy erases from the list.
    for (const TrackedEnemy& tracked : std::vector(m_ActivedEnemyList)) {
        if (!tracked.Entity || !isOnSide(tracked.Entity->Object().Position())) continue;
        if (type == Request::Vanish)
            tracked.Entity->HideSelf(true);
        else
            tracked.Entity->EnemyDie();
        // Also called for enemies that vanish, so the mode counts them and does not wait for them.
        // If a death has already removed the enemy, this call finds no entry and counts nothing.
        RemoveEnemy(tracked.Id);
    }
}

void BattleEnemyManagerBase::NotifyKillEnemyCount()
{
    // The exchange empties the tally before the event goes out, so each kill is reported once.
    // m_KillNumber keeps its total.
    if (!m_KillEnemyNums.IsEmpty()) Fire(StatisticsEnemyEvent{std::exchange(m_KillEnemyNums, {})});
}

// ---- Queries

Enemies BattleEnemyManagerBase::GetEnemyBySight(const Vec3& center, float sight) const
{
    Enemies found;
    EachInSight(m_ActivedEnemyList, center, sight, [&](Enemy& enemy) { found.push_back(&enemy); });
    return found;
}

Enemies BattleEnemyManagerBase::GetValidEnemyBySight(const Vec3& center, float sight) const
{
    Enemies found;
    // No search can find more than this, so the vector does not grow inside the loop.
    found.reserve(m_ActivedEnemyList.size());
    EachInSight(m_ActivedEnemyList, center, sight, [&](Enemy& enemy) {
        if (enemy.IsValidTarget()) found.push_back(&enemy);
    });
    return found;
}

GuidePoints BattleEnemyManagerBase::GetEnemyPoints(std::initializer_list<EnemyType> enemyTypes) const
{
    // An empty list is a mistake of the caller, not a request for all types.
    if (enemyTypes.size() == 0) engine::Fail("获取怪物的位置中所需怪物类型不正确！");
    constexpr size_t MaxPoints = 3;
    GuidePoints points;
    for (const TrackedEnemy& tracked : m_ActivedEnemyList) {
        if (tracked.Entity && Contains(enemyTypes, tracked.Type))
            points.push_back({tracked.Id, tracked.Entity->Object().Position()});
    }
    // With five matches the three nearest are sorted to the front and the rest is cut off; with
    // two matches both are kept.
    const size_t count = std::min(points.size(), MaxPoints);
    const Vec3 leader = The<BattleManager>().TeamPosition();
    std::partial_sort(points.begin(), points.begin() + ptrdiff_t(count), points.end(),
                      [leader](const auto& a, const auto& b) {
                          return Distance(a.Position, leader) < Distance(b.Position, leader);
                      });
    points.resize(count);
    return points;
}

int BattleEnemyManagerBase::GetValidEnemyBySightCount(const Vec3& center, float sight) const
{
    int count = 0;
    // Adds 1 for true and 0 for false, so no list has to be built just to count.
    EachInSight(m_ActivedEnemyList, center, sight, [&](const Enemy& enemy) { count += enemy.IsValidTarget(); });
    return count;
}

bool BattleEnemyManagerBase::IsFindActiveEnemyBySight(const Vec3& center, float sight) const
{
    // Stops at the first hit. It tests IsActive and IsDead instead of IsValidTarget, so the answer
    // can differ from that of GetValidEnemyBySightCount.
    return std::any_of(m_ActivedEnemyList.begin(), m_ActivedEnemyList.end(), [&](const TrackedEnemy& tracked) {
        const Enemy* enemy = tracked.Entity.Get();
        return IsInSight(enemy, center, sight) && enemy->IsActive() && !enemy->IsDead();
    });
}

Enemies BattleEnemyManagerBase::GetAllEnemy() const
{
    Enemies found;
    // Enemies that are still loading are not included. The result holds plain pointers, so use it
    // at once and do not keep it beyond the life of the entities.
    for (const auto* list : {&m_CreateEnemyList, &m_ActivedEnemyList}) {
        for (const TrackedEnemy& tracked : *list) {
            if (tracked.Entity) found.push_back(tracked.Entity.Get());
        }
    }
    return found;
}

}

/*
 * Chooses landing positions for things that drop into the battle and times the drops. Read fills
 * the list of points from the scene, Reserve marks one as taken by an owner, and Release frees it
 * under the same id. RunDropSchedule knows nothing of points; it only waits and calls back.
 */
#include "game/battle/population/drop_points.h"

#include "engine/app/entity.h"
#include "engine/base/random.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"

namespace game {

bool CanHeroesReach(Vec3 position)
{
    constexpr float Near = 1.5f; // metres; from this distance a hero touches a crate or a recruit
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader) return true;
    std::vector<Vec3> path;
    The<engine::Navigation>().FindPath(leader->Object().Position(), position, path);
    // A path may end short of its goal, so its last point is compared: 1 m away counts as reached,
    // 2 m does not. Height is ignored.
    return !path.empty() && Distance(path.back().Horizontal(), position.Horizontal()) < Near;
}

// True: a crate or a recruit is there or about to land. Both use the same positions, but each has its own DropPoints.
static bool IsOccupied(Vec3 position)
{
    constexpr float Near = 1.5f; // metres
    const auto drops = The<engine::Entities>().InGroup("Drop");
    // Only the horizontal distance counts, so a drop still in the air blocks the point below it.
    return std::any_of(drops.begin(), drops.end(), [position](const engine::Entity* drop) {
        return Distance(drop->Object().Position().Horizontal(), position.Horizontal()) < Near;
    });
}

void DropPoints::Read(const std::vector<std::string>& groups)
{
    m_Points.clear();
    const engine::SceneObject* root = The<engine::World>().Find("BornPosRoot");
    if (!root) return Log(engine::Level::Error, "当前场景中找不到{0}的对象!", "BornPosRoot");
    for (const std::string& name : groups) {
        const engine::SceneObject* group = root->Find(name);
        if (!group) {
            Log(engine::Level::Error, "当前场景{0}中找不到空头点:{1}!", "BornPosRoot", name);
            continue;
        }
        for (const engine::SceneObject* point : group->Children()) Add(point->Position());
    }
}

Vec3 DropPoints::Reserve(int ownerId, Vec3 leader, const Ints& ring)
{
    engine::PooledVector<Point*> within;
    Point* nearest = nullptr;
    for (Point& point : m_Points) {
        // Owner id 0 means free, so owners need another id. A ring without exactly two values
        // rules out every point, which leaves the leader's position.
        if (point.ReservedBy != 0 || ring.size() != 2) continue;
        if (IsOccupied(point.Position) || !CanHeroesReach(point.Position)) continue;
        const float away = Distance(point.Position, leader);
        if (away > float(ring[0]) && away <= float(ring[1])) within.push_back(&point);
        if (!nearest || away < Distance(nearest->Position, leader)) nearest = &point;
    }
    // With ring [5, 10] and free points at 3, 7 and 12 m, the one at 7 is taken; without it, the
    // one at 3.
    Point* taken = within.empty() ? nearest : The<engine::Random>().OneOf(within);
    if (taken) taken->ReservedBy = ownerId;
    return (taken ? taken->Position : leader).Horizontal();
}

void DropPoints::Release(int ownerId)
{
    for (Point& point : m_Points) {
        if (point.ReservedBy == ownerId) point.ReservedBy = 0;
    }
}

// The schedule holds references to its lists, so these must outlive the routine. Waits add up:
// intervals of 5 and 10 seconds drop at 5 and 15.
Routine RunDropSchedule(DropSchedule schedule, std::function<void(const IntLists& library)> drop)
{
    if (schedule.DropDistance.size() != 2)
        Log(engine::Level::Error, "{0} -> {1} 空投距离列表长度必须为2！", schedule.TableName, schedule.Id);
    if (schedule.Libraries.size() != schedule.IntervalTime.size()) {
        Log(engine::Level::Error, "{0}.xlsx中 id={1}的{2}和间隔时间长度不相等！", schedule.TableName, schedule.Id,
            schedule.LibraryName);
        co_return;
    }
    for (size_t i = 0; i < schedule.Libraries.size(); ++i) {
        co_await Seconds(schedule.IntervalTime[i]);
        drop(schedule.Libraries[i]);
    }
}

}

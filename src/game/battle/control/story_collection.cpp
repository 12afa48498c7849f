/*
 * Reports each gear that a hero has taken, and supplies positions for gears in a given or a random
 * order; the points must first be loaded from the scene by name.
 */
#include "game/battle/control/story_collection.h"

#include "engine/base/random.h"
#include "engine/world/world.h"

namespace game {

void BattleStorySearchCollectionEntity::OnActivated()
{
    Fire(BattleStorySearchCollectionGotRequestEventArgs{Object().Position()});
    HideSelf();
}

void CollectionPoints::InitAllCollectionBornPos(const Texts& names)
{
    for (const std::string& name : names) {
        const engine::SceneObject* point = The<engine::World>().Find(name);
        if (!point) engine::Fail("当前场景中找不到收集物刷新点{0}!", name);
        m_AllCollectionBornPosList.push_back(point->Position());
    }
}

Vec3 CollectionPoints::GetSortNextCollectionBornPos(const Ints& collectSort)
{
    const auto& positions = m_AllCollectionBornPosList;
    const size_t index = size_t(collectSort.at(m_NowCollectPointIndex));
    if (index >= positions.size()) engine::Fail("收集物顺序中索引不能超过场景配置的长度-1！");
    // The counter wraps at the number of points: with 3 points and collectSort {2, 0, 1}, the
    // calls return points 2, 0, 1 and then 2 again.
    m_NowCollectPointIndex = (m_NowCollectPointIndex + 1) % positions.size();
    return positions[index];
}

Vec3 CollectionPoints::GetRandomCollectionBornPos(Vec3 leader, Vec3 excluded) const
{
    constexpr float Near = 20, Far = 40;
    std::vector<Vec3> all, inRange;
    for (const Vec3& position : m_AllCollectionBornPosList) {
        if (position == excluded) continue;
        all.push_back(position);
        const float away = Distance(position, leader);
        // Both limits are exclusive: of points 10, 25 and 50 metres away only the one at 25
        // counts. If none does, the draw below uses `all`.
        if (away > Near && away < Far) inRange.push_back(position);
    }
    if (all.empty()) engine::Fail("配置收集物的点的数量不够!请检查配置！");
    return The<engine::Random>().OneOf(inRange.empty() ? all : inRange);
}

}

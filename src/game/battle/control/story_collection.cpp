#include "game/battle/control/story_collection.h"

#include "engine/base/random.h"
#include "engine/world/world.h"

namespace game {

void BattleStorySearchCollectionEntity::Activated()
{
    Fire(BattleStorySearchCollectionGotRequestEventArgs{Object().Position()});
    HideSelf();
}

void CollectionPlaces::InitAllCollectionBornPos(const Texts& names)
{
    for (const std::string& name : names) {
        const engine::SceneObject* point = The<engine::World>().Find(name);
        if (!point) engine::Fail("当前场景中找不到收集物刷新点{0}!", name);
        m_AllCollectionBornPosList.push_back(point->Position());
    }
}

Vec3 CollectionPlaces::GetSortNextCollectionBornPos(const Ints& collectSort)
{
    const auto& places = m_AllCollectionBornPosList;
    const size_t place = size_t(collectSort.at(m_NowCollectPointIndex));
    if (place >= places.size()) engine::Fail("收集物顺序中索引不能超过场景配置的长度-1！");
    m_NowCollectPointIndex = (m_NowCollectPointIndex + 1) % places.size();
    return places[place];
}

Vec3 CollectionPlaces::GetRandomCollectionBornPos(Vec3 leader, Vec3 excluded) const
{
    constexpr float Near = 20, Far = 40;
    std::vector<Vec3> all, inRange;
    for (const Vec3& place : m_AllCollectionBornPosList) {
        if (place == excluded) continue;
        all.push_back(place);
        const float away = Distance(place, leader);
        if (away > Near && away < Far) inRange.push_back(place);
    }
    if (all.empty()) engine::Fail("配置收集物的点的数量不够!请检查配置！");
    return The<engine::Random>().OneOf(inRange.empty() ? all : inRange);
}

}

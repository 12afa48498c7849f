#pragma once
#include "game/battle/control/timed_visit.h"
#include "game/data/cell_types.h"

namespace game {

struct BattleStorySearchCollectionGotRequestEventArgs { // a hero has taken a gear
    Vec3 Position;
};

struct BattleStorySearchCollectionEntityData : SceneEntityData {
    BattleStorySearchCollectionEntityData()
    {
        AssetName = engine::Name("StoryMode/SearchCollection");
        Name = Format("SearchCollection_{0}", Id);
    }
};

// A gear that the car lacks. A hero takes it by standing beside it long enough.
class BattleStorySearchCollectionEntity : public TimedVisitTrigger {
public:
    BattleStorySearchCollectionEntity() : TimedVisitTrigger(1) {}

private:
    static constexpr float ACTIVATE_DURATION = 3;
    float Duration() const override { return ACTIVATE_DURATION; }
    void OnActivated() override;
};

// The positions where gears can appear, named by the scene configuration.
class CollectionPoints {
public:
    void InitAllCollectionBornPos(const Texts& names); // throws if the scene lacks one of these points
    bool IsEmpty() const { return m_AllCollectionBornPosList.empty(); }

    void BeginRound() { m_NowCollectPointIndex = 0; }
    Vec3 GetSortNextCollectionBornPos(const Ints& collectSort); // next position, in the order given by `collectSort`
    // Returns a random position, 20 to 40 metres from the leader if possible, and never `excluded`.
    Vec3 GetRandomCollectionBornPos(Vec3 leader, Vec3 excluded) const;

private:
    std::vector<Vec3> m_AllCollectionBornPosList;
    size_t m_NowCollectPointIndex = 0;
};

}

#pragma once
#include "game/battle/control/timed_visit.h"
#include "game/data/cell_types.h"

namespace game {

struct BattleStorySearchCollectionGotRequestEventArgs { // a hero has it
    Vec3 Position;
};

struct BattleStorySearchCollectionEntityData : SceneEntityData {
    BattleStorySearchCollectionEntityData()
    {
        AssetName = engine::Name("StoryMode/SearchCollection");
        Name = Format("SearchCollection_{0}", Id);
    }
};

// A gear that the car lacks. It sits fast: who stands at it long enough gets it loose.
class BattleStorySearchCollectionEntity : public TimedVisit {
public:
    BattleStorySearchCollectionEntity() : TimedVisit(1) {}

private:
    static constexpr float ACTIVATE_DURATION = 3;
    float Duration() const override { return ACTIVATE_DURATION; }
    void Activated() override;
};

// Where gears may lie, as the scene configuration names the places.
class CollectionPlaces {
public:
    void InitAllCollectionBornPos(const Texts& names); // in the loaded scene
    bool IsEmpty() const { return m_AllCollectionBornPosList.empty(); }

    void BeginRound() { m_NowCollectPointIndex = 0; }
    Vec3 GetSortNextCollectionBornPos(const Ints& collectSort); // in this order, round and round
    // Any one within a short walk, never where the last one lay.
    Vec3 GetRandomCollectionBornPos(Vec3 leader, Vec3 excluded) const;

private:
    std::vector<Vec3> m_AllCollectionBornPosList;
    size_t m_NowCollectPointIndex = 0;
};

}

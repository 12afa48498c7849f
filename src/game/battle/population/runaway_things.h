#pragma once
#include "engine/base/fields.h"
#include "game/battle/population/pickup.h"

// Objects on the road out of the town, and the end of that road.
namespace game {

struct BattleRunawayReachDestinationResponseEvent {};
struct BattleRunawayPickThingGetResponseEvent {
    int TypeId = 0; // id of a row in the table RunawayPickItem
};

struct BattleRunawayDestinationData : SceneEntityData {
    BattleRunawayDestinationData() { AssetName = engine::Name("RunawayMode/DestinationTrigger"); }
};

// The end of the road: the battle is won when a hero of the team touches it.
class BattleRunawayDestinationEntity : public Pickup {
public:
    BattleRunawayDestinationEntity() : Pickup(3) {} // reach of 3 metres: as wide as the road

private:
    bool PickUp(RoleBase& hero) override;
};

struct BattleRunawayPickThingData : SceneEntityData {
    explicit BattleRunawayPickThingData(int typeId) : SceneEntityData(typeId) { AssetName = AssetOf(typeId); }
    static engine::Name AssetOf(int typeId)
    {
        return engine::Name(engine::Format("RunawayMode/PickThing/PickThing_{0}", typeId));
    }
};

class BattleRunawayPickThing : public Pickup {
public:
    BattleRunawayPickThing() : Pickup(1) {}

private:
    bool PickUp(RoleBase& hero) override;
};

// Shows a tip whenever its object becomes active.
class TipWhenShown : public engine::Component {
public:
    void Fields(engine::Archive& a) override { a("text", m_Text); }
    void OnEnable() override;

private:
    std::string m_Text;
};

}

#pragma once
#include "engine/base/fields.h"
#include "game/battle/population/pickup.h"

// What lies on the road out of town, and where it ends.
namespace game {

struct BattleRunawayReachDestinationResponseEvent {};
struct BattleRunawayPickThingGetResponseEvent {
    int TypeId = 0; // row of RunawayPickItem
};

struct BattleRunawayDestinationData : SceneEntityData {
    BattleRunawayDestinationData() { AssetName = engine::Name("RunawayMode/DestinationTrigger"); }
};

// Whoever belongs to the team ends the flight here.
class BattleRunawayDestinationEntity : public Pickup {
public:
    BattleRunawayDestinationEntity() : Pickup(3) {} // as wide as the road

private:
    bool Take(RoleBase& who) override;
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
    bool Take(RoleBase& who) override;
};

// Explains what it stands on, whenever that is switched on.
class TipWhenShown : public engine::Component {
public:
    void Fields(engine::Archive& a) override { a("text", m_Text); }
    void OnEnable() override;

private:
    std::string m_Text;
};

}

#pragma once
#include "engine/base/assets.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/drop_places.h"

namespace engine {
struct Template;
}

namespace game {

enum class AirDropItemTypeEnum;

// A drop has one number from its parachute to what was in the crate.
struct BattleAirDropCreateResponseEventArgs { // the crate stands there
    int Uid = 0;
    Vec3 Position;
};
struct BattleAirDropRemoveResponseEventArgs { // what was in it is taken, or there was nothing
    int Uid = 0;
};
struct BattleAirDropGetResponseEvent { // a hero has got it
    AirDropItemTypeEnum ItemType = {};
    int RoleId = 0, RoleComposeLev = 0;
};

// Crates that come down by parachute near the leader, and what the things in them do.
class BattleAirDropManager {
public:
    void Init(Scope& battle, const std::vector<std::string>& dropPoints); // groups of the scene
    void Preload(LoadGate& gate, int airDropStrategyId);                  // all that it may drop
    void StartCreateAirDrop(int airDropStrategyId);
    GuidePoints GetCurrentAirDropPositionDict() const;  // useful crates, until what was in them is taken
    GuidePoints GetCurrentAirDropPosAndTypeDic() const; // what lies there for a hero, by its looks
    void ClearAllShowEntity(); // what nobody has found; who opened a crate in time gets what was in it

    void AirDropGetGrowth(int roleId, int composeLev);
    void AirDropGetRevive(Vec3 revivePos);
    void AirDropGetCommon(AirDropItemTypeEnum airDropItemType, int roleId);

    void Lies(int uid, AirDropItemTypeEnum airDropItemType); // the crate is open, and a hero may take this

private:
    void CreateAirDrop(const IntLists& airDropLib, const Ints& dropDistance, int boxType);

    Scope* m_Battle = nullptr; // outlives this
    GuidePoints m_AirDropInfos;
    DropPlaces m_Places;
    std::vector<engine::Asset<engine::Template>> m_Looks; // kept in memory
};

}

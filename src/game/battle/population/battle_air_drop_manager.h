#pragma once
#include "engine/base/assets.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/drop_points.h"

namespace engine {
struct Template;
}

namespace game {

enum class AirDropItemTypeEnum;

// Uid: id of the air drop. Its parachute, crate and content have the same Uid.
struct BattleAirDropCreateResponseEventArgs { // the crate has landed
    int Uid = 0;
    Vec3 Position;
};
struct BattleAirDropRemoveResponseEventArgs { // the content was used, or the crate was empty
    int Uid = 0;
};
struct BattleAirDropGetResponseEvent { // a hero received the content of a crate
    AirDropItemTypeEnum ItemType = {};
    int RoleId = 0, RoleComposeLev = 0;
};

// Drops crates by parachute near the leader and applies the effects of their contents.
class BattleAirDropManager {
public:
    void Init(Scope& battle, const std::vector<std::string>& dropPoints); // dropPoints: names of groups in the scene
    void Preload(LoadGate& gate, int airDropStrategyId);                  // loads all models that the strategy uses
    void StartCreateAirDrop(int airDropStrategyId);
    GuidePoints GetCurrentAirDropPositionDict() const;  // crates that can help a hero, until their content is used
    GuidePoints GetCurrentAirDropPosAndTypeDic() const; // crate contents that a hero can pick up, with their type
    void ClearAllShowEntity(); // removes closed crates and contents on the ground; contents that fly to a hero stay
    void ClearUnreachable();   // like ClearAllShowEntity, but only where no path leads; call after blocking a path

    void AirDropGetGrowth(int roleId, int composeLev);
    void AirDropGetRevive(Vec3 revivePos);
    void AirDropGetCommon(AirDropItemTypeEnum airDropItemType, int roleId);

    void ShowContent(int uid, AirDropItemTypeEnum airDropItemType); // a hero can pick up the content now

private:
    void CreateAirDrop(const IntLists& airDropLib, const Ints& dropDistance, int boxType);
    static void Clear(const std::function<bool(Vec3 position)>& isLost);

    Scope* m_Battle = nullptr; // outlives this object
    GuidePoints m_AirDropInfos;
    DropPoints m_DropPoints;
    std::vector<engine::Asset<engine::Template>> m_Models; // keeps the models loaded
};

}

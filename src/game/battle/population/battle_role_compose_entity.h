#pragma once
#include "game/battle/population/parachute.h"
#include "game/battle/population/pickup.h"
#include "game/core/engine_names.h"
#include "game/save/views/role_view.h"

namespace game {

void FaceCamera(engine::SceneObject& object); // turns the object around the vertical axis only
// Loads a model and creates a copy of it below `parent`. Then calls `onLoaded` with the copy.
void LoadModelCopy(Scope& scope, const std::string& name, engine::SceneObject& parent,
                   std::function<void(engine::SceneObject&)> onLoaded);

struct BattleRoleComposeParachuteEntityData : SceneEntityData {
    static constexpr const char* Asset = "RoleCompose/Parachute";
    BattleRoleComposeParachuteEntityData(int roleId, int composeLevel);

    const int ComposeLevel;
    Vec3 TargetPosition; // where the recruit lands
};

// Brings a recruit down by parachute, then requests the recruit's entity on the ground.
class BattleRoleComposeParachuteEntity : public Parachute {
protected:
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;

private:
    void Land();

    BattleRoleComposeParachuteEntityData* m_Data = nullptr;
    Ref<engine::SceneObject> m_RoleModel; // null while the model loads
    int m_StrengthFootMarkEffectId = 0;
};

struct BattleRoleComposeEntityData : SceneEntityData {
    static std::string AssetOf(int roleId) { return Format("RoleCompose/Role{0}", roleId); }
    BattleRoleComposeEntityData(int roleId, int composeLevel, VONewWeaponInfo weaponInfo);

    const int ComposeLevel;
    const VONewWeaponInfo WeaponInfo;
    float TipShowDuration = 0; // delay in seconds before a tip explains recruits; 0: no tip
};

// A recruit who has landed and waits until a hero touches him.
class BattleRoleComposeEntity : public Pickup {
public:
    BattleRoleComposeEntity() : Pickup(1.8f) {}

protected:
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    bool PickUp(RoleBase& hero) override;

private:
    void ShowWeapon(const std::string& hand);

    BattleRoleComposeEntityData* m_Data = nullptr;
    std::vector<Ref<engine::SceneObject>> m_Extras; // weapons that the recruit carries
};

}

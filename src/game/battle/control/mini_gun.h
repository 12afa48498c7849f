#pragma once
#include "engine/app/state.h"
#include "game/battle/actors/targetable_object.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

#include <optional>

namespace engine {
class Collider;
class Renderer;
}

namespace game {

struct DRMiniGun;

class MiniGunData : public TargetableObjectData {
public:
    explicit MiniGunData(const DRMiniGun& row);

    const float FireInterval;        // seconds from burst to burst
    std::string GunTurnBodyPartPath; // path of the gun's child that turns left and right
    std::string GunFirePartPath;     // path of the gun's child with the spinning barrels
};

// Shows the gun intact, damaged or destroyed.
class MiniGunBodyCtrl : public engine::Component {
public:
    void Init() { ChangeStage(baseParts); }
    void DamagedStage() { ChangeStage(damagedParts); }
    void DestroyStage() { ChangeStage(destroyParts); }
    void Fields(engine::Archive& a) override;

private:
    void ChangeStage(const std::vector<std::string>& parts); // parts: names of the children to show

    std::vector<std::string> allMeshParts, baseParts, damagedParts, destroyParts;
};

// The player's own gun. The stick turns it; while the player touches the stick, the barrels spin and fire.
class MiniGun : public TargetableObject {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Turret;

    MiniGunData& Data() const { return *m_Data; }
    bool IsCanInput = false;            // false: touches are ignored
    void EnableInput();                 // fires at once if the stick is already held
    bool IsTouchDown = false;           // the player touches the stick
    float CurRotateMuzzlePartSpeed = 0; // speed of the barrels in degrees per step

    void ShowBullet(const Hit& damage); // fires one burst
    Hit GetDamage();
    void RotateMuzzlePart();

    Vec3 HideGunner();           // returns where the gunner stood
    void ShowGunner(int roleId); // shows this hero behind the gun, turning with it, until the gun is destroyed

    void ApplyDamage(const Hit& hit) override;

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void OnInputTouchStart();
    void OnInputTouchEnd();
    void UpdateRotateGun(float elapsed);
    void PlaceGunner();
    void UpdateTouchDown(float elapsed);
    void ShowShotEffect();
    void DoHit(const Hit& hit);
    Routine HitChangeMeshColor();
    void OnDead();

    MiniGunData* m_Data = nullptr;
    engine::Collider* m_Collider = nullptr;
    MiniGunBodyCtrl* m_MiniGunBodyCtrl = nullptr;
    std::vector<engine::Renderer*> m_MeshRenderers;
    engine::SceneObject *turnPart = nullptr, *muzzlePart = nullptr, *FirePointTrans = nullptr;
    Ref<engine::SceneObject> m_Gunner; // model of the hero behind the gun
    Ref<engine::RoutineRun> m_Flash;
    std::optional<engine::StateMachine<MiniGun>> m_Fsm;
    float m_TouchDownTimer = 0;
    bool m_IsPlayingGunStartSound = false;
};

}

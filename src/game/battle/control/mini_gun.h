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
    std::string GunTurnBodyPartPath; // what swings
    std::string GunFirePartPath;     // what spins
};

// Its three looks.
class MiniGunBodyCtrl : public engine::Component {
public:
    void Init() { ChangeStage(baseParts); }
    void DamagedStage() { ChangeStage(damagedParts); }
    void DestroyStage() { ChangeStage(destroyParts); }
    void Fields(engine::Archive& a) override;

private:
    void ChangeStage(const std::vector<std::string>& parts); // names of children

    std::vector<std::string> allMeshParts, baseParts, damagedParts, destroyParts;
};

// The player's own gun. The stick swings it; a finger on the stick spins the barrels, and they fire.
class MiniGun : public TargetableObject {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Turret;

    MiniGunData& Data() const { return *m_Data; }
    bool IsCanInput = false;            // touches count
    void EnableInput();                 // from now on; who holds the stick already fires
    bool IsTouchDown = false;           // a finger is there
    float CurRotateMuzzlePartSpeed = 0; // degrees a step

    void ShowBullet(const Hit& damage); // one burst
    Hit GetDamage();
    void RotateMuzzlePart();

    void ShowGunner(int roleId); // stands behind the gun and turns with it, until the gun is lost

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
    Ref<engine::SceneObject> m_Gunner; // looks of a hero
    Ref<engine::RoutineRun> m_Flash;
    std::optional<engine::StateMachine<MiniGun>> m_Fsm;
    float m_TouchDownTimer = 0;
    bool m_IsPlayingGunStartSound = false;
};

}

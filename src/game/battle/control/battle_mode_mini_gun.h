#pragma once
#include "game/battle/control/battle_mode_daily.h"
#include "game/battle/control/mini_gun.h"
#include "game/core/setting_keys.h"

namespace game {

struct DRBattleBaseMiniGun;

// The player's gun and the heroes defend a barricade. Won when all enemies are dead; lost when the barricade is
// destroyed, or when both the gun and all heroes are lost. No hero leads.
class BattleModeMiniGun : public BattleModeDaily {
public:
    BattleModeMiniGun();

    void InitLogic() override;
    void Preload(LoadGate& gate) override;
    void OnLoaded() override;
    EntranceCutscene Entrance() const override { return {Constant::Setting::IsCameraEntanceUseedMiniGun, true}; }
    Teaching GetTeaching() const override { return {3, Constant::Setting::IsTeachedMiniGun}; }
    void StartFight() override;
    void OnTimerIntervalUpdate() override;
    void EndFight() override;
    FinishCamera GetFinishCamera() const override;
    std::string WhyLost() const override;

private:
    void PlaceGun(LoadGate& gate);
    void GuardObstacle();
    void UpdateObstacleHpShow(int curHp, int maxHp);
    void EnableMiniGunInput();
    void ShowTouchMoveGuide(bool visible);
    void OnRoleAllDead() override {} // the gun keeps fighting

    const DRBattleBaseMiniGun& m_Row;
    Vec3 m_MiniGunPos;
    Vec3 m_CameraPos; // fixed camera position, because no hero leads
    Ref<game::MiniGun> m_MiniGun;
    std::vector<StatusHold> m_MovementHolds; // keep the heroes from moving
    double m_LastTouch = 0;                  // game time in seconds when the player last used the gun
    bool m_HasFired = false;                 // the player has used the gun
};

}

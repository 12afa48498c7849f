#pragma once
#include "game/battle/control/battle_mode_daily.h"
#include "game/battle/control/mini_gun.h"
#include "game/core/setting_keys.h"

namespace game {

struct DRBattleBaseMiniGun;

// The player's gun and his heroes hold a barricade. Won when all have fallen; lost with the barricade, or when
// neither gun nor hero is left. Nobody leads.
class BattleModeMiniGun : public BattleModeDaily {
public:
    BattleModeMiniGun();

    void InitLogic() override;
    void Preload(LoadGate& gate) override;
    void Loaded() override;
    EntranceFilm Entrance() const override { return {Constant::Setting::IsCameraEntanceUseedMiniGun, true}; }
    Teaching Teaches() const override { return {3, Constant::Setting::IsTeachedMiniGun}; }
    void StartFight() override;
    void OnTimerIntervalUpdate() override;
    void EndFight() override;
    FinishCamera LastCameraMove() const override;
    std::string WhyLost() const override;

private:
    void PlaceGun(LoadGate& gate);
    void GuardObstacle();
    void UpdateObstacleHpShow(int curHp, int maxHp);
    void EnableMiniGunInput();
    void ShowTouchMoveGuide(bool visible);
    void OnRoleAllDead() override {} // the gun fights on

    const DRBattleBaseMiniGun& m_Row;
    Vec3 m_MiniGunPos;
    Vec3 m_CameraPos; // it rests, for nobody leads
    Ref<game::MiniGun> m_MiniGun;
    std::vector<HeldState> m_Standing; // heroes keep their places
    Scope m_TouchGuide;                // until the player touches the gun
    bool m_HasFired = false;           // the player has used the gun
};

}

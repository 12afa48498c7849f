#pragma once
#include "game/battle/hud/head_bars.h"
#include "game/core/engine_names.h"
#include "game/core/enums/states.h"

#include <functional>
#include <memory>

namespace game {

struct FinishedBattle;
struct VOStageInfo;

// Opens the forms of a battle and stores the numbers that they show.
class BattleUIManager {
public:
    void Init(Scope& battle);
    void Update(float elapsed) { m_Heads.Update(elapsed); } // call only while the battle runs

    Loading OpenBattleForm(const VOStageInfo& voStageInfo);
    void ShowBattleForm(bool isShow);
    // Shows a dialogue and pauses the game meanwhile. Calls `callBack` afterwards, or if the form cannot be opened.
    void ShowPlotGroup(Scope& scope, int groupId, std::function<void()> callBack, std::vector<int> roleIdList = {});
    void OpenFinishForm(std::shared_ptr<FinishedBattle> battle);
    void OpenBossWarningForm(int type, int monsterId);
    void CorpesWaveAnimation() { OpenBossWarningForm(BossWarning::Rush, 0); }

    void SetTargetEnemyNumber(int number) { m_TargetEnemyNumber = number; }
    int GetTargetEnemyNumber() const { return m_TargetEnemyNumber; }
    void UpdateLeftEnemyNumber(int enemyNumber);
    int LeftEnemyNumber() const { return m_LeftEnemyNumber; }
    int GetKilledEnemyNumber() const { return m_TargetEnemyNumber - m_LeftEnemyNumber; }
    void UpdateDistance(int distance) { m_Distance = distance; } // metres that the team must still run
    int RemainingDistance() const { return m_Distance; }
    void UpdateMiniGunLife(float ratio) { m_MiniGunLife = ratio; } // HP of the defended object, 0–1
    float MiniGunLife() const { return m_MiniGunLife; }

    void SelectSpeed(float speed); // sets the game's speed to the player's choice, also for later parts of the battle
    float SelectedSpeed() const { return m_SelectedSpeed; } // 0: the player has not changed the speed in this battle

    HeadBars& Heads() { return m_Heads; }
    bool IsPoisoned() const { return m_GlobalPoisoningState > 0; } // true if any hero is poisoned

private:
    void CountAirDrop();

    Scope* m_Battle = nullptr; // scope of the battle; exists longer than this manager
    HeadBars m_Heads;
    int m_TargetEnemyNumber = 0, m_LeftEnemyNumber = 0, m_Distance = 0;
    float m_MiniGunLife = 1, m_SelectedSpeed = 0;
    int m_GlobalPoisoningState = 0; // number of active poison buffs on heroes
    int m_AirDropCount = 0;         // number of merges and revivals of heroes, reported together as air drops
};

}

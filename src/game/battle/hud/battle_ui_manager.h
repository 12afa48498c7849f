#pragma once
#include "game/battle/hud/actor_heads.h"
#include "game/core/engine_names.h"
#include "game/core/enums/states.h"

#include <functional>
#include <memory>

namespace game {

struct FinishedBattle;
struct VOStageInfo;

// What the battle tells the player: it opens the forms and keeps the numbers that they show.
class BattleUIManager {
public:
    void Init(Scope& battle);
    void Update(float elapsed) { m_Heads.Update(elapsed); } // while it is fought

    Loading OpenBattleForm(const VOStageInfo& voStageInfo);
    void ShowBattleForm(bool isShow);
    // Pauses the game while it is played. A form that does not open counts as played.
    void ShowPlotGroup(Scope& scope, int groupId, std::function<void()> callBack, std::vector<int> roleIdList = {});
    void OpenFinishForm(std::shared_ptr<FinishedBattle> battle);
    void OpenBossWarningForm(int type, int monsterId);
    void CorpesWaveAnimation() { OpenBossWarningForm(BossWarning::Rush, 0); }

    void SetTargetEnemyNumber(int number) { m_TargetEnemyNumber = number; }
    int GetTargetEnemyNumber() const { return m_TargetEnemyNumber; }
    void UpdateLeftEnemyNumber(int enemyNumber);
    int LeftEnemyNumber() const { return m_LeftEnemyNumber; }
    int GetKilledEnemyNumber() const { return m_TargetEnemyNumber - m_LeftEnemyNumber; }
    void UpdateDistance(int distance) { m_Distance = distance; } // metres that are left to run
    int Distance() const { return m_Distance; }
    void UpdateMiniGunLife(float ratio) { m_MiniGunLife = ratio; } // of what they defend
    float MiniGunLife() const { return m_MiniGunLife; }

    ActorHeads& Heads() { return m_Heads; }
    bool IsPoisoned() const { return m_GlobalPoisoningState > 0; } // any hero

private:
    void CountHelp();

    Scope* m_Battle = nullptr; // outlives this
    ActorHeads m_Heads;
    int m_TargetEnemyNumber = 0, m_LeftEnemyNumber = 0, m_Distance = 0;
    float m_MiniGunLife = 1;
    int m_GlobalPoisoningState = 0; // poisons that the heroes have
    int m_AirDropCount = 0;         // merges and revivals
};

}

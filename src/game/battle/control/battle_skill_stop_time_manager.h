#pragma once
#include "game/core/engine_names.h"

#include <optional>
#include <vector>

namespace game {

class TargetableObject;

// Stops time for the enemies or for the heroes, and turns the picture grey. The battle's clock waits while enemies
// are stopped.
class BattleSkillStopTimeManager {
public:
    void Init(Scope& battle);

    void End();                                                  // restores time and colours at once
    void SetAllowed(bool isAllowed) { m_IsAllowed = isAllowed; } // false: time cannot be stopped, as in a cutscene

    // StopEnemyTime and StopRoleTime stop one side for `time` seconds; the buff `buffId` holds each stopped fighter.
    // False: time cannot be stopped now, see CanStop.
    bool StopEnemyTime(TargetableObject* caster, float time, int buffId); // also stops enemies that approach later
    bool StopRoleTime(TargetableObject* caster, float time, int buffId);

    // False: time is already stopped, the colours are still returning, a cutscene plays, or the battle is over.
    bool CanStop() const;
    bool IsTimeStopingLoigc() const { return m_IsTimeStopingLoigc; } // true while time is stopped

private:
    enum class TimeStopType { Role, Enemy }; // the side that stops time
    struct TimeStop {
        TimeStopType Type = TimeStopType::Role;
        float Time = 0;
        int BuffId = 0;
        Ref<TargetableObject> Caster;
        // also those who have died since: their bodies regain their colours
        std::vector<Ref<TargetableObject>> StoppedFighters;
        std::vector<Ref<TargetableObject>> AddNextFrameList;
    };
    bool Begin(TimeStop stop);
    Routine Run();
    Routine Fade(float from, float to);
    void Resume();
    void StopFighter(TimeStop& stop, TargetableObject& fighter) const;
    void StopNearbyEnemies();
    void SetGray(float gray);
    void UpdateGray(TargetableObject& fighter) const;

    Scope* m_Battle = nullptr; // scope of the battle; outlives this object
    std::optional<Scope> m_StopScope;
    TimeStop m_TimeStop;
    float m_Gray = 0; // how grey the picture is, 0–1
    bool m_IsRunning = false, m_IsTimeStopingLoigc = false, m_IsAllowed = true;
};

}

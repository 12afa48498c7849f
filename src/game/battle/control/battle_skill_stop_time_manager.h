#pragma once
#include "game/core/engine_names.h"

#include <optional>
#include <vector>

namespace game {

class TargetableObject;

// Time stands still for one side of the battle, the world turns grey, and the battle's clock waits.
class BattleSkillStopTimeManager {
public:
    void Init(Scope& battle);

    void End(); // at once: the fight is over, or this part of it

    // Seconds, and the buff that holds whom it finds. False: not now: it stands still already, has just
    // begun to run, or the battle is decided.
    bool StopEnemyTime(TargetableObject* caster, float time, int buffId); // also those who come near meanwhile
    bool StopRoleTime(TargetableObject* caster, float time, int buffId);

    bool CanStop() const; // false: time stands still, its colours are still returning, or the battle is over
    bool IsTimeStopingLoigc() const { return m_IsTimeStopingLoigc; } // until its time is over; the colours come later

private:
    enum class TimeStopType { Role, Enemy }; // whose doing it is
    struct Stop {
        TimeStopType Type = TimeStopType::Role;
        float Time = 0;
        int BuffId = 0;
        Ref<TargetableObject> Caster;
        std::vector<Ref<TargetableObject>> Held, AddNextFrameList;
    };
    bool Begin(Stop stop);
    Routine Run();
    Routine Fade(float from, float to);
    void GoOn();
    static void Hold(Stop& stop, TargetableObject& one);
    void Spread();
    void SetGray(float gray) const;

    Scope* m_Battle = nullptr; // outlives this
    std::optional<Scope> m_Running;
    Stop m_Stop;
    bool m_IsRunning = false, m_IsTimeStopingLoigc = false;
};

}

#pragma once
#include "game/core/names.h"

#include <memory>
#include <vector>

namespace game {

class TargetableObject;

// Time stands still for one side of the battle, the world turns grey, and the battle's clock waits.
class BattleSkillStopTimeManager {
public:
    void Init(Scope& battle);

    // Seconds, and the buff that holds whom it finds. False: time stands still already, or has just begun to run.
    bool StopEnemyTime(TargetableObject* caster, float time, int buffId); // also those who come near meanwhile
    bool StopRoleTime(TargetableObject* caster, float time, int buffId);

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
    Routine Run(std::shared_ptr<Stop> stop);
    Routine Fade(const Stop& stop, float from, float to);
    static void Hold(Stop& stop, TargetableObject& one);
    static void Spread(Stop& stop);
    static void SetGray(const Stop& stop, float gray);

    Scope* m_Battle = nullptr; // outlives this
    bool m_IsRunning = false, m_IsTimeStopingLoigc = false;
};

}

#pragma once
#include "game/battle/population/battle_role_group.h"
#include "game/core/enums/modes.h"

namespace game {

// What a mode's street has beside its enemies.
struct ModeStreet {
    enum class Comes { No, ByWaves, Always };                     // ByWaves: when a wave names a strategy
    enum class Left { Nothing, ByTheDead, WithChests, ToPickUp }; // to earn; rich ones can leave a chest
    enum class Items { No, WhileGuarding, Always, AtPoints };     // battle items

    Comes AirDrops = Comes::No, Recruits = Comes::No;
    bool HasRushWarning = false;
    Left Rewards = Left::Nothing;
    Items BattleItems = Items::No;
    bool HasDamageBanners = true;
};

// In what the battles of the modes differ by rule, one row for each.
struct BattleRules {
    BattleModeEnum Mode = BattleModeEnum::CHAPTER;
    TeamRules Team;
    ModeStreet Street;
    bool HasTestStage = false; // on `TEST_STAGE_ID` nobody wins or loses
    bool FallsSilent = false;  // once it is decided only the interface is heard
    int Wakes = 0;             // enemies at a time; 0: `BATTLE_ENEMY_ACTIVE_COUNT`

    static const BattleRules& Of(BattleModeEnum mode);
};

}

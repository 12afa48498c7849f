#pragma once
#include "game/battle/population/battle_role_group.h"
#include "game/core/enums/modes.h"

namespace game {

// What the battles of a mode contain besides enemies.
struct ModeStreet {
    enum class Comes { No, ByWaves, Always }; // ByWaves: only in waves that name a strategy for it
    enum class Left { Nothing, ByTheDead, WithChests, ToPickUp }; // rewards; WithChests: some enemies leave a chest
    enum class Items { No, WhileGuarding, Always, AtPoints };     // battle items

    Comes AirDrops = Comes::No, Recruits = Comes::No;
    bool HasRushWarning = false;
    Left Rewards = Left::Nothing;
    Items BattleItems = Items::No;
    bool HasDamageBanners = true;
};

// The rules for battles of one mode.
struct BattleRules {
    BattleModeEnum Mode = BattleModeEnum::CHAPTER;
    TeamRules Team;
    ModeStreet Street;
    bool HasTestStage = false; // the stage `TEST_STAGE_ID` cannot be won or lost
    bool FallsSilent = false;  // only interface sounds play after the result
    int Wakes = 0;             // enemies activated at a time; 0: `BATTLE_ENEMY_ACTIVE_COUNT`

    static const BattleRules& Of(BattleModeEnum mode);
};

}

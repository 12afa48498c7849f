#pragma once
#include "game/battle/population/battle_role_group.h"
#include "game/core/enums/modes.h"

namespace game {

// Contents of a mode's battles besides enemies.
struct ModeExtras {
    // Whether air drops or recruits appear. ByWaves: only if the wave plans them.
    enum class Spawns { No, ByWaves, Always };
    enum class Loot { Nothing, FromEnemies, WithChests, ToPickUp }; // rewards; WithChests: some enemies leave a chest
    enum class Items { No, WhileGuarding, Always, AtPoints };       // when battle items appear

    Spawns AirDrops = Spawns::No, Recruits = Spawns::No;
    bool HasRushWarning = false;
    Loot Rewards = Loot::Nothing;
    Items BattleItems = Items::No;
    bool HasDamageBanners = true;
};

// The rules for battles of one mode.
struct BattleRules {
    BattleModeEnum Mode = BattleModeEnum::CHAPTER;
    TeamRules Team;
    ModeExtras Extras;
    bool HasTestStage = false;     // true: the stage `TEST_STAGE_ID` cannot be won or lost
    bool MutesAfterResult = false; // only interface sounds play after the result
    int ActivationCount = 0;       // waiting enemies that wake per interval; 0: `BATTLE_ENEMY_ACTIVE_COUNT`
    // Key of the reason for a defeat in which the heroes kept walking.
    const char* WalkingDefeatKey = "text_defeat_dead";

    static const BattleRules& Of(BattleModeEnum mode);
};

}

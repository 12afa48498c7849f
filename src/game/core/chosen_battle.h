#pragma once
#include "game/core/constants.h"
#include "game/core/enums/lobby.h"
#include "game/core/enums/modes.h"
#include "game/core/form_ids.h"

namespace game {

// The battle that the lobby starts, and what the lobby opens afterwards. There is one: `The<ChosenBattle>()`.
struct ChosenBattle {
    BattleModeEnum CurrentBattleMode = BattleModeEnum::CHAPTER;
    // Ids of the stages chosen last in the campaign and in a daily mission. They stay chosen after the battle.
    int ChapterStageId = Const::StageId::CHAPTER_SIMPLE_1_1;
    int DailyStageId = 0; // 0: no stage was chosen
    std::string NextSceneName;

    int StageIdOf(BattleModeEnum mode) const
    {
        return mode == BattleModeEnum::CHAPTER ? ChapterStageId : DailyStageId;
    }
    int CurrentBattleStageId() const { return StageIdOf(CurrentBattleMode); }

    MenuPanelIndexEnum MenuBottomIndex = MenuPanelIndexEnum::MenuMain;
    std::optional<FormSkipTargetType> FormSkipType;      // page after the battle; empty: the page where it began
    UIFormId FormSkipId = UIFormId::Undefined;           // form that opens above the page of FormSkipType
    int AdvisedHero = 0;                                 // hero whose page opens after a defeat; 0: no such page
    bool IsWeaponAdvised = false, IsStarAdvised = false; // what the player was advised to improve
    std::string Notice; // why the battle could not continue; empty: it ended normally
};

}

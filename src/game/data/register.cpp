/*
 * Adds the row classes of the game's tables to a registry that the caller owns. The calls pass
 * only types, so the class name carries the link to a table and no row data is handled here. A new
 * row struct also needs an entry in one of these lists to be added.
 */
#include "game/data/register.h"

#include "engine/base/registry.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/drops.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/relics.h"
#include "game/data/rows/system.h"
#include "game/data/rows/trial.h"
#include "game/data/rows/unread.h"
#include "game/data/rows/weapons.h"

namespace game {

void RegisterRows(engine::Registry<DataRow>& rows)
{
    rows.Add<DRUIForm, DRUISound, DRMusic, DRGameSound, DRGameEffect, DRUIEffect, DRGameBasic, DRNewGuide,
             DRRedTag>();
    // WaveRow, the shared base of DRBattleBase and other battle rows, is not registered itself.
    rows.Add<DRBattleBase, DRBattleBaseMiniGun, DRBattleBaseSpider, DRBattleBaseRunaway, DRBattleBaseStory,
             DRBattleBaseRoadOfTrial, DRStageDifficulty, DRPlot>();
    rows.Add<DRRoadOfTrialStrategy, DRRoadOfTrialEnemyLib, DRRoadOfTrialTalentStrategy, DRRoadOfTrialTalentLib>();
    rows.Add<DRMonsterBase, DRMonsterSkill, DRMiniGun, DRBuff, DRResidue>();
    rows.Add<DRDropLib, DRBattleItem, DRAirDropBase, DRAirDropStrategy, DRBattleRoleComposeStrategy,
             DRRoleComposeLevel, DRRunawayPickItem>();
    rows.Add<DRNewRoleBase, DRNewRoleLevel, DRNewRoleStar, DRNewRoleSkill, DRSkillChipLib>();
    rows.Add<DRNewWeaponBase, DRNewWeaponLevel, DRNewWeaponStar, DRNewWeaponFeature>();
    rows.Add<DRChapterBase, DRChapterStage, DRDailyMissionBase, DRDailyMissionStage, DRPlayerLevel>();
    rows.Add<DRItem, DRGiftReward, DRRechargeLib, DRAdsReward, DRRecruitCard, DRRecruitLib, DRCardPool>();
    rows.Add<DRRelicStarLevelLib, DRRelicGridLib, DRRelicBoxLevelLib, DRRelicTalentLib>();
    // The spelling of DRVipDaliy matters because the name selects the table: the rule for
    // DRVip::Dailypack refers to VipDaliy, so renaming only the struct would break the match.
    rows.Add<DRVip, DRVipDaliy, DRVipPrivilegeLib, DRBattlePass, DRTaskLib, DRTaskDaily, DRSurviveWayPage,
             DRSurviveWayTask, DRSignin, DROffLineReward, DRTrialLandRewardLib, DRMonsterManual>();
    rows.Add<DRRoleBuffValue, DRNewWeaponSkill, DREquipBase, DREquipLevel, DREquipStar, DRNewRedTag>();
}

}

/*
 * Plays a new campaign from the first stage to a hero's first breakthrough, then on to a weapon
 * upgrade and one more battle. Stages are won for real to earn what the upgrades cost, so the test
 * alternates between battles and the hero page until the needed button is enabled. The stage
 * counter runs through both of these loops and limits them. The last battle proves that the
 * unlocked skill is really used, not just shown as unlocked.
 */
#include "game/battle/actors/role_base.h"
#include "game/battle/population/battle_role_group.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/save/views/role_view.h"
#include "tests/game/lobby/campaign_game.h"

using namespace game;
using engine::The;

namespace {

constexpr int Daric = 1001, Volleys = 10012;
const std::string HeroPage = "RoleEquipCultivateForm.", Button = HeroPage + "rolePanel.upBtnPanel.upBtn";

// Game has to stay the first member: members are initialised in the order of their declaration,
// and the manager is fetched from the running game.
struct BreakthroughTest : testing::Test {
    CampaignGame Game;
    NewRoleManager& Roles = The<NewRoleManager>();

    // Starts at the lobby's menu and ends on Daric's page. Callers leave that page with its back
    // button before the next battle.
    void ToHeroes()
    {
        Game.Press("MenuForm.bottomCom.role");
        Game.Run(0.5f);
        Game.Press("RoleForm.List.unlockedList.Role_1001");
        Game.Run(0.5f);
    }
};

}

// A new player wins a few stages, trains Daric up to the first breakthrough and collects its reward. The new skill
// must then be used in the next battle.
TEST_F(BreakthroughTest, FirstBreakthroughUnlocksASkillForTheNextBattle)
{
    int stages = 0;
    while (true) {
        // Checked before each battle, so at most six stages are won here.
        ASSERT_LT(stages, 6) << "no breakthrough within 6 stages";
        ASSERT_TRUE(Game.WinStage());
        ++stages;
        ToHeroes();
        // Stops as soon as a breakthrough is due, because the same button would then perform it,
        // and the test wants to watch that press.
        while (Game.At(Button).PageIndex("CtrlEnable") == 1 && !Roles.IsRoleNeedBreakThrough(Daric)) {
            Game.Press(Button);
            Game.Run(1.1f);
        }
        // A breakthrough that is due but can't be paid yet doesn't end the loop; another stage is
        // won first.
        if (Roles.IsRoleNeedBreakThrough(Daric) && Game.At(Button).PageIndex("CtrlEnable") == 1) break;
        Game.Press(HeroPage + "backBtn");
        Game.Press("MenuForm.bottomCom.battle");
        Game.Run(0.5f);
    }
    const std::string skill = HeroPage + "rolePanel.roleInfoPanel.skills.0";
    EXPECT_EQ(Game.At(skill).PageIndex("skillUnLuck"), 0);
    Game.Press(Button);
    Game.Run(0.5f);
    EXPECT_EQ(Game.At("RoleLevelUpTipsForm.UnlockSkill.SkillNameText").Text(),
              Roles.GetRoleInfo(Daric)->GetSkillInfoBySkillGroup(Volleys).SkillName);
    // Remembered before the form closes, to compare the promised strength with the one the hero
    // really gets.
    const std::string promised = Game.At("RoleLevelUpTipsForm.BattleText.BattleNum2Text").Text();
    Game.Press("RoleLevelUpTipsForm.SureBtn");
    EXPECT_TRUE(Roles.IsRoleSkillUnlock(Daric, Volleys));
    EXPECT_EQ(std::to_string(Roles.GetRoleInfo(Daric)->RoleCE), promised);
    EXPECT_EQ(Game.At("RoleEquipCultivateForm").PageIndex("mask"), 1);
    Game.Run(1.5f);
    EXPECT_EQ(Game.At("RoleEquipCultivateForm").PageIndex("mask"), 0);
    // still looks locked, because the skill's icon has not arrived
    EXPECT_EQ(Game.At(skill).PageIndex("skillUnLuck"), 0);
    Game.Press("RoleLevelUpSuccessTipsForm.mainPanel.close");
    Game.Run(2.3f);
    EXPECT_EQ(Game.At(skill).PageIndex("skillUnLuck"), 1);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::RoleLevelUpSuccessTipsForm));

    EXPECT_TRUE(Game.At(HeroPage + "rolePanel.rewardBtn.redTag.effect").IsVisible());
    Game.Press(HeroPage + "rolePanel.rewardBtn");
    Game.Run(0.5f);
    Game.Press("BreakthroughRewardForm.window.rewardList.0");
    Game.Run(2);
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::ROLE_SKILL_POINT), 1);
    The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
    Game.Run(1);
    EXPECT_FALSE(Game.At(HeroPage + "rolePanel.rewardBtn.redTag.effect").IsVisible());
    const int weapon = Roles.GetDBRoleInfo(Daric)->weaponInfo->weaponLevel;
    const std::string weaponButton = HeroPage + "armsPanel.armsUpLevel.upBtn";
    Game.Press(HeroPage + "bottomPanel.armsBtn");
    Game.Run(0.3f);
    // wins stages until the player can pay the weapon's upgrade
    while (Game.At(weaponButton).PageIndex("CtrlEnable") != 1) {
        Game.Press(HeroPage + "backBtn");
        Game.Press("MenuForm.bottomCom.battle");
        // Counts on from the first loop. After 4 stages there, for example, stages 5 to 8 may be
        // played; at 9 the test fails without starting another battle.
        ASSERT_TRUE(++stages < 9 && Game.WinStage());
        ToHeroes();
        Game.Press(HeroPage + "bottomPanel.armsBtn");
        Game.Run(0.3f);
    }
    Game.Press(weaponButton);
    EXPECT_EQ(Roles.GetDBRoleInfo(Daric)->weaponInfo->weaponLevel, weapon + 1);
    Game.Press(HeroPage + "backBtn");
    Game.Press("MenuForm.bottomCom.battle");
    ASSERT_TRUE(Game.ToStage());
    float charge = 0;
    bool hasFired = false;
    EXPECT_TRUE(Game.SkipDialoguesUntil(
        [&] {
            for (RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) {
                const SkillData* volleys = hero->Skills().GetSkillDataByID(Volleys);
                // Detects a shot by a drop of the skill's number between two polls. exchange
                // stores the new value and returns the old one: after 3, 5 and then 0, it returns
                // 5, which is greater than 0, so the skill was used. Heroes without the skill
                // leave the stored value alone, and |= keeps a shot once seen.
                hasFired |= volleys && std::exchange(charge, volleys->Number) > volleys->Number;
            }
            return hasFired;
        },
        60));
}

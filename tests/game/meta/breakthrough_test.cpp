#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/save/views/role_view.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {

constexpr int Daric = 1001, Volleys = 10012;
const std::string Page = "RoleEquipCultivateForm.", Button = Page + "rolePanel.upBtnPanel.upBtn";

struct BreakthroughTest : testing::Test {
    TestGame Game;
    NewRoleManager& Roles = The<NewRoleManager>();

    bool ListenUntil(UIFormId form) // to whoever talks before it opens
    {
        return Game.RunUntil([form] {
            if (The<engine::Forms>().Find(UIFormId::PlotForm)) game::Press("PlotForm.bg");
            return The<engine::Forms>().Find(form) != nullptr;
        });
    }
    void ToStage() // by the lobby's buttons
    {
        Game.Run(1);
        if (!The<ChapterManager>().CheckSceneChapterProgress()) {
            Game.Press("MenuForm.main.beginBattle"); // the camera goes on
            Game.Run(3);
        }
        Game.Press("MenuForm.main.beginBattle");
        Game.Run(1);
        Game.ReadTip();
        Game.Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
        ASSERT_TRUE(ListenUntil(UIFormId::BattleForm));
    }
    void WinStage()
    {
        ToStage();
        Game.Run(2);
        The<BattleManager>().Battle().BattleFinish(BattleFinishResultEnum::MISSION_SUCESS);
        ASSERT_TRUE(ListenUntil(UIFormId::FinishForm) && Game.ToLobby());
    }
    void ToHeroes()
    {
        Game.Press("MenuForm.bottomCom.role");
        Game.Run(0.5f);
        Game.Press("RoleForm.List.unlockedList.Role_1001");
        Game.Run(0.5f);
    }
};

}

// What a new player lives through: some streets, some training, then the window, the light, the skill that flies to
// its place, the reward; and in the next street the skill is there.
TEST_F(BreakthroughTest, TheFirstOneIsFeltInTheNextFight)
{
    int stages = 0;
    for (bool isDue = false; !isDue;) {
        ASSERT_LT(stages, 6) << "it comes too late";
        WinStage();
        ++stages;
        ToHeroes();
        while (Game.At(Button).Page("CtrlEnable") == 1 && !Roles.IsRoleNeedBreakThrough(Daric)) {
            Game.Press(Button);
            Game.Run(1.1f);
        }
        isDue = Roles.IsRoleNeedBreakThrough(Daric) && Game.At(Button).Page("CtrlEnable") == 1;
        if (isDue) break;
        Game.Press(Page + "backBtn");
        Game.Press("MenuForm.bottomCom.battle");
        Game.Run(0.5f);
    }
    const std::string skill = Page + "rolePanel.roleInfoPanel.skills.0";
    EXPECT_EQ(Game.At(skill).Page("skillUnLuck"), 0);
    Game.Press(Button);
    Game.Run(0.5f);
    EXPECT_EQ(Game.At("RoleLevelUpTipsForm.UnlockSkill.SkillNameText").Text(),
              Roles.GetRoleInfo(Daric)->GetSkillInfoBySkillGroup(Volleys).SkillName);
    Game.Press("RoleLevelUpTipsForm.SureBtn");
    EXPECT_TRUE(Roles.IsRoleSkillUnlock(Daric, Volleys));
    EXPECT_EQ(Game.At("RoleEquipCultivateForm").Page("mask"), 1);
    Game.Run(1.5f);
    EXPECT_EQ(Game.At("RoleEquipCultivateForm").Page("mask"), 0);
    EXPECT_EQ(Game.At(skill).Page("skillUnLuck"), 0); // until it has flown there
    Game.Press("RoleLevelUpSuccessTipsForm.mainPanel.close");
    Game.Run(2);
    EXPECT_EQ(Game.At(skill).Page("skillUnLuck"), 1);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::RoleLevelUpSuccessTipsForm));

    EXPECT_TRUE(Game.At(Page + "rolePanel.rewardBtn.redTag.effect").IsVisible());
    Game.Press(Page + "rolePanel.rewardBtn");
    Game.Run(0.5f);
    Game.Press("BreakthroughRewardForm.window.rewardList.0");
    Game.Run(2);
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::ROLE_SKILL_POINT), 1);
    The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
    Game.Run(1);
    EXPECT_FALSE(Game.At(Page + "rolePanel.rewardBtn.redTag.effect").IsVisible());
    Game.Press(Page + "backBtn");
    Game.Press("MenuForm.bottomCom.battle");
    ToStage();
    bool hasSkill = false;
    for (RoleBase* hero : The<BattleManager>().Battle().BattleRoleGroup().GetAllAliveRoles())
        hasSkill |= hero->Skills().GetSkillDataByID(Volleys) != nullptr;
    EXPECT_TRUE(hasSkill);
}

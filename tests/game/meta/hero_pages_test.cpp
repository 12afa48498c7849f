/*
 * Presses its way through the hero and relic pages of a running game and compares what the widgets
 * show with the state in the managers. Each test builds its own TestGame, and widgets are found by
 * a dotted path that starts with the name of their form. Time moves on through game.Run, so the
 * order of press, wait and check matters: pages need time to open, and the back button ignores
 * taps that follow too quickly. The first test enters through the lobby menu, the next four open
 * the hero page directly with RoleEquipCultivateFormData, and the last one examines a hero model
 * without any page.
 */
#include "engine/app/texts.h"
#include "engine/draw/model_view.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "game/core/common_utility.h"
#include "game/core/enums/heroes.h"
#include "game/core/red_tags.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/save/records/hero_records.h"
#include "tests/test_game.h"

#include <malloc.h>

using namespace game;
using engine::The;

namespace {

// Each cell must show the red dot of its own hero. Some dots must be lit, others not.
void ExpectOwnDots(const std::string& list, RedTagTypeEnum kind)
{
    const auto& all = The<NewRoleManager>().GetAllRoleId();
    engine::Widget& cells = WidgetAt(list);
    int lit = 0;
    for (int i = 0; i < cells.CellCount(); ++i) {
        const std::string name = cells.Cell(i).Name();
        // The hero's id follows the underscore in the cell's name: "Role_1001" gives 1001.
        const int role = std::stoi(name.substr(name.find('_') + 1));
        // The tag id is built from the hero's position in GetAllRoleId, not from the position of
        // the cell, so the check does not depend on the order in which the list shows the heroes.
        const int index = int(std::find(all.begin(), all.end(), role) - all.begin());
        const bool isLit = The<RedTags>().GetRedTag(CommonUtility::RoleId2RedTagId(index, int(kind)));
        EXPECT_EQ(cells.Cell(i).At("redtag.effect").IsVisible(), isLit) << list << " " << name;
        lit += isLit;
    }
    // Without these two limits, a list whose dots are all dark or all lit could pass and would not
    // prove that each dot follows its own hero.
    EXPECT_GT(lit, 0) << list;
    EXPECT_LT(lit, cells.CellCount()) << list;
}

}

TEST(HeroPages, RepeatedOpeningDoesNotLeakMemory)
{
    TestGame game;
    for (int stage = 1011; stage <= 1061; stage += 10) The<ChapterManager>().StagePass(stage);
    The<PlayerManager>().AddPlayerExp(240);
    for (const int role : {1002, 1004, 1007}) The<NewRoleManager>().RewardRoleUnlock(role, "test");
    The<ItemManager>().AddItem(10070, 100, "test"); // enough fragments for Julia's next star
    The<ItemManager>().AddItem(2007, 100, "test");
    game.Run(1);
    game.ClearLobby();
    // Heap use after the third round. Earlier rounds are not compared, so memory that is allocated
    // once, on first use, does not count as a leak.
    size_t third = 0;
    for (int round = 1; round <= 50; ++round) {
        SCOPED_TRACE(round);
        game.Press("MenuForm.bottomCom.role");
        game.Run(0.6f);
        for (const char* tab : {"btn2", "btn3", "btn1"}) game.Press(std::string("RoleForm.tabBar.") + tab);
        // Skip this check in the first round, because all new heroes still have a red dot then.
        if (round > 1) ExpectOwnDots("RoleForm.List.unlockedList", RedTagTypeEnum::RoleListBtn);
        game.Press("RoleForm.List.unlockedList.Role_1001");
        game.Run(0.3f);
        const std::string page = "RoleEquipCultivateForm.";
        // The first "backBtn" leaves the skill that was opened just before it, and the last one
        // closes the page, so that the lobby menu can be used again.
        for (const std::string button :
             {"btnRight", "bottomPanel.armsBtn", "btnRight", "bottomPanel.roleBtn",
              "rolePanel.roleInfoPanel.skills.0", "backBtn", "btnRight", "btnRight", "backBtn"}) {
            if (button == "backBtn") game.Run(0.4f); // wait: the button ignores quick second taps
            game.Press(page + button);
        }
        game.Press("MenuForm.bottomCom.relic");
        game.Run(0.6f);
        game.Press("RelicForm.switch.wearRelic");
        for (const char* tab : {"btn1", "btn2", "btn0"})
            game.Press(std::string("RelicForm.rolePanel.roleType.") + tab);
        if (round == 1) ExpectOwnDots("RelicForm.rolePanel.role", RedTagTypeEnum::RelicRoleListBtn);
        game.Press("MenuForm.bottomCom.battle");
        game.Run(0.6f);
        // The collected log lines would otherwise grow with each round and be measured as a leak.
        game.LogLines.clear();
        // In glibc, uordblks counts the bytes in use on the normal heap and hblkhd those in
        // separately mapped large blocks. Only the sum covers both.
        const auto held = mallinfo2();
        if (round == 3) third = held.uordblks + held.hblkhd;
        // 47 rounds lie between the two measurements, so a steady leak of 2,128 bytes per round is
        // enough to fail.
        if (round == 50) { EXPECT_LT(held.uordblks + held.hblkhd, third + 100'000); }
    }
}

TEST(HeroPages, AdviceAboutStarsOpensTheirTab)
{
    TestGame game;
    The<NewRoleManager>().RewardRoleUnlock(HeroId::Julia, "");
    for (const int hero : {HeroId::Julia, HeroId::Daric}) {
        for (const char* tabs : {"rolePanel.upBtnPanel.tabs", "armsPanel.armsUpLevel.tabs"}) {
            // The first letter tells the two paths apart: 'a' for "armsPanel", 'r' for
            // "rolePanel". The page is then opened on the side whose tabs are checked.
            const bool isWeapon = tabs[0] == 'a';
            game.Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{0, hero, {hero}, isWeapon, true});
            EXPECT_TRUE(game.At(Format("RoleEquipCultivateForm.{0}.upStar", tabs)).IsSelected()) << hero << tabs;
            // Closing the page makes the next pass start from a newly opened one, not from the tab
            // that this pass left selected.
            The<engine::Forms>().Close(UIFormId::RoleEquipCultivateForm);
        }
    }
}

// The back button must return from the chips to the skill, then to the hero, and then close the page.
TEST(HeroPages, BackButtonReturnsOneStep)
{
    TestGame game;
    const std::string page = "RoleEquipCultivateForm.";
    game.Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{0, 1001, {1001}});
    game.Run(0.5f);
    game.Press(page + "rolePanel.roleInfoPanel.skills.0");
    game.Run(0.5f);
    game.Press(page + "skillContent.ChipBtn");
    // Page 2 of this controller shows the chips, and page 0 shows the skill itself.
    EXPECT_EQ(game.At(page + "skillContent").PageIndex("FunctionShowCtrl"), 2);
    game.Press(page + "backBtn");
    EXPECT_EQ(game.At(page + "skillContent").PageIndex("FunctionShowCtrl"), 0);
    EXPECT_TRUE(game.At(page + "skillContent").IsShown());
    Press(page + "backBtn"); // the second tap of a double tap is ignored
    game.Run(0.1f);
    EXPECT_TRUE(game.At(page + "skillContent").IsShown());
    // Together with the 0.1 seconds above, this makes half a second since the ignored tap, long
    // enough for the next one to count.
    game.Run(0.4f);
    game.Press(page + "backBtn");
    EXPECT_FALSE(game.At(page + "skillContent").IsShown());
    game.Run(0.4f);
    game.Press(page + "backBtn");
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::RoleEquipCultivateForm));
}

TEST(HeroPages, ShowsHighestLevelsAndSourcesOfMissingHeroes)
{
    constexpr int Daric = 1001, Julia = 1007;
    TestGame game;
    for (int stage = 1011; stage <= 1031; stage += 10) The<ChapterManager>().StagePass(stage);
    // This is a reference to the record that the manager holds, so the assignments below change
    // the hero directly, without paying for any upgrade.
    DBNewRoleInfo& hero = *The<NewRoleManager>().GetDBRoleInfo(Daric);
    hero.roleLevel = hero.weaponInfo->weaponLevel = 100;
    hero.roleStar = hero.weaponInfo->weaponStar = 5;
    game.Run(1);
    game.ClearLobby();
    const std::string page = "RoleEquipCultivateForm.", top = engine::Text("text_role_1_prompt_levelmax");
    game.Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{0, Daric, {Daric}});
    game.Run(0.5f);
    EXPECT_EQ(game.At(page + "rolePanel.upBtnPanel.levelMax").Text(), top);
    game.Press(page + "bottomPanel.armsBtn");
    EXPECT_EQ(game.At(page + "armsPanel.armsUpLevel.levelMax").Text(), top);
    game.Press(page + "armsPanel.WeaponBtn");
    game.Run(0.5f);
    const std::string look = "WeaponUpgradeGalleryForm.window.WeaponList.1";
    game.Press(look);
    EXPECT_EQ(game.At(look).PageIndex("ShowDetailsCtrl"), 1);
    // Returns 1 if the effect with this index is shown as unlocked, and 0 if not.
    const auto learnt = [&](int trick) {
        return game.At(look + ".WeaponDetails.UnlockTipsList." + std::to_string(trick)).PageIndex("UnlockCtrl");
    };
    // The three states become the digits of one number, so a single failure message shows them
    // all: 1, 0, 0 gives 100, while two unlocked effects would give 110.
    EXPECT_EQ(learnt(0) * 100 + learnt(1) * 10 + learnt(2), 100); // one star unlocks the first effect only
    The<engine::Forms>().Close(UIFormId::WeaponUpgradeGallery);

    game.Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{2, Julia, {Julia}});
    game.Run(0.5f);
    // The page must say how to get Julia for free before the player pays diamonds for her.
    EXPECT_EQ(game.At(page + "lockInfo.free").Text(), "Free with the daily gift, in 2 days");
    game.Press(page + "lockInfo.JumpBtn");
    game.Run(0.5f);
    EXPECT_EQ(game.At(page + "JumpPanel.panel.list").CellCount(), 2);
    // Takes the second of the two listed sources, which must open the sign-in page and close the
    // hero page.
    game.Press(page + "JumpPanel.panel.list.1.goto");
    game.Run(0.5f);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::SigninForm));
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::RoleEquipCultivateForm));
    game.Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{2, Daric, {Daric}});
    EXPECT_FALSE(game.At(page + "lockInfo.JumpBtn").IsVisible()); // the player owns this hero
}

// Developers open the page with heroes that the player does not own.
TEST(HeroPages, ArrowsLeadToOwnedHeroesOnly)
{
    constexpr int Daric = 1001, Julia = 1007;
    TestGame game;
    // The data names both heroes, but a new game owns only Daric. Julia must be dropped, which
    // leaves one cell and nothing for the right arrow to lead to.
    game.Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{0, Daric, {Daric, Julia}});
    EXPECT_EQ(game.At("RoleEquipCultivateForm.topPanel").CellCount(), 1);
    EXPECT_FALSE(game.At("RoleEquipCultivateForm.btnRight").IsVisible());
}

TEST(HeroPages, HeroModelHoldsBothWeapons)
{
    TestGame game;
    const engine::Figure jarrow("Role1002"); // Jarrow holds a weapon in each hand
    for (const char* hand : {"WeaponR", "WeaponL"}) {
        const auto* weapon = jarrow.GetAnimator().Object().Find(hand)->FindInChildren<engine::Animator>();
        // ASSERT, not EXPECT, because the next line dereferences the pointer.
        ASSERT_TRUE(weapon) << hand;
        EXPECT_FALSE(weapon->SkinMatrices().empty()) << hand << ": invisible without a pose";
    }
}

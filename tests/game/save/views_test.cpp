/*
 * Builds view objects from saved records, ids and data rows, and checks the values they derive:
 * combat power, skill lists, icons, rewards, stage titles and attribute totals. The fixture fills
 * the item, hero, skill and weapon tables before each test, and the views find their rows there by
 * id, level or star. Tests that need more tables, such as chapters, add them before they build the
 * view. Ids link the tables, so changing one in the fixture means changing the rows and
 * expectations that refer to it.
 */
#include "game/core/enums/attributes.h"
#include "game/core/queries.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/weapons.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/records/activity_records.h"
#include "game/save/records/hero_records.h"
#include "game/save/records/progress_records.h"
#include "game/save/views/attribute_view.h"
#include "game/save/views/role_view.h"
#include "game/save/views/stage_view.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/data/put_rows.h"

using namespace engine;
using namespace game;

namespace {

// Hero 1001 with the skills 10012, 10013 and 10014, unlocked at level 1, 30 and 60, and the weapon 10010.
struct ViewsTest : BaseTest {
    ViewsTest()
    {
        PutRows<DRItem>(7, [](DRItem& row, int i) {
            row.Id = std::array{1001, 1002, 2008, 10011, 100101, 5001, 6001}[size_t(i)];
            // The quality equals the row index, so 1001, 1002 and 2008 have the qualities 0, 1 and
            // 2. The sorted stage rewards depend on this order.
            row.ItemQuality = i;
            row.RandomBoxId = row.Id == 5001 ? 77 : 0;
            row.ItemType = row.Id == 10011    ? ItemTypeEnum::ROLE_FRAG
                           : row.Id == 100101 ? ItemTypeEnum::WEAPON_FRAG
                           : row.Id == 5001   ? ItemTypeEnum::RewardBox
                                              : ItemTypeEnum::Gold;
        });
        PutRows<DRNewRoleBase>(1, [](DRNewRoleBase& row, int) {
            row.Id = 1001;
            row.RoleFragment = 10011;
            row.RoleWeapon = 10010;
            row.RoleLevel = {1, 60};
            row.RoleStar = {1, 5};
            row.RoleSkill = {10012, 10013, 10014};
            row.RoleSkillUnlock = {1, 30, 60};
        });
        PutRows<DRNewRoleLevel>(60, [](DRNewRoleLevel& row, int i) {
            row.Id = i + 1;
            row.RoleId = 1001;
            row.RoleLevel = i + 1;
            row.RoleCE = 100;
            // Each cost is a type, an item id and a count. The two counts of 0 show how the
            // upgrade list treats empty costs.
            row.RoleLevelCost = {{1, 1001, 0}, {1, 1002, 0}, {1, 2008, 4}};
        });
        PutRows<DRNewRoleStar>(5, [](DRNewRoleStar& row, int i) {
            row.Id = i + 1;
            row.RoleId = 1001;
            row.RoleStar = i + 1;
            row.RoleStarFactor = 1.5f;
            row.RoleLeveLimit = 60;
            row.RoleStarCostFirst = 10;
        });
        // Two levels per skill, including the weapon's skill.
        PutRows<DRNewRoleSkill>(8, [](DRNewRoleSkill& row, int i) {
            row.Id = i + 1;
            // Integer division puts two rows in each group: i = 2 and 3 give skill 10012 at levels
            // 1 and 2, with the powers 30 and 31.
            row.SkillGroup = 10011 + i / 2;
            row.SkillLevel = i % 2 + 1;
            // The weapon's skill has a power of 1000, so counting it by mistake would be obvious
            // in the hero's sum.
            row.SkillCE = std::array{1000, 1000, 30, 31, 20, 21, 5, 6}[size_t(i)];
            row.SkillType = row.SkillGroup == 10012 ? 2 : 1;
            row.SkillBuffValue = {"5"};
        });
        PutRows<DRNewWeaponBase>(1, [](DRNewWeaponBase& row, int) {
            row.Id = 10010;
            row.WeaponLevel = {1, 2};
            row.WeaponStar = {0, 1};
            row.WeaponFragment = 100101;
            row.SkillGroup = 10011;
        });
        PutRows<DRNewWeaponLevel>(2, [](DRNewWeaponLevel& row, int i) {
            row.Id = i + 1;
            row.WeaponId = 10010;
            row.WeaponLevel = i + 1;
            row.WeaponCE = 40;
        });
        PutRows<DRNewWeaponStar>(2, [](DRNewWeaponStar& row, int i) {
            row.Id = i + 1;
            row.WeaponId = 10010;
            row.WeaponStar = i;
            row.WeaponStarFactor = 1.2f;
            // Both stars give the weapon's skill level 1, which is the level of the only feature
            // row. Another level here would need its own feature row.
            row.SkillLevel = 1;
            row.WeaponAssetId = {10010};
        });
        PutRows<DRNewWeaponFeature>(1, [](DRNewWeaponFeature& row, int) {
            row.Id = 1;
            row.SkillGroup = 10011;
            row.SkillLevel = 1;
            row.Range = 9;
        });
    }
    // What has been logged once is remembered outside the fixture, so it is reset for the next
    // test.
    ~ViewsTest() override { ResetLogOnce(); }

    // Returns a record of hero 1001 at level 30 with 2 stars and weapon 10010. Each skill is given
    // as its unlocked flag, its slot counted from 0, and its level.
    static DBNewRoleInfo Saved(std::vector<DBNewSkillInfo> skills)
    {
        DBNewRoleInfo saved;
        saved.roleId = 1001;
        saved.roleLevel = 30;
        saved.roleStar = 2;
        saved.roleSkillInfoList = std::move(skills);
        saved.weaponInfo = std::make_shared<DBNewWeaponInfo>(DBNewWeaponInfo{10010, 1, 0, 0});
        return saved;
    }
};

TEST_F(ViewsTest, CombatPowerSumsLevelWeaponAndUnlockedSkills)
{
    const VONewRoleInfo hero(Saved({{true, 0, 1}, {true, 1, 1}, {false, 2, 1}}));
    EXPECT_EQ(hero.RoleCE, 248); // hero 1.5 × 100, weapon 1.2 × 40, skills 30 + 20
    // A view made from the id alone adds no skill power, although skill 10012 unlocks at level 1:
    // 150 + 48 = 198.
    EXPECT_EQ(VONewRoleInfo(1001).RoleCE, 198);

    // The sums above are taken before the handlers are set, so they contain no relic bonus.
    Scope scope;
    GetRelicCombatpowerAddition.SetHandler(scope, [](int) { return 0.5f; });
    // One extra level for hero 1001 raises both skills from level 1 to 2, hence 31 and 21 instead
    // of 30 and 20. The total is (198 + 31 + 21) × 1.5 = 375.
    GetRoleRelicTalentAddition.SetHandler(scope, [](int role, int) { return role == 1001 ? 1 : 0; });
    // The hero and the weapon give 198, the two skills 31 and 21. Relics multiply the sum by 1.5.
    EXPECT_EQ(VONewRoleInfo(Saved({{true, 0, 1}, {true, 1, 1}})).RoleCE, 375);
}

TEST_F(ViewsTest, HeroViewsFromEachSource)
{
    // The slots are saved out of order, 2 before 0, but the view lists them in slot order.
    const VONewRoleInfo gap(Saved({{true, 2, 1}, {true, 0, 2}}));
    ASSERT_EQ(gap.SkillInfoList.size(), 2u); // the record has no skill in slot 1
    EXPECT_EQ(gap.SkillInfoList[0].SkillId, 10012);
    EXPECT_EQ(gap.SkillInfoList[0].SkillLevel, 2);
    EXPECT_EQ(gap.SkillInfoList[1].SkillId, 10014);

    const VONewRoleInfo lent(1001, 30, 1, 2, 1, 2);
    EXPECT_EQ(lent.WeaponInfo.WeaponLevel, 2);
    std::string open;
    for (const auto& skill : lent.SkillInfoList) open += skill.IsUnlock ? "1" : "0";
    // At level 30 the skills for levels 1 and 30 are open, so the limit is inclusive, and the one
    // for level 60 is closed.
    EXPECT_EQ(open, "110");
    EXPECT_EQ(lent.GetAllCanUseSkillInfoList().size(), 3u); // includes the weapon's skill
    VONewRoleInfo limited = lent;
    // The limit changes the view itself, so it is applied to a copy. It removes one of the three
    // usable skills.
    limited.LimitBigSkill();
    EXPECT_EQ(limited.GetAllCanUseSkillInfoList().size(), 2u);

    // With true as the second argument the view has the highest level and skill levels found in
    // the rows.
    const VONewRoleInfo top(1001, true);
    EXPECT_EQ(top.RoleLevel, 60);
    EXPECT_EQ(top.SkillInfoList[2].SkillLevel, 2);
    EXPECT_TRUE(top.WeaponInfo.SkillInfo.IsUnlock);
    EXPECT_EQ(top.WeaponInfo.WeaponFeature->Range, 9);
    EXPECT_EQ(top.GetSkillInfoBySkillGroup(10011).SkillCE, 1000);
    // A group that belongs to neither the hero nor the weapon throws instead of returning an empty
    // skill.
    EXPECT_THROW(top.GetSkillInfoBySkillGroup(7), std::runtime_error);

    const VONewRoleInfo fresh(1001);
    EXPECT_EQ(fresh.RoleLevel, 1);
    EXPECT_TRUE(fresh.IsNewGain);
    ASSERT_EQ(fresh.UpgradeItemList.size(), 2u); // only the first cost with a count of 0 is removed
    EXPECT_EQ(fresh.UpgradeItemList[0].Id, 1002);
    EXPECT_EQ(fresh.RisingStarItemList[0].Id, 10011);
    EXPECT_EQ(fresh.RoleIcon, "Icon_Role/icon_role_10011");

    DBNewRoleInfo bare = Saved({});
    bare.weaponInfo = nullptr; // missing in older saves
    // Without a saved weapon the view falls back to the weapon named in the hero's base row.
    EXPECT_EQ(VONewRoleInfo(bare).WeaponInfo.WeaponId, 10010);
}

TEST_F(ViewsTest, ItemIconAndNameDependOnType)
{
    // A hero's fragment is named after the hero, so item 10011 leads back to 1001 through
    // RoleFragment. A weapon's fragment uses its own item id.
    EXPECT_EQ(VOItemInfo(10011, 1).Icon, "Icon_Prop/icon_piece_role_1001");
    EXPECT_EQ(VOItemInfo(10011, 1).Name, "text_name_piece_role_1001");
    EXPECT_EQ(VOItemInfo(100101, 1).Icon, "Icon_Prop/icon_piece_weapon_100101");
    EXPECT_EQ(VOItemInfo(100101, 1).Name, "text_name_piece_weapon_100101");
    EXPECT_EQ(VOItemInfo(1001, 1).Icon, "Icon_Prop/icon_item_1001");
    // No item row has the id 1, and the constructor throws for an unknown id.
    EXPECT_THROW(VOItemInfo(1, 1), std::runtime_error);

    VOItemInfo box(5001, 2, true);
    box.IsDouble = true;
    const VOItemInfo copy = box.CopySelf();
    EXPECT_FALSE(copy.IsVip || copy.IsDouble);
    EXPECT_EQ(copy.RandomBoxId, 77); // the copied box needs this id to be opened

    VOUIItemInfo cell = RewardUtility::VOItemInfoToVOUIItemInfo(box);
    EXPECT_EQ(cell.Type, UIItemTypeEnum::RewardBox);
    EXPECT_EQ(cell.PropSituation, 3);
    cell.ShowNumber = 9;
    // The copy takes its shown number from the item's count of 2, not from the 9 set on the cell.
    // Unlike the copy of an item, it keeps the marks that PropSituation stands for.
    EXPECT_EQ(cell.CopySelf().ShowNumber, 2);
    EXPECT_EQ(cell.CopySelf().PropSituation, 3);
    EXPECT_TRUE(VOItemInfo(cell).IsDouble);
}

TEST_F(ViewsTest, RewardsAreItemsOrHeroes)
{
    const auto cells = RewardUtility::VORewardInfoListToVOUIItemInfoList(
        RewardUtility::ParseRewardInfo(DRItem(), {{1, 1002, 50}, {7, 1002, 1}, {2, 1001, 1}}));
    // The reward with type 7 is skipped and leaves no gap, so the hero from the third entry is at
    // index 1.
    EXPECT_EQ(Errors.size(), 1u); // one error for the invalid reward
    Errors.clear();
    EXPECT_EQ(cells[0].Number, 50);
    EXPECT_EQ(cells[1].Type, UIItemTypeEnum::Role);
    EXPECT_EQ(cells[1].Quality, 3); // quality = stars + 2
    EXPECT_TRUE(cells[1].IsNew);
    // Type 3 is neither an item nor a hero here, so the item keeps the id 0 and there is no hero.
    const VORewardInfo none(DBRewardInfo({3, 1001, 1}));
    EXPECT_TRUE(none.ItemInfo.Id == 0 && !none.RoleInfo);
}

TEST_F(ViewsTest, StageRewardsAreSortedByQuality)
{
    PutRows<DRChapterBase>(1, [](DRChapterBase& row, int) {
        row.Id = 1;
        // The row's id differs from its chapter number, so the name is found only if the view
        // searches by Chapter.
        row.Chapter = 12;
        row.ChapterName = "Docks";
    });
    PutRows<DRChapterStage>(1, [](DRChapterStage& row, int) {
        row.Id = 1121;
        row.Chapter = 12;
        row.StageNumber = 3;
        row.RewardCommon = {{1, 1002, 1}, {1, 2008, 2}, {1, 2008, 3}, {1, 1001, 4}};
    });
    const VOStageInfo stage(DBStageInfo{1121, 2});
    EXPECT_EQ(stage.StageTitle, "12-3");
    EXPECT_EQ(stage.StageName, "text_name_stage_12_3");
    EXPECT_EQ(stage.ChapterName, "Docks");
    EXPECT_EQ(stage.StageState, 2);
    std::vector<int> counts;
    for (const VOUIItemInfo& reward : stage.RewardCommon) counts.push_back(reward.Number);
    // Higher quality comes first: 2008, then 1002, then 1001. The two rewards of 2008 stay
    // separate and keep their order, 2 before 3.
    EXPECT_EQ(counts, (std::vector{2, 3, 1, 4}));
}

TEST_F(ViewsTest, AttributesAddUpAndScale)
{
    using enum AttributeTypeEnum;
    VOAttributeInfo total{{ATTACK, 105}, {ATTACK_SPEED, 1.5f}, {HP, 333}};
    // Scaling comes first, so the added defence stays 3. Halves are cut off, 105 to 52 and 333 to
    // 166, and the attack speed is not scaled.
    total.ScaleAttribute(0.5f).AddAttributeInfo({{DEFENSE, 3}});
    EXPECT_EQ(total.ToString(), "属性详情：ATTACK : 52 | ATTACK_SPEED : 1.5 | HP : 166 | DEFENSE : 3 | ");
    EXPECT_THROW(total.GetValue(SHIELD), std::exception);
}

}

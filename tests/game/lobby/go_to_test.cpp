#include "engine/app/tables.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/chapter_map.h"
#include "game/lobby/go_to.h"
#include "game/lobby/ready_data.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/mall/mall_target.h"
#include "game/sdk/sdk_component.h"
#include "tests/game/data/put_rows.h"
#include "tests/game/lobby/won_stages.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {

struct FakePage : engine::Form { // replaces a form whose feature may not exist
    // Static, because the form system creates the page and the test never holds it. The value
    // outlives the page and is therefore reset before each source.
    static inline std::any OpenedWith;
    void OnOpen(const std::any& data) override { OpenedWith = data; }
};

struct Store : SdkChannel {
    // Static, so that a test can close the store after the channel has been handed over. The
    // fixture sets it back to true for each test.
    static inline bool IsOpen = true;
    SdkValue Call(const std::string& method, const std::vector<SdkValue>&) override
    {
        return method == "getCloudConfig" ? SdkValue(IsOpen ? "true" : "false") : SdkValue();
    }
};

// All forms that GoTo can open, a store, and a new player.
struct GoToTest : testing::Test {
    // The function given to SetTable captures nothing and returns pointers to these entries, so
    // the map must be static and outlive the fixture.
    static inline std::map<int, engine::FormInfo> Table;
    TestGame Game{{.IsToLobby = false}}; // not started yet: the tables are changed first
    engine::Forms& Forms = The<engine::Forms>();

    GoToTest()
    {
        // Gives five missions, 10001 to 10005, that open at player level 2, which a new player has
        // not reached.
        PutRows<DRDailyMissionBase>(5, [](DRDailyMissionBase& row, int i) {
            row.Id = 10001 + i;
            row.UnlockPlayerLevel = 2;
        });
        PutRows<DRDailyMissionStage>(5, [](DRDailyMissionStage& row, int i) {
            row.Id = i + 1;
            row.DailyMissionId = 10001 + i;
            row.Order = 1;
        });
        Game.ToLobby();
        Table.clear();
        for (const DRUIForm* row : engine::Rows<DRUIForm>().All())
            Table[row->Id] = {row->AssetName, row->UIGroupName, row->AllowMultiInstance, row->PauseCoveredUIForm};
        using enum UIFormId;
        // These entries overwrite the ones copied from the real table, so the forms share the
        // asset name under which FakePage is registered. Other forms keep their real entries.
        for (const UIFormId form : {TaskFrom, OffLineRewardForm, DailyMissionDetailsForm, TrialLandForm, MallForm,
                                    UIFormId::BattlePass, BackpackForm, RelicForm, DailyMissionForm, SigninForm})
            Table[int(form)] = {"Place", "Middle"};
        Forms.Add<FakePage>("Place");
        Forms.SetTable([](int id) { return Table.contains(id) ? &Table[id] : nullptr; });
        Store::IsOpen = true;
        The<SDKComponent>().InitSDK({}, std::make_unique<Store>());
    }

    bool IsOpen(UIFormId form) { return Forms.Find(form) != nullptr; }
    std::string Tip()
    {
        const std::string text = Game.At("TipsForm.inexactEnunciation.content").Text();
        Game.Run(3); // the tip fades out
        return text;
    }
};

struct Source {
    PropGetWayEnum Type;
    UIFormId Form;
    int Data = 0;                  // id of the mission or stage, or the PassType, that the opened form shows
    std::pair<int, int> Mall = {}; // tab and entry of the shop
    // Missions are locked by player level and not by a stage, so the test expects another tip for
    // them.
    bool IsMission() const { return Form == UIFormId::DailyMissionDetailsForm || Form == UIFormId::TrialLandForm; }
};
using enum PropGetWayEnum;
// The stage ids are the newest ones after all stages before 2011 are won: 2011 in normal mode and
// 1012 in hard mode. Data of 0 means that the page is opened without an id.
const Source Sources[] = {
    {NormalChapter, UIFormId::MenuReadyBattleForm, 2011},
    {Task, UIFormId::TaskFrom},
    {HangUp, UIFormId::OffLineRewardForm},
    {MoneySecondary, UIFormId::DailyMissionDetailsForm, 10003},
    {ExpSecondary, UIFormId::DailyMissionDetailsForm, 10001},
    {DiffChapter, UIFormId::MenuReadyBattleForm, 1012},
    {BreakthroughSecondary, UIFormId::DailyMissionDetailsForm, 10002},
    {ShopBlackMarket, UIFormId::MallForm, 0, {1, 0}},
    {TrialLand, UIFormId::TrialLandForm},
    {ShopDiamondExchange, UIFormId::MallForm, 0, {0, 0}},
    {ShopBoxGift, UIFormId::MallForm, 0, {1, 0}},
    {PropGetWayEnum::BattlePass, UIFormId::BattlePass},
    {Bag, UIFormId::BackpackForm},
    {ShopStrengthenMaterial, UIFormId::MallForm, 0, {0, 3}},
    {BattlePassBreak, UIFormId::BattlePass, 3},
    {ShopStrengthenHero, UIFormId::MallForm, 0, {0, 0}},
    {ShopStrengthenStar, UIFormId::MallForm, 0, {0, 2}},
    {BattlePassUpStar, UIFormId::BattlePass, 1},
    {BattlePassSkill, UIFormId::BattlePass, 4},
    {ShopStrengthenWeapon, UIFormId::MallForm, 0, {0, 1}},
    {ShopStrengthSkill, UIFormId::MallForm, 0, {0, 4}},
    {ShopViewProp, UIFormId::MallForm, 0, {2, 0}},
    {PropGetWayEnum::Recruit, UIFormId::RecruitForm},
};

}

// A locked source shows what unlocks it and keeps all pages open; an unlocked one closes them and opens its own.
TEST_F(GoToTest, EachSourceOfAnItemOpensItsPage)
{
    auto& basic = Edit(GetDRGameBasic());
    engine::Scope answers;
    // Answers with the mission's id itself, so the page receives a plain int that can be compared
    // with Source::Data, such as 10003.
    GetDailyMissionInfo.SetHandler(answers, [](int mission) { return std::any(mission); });
    // Only SettingForm is named as a form to close. PropInfoForm is open as well, to show that an
    // unlocked source closes the item's details too.
    const auto goToSource = [&](const Source& source) {
        for (const UIFormId form : {UIFormId::SettingForm, UIFormId::PropInfoForm}) Game.Open(form);
        FakePage::OpenedWith.reset();
        const bool isOpened = GoToForm(int(source.Type), {UIFormId::SettingForm});
        Game.Run(0.1f);
        return isOpened;
    };

    using Basic = DRGameBasic;
    // The loop runs over pointers to members to give all these features the same condition, stage
    // 1-4, which makes the expected tip the same for each.
    for (Ints Basic::*column : {&Basic::TaskUnlock, &Basic::OffLineUnLock, &Basic::HardModeUnlock, &Basic::ShopUnlock,
                                &Basic::SidebarUnlock, &Basic::StarWarorderunlock, &Basic::BreakWarorderunlock,
                                &Basic::SkillWarorderunlock, &Basic::RecruitUnlock})
        basic.*column = {1, 1, 4};
    basic.AdventureUnlock = {1}; // player level 1, so that each mission is only locked by its own UnlockPlayerLevel
    // Applies the changed conditions, since the game has already started with the old ones.
    The<FunctionUnlockManager>().FunctionUnlockCheck();
    for (const Source& source : Sources) {
        SCOPED_TRACE(int(source.Type));
        if (source.Type == NormalChapter) continue; // this source is always open
        EXPECT_FALSE(goToSource(source));
        EXPECT_EQ(Tip(), source.IsMission() ? "Opens at player level 2." : "Opens after 1-4.");
        EXPECT_TRUE(!IsOpen(source.Form) && IsOpen(UIFormId::SettingForm) && IsOpen(UIFormId::PropInfoForm));
    }

    WinAllBefore(2011);
    // Lifts the player above level 2 for the missions; the won stages open the rest.
    The<PlayerManager>().AddPlayerExp(1000);
    Game.ClearLobby(); // closes the announcement of the new player level
    for (const Source& source : Sources) {
        SCOPED_TRACE(int(source.Type));
        EXPECT_TRUE(goToSource(source));
        EXPECT_TRUE(IsOpen(source.Form));
        EXPECT_FALSE(IsOpen(UIFormId::SettingForm) || IsOpen(UIFormId::PropInfoForm));
        const bool isMall = source.Form == UIFormId::MallForm;
        // The lobby's shop button must be selected for the shop's sources and for no others.
        EXPECT_EQ(Game.At("MenuForm.bottomCom.shop").PageIndex() == 2, isMall);
        // The pointer form of any_cast gives null instead of throwing if the page got no data or
        // another type, and the check below then takes 0.
        const auto* data = std::any_cast<int>(&FakePage::OpenedWith);
        // The team page is the real form and records nothing, so its title shows which stage was
        // chosen.
        if (source.Form == UIFormId::MenuReadyBattleForm) {
            const std::string stage = The<ChapterManager>().GetVOStageInfo(source.Data).StageName;
            EXPECT_EQ(Game.At("MenuReadyBattleForm.TitlePanel.TitleText").Text(), stage);
        } else {
            EXPECT_EQ(data ? *data : 0, source.Data);
        }
        if (isMall) {
            EXPECT_EQ(Game.At("MallForm").PageIndex("panel"), source.Mall.first);
            const auto& [page, entry] = source.Mall;
            // The entry matters only on tab 0, whose list has to scroll to it.
            EXPECT_TRUE(page != 0 || Game.At("MallForm.rolePanel.panels").IsInView(entry));
        }
        // Closed so that the next source cannot pass because of a page left open.
        Forms.Close(source.Form);
    }

    EXPECT_TRUE(GoTo(Jump::HardMap));
    Game.Run(0.1f);
    EXPECT_EQ(The<ChapterMap>().GetSelectDiff(), StageDifficulty::Hard); // the difficulty stays selected

    Game.Open(UIFormId::PropInfoForm);
    // None of these numbers belongs to a source, so nothing may open.
    for (const int nothing : {0, -1, 23}) EXPECT_FALSE(GoToForm(nothing, {UIFormId::PropInfoForm}));
    EXPECT_TRUE(GoToForm(int(Bag))); // no list of forms to close was passed, so the item's details stay open
    EXPECT_TRUE(IsOpen(UIFormId::PropInfoForm));
    Store::IsOpen = false;
    // Both targets need the store. With the store closed they are refused without a tip.
    EXPECT_FALSE(GoTo(Jump::DiamondShop) || GoTo(Jump::SkillPass));
    Game.Run(0.1f);
    EXPECT_FALSE(Game.At("TipsForm.inexactEnunciation").IsVisible());
}

// If the player lacks diamonds, the shop for diamonds opens, and the form that needs them closes.
TEST_F(GoToTest, MissingItemsOpenTheirSources)
{
    The<ItemManager>().AddItem(ItemIdEnum::Diamond, 30, "test");
    // Read back instead of assuming 30, as the player may have had some before.
    const int held = The<ItemManager>().GetItemNum(ItemIdEnum::Diamond);
    EXPECT_TRUE(RequireItems(ItemIdEnum::Diamond, held));
    // One diamond too few while the shop is still locked: there is only a tip, because the
    // question would lead nowhere.
    EXPECT_FALSE(RequireItems(ItemIdEnum::Diamond, held + 1));
    Game.Run(0.1f);
    EXPECT_EQ(Tip(), "Not enough diamonds.");
    EXPECT_FALSE(IsOpen(UIFormId::PropsTipsForm));

    // Player level 1 is enough now, so the shop is open.
    Edit(GetDRGameBasic()).ShopUnlock = {1};
    The<FunctionUnlockManager>().FunctionUnlockCheck();
    Game.Open(UIFormId::SettingForm);
    Game.Open(UIFormId::TaskFrom); // going to the shop must close this page: it covers the lobby's bar
    // Cancel comes first and must leave everything as it was; the second round depends on
    // SettingForm still being open. Only the confirm button leads to the shop and closes the form.
    for (const char* button : {"btnCancel", "btnConfirm"}) {
        EXPECT_FALSE(RequireItems(ItemIdEnum::Diamond, held + 1, {UIFormId::SettingForm}));
        Game.Run(0.5f);
        EXPECT_EQ(Game.At("PropsTipsForm.window.propsTip.num").Text(), std::to_string(held));
        EXPECT_TRUE(IsOpen(UIFormId::SettingForm));
        Game.Press(std::string("PropsTipsForm.window.") + button);
        Game.Run(0.1f);
    }
    EXPECT_TRUE(IsOpen(UIFormId::MallForm) && !IsOpen(UIFormId::SettingForm) && !IsOpen(UIFormId::PropsTipsForm));
    // Tab 3 sells diamonds, unlike the tabs 0 to 2 used by the sources above.
    EXPECT_EQ(Game.At("MallForm").PageIndex("panel"), 3);
    EXPECT_FALSE(IsOpen(UIFormId::TaskFrom));

    // Bills have no shop question of their own: the item's details open on the page that lists its
    // sources, and the first one leads to the team page.
    EXPECT_FALSE(RequireItems(ItemIdEnum::Bill, 1)); // shows where to get bills
    Game.Run(0.5f);
    EXPECT_EQ(Game.At("PropInfoForm").PageIndex(), 1);
    EXPECT_EQ(Game.At("PropInfoForm.gotoPanel.gotoList.0.title").Text(), "Chapters");
    Game.Press("PropInfoForm.gotoPanel.gotoList.0.goto");
    Game.Run(0.1f);
    EXPECT_TRUE(IsOpen(UIFormId::MenuReadyBattleForm));
}

/*
 * Spends a sample player's daily offers, opens a form, moves the calendar just past the next
 * refresh and compares the visible texts with those of the same form opened once more. One game
 * and one player serve the whole loop, so a form meets the state that the earlier ones left
 * behind, and the calendar moves on for each form that gets that far. Differences are added as
 * failures without stopping, so a single run lists them for the whole set of forms.
 */
#include "engine/app/tables.h"
#include "engine/base/calendar.h"
#include "engine/base/lists.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/dev/sample_player.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/activities/signin_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/mall/battle_pass_manager.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "tests/game/ui/visible_texts.h"
#include "tests/test_game.h"

#include <regex>

using namespace game;
using engine::The;

namespace {

// Two forms show the data they were opened with, two look different each time they open.
const std::vector NotCompared{UIFormId::FinishForm, UIFormId::RoleLevelUpTipsForm, UIFormId::NewGuideForm,
                              UIFormId::TaskFrom};

// Uses everything that is available once a day.
void UseUpTheDay()
{
    The<ItemManager>().AddItem(ItemIdEnum::Diamond, 5000, "test");
    The<ItemManager>().AddItem(ItemIdEnum::Gold, 1500, "test");
    // Claims the day after the current count: with 2 days signed in, the argument is 3.
    The<SigninManager>().ReceiveSigninReward(The<SigninManager>().GetCurrentSigninDays() + 1);
    The<VipManager>().CollectDaliyGift(The<VipManager>().GetPlayerCurrentVipId());
    for (const PassType pass : {PassType::Star, PassType::Fund, PassType::Breakthrough, PassType::Skill})
        The<BattlePassManager>().CollectFreeGift(pass);
    auto& missions = The<DailyMissionManager>();
    for (const DRDailyMissionBase* row : GetDRDailyMissionBaseAll()) {
        // The attempts of TrialLand are used up further down through its own manager.
        if (row->Id == DailyMissionManager::TrialLand) continue;
        const int stage = GetDRDailyMissionStagesByID(row->Id).front()->Id;
        missions.StagePass(row->Id, stage);
        // Swipes the stage that was just passed until the manager refuses. The loop relies on the
        // method returning false at some point.
        while (missions.SwipeDailyMissionStage(stage)) {}
    }
    The<OffLineRewardManager>().FastHangup();
    while (The<TrialLandManager>().HasChalleng()) The<TrialLandManager>().UpdateChalleng();
    auto& shop = The<MallManager>();
    for (const auto& panel : shop.ExchangeModule.GetRoleShopRoleVOData())
        shop.ExchangeModule.Buy(panel.GiftList.at(0));
    shop.ExchangeModule.Buy(shop.ExchangeModule.GetTrialLandShopVOData().GiftList.at(0));
    shop.Chests.BuyBox0(shop.Chests.GetVOInfo()[0]);
}

}

// When a new day begins, an open page must show the same as a page that is opened afterwards.
TEST(NewDay, OpenPagesShowTheNewDay)
{
    const engine::TemporaryFolder folder;
    // The save must be written before the game starts with this folder. The folder is declared
    // before the game and therefore outlives it.
    WriteSamplePlayer("content/samples/player", folder.Path);
    TestGame game({.DataFolder = folder.Path});
    auto& forms = The<engine::Forms>();
    const auto open = [&](UIFormId id) {
        game.ClearLobby();
        game.Open(id, forms.Sample(id));
        game.Run(6); // wait for animations of numbers and cells
        return forms.Find(id);
    };
    const auto readForm = [&](UIFormId id) {
        engine::Form* form = forms.Find(id);
        // A form that has closed itself reads as an empty map, so there is no null to dereference.
        return form ? ReadVisibleTexts(*form->RootWidget()) : VisibleTexts();
    };
    // Matches "3h", "5 min" and "12:30". The word boundary keeps out "5 stars", where a letter
    // follows the "s".
    static const std::regex time("[0-9]+ ?(d|h|min|s)\\b|[0-9]+:[0-9]+");
    int compared = 0;
    for (const DRUIForm* row : engine::Rows<DRUIForm>().All()) {
        const UIFormId id = UIFormId(row->Id);
        if (!forms.Has(id) || engine::Contains(NotCompared, id)) continue;
        // A form that is open before the test touches it is not closed by this loop. Its second
        // open(id) is called without a Close before it.
        const bool isAlwaysOpen = forms.Find(id) != nullptr;
        // Must come before opening: the page then shows used-up offers, and one that misses the
        // new day differs from the reopened page.
        UseUpTheDay();
        if (!open(id)) continue; // skip forms that close by themselves
        The<engine::Calendar>().Set(The<engine::Calendar>().NextRefresh() + engine::TimeSpan::Seconds(1));
        game.Run(3);
        const VisibleTexts old = readForm(id);
        if (!isAlwaysOpen) forms.Close(id);
        open(id);
        const VisibleTexts reopened = readForm(id);
        for (const auto& [path, now] : reopened) {
            const auto before = old.find(path);
            // "(hidden)" contains no time, so a widget that appears only after reopening is
            // reported even if it shows a countdown.
            const std::string was = before == old.end() ? "(hidden)" : before->second;
            // Countdowns go on between the two readings, so a change from "12:30" to "12:24"
            // passes. A change from "3" to "5h" is reported, because both sides must contain a
            // time.
            if (was != now && !(std::regex_search(was, time) && std::regex_search(now, time)))
                ADD_FAILURE() << row->AssetName << path << ": \"" << was << "\", after reopening \"" << now << "\"";
        }
        if (!isAlwaysOpen) forms.Close(id);
        ++compared;
    }
    // Guards against a run that passes because nearly every form was skipped; at least 31 must get
    // through.
    EXPECT_GT(compared, 30);
}

/*
 * Fills the tower page and its two pop-up panels, and turns taps into calls on TrialLandManager.
 * The tower's state is not kept here: each Refresh asks the manager for a fresh snapshot and draws
 * from it. A tap that collects or buys a reward goes to the manager, which fires an event on
 * success; the panel listens for that event and calls Invalidate to show the new state. Starting a
 * run only opens the page that prepares the battle; the run itself is counted by the manager.
 */
#include "game/meta/activities/trial_land_form.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/red_dots.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/ready_data.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/mall/exchange_gift_module.h"
#include "game/meta/mall/mall_events.h"
#include "game/meta/mall/mall_panels.h"
#include "game/save/views/daily_mission_view.h"
#include "game/save/views/pictures.h"

#include <algorithm>

namespace game {

using engine::Text;

namespace {
// The cells with the rewards for a layer of the trial tower.
struct RewardCells : View {
    using View::View;
    void Show(const std::vector<VOUIItemInfo>& rewards) { FillList<PropItem>("", rewards); }
};
}

// ---- Daily rewards

void TrialLandDialyRewardPanel::Bind()
{
    BindClick("bg", UISounds::Click, [this] { SetVisible(false); });
    BindClick("dailyReward.close", UISounds::Click, [this] { SetVisible(false); });
    BindClick("dailyReward.tipsClose", [this] { Root().SetPage("tip", 0); });
    // Collects everything that is ready at once. The manager fires no event if nothing was ready,
    // so the panel is then not redrawn.
    BindClick("dailyReward.receive", UISounds::Click, [] { The<TrialLandManager>().ReceiveDailyReward(); });
    OnSuccess<DBTrialLandDailyRewardReceivedEvent>([this](const auto&) { Invalidate(); });
}

void TrialLandDialyRewardPanel::Refresh()
{
    const auto info = The<TrialLandManager>().GetTrialLandDailyRewardInfo();
    Widget& page = At("dailyReward");
    // Hides the tip on the first fill only, so that a later refresh, such as the one after
    // collecting, leaves an open tip alone.
    if (IsFirstFill()) Root().SetPage("tip", 0);
    page.At("receive").SetEnabled(info.HasReward);
    // The divisor is at least 1, so an empty tower gives no division by zero. The casts keep the
    // fraction: layer 30 of 120 fills 0.25 of the bar, where integers would give 0.
    page.At("progressImg").SetAmount(float(info.CurrentLayer) / float(std::max(info.TotalLayer, 1)));
    page.At("progressText").SetText(Format("{0}/{1}", info.CurrentLayer, info.TotalLayer));
    FillList("dailyReward.rewardList", info.DailyReward,
             [this](Widget& cell, const VOTrialLandDailyRewardItemInfo& reward) {
                 cell.SetPage(reward.Status == 0);
                 cell.At("layer").SetText(Text("text_trial_Clearance", reward.Layer));
                 cell.At("icon").SetPicture(Format("Icon_Prop/trialLandDailyReward_{0}", reward.GiftIconId));
                 // Copies the contents, because the snapshot they come from is gone by the time of
                 // the tap. The cell is captured by reference, so it must still exist when its
                 // handler runs.
                 cell.OnClick([this, &cell, contents = reward.RewardInfo] {
                     PlayUISound(UISounds::Click);
                     ShowContents(cell, contents);
                 });
             });
}

void TrialLandDialyRewardPanel::ShowContents(const Widget& cell, const std::vector<VOUIItemInfo>& contents)
{
    Widget &page = At("dailyReward"), &tip = page.At("rewardInfo");
    const Vec2 position = cell.PointIn(page);
    // Sets the width first, because the horizontal position below depends on it. Three items give
    // 3 × 122 + 18 = 384.
    tip.SetWidth(float(contents.size()) * 122 + 18);
    // Centres the tip on the chest, then keeps it 12 from both sides of the page. On a page 720
    // wide, a chest 100 wide at 600 would put a tip of 384 at 458, which is clamped to 324. The
    // page must be at least 24 wider than the tip, because std::clamp needs its bounds in order.
    tip.SetX(std::clamp(position.X + (cell.Width() - tip.Width()) / 2, 12.f, page.Width() - tip.Width() - 12));
    tip.SetY(position.Y + cell.Height()); // below the chest: above it, the tip would cover the title
    FillList<PropItem>("dailyReward.rewardInfo.list", contents);
    Root().SetPage("tip", 1);
}

// ---- Discounted packs

void TrialLandHelpRewardPanel::Bind()
{
    BindClick("bg", UISounds::Click, [this] { SetVisible(false); });
    OnSuccess<DBTrialLandHelpRewardReceivedEvent>([this](const auto&) { Invalidate(); });
}

void TrialLandHelpRewardPanel::Refresh()
{
    const auto info = The<TrialLandManager>().GetTrialLandHelpRewardInfo();
    FillList("panel.reward", info.Rewards, [&](Widget& cell, const VOTrialLandHelpRewardItemInfo& help, int index) {
        // With a progress of 2.5, the first bar gets 1.5 and is clamped to full, the second gets
        // 0.5, and the third gets -0.5 and stays empty. The last milestone has no bar, because
        // nothing follows it.
        const float progress = info.Progress - 1 - float(index); // progress from this milestone to the next, 0–1
        cell.At("way").SetVisible(index + 1 < int(info.Rewards.size()));
        cell.At("way").SetAmount(std::clamp(progress, 0.f, 1.f));
        // The status serves directly as the page number, so the pages of the cell must keep the
        // order of the status values.
        cell.SetPage(help.RewardStatus);
        cell.At("layer").SetText(std::to_string(help.Layer));
        cell.At("orgDiamond").SetText(std::to_string(help.OriginalPrice));
        cell.At("left").SetText(Format("×{0}", help.Remaining));
        cell.At("buy.num").SetText(std::to_string(help.CurrentPrice));
        // Copies only the id, since the snapshot does not outlive this refresh. A successful
        // purchase needs no handling here: its event redraws the panel.
        cell.At("buy").OnClick([id = help.Id] {
            if (!The<TrialLandManager>().BuyHelpReward(id)) PlayUISound(UISounds::Refused);
        });
        ViewOf<RewardCells>(cell.At("reward")).Show(help.Reward);
    });
}

// ---- Page

void TrialLandForm::Bind()
{
    // The button handlers use both pointers without a null check, so they must be set before the
    // first tap.
    m_Daily = &Panel<TrialLandDialyRewardPanel>("dailyReward");
    m_Help = &Panel<TrialLandHelpRewardPanel>("helpReward");
    BindClick("dailyRewardBtn", UISounds::Click, [this] { m_Daily->Open(); });
    BindClick("helpRewardBtn", UISounds::Click, [this] { m_Help->Open(); });
    BindRedDot(RedDots::TrialLandDailyReward, "dailyRewardBtn.redtag.effect");
    BindRedDot(RedDots::TrialLandHelp, "helpRewardBtn.redtag.effect");
    // Has no click sound of its own, because BeginBattle chooses between the normal and the
    // refusing sound.
    BindClick("currentLayer.beginBattleBtn", [this] { BeginBattle(); });
    BindCloseButton("closeBtn", UISounds::Click);
    OnSuccessOrTip<DBCommodityBuyEvent>([this](const DBCommodityBuyEvent& event) {
        if (event.CommodityInfo.Type == GoodsKind::TrialShop) Invalidate();
    });
    // Refills only the shop, since a full Refresh would pass false and the cells would not learn
    // that the goods were restocked.
    OnSuccess<DBExchangeGiftRefreshEvent>([this](const DBExchangeGiftRefreshEvent& event) {
        if (event.ShopType == GoodsKind::TrialShop) ShowShop(true);
    });
}

void TrialLandForm::Refresh()
{
    const auto info = The<TrialLandManager>().GetVOTrialLandInfo();
    // Can be negative if more runs were started than the total now allows. The text below then
    // shows 0.
    const int remainingRuns = info.TotalChallengeNumber - info.CurrentChallengeNumber;
    Widget& layer = At("currentLayer");
    layer.At("layer").SetText(Format("{0}/{1}", info.CurrentLayer, info.TotalLayer));
    layer.At("tips").SetVisible(info.Pass);
    // The second value is the first layer above this difficulty: with a total of 30, the tip names
    // layer 31.
    if (info.Pass) layer.At("tips").SetValues(info.NextLayerUnlockStage, info.TotalLayer + 1);
    layer.At("beginBattleBtn").SetPage(remainingRuns > 0);
    layer.At("beginBattleBtn.runs")
        .SetText(Format("[color={0}][{1}/{2}][/color]", remainingRuns > 0 ? "#fbc33c" : "#a7a7a7",
                        std::max(remainingRuns, 0), info.TotalChallengeNumber));
    At("gold").SetText(std::to_string(GetItemNum(int(ItemIdEnum::Gold))));
    ShowShop(false);
}

void TrialLandForm::ShowShop(bool isRestocked)
{
    // The page has a single shop, wrapped in a list of one so that FillList can draw it.
    FillList("shop", std::vector{GetTrialLandShop()}, [&](Widget& cell, const VOExchangePanelInfo& goods) {
        ViewOf<ShopPanel>(cell).Show(goods, isRestocked);
    });
}

void TrialLandForm::BeginBattle()
{
    // Asks the manager again instead of relying on the drawn page, because the count may have
    // changed since the last refresh.
    const auto info = The<TrialLandManager>().GetVOTrialLandInfo();
    if (info.CurrentChallengeNumber >= info.TotalChallengeNumber) {
        PlayUISound(UISounds::Refused);
        return CommonUtility::FlyUIText("挑战次数不足！");
    }
    PlayUISound(UISounds::Click);
    // Takes the first stage listed for this daily mission, so the table must have at least one row
    // for the id.
    const VODailyMissionStageInfo stage(*GetDRDailyMissionStagesByID(info.DailyID).front(), 1);
    The<engine::Forms>().Open(UIFormId::MenuReadyBattleForm,
                              MenuReadyBattleFormData{BattleModeEnum::ROADOFTRIAL, VOStageInfo(stage)});
}

}

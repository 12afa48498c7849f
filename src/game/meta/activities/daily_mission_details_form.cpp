/*
 * Fills the page of one daily mission and turns the buttons of its stage rows into sweeps,
 * purchases, adverts or the preparation of a battle. Each row keeps a copy of its stage from Show,
 * but its button handlers ask DailyMissionManager for the current counters. A sweep goes through
 * SwipeDailyMissionStage, whose event makes the page refresh and hand fresh data to all rows.
 */
#include "game/meta/activities/daily_mission_details_form.h"

#include "engine/app/texts.h"
#include "game/core/adverts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/lobby/go_to.h"
#include "game/lobby/ready_data.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/prop_item.h"
#include "game/save/views/pictures.h"
#include "game/ui/advert_button.h"

namespace game {

constexpr UISoundId MissionSound = 90102;
constexpr UISoundId SweepSound = 90103;
constexpr UISoundId AdvertSweepSound = 90104;
constexpr UISoundId CloseMissionSound = 90105;

using engine::Text;

// ---- A stage in the list

void DailyMissionStageItem::Bind()
{
    BindClick("sweep", SweepSound, [this] { OnBtnSweep(); });
    BindClick("diamond", SweepSound, [this] { OnBtnDiamondSweep(); });
    BindClick("adSweep", AdvertSweepSound, [this] { OnBtnAdsSweep(); });
    BindClick("challenge", MissionSound, [this] { OnBtnChallenge(); });
}

void DailyMissionStageItem::Show(const VODailyMissionInfo& mission, size_t stage)
{
    // The handlers run long after `mission` is gone, so the row needs its own copy. An index
    // outside the list throws here.
    m_Stage = mission.DailyMissionStageInfoList.at(stage);
    const auto* next = mission.NextStage();
    Root().SetPage("state", int(mission.ButtonOf(stage)));
    Root().SetPage("difficulty", m_Stage.Order - 1);
    At("difficultyTxt").SetText(Text(Format("text_Dailycopy_Difficulty{0}", int(stage) + 1)));
    At("difficultylList").SetCells(int(stage) + 1);
    At("condition").SetText(Text("text_Dailycopy_Unlock", "[color=#ffb400]" + m_Stage.UnlockStageStr + "[/color]"));
    // `next` is null once all unlocked stages are passed; then no row is marked as recommended.
    const bool isNext = next && next->StageId == m_Stage.StageId;
    At("recommend").SetVisible(isNext);
    At("challenge").SetPage(isNext);
    At("adSweep.num").SetValues(mission.AdsSweepTimes);
    ShowAdvertState(At("adSweep"), true, {.AcceptsTickets = false});
    // Comes after ShowAdvertState so that a used-up counter has the last word on whether the
    // button is enabled.
    if (mission.AdsSweepTimes < 1) At("adSweep").SetEnabled(false);
    // Number of sweeps already paid for today, as the first one was free. With a maximum of 3: 3
    // left gives -1 (still free, no price to show), 2 left gives 0 (first price), 1 left gives 1
    // (second price).
    const int paid = mission.MaxSweepTimes - mission.SweepTimes - 1;
    if (paid >= 0)
        At("diamond.num").SetText(std::to_string(The<DailyMissionManager>().GetBuyPrice(mission.ID, paid, 1)));
    FillList<PropItem>("list", m_Stage.StageRewards);
}

void DailyMissionStageItem::OnBtnSweep() { The<DailyMissionManager>().SwipeDailyMissionStage(m_Stage.StageId); }

void DailyMissionStageItem::OnBtnDiamondSweep()
{
    auto& missions = The<DailyMissionManager>();
    // The row was filled from this mission's saved entry, so the pointer is not null.
    const DBDailyMissionInfo& today = *missions.GetDBDailyMissionInfo(m_Stage.DailyMissionId);
    const int paid = today.maxSweepTimes - today.sweepTimes - 1; // below 0 if a new day has just reset the sweeps
    const int price = paid < 0 ? 0 : missions.GetBuyPrice(m_Stage.DailyMissionId, paid, 1);
    // Affordability is checked before the sweep because the diamonds are taken after it.
    if (!RequireItems(ItemIdEnum::Diamond, price, {UIFormId::DailyMissionDetailsForm, UIFormId::DailyMissionForm}))
        return;
    // Holds the sweep and its payment together in one transaction until the end of this method. A
    // refused sweep returns false and costs nothing.
    const DBService::Transaction purchase;
    if (missions.SwipeDailyMissionStage(m_Stage.StageId))
        The<ItemManager>().RemoveItem(ItemIdEnum::Diamond, price, Format("日常本{0}扫荡-钻石", m_Stage.StageId));
}

void DailyMissionStageItem::OnBtnAdsSweep()
{
    static constexpr const char* placements[] = {"关卡模式扫荡", "蜘蛛领地扫荡", "剧情模式扫荡", "阵地防御扫荡",
                                                 "逃亡模式扫荡"};
    // Used as an index into `placements`. A mode beyond the table gets an empty placement name
    // instead of a read past the end.
    const auto mode = size_t(m_Stage.StageMode);
    const Ref<Widget> button = &At("adSweep");
    // Blocks a second tap while the advert runs. The callback must lift this again for every
    // outcome, or the button would stay dead.
    button->SetTouchable(false);
    // Asks the manager again, since the counter may have changed after the row was drawn.
    const auto hasReward = [this] {
        return The<DailyMissionManager>().GetDailyMissionInfo(m_Stage.DailyMissionId).AdsSweepTimes > 0;
    };
    // The callback copies the stage id, so it sweeps the stage that was tapped even if the row
    // shows another one by then. The button may be gone when the advert ends, hence the test
    // before it is used.
    WatchAdvert(mode < std::size(placements) ? placements[mode] : "", hasReward,
                [button, stage = m_Stage.StageId](Outcome outcome) {
                    if (outcome == Outcome::Done) The<DailyMissionManager>().SwipeDailyMissionStage(stage);
                    if (outcome == Outcome::Failed) CommonUtility::FlyUIText(Text("text_Dailycopy_adfail"));
                    if (button) button->SetTouchable(true);
                },
                {.AcceptsTickets = false});
}

void DailyMissionStageItem::OnBtnChallenge()
{
    const auto mission = The<DailyMissionManager>().GetDailyMissionInfo(m_Stage.DailyMissionId);
    const auto* next = mission.NextStage();
    // Passed stages and those further ahead are turned away with a hint; a battle is offered for
    // the next stage alone.
    if (!next || next->StageId != m_Stage.StageId) return CommonUtility::FlyUIText(Text("text_Dailycopy_hint"));
    The<engine::Forms>().Open(UIFormId::MenuReadyBattleForm,
                              MenuReadyBattleFormData{BattleModeEnum(m_Stage.StageMode), VOStageInfo(m_Stage)});
}

// ---- Page

std::any DailyMissionDetailsForm::Sample() { return GetDailyMissionInfo(DailyMissionId::Breakthrough); }

void DailyMissionDetailsForm::Bind()
{
    BindCloseButton("return", CloseMissionSound);

    RefreshOn<AdsLoadedRefreshEvent>();
    OnSuccessOrTip<DBDailyMissionSwipeEvent>([this](const auto&) { Refresh(); });
    OnSuccess<DBDailyMissionChallengeTimesUpdateEvent>([this](const auto& event) {
        if (event.IsBuy) CommonUtility::FlyUIText(event.Message);
        Refresh();
    });
}

void DailyMissionDetailsForm::Refresh()
{
    // The data that the page was opened with is a snapshot. Its ID is all that is used; the
    // counters are read anew, or a sweep would not show up here.
    const auto mission = The<DailyMissionManager>().GetDailyMissionInfo(Need<VODailyMissionInfo>().ID);
    // A full counter means that today's free sweep is unused. The page then shows 1, not the whole
    // counter: 3 of 3 left appears as 1 free sweep, 2 of 3 as 2 purchases.
    const bool isFree = mission.SweepTimes == mission.MaxSweepTimes;
    At("icon").SetPicture(Pictures::Address("Ui_DailyMissionDetails/Levell_bg_changjing", mission.ID));
    At("mainTitle").SetText(mission.Name);
    At("times").SetText(Text(isFree ? "text_Dailycopy_Numberofsweeps" : "text_Dailycopy_Purchases"));
    At("timesNumber").SetText(std::to_string(isFree ? 1 : mission.SweepTimes));
    Root().SetPage("isHideTime", !mission.StageList.empty());
    FillList(
        "list", mission.DailyMissionStageInfoList,
        [&](Widget& cell, const VODailyMissionStageInfo&, int index) {
            cell.SetName("Item_" + std::to_string(index));
            // The row gets the whole mission, because its button depends on the shared counters
            // and on whether the following stage is passed.
            ViewOf<DailyMissionStageItem>(cell).Show(mission, size_t(index));
        },
        CellAnimation{
            .Delay = 0.1f, .Interval = 0.05f, .Duration = 0.25f, .FadeDuration = 0.25f, .SlideDistance = 200});
}

}

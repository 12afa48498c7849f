/*
 * Lists the daily missions as cards and opens the page of the one that is tapped. Refresh takes a
 * new list of views from DailyMissionManager and gives each card its own copy, which OnClick uses
 * later. The trial tower sits in the same list, but its red dot comes from TrialLandManager and
 * its card leads to a separate page.
 */
#include "game/meta/activities/daily_mission_form.h"

#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "game/core/asset_ids.h"
#include "game/core/form_ids.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/items/prop_item.h"

#include <algorithm>

namespace game {

constexpr UISoundId ChooseMissionSound = 90002;

using engine::Text;

// ---- A mission in the list

// True if the player can fight, sweep or collect a reward in this mission today.
static bool HasSomethingToDo(const VODailyMissionInfo& mission)
{
    if (mission.State != VODailyMissionInfo::Open) return false;
    // A full sweep counter means that the free sweep is still there. Once it is used, only a stage
    // left to win keeps the red dot on.
    if (mission.Type != DailyMissionType::ROADOFTRIAL)
        return mission.NextStage() || mission.SweepTimes == mission.MaxSweepTimes;
    // The tower's stages are all marked as locked in its view, so NextStage would find nothing;
    // its own manager has to answer.
    const auto& tower = The<TrialLandManager>();
    return tower.HasChalleng() || tower.DailyRewardRedTag() || tower.HelpRewardRedTag();
}

void DailyMissionCard::Bind()
{
    BindClick("click", [this] { OnClick(); });
}

void DailyMissionCard::Show(const VODailyMissionInfo& mission)
{
    m_Mission = mission;
    Widget& card = At("click.com");
    // The values of State double as page numbers of the card: 0 locked, 1 open, 2 never opens.
    card.SetPage(mission.State);
    card.At("red.effect").SetVisible(HasSomethingToDo(mission));
    card.At("title").SetText(Text("text_Dailycopy_title_" + std::to_string(mission.ID)));
    card.At("describe").SetText(Text(Format("text_Dailycopy_title_describe{0}", int(mission.Type))));
    card.At("condition")
        .SetText(mission.State == VODailyMissionInfo::NeverOpens
                     ? Text("text_main_prompt_unlock")
                     : Text("text_Dailycopy_Unlock", mission.UnlockStageStr));
    card.At("icon").SetPicture(mission.ItemIcon);
    card.At("zhibiao").SetPicture(mission.ZhibiaoIcon);
    FillList("click.com.list", mission.RewardList,
             [this](Widget& cell, const VOUIItemInfo& reward) { ViewOf<PropDetailsItem>(cell).SetShow(reward); });
}

void DailyMissionCard::OnClick() const
{
    // A tap on a closed mission has no effect, not even a sound.
    if (m_Mission.State != VODailyMissionInfo::Open) return;
    PlayUISound(ChooseMissionSound);
    auto& forms = The<engine::Forms>();
    if (m_Mission.Type == DailyMissionType::ROADOFTRIAL) return void(forms.Open(UIFormId::TrialLandForm));
    // The details page takes just the ID from this copy and loads current counters itself.
    forms.Open(UIFormId::DailyMissionDetailsForm, m_Mission);
}

// ---- Page

void DailyMissionForm::Bind()
{
    ShowCountdown(
        "refreshTime", [] { return The<engine::Calendar>().NextRefresh(); }, "text_shop_1_refresh");
}

void DailyMissionForm::Refresh()
{
    FillList(
        "list", The<DailyMissionManager>().GetDailyMissionInfoList(),
        [&](Widget& cell, const VODailyMissionInfo& mission, int index) {
            cell.SetName("Item_" + std::to_string(index));
            ViewOf<DailyMissionCard>(cell).Show(mission);
        },
        SlideIn(0.1f));
}

}

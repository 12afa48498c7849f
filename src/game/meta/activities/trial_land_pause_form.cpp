/*
 * Builds the page shown while a tower run is paused, from the run's gold and its talents grouped
 * by owner. Opening the page pauses the battle, and both the close button and a confirmed give-up
 * resume it before the page closes. Refresh fills one row per owner, each row fills its own list
 * of talents, and a tap on a talent travels back through OnPick to ShowTips, which fills the tips
 * panel.
 */
#include "game/meta/activities/trial_land_pause_form.h"

#include "engine/app/texts.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud/pause_form.h"
#include "game/core/asset_ids.h"
#include "game/core/dialogs.h"
#include "game/meta/activities/role_talent_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/items/prop_item.h"
#include "game/save/views/pictures.h"

namespace game {

using engine::Text;

void TrialLandTalentRow::Show(const VOTrialLandPauseInfo& owner)
{
    Root().SetPage("talents", !owner.TalentList.empty());
    Root().SetPage("team", owner.RoleId == 0);
    // RoleId 0 stands for the whole team, which has no hero icon to load, so the "team" page state
    // is shown instead.
    if (owner.RoleId != 0) At("icon.icon").SetPicture(Pictures::RoleIcon(owner.RoleId));
    FillList("list", owner.TalentList, [this](Widget& cell, const VORoleHaveTalentListInfo& talent) {
        cell.SetPage(talent.Quality);
        cell.At("icon").SetPicture(Pictures::Address("Icon_Talent/talent_", talent.TalentIcon));
        cell.At("number").SetText(std::to_string(talent.Number));
        // The handler keeps its own copy of the talent, because it runs long after the list passed
        // to Show may be gone. It reads OnPick at the moment of the tap.
        cell.OnClick([this, talent] {
            PlayUISound(UISounds::Click);
            OnPick(talent);
        });
    });
}

void TrialLandPauseForm::Bind()
{
    BindClick("panel.closeBtn", UISounds::Click, [this] {
        PauseForm::PauseGame(false);
        Close();
    });
    BindClick("panel.giveUp", UISounds::Click, [this] { GiveUpBtn(); });
    BindClick("panel.tipsCloseBtn", [this] { At("panel").SetPage("tips", 0); });
}

void TrialLandPauseForm::OnOpened()
{
    PauseForm::PauseGame(true);
    At("panel").SetPage("tips", 0);
}

void TrialLandPauseForm::Refresh()
{
    const auto gold = The<TrialLandManager>().GetRewardInfo();
    At("panel").SetPage("gold", gold ? 1 : 0);
    if (gold) ViewOf<PropItem>(At("panel.reward")).Show(*gold);
    FillList("panel.talentList", The<RoleTalentManager>().GetVOHaveTalentInfo(),
             [this](Widget& cell, const VOTrialLandPauseInfo& owner) {
                 auto& row = ViewOf<TrialLandTalentRow>(cell);
                 row.OnPick = [this](const auto& talent) { ShowTips(talent); };
                 row.Show(owner);
             });
}

void TrialLandPauseForm::ShowTips(const VORoleHaveTalentListInfo& talent)
{
    const std::string id = std::to_string(talent.TalentId);
    // The text receives the value of a single pick. With Number 3 a second sentence states the
    // count; with Number 1 it is left out.
    std::string describe = Text("text_des_talent_" + id, talent.Addition);
    if (talent.Number > 1) describe += Text("text_trial_talentincrease", talent.Number);
    At("panel").SetPage("tips", 1);
    Widget& tips = At("panel.tipsPanel");
    tips.SetPage(talent.Quality);
    tips.At("name").SetText(Text("text_name_talent_" + id));
    tips.At("describe").SetText(describe);
}

void TrialLandPauseForm::GiveUpBtn()
{
    Confirm({.ConfirmCallBack =
                 [page = Ref<engine::Form>(this), this] {
                     if (!page || !page->IsOpen()) return;
                     const auto* data = Data<PauseFormData>();
                     // Copied before Close, so that the call below no longer depends on the form's
                     // data. It runs last, when the game is resumed and the page is closed.
                     const auto giveUp = data ? data->SkipCallBack : nullptr;
                     PauseForm::PauseGame(false);
                     Close();
                     if (giveUp) giveUp();
                 },
             .Title = Text("text_trial_hint1"),
             .Content = Text("text_trial_hint2"),
             .CancelText = Text("text_trial_Cancel"),
             .OkText = Text("text_trial_Sure"),
             .BackKeyAnswer = ConfirmTipsFormData::Cancel});
}

}

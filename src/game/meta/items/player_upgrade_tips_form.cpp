/*
 * Fills the page for a new player level and plays the icon's flight to the lobby. OnOpened picks
 * the feature to announce, makes its lobby button transparent and keeps the button in m_MenuBtn.
 * CloseBtn reads m_MenuBtn: with a button it plays the flight and closes afterwards, without one
 * it closes at once. OnClosed makes the button opaque again, queues the granted rewards and calls
 * the caller's callback.
 */
#include "game/meta/items/player_upgrade_tips_form.h"

#include "engine/app/texts.h"
#include "engine/gui/tweens.h"
#include "game/core/asset_ids.h"
#include "game/core/form_ids.h"
#include "game/data/cell_readers.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/menu_form.h"
#include "game/meta/items/function_info.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/reward_popup.h"

namespace game {

using engine::Text;

std::any PlayerUpgradeTipsForm::Sample() { return VOPlayerUpgradeTipData{4, 5}; }

// Returns the names of the daily missions that the player's new levels have unlocked.
static std::string OpenedMissions(const VOPlayerUpgradeTipData& data)
{
    std::vector<std::string> names;
    for (const DRDailyMissionBase* row : GetDRDailyMissionBaseAll()) {
        // The old level is excluded and the new one included. From level 4 to 6, missions for
        // levels 5 and 6 are listed, but not those for level 4, which were open before.
        if (row->UnlockPlayerLevel > data.OrgLevel && row->UnlockPlayerLevel <= data.Level)
            names.push_back(Text(Format("text_Dailycopy_title_{0}", row->Id)));
    }
    return engine::Join(names, ", ");
}

void PlayerUpgradeTipsForm::Bind()
{
    BindClick("mainPanel.close", UISounds::Click, [this] { CloseBtn(); });
}

void PlayerUpgradeTipsForm::OnOpened()
{
    const auto& data = Need<VOPlayerUpgradeTipData>();
    const VOPlayerUpgradeReward* feature = nullptr; // feature to announce; the last one if there are several
    for (const VOPlayerUpgradeReward& reward : data.Rewards) {
        if (reward.RewardType != LevelHero) feature = &reward;
    }
    Widget& panel = At("mainPanel");
    Root().SetPage("flight", 0);
    // CloseBtn and OnClosed act on this pointer, so a button from an earlier opening must not
    // remain if the new data has no function to announce.
    m_MenuBtn = nullptr;
    panel.SetPage("statu", feature != nullptr);
    // Shows a hint that items wait on the page of player levels. `Rewards` only contains heroes and features, so if
    // it has fewer entries than there are new levels, the other levels granted items.
    panel.At("present").SetVisible(int(data.Rewards.size()) < data.Level - data.OrgLevel);
    const std::string missions = OpenedMissions(data);
    panel.At("missions").SetVisible(!missions.empty());
    panel.At("missions").SetValues(missions);
    if (feature) {
        const VOFunctionInfo info(feature->RewardType, feature->RewardId);
        const bool isNew = feature->RewardType == LevelFunction;
        // Only a LevelFunction reward has an id that can be read as a FunctionEnum. For other
        // features, or if the lobby is not visible, m_MenuBtn stays null and the page closes
        // without a flight.
        if (const auto* lobby = The<engine::Forms>().Find<MenuForm>(UIFormId::MenuForm);
            lobby && isNew && lobby->IsVisible())
            m_MenuBtn = lobby->GetBtnByFunctionId(FunctionEnum(feature->RewardId));
        if (m_MenuBtn) m_MenuBtn->SetAlpha(0);
        panel.At("function.functionUnLock")
            .SetText(Text(isNew ? "text_Upgradepopup_1022" : "text_Upgradepopup_1023"));
        panel.At("function.functionIcon").SetPicture(info.FunctionIcon);
        At("unLockFunction").SetPicture(info.FunctionIcon);
        panel.At("function.functionName").SetText(info.Name);
        panel.At("function.functionContent").SetText(info.Content);
    }
    panel.At("lv1").SetText(std::to_string(data.OrgLevel));
    // The count starts one above the old level, as lv1 already shows the old one. From level 4 to
    // 7, lv2 runs from 5 to 7; after a single new level, start and target are equal and the number
    // stands still.
    const int next = data.OrgLevel + 1;
    panel.At("lv2").SetText(std::to_string(next));
    engine::TweenTo(
        m_Scope, [next] { return next; }, [this](int level) { At("mainPanel.lv2").SetText(std::to_string(level)); },
        data.Level, 0.6f)
        .Delay(0.7f)
        .RealTime();
    CheckGuide();
}

void PlayerUpgradeTipsForm::CloseBtn()
{
    if (!m_MenuBtn) return Close();
    Widget &icon = At("unLockFunction"), &shown = At("mainPanel.function.functionIcon"), &lobbyButton = *m_MenuBtn;
    // The widgets have different parents, so their centres are converted to coordinates of the
    // root before they are compared or used as targets.
    const auto middle = [this](const Widget& of) { return of.PointIn(Root(), {of.Width() / 2, of.Height() / 2}); };
    const Vec2 half{icon.Width() / 2, icon.Height() / 2}, to = middle(lobbyButton);
    icon.SetMiddle(middle(shown));
    At("unLockEffect").SetMiddle(to);
    Root().SetPage("flight", 1);
    // SetMiddle takes a centre, but this move takes the corner, hence the half size. For an icon
    // 80 wide and a button centred at x = 500, the move ends at x = 460.
    engine::MoveTo(m_Scope, icon, to - half, 0.3f).Delay(0.3f).Ease(engine::Ease::InQuad).RealTime().Then([this] {
        Root().SetPage("flight", 2);
        At("unLockEffect").PlayEffect();
        // The button appears only when the icon has arrived, so that the two are not seen
        // together. The later Close leaves time for the effect.
        if (m_MenuBtn) m_MenuBtn->SetAlpha(1);
        After(1, [this] { Close(); });
    });
}

void PlayerUpgradeTipsForm::OnClosed()
{
    // Repeats the reset from the flight, because the page can also close before the icon has
    // landed. Without it the lobby button would stay transparent.
    if (m_MenuBtn) m_MenuBtn->SetAlpha(1);
    const auto& data = Need<VOPlayerUpgradeTipData>();
    if (!data.Granted.OriginUIItemInfos.empty()) ShowGetReward(data.Granted);
    // Runs without waiting for the reward popup, because ShowGetReward only queues it.
    if (data.CloseCallback) data.CloseCallback();
}

}

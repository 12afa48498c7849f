/*
 * Fills three popups from RelicManager and the data they were opened with: the box levels with a
 * reward tip, the relics just received, and the steps of a talent. The received relics form a
 * loop: a button opens more boxes, and the resulting event either unlocks the buttons again or
 * opens the popup with the new relics. In that popup, Refresh chooses the key counts that the
 * buttons spend.
 */
#include "game/meta/relics/relic_popups.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/form_ids.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/relics/relic_item.h"
#include "game/meta/relics/relic_manager.h"
#include "game/save/views/pictures.h"

namespace game {

using engine::Text;

namespace {
// Builds a text key: "text_RelicTalentTitle_" and 3 give "text_RelicTalentTitle_3".
std::string Numbered(const char* key, int id) { return key + std::to_string(id); }
}

// ---- Levels of the box

void RelicBoxLevelPopupForm::Bind()
{
    BindCloseButton("bg", UISounds::Click);
    BindCloseButton("panel.closeBtn", UISounds::Click);
    BindClick("panel.rewardTipClose", [this] { HideReward(); });
    // The tip is placed once, next to the clicked cell. Scrolling would move the cell away from
    // under it, so the tip is hidden.
    At("panel.boxList").OnScroll([this] { HideReward(); });
}

void RelicBoxLevelPopupForm::OnOpened() { HideReward(); }

void RelicBoxLevelPopupForm::Refresh()
{
    const auto levels = The<RelicManager>().GetBoxLevelList();
    FillList("panel.boxList", levels, [this](Widget& cell, const VORelicBoxLevelRewardInfo& level) {
        cell.At("level").SetText(std::to_string(level.BoxLevel));
        cell.SetPage(level.RewardStatus);
        // The level is copied because the list ends with Refresh. The cell is captured by address,
        // since ShowReward needs its position at the time of the click.
        cell.At("boxBtn").OnClick([this, level, clickedCell = &cell] {
            PlayUISound(UISounds::Click);
            if (level.RewardStatus == level.NotReached) ShowReward(level.BoxId, *clickedCell);
        });
    });
}

void RelicBoxLevelPopupForm::ShowReward(int boxId, Widget& cell)
{
    const auto rewards = The<RelicManager>().GetBoxLevelReward(boxId);
    Widget& tip = At("panel.rewardTip");
    // Each reward takes 122 and the margins 18 together: three rewards give 3 * 122 + 18 = 384.
    // The width must be set before the position, which depends on it.
    tip.SetWidth(float(rewards.size()) * 122 + 18);
    const float preferredX = cell.PointIn(At("panel")).X + 44;
    // Keeps 12 free at the right edge. In a panel 700 wide, a tip of 384 starts at 304 at most,
    // even if the cell would put it at 500.
    tip.SetX(std::min(preferredX, At("panel").Width() - tip.Width() - 12));
    FillList<PropItem>("panel.rewardTip.list", rewards);
    tip.SetVisible(true);
    // This widget takes the click that closes the tip, so it must be shown and hidden together
    // with it.
    At("panel.rewardTipClose").SetVisible(true);
}

void RelicBoxLevelPopupForm::HideReward()
{
    At("panel.rewardTip").SetVisible(false);
    At("panel.rewardTipClose").SetVisible(false);
}

// ---- Received relics

void RelicGetPopupForm::Bind()
{
    BindCloseButton("bg", UISounds::Click);
    for (int i = 0; i < 2; ++i) {
        // The index is captured rather than the key count, because Refresh changes m_Keys after
        // the buttons are bound.
        BindClick("panel.btn_" + std::to_string(i), UISounds::Click, [this, i] {
            SetTouchable(false); // no touches until the box has opened or failed to open
            The<RelicManager>().OpenRelicBox(Need<VORelicGetPopupInfo>().KeyId, m_Keys[i]);
        });
    }
    On<DBRelicBoxOpenEvent>([this](const auto& event) {
        // Only a failure unlocks the buttons here. After a success they stay locked until OnOpened
        // runs, so one result can't be followed by a second request from the old content.
        if (event.ResponseResult != DBResponseResultEnum::SUCCESS) return SetTouchable(true);
        // The relic page opens its chest first and then shows the relics here. The player may have left that page.
        if (!The<engine::Forms>().Find(UIFormId::RelicForm))
            The<engine::Forms>().Open(UIFormId::RelicGetPopupForm, event.RelicPopupData);
    });
}

void RelicGetPopupForm::OnOpened()
{
    SetTouchable(true);
    PlayUISound(UISounds::Reward);
    At("panel").Play("come");
}

void RelicGetPopupForm::SetTouchable(bool isTouchable)
{
    for (const char* button : {"panel.btn_0", "panel.btn_1"}) At(button).SetTouchable(isTouchable);
}

void RelicGetPopupForm::Refresh()
{
    const auto& data = Need<VORelicGetPopupInfo>();
    const bool isMerged = data.PanelStatus == data.Merged, areMany = data.RelicList.size() > 1;
    // Page 2 is a merge, page 1 several relics and page 0 a single one; the bool areMany turns
    // into 1 or 0.
    At("panel").SetPage(isMerged ? 2 : areMany);
    At("panel.title.TitleText").SetText(Text(isMerged ? "text_equip_Upgradesuccessful" : "text_Activity_hint"));
    // After a single relic the buttons offer 1 and 10 keys, after several 10 and 20. The click
    // handlers read the same array, so the label and the number spent agree.
    m_Keys[0] = areMany ? 10 : 1;
    m_Keys[1] = areMany ? 20 : 10;
    // A merge used no box, so its buttons are left unfilled.
    for (int i = 0; i < 2 && !isMerged; ++i) {
        Widget& button = At("panel.btn_" + std::to_string(i));
        button.At("title").SetText(Text("text_relics_Start1time", m_Keys[i]));
        button.At("keyIcon.icon").SetPicture(Pictures::Item(data.KeyId));
        button.At("keyIcon.num").SetText(Format("×{0}", m_Keys[i]));
        // The page only shows whether the player has enough keys; it doesn't stop the click.
        button.SetPage(The<ItemManager>().IsEnoughItem(data.KeyId, m_Keys[i]));
    }
    if (!IsFirstFill()) return; // filling the list again would end the entrance of the relics
    CellAnimation entrance = PopIn(0.2f);
    entrance.OnDone = [this] { At("panel").Play("done"); };
    FillList<RelicItem>("panel.list", data.RelicList, entrance);
}

std::any RelicGetPopupForm::Sample()
{
    VORelicGetPopupInfo found{.KeyId = CopperKeyId};
    // Ten relics, some of them repeated, lead Refresh to the layout for several relics, with
    // buttons for 10 and 20 keys.
    for (const int relic : {21601, 21611, 21601, 21621, 21641, 21611, 21651, 21631, 21681, 21611})
        found.RelicList.emplace_back(relic);
    return found;
}

// ---- Talent

void RelicTalentInfoForm::Bind()
{
    BindCloseButton("bg", UISounds::Click);
    BindCloseButton("panel.close", UISounds::Click);
}

void RelicTalentInfoForm::Refresh()
{
    const auto& data = Need<RelicTalentInfoData>();
    const int type = int(data.TalentType);
    // The form data only names the hero and the talent. The steps are fetched on each refresh, so
    // they follow the relics worn at that time.
    const auto info = The<RelicManager>().GetRelicTalentPopupInfo(data.RoleId, data.TalentType);
    At("panel.TipsTitle.TitleText").SetText(Text(Numbered("text_RelicTalentTitle_", type)));
    At("panel.talentDescribe").SetText(Text(Numbered("text_RelicTalentDescription_", type)));
    At("panel.talentIcon").SetPicture(RelicTalentPicture(type));
    FillList("panel.numberList", info.AdditionList, [type](Widget& cell, const VORelicTalentAddition& step) {
        cell.SetPage(step.Achieve);
        cell.At("number").SetText(Text("text_RelicTalent_quantity", step.TargetNumber));
        // The text key depends on the talent type, so each talent can word its bonus in its own
        // way.
        cell.At("addition").SetText(Text(Numbered("text_Numericalvalue_", type), step.Addition));
    });
}

}

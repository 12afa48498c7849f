/*
 * Shows received rewards and, after an advert, grants more and adds them to the same list.
 * OnOpened copies the form's data into a shared object, binds the advert buttons to it and calls
 * Reveal. When the cells have appeared, PlayEffects sets m_IsPlayOver, and only then does a tap
 * close the form. Both advert paths end in AddRewards, which grants first and reveals again only
 * if the form still shows the same data.
 */
#include "game/meta/items/common_get_reward_form.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/items.h"
#include "game/core/enums/states.h"
#include "game/lobby/menue_ready_mask_component.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/db_service.h"

#include <algorithm>

namespace game {

void CommonGetRewardForm::Bind()
{
    for (const char* path : {"receive", "bg", "window"}) {
        BindClick(path, [this] {
            if (m_IsPlayOver) Close();
        });
    }
}

void CommonGetRewardForm::OnOpened()
{
    const auto* data = Data<CommonGetRewardFormData>();
    // A private copy, because AddRewards changes it later. Without data the defaults are used, so
    // m_Viewdata is not null in Reveal and OnClosed.
    m_Viewdata = std::make_shared<CommonGetRewardFormData>(data ? *data : CommonGetRewardFormData());
    m_IsAdding = false;
    The<MenueReadyMaskComponent>().ShowStaticMask(0);
    PlayUISound(UISounds::Reward);
    // The advert functions hold this pointer by value, so they work on the rewards of this opening
    // even if the form closes or is opened again with others.
    const PopupData popup = m_Viewdata;
    // AddRewards sets PanelStatu to Plain, which makes this condition and the one below false
    // after one grant.
    BindAdvertButton(
        "double", popup->RewardSource, [this, popup] { DoubleRewards(popup); },
        [popup] { return popup->PanelStatu == CommonGetRewardFormData::OffersDouble; });
    BindAdvertButton(
        "extra", popup->RewardSource, [this, popup] { AddExtraReward(popup); },
        [popup] { return popup->PanelStatu == CommonGetRewardFormData::OffersExtra && popup->ExtraNum > 0; });
    Reveal();
    CheckGuide();
}

void CommonGetRewardForm::Reveal()
{
    m_IsPlayOver = false;
    const CommonGetRewardFormData& data = *m_Viewdata;
    // Rounds up to rows of 4 cells: 5 rewards give (5 + 3) / 4 = 2 rows. An empty list gives 0 and
    // is raised to 1 below.
    const int rows = (int(data.OriginUIItemInfos.size()) + 3) / 4;
    At("window.TipsTitle.TitleText").SetText(data.Title.empty() ? engine::Text("text_getreward_title") : data.Title);
    Root().SetPage("double", data.PanelStatu != CommonGetRewardFormData::Plain);
    Root().SetPage("statu", data.PanelStatu == CommonGetRewardFormData::OffersDouble);
    Root().SetPage("rows", std::clamp(rows, 1, 3)); // the list scrolls if it has more than 3 rows
    // ExtraNum counts down, but the text counts up: with 3 of 5 left it shows "2/5".
    At("extra.extranum").SetValues(engine::Format("{0}/{1}", data.ExtraTotal - data.ExtraNum, data.ExtraTotal));
    At("tips").SetVisible(false);

    CellAnimation reveal = PopIn(0.2f);
    // Only the entries appended by AddRewards count as new, and only in the second reveal. The
    // first one returns false for each cell.
    reveal.IsNewCell = [this](int cell) {
        return m_IsAdding && m_Viewdata->OriginUIItemInfos[size_t(cell)].PropSituation == PropSituation::Added;
    };
    reveal.OnDone = [this] { PlayEffects(); };
    FillList(
        "window.itemList", data.OriginUIItemInfos,
        [&](Widget& cell, const VOUIItemInfo& item, int index) {
            // The granted list runs parallel to the original one by index. A cell without a
            // partner there gets a null pointer.
            const auto& granted = data.NewUIItemInfos;
            const bool isGranted = granted && size_t(index) < granted->size();
            ViewOf<PropItem>(cell).Refresh(item, isGranted ? &(*granted)[size_t(index)] : nullptr,
                                           item.PropSituation);
        },
        reveal);
}

void CommonGetRewardForm::PlayEffects()
{
    Widget& list = At("window.itemList");
    for (int i = 0; i < list.CellCount(); ++i) ViewOf<PropItem>(list.Cell(i)).PlayEffect();
    m_IsPlayOver = true;
    if (m_Viewdata->PanelStatu != CommonGetRewardFormData::Plain) { // a tap now also refuses the offer
        for (const char* path : {"receive", "bg", "window"}) At(path).IgnoreDoubleTap();
    }
    At("tips").SetVisible(true);
}

void CommonGetRewardForm::OnClosed()
{
    // Calls a copy of the function, so a callback that opens this form again, and so replaces
    // m_Viewdata, does not destroy the function while it runs.
    if (const auto callback = m_Viewdata->CallBack) callback();
}

void CommonGetRewardForm::DoubleRewards(const PopupData& popup)
{
    // Grants the entries once more instead of multiplying them. VIP entries are left out: 60 plus
    // 20 from VIP becomes 60 + 20 + 60 = 140.
    std::vector<VOUIItemInfo> doubled;
    for (const VOUIItemInfo& item : popup->OriginUIItemInfos) {
        if (!item.IsVip) doubled.push_back(item);
    }
    AddRewards(popup, doubled);
}

void CommonGetRewardForm::AddExtraReward(const PopupData& popup)
{
    // Covers ExtraAction as well as the grant, so both run within one transaction.
    const DBService::Transaction transaction;
    AddRewards(popup, {popup->ExtraAction()});
}

void CommonGetRewardForm::AddRewards(const PopupData& popup, const std::vector<VOUIItemInfo>& entries)
{
    const CommonGetRewardFormData more = Grant(entries, popup->RewardSource);
    const auto append = [](std::vector<VOUIItemInfo>& list, const std::vector<VOUIItemInfo>& added) {
        for (const VOUIItemInfo& item : added) {
            list.push_back(item.CopySelf());
            list.back().PropSituation = PropSituation::Added;
        }
    };
    // Must come before the first append, or the two lists would no longer match by index. With 3
    // old rewards and 1 new one, both must hold the new one at index 3; a later copy would contain
    // it twice.
    if (!popup->NewUIItemInfos) popup->NewUIItemInfos = popup->OriginUIItemInfos;
    append(popup->OriginUIItemInfos, more.OriginUIItemInfos);
    append(*popup->NewUIItemInfos, more.NewUIItemInfos.value_or(more.OriginUIItemInfos));
    popup->PanelStatu = CommonGetRewardFormData::Plain;
    // The rewards are already granted here; a closed or reopened form only skips the drawing.
    if (!IsOpen() || popup != m_Viewdata) return;
    m_IsAdding = true;
    Reveal();
}

std::any CommonGetRewardForm::Sample()
{
    CommonGetRewardFormData data;
    using enum ItemIdEnum;
    for (const auto& [item, count] : {std::pair{Diamond, 60},
                                      {Bill, 55200},
                                      {ROLE_EXP, 1280},
                                      {WEAPON_EXP, 340},
                                      {ROLE_1_FRAG_1, 12},
                                      {ROLE_SKILL_POINT, 2},
                                      {ADS_TICKET, 1}})
        data.OriginUIItemInfos.push_back(RewardUtility::VOItemInfoToVOUIItemInfo({item, count}));
    // Marks the last entry as VIP, so the sample also contains one that DoubleRewards leaves out.
    data.OriginUIItemInfos.back().IsVip = true;
    data.PanelStatu = CommonGetRewardFormData::OffersDouble;
    return data;
}

}

#include "game/meta/mall/vip_form.h"

#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/core/form_ids.h"
#include "game/data/rows/activities.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/mall/vip_manager.h"

#include <algorithm>

namespace game {

namespace {
VipManager& Vip() { return The<VipManager>(); }
}

void VipForm::Bind()
{
    CloseBy("BtnReturn", 10002);
    Click("ReChargeBtn", 40201, [this] { GoTo(Jump::GemShop, {UIFormId::VipForm}); });
    Click("Board.buyBtn", 40201, [this] {
        if (m_VoInfo.GradeStatus == 2)
            CommonUtility::FlyUIText(engine::Text("text_vip_unlock", m_VoInfo.Grade));
        else
            Vip().BuyCommodity(m_ShownId);
    });
    Click("Board.dailyBtn", 10100, [this] { Vip().CollectDaliyGift(m_ShownId); });
    RefreshOn<DBVipReceiveEvent, DBVipUpgradeEvent>();
}

void VipForm::Opened()
{
    m_ShownId = Vip().GetPlayerVIpIdByGrade(std::max(Vip().GetPlayerCurrentVipGrade(), 1));
    Refresh();
    At("VIpSelect").ScrollTo(m_VoInfo.Grade - 1, true, false);
}

void VipForm::Refresh()
{
    m_VoInfo = Vip().GetVOVipInfo(m_ShownId);
    ShowProgress();
    std::vector<VOPreviewInfo> grades = m_VoInfo.AllVipPreviewInfo;
    if (!grades.empty()) grades.erase(grades.begin()); // nobody looks back at grade 0
    Cells("VIpSelect", grades, [this](Widget& cell, const VOPreviewInfo& grade) {
        cell.At("grade").SetText(Format("VIP {0}", grade.grade));
        cell.SetSelected(grade.id == m_ShownId);
        cell.At("noAds").SetVisible(grade.isShowAdFreeIcon);
        cell.At("redTag").SetVisible(grade.grade == m_VoInfo.PlayerGrade && Vip().IsShowRedtag_PrevilegeGift());
        cell.OnClick([this, id = grade.id] {
            PlayUISound(40100);
            m_ShownId = id;
            Dirty();
        });
    });
    At("Board.Title").SetText(Format("VIP {0}", m_VoInfo.Grade));
    At("Board.privilegeTips").SetValues(m_VoInfo.GradeExp);
    Cells("Board.PrevilegeList", m_VoInfo.PrivilegeList, [](Widget& cell, const VOPrevilegeInfo& line) {
        cell.SetPage("type", line.showType);
        cell.At("desc").SetText(line.desc);
    });
    Cells<PropItem>("Board.DailyGiftList", m_VoInfo.DaliyReward);
    At("Board.dailyBtn").SetPage("state", m_VoInfo.GradeStatus != 1 ? 2 : Vip().HasFreeGift() ? 0 : 1);
    Cells<PropItem>("Board.PrevilegeGift", m_VoInfo.PrivilegeReward);
    ShowPack();
}

void VipForm::ShowProgress()
{
    const DRVip* next = GetDrVipById(Vip().GetPlayerCurrentVipId() + 1);
    const int wanted = next ? next->Levelupexperience : 0;
    At("MyVipLv").SetText(Format("VIP {0}", m_VoInfo.PlayerGrade));
    At("ProgressBar.bar").SetAmount(next ? float(m_VoInfo.PlayerExp) / float(std::max(wanted, 1)) : 1);
    At("ProgressBar.text").SetText(Format("{0}/{1}", m_VoInfo.PlayerExp, wanted));
    At("Tip").SetText(next ? Format("{0} [color=#ffde72]{1}[/color] {2} [color=#ffde72]VIP {3}[/color]",
                                    engine::Text("text_vip_upgrade1"), wanted - m_VoInfo.PlayerExp,
                                    engine::Text("text_vip_upgrade2"), m_VoInfo.PlayerGrade + 1)
                           : engine::Text("text_vip_upperlimit"));
}

void VipForm::ShowPack()
{
    const bool isThere = m_VoInfo.CanBuyPrevilegeGift, isFree = m_VoInfo.Price == 0;
    Widget& button = At("Board.buyBtn");
    button.SetPage("Statu", !isThere ? 2 : isFree ? 1 : 0);
    button.At("price.num").SetText(std::to_string(m_VoInfo.Price));
    At("Board.discount").SetVisible(isThere && !isFree && m_VoInfo.OriginPrice > 0);
    if (m_VoInfo.OriginPrice > 0)
        At("Board.discount.value")
            .SetText(Format("-{0}%", int((1 - float(m_VoInfo.Price) / float(m_VoInfo.OriginPrice)) * 100)));
}

// ---- A new grade

void VipLevelTipsForm::Bind() { CloseBy("bg", 40100); }

void VipLevelTipsForm::Refresh()
{
    const int* before = Data<int>();
    const DRVip* old = before ? GetDrVipById(*before) : nullptr;
    const DRVip* now = GetDrVipById(Vip().GetPlayerCurrentVipId());
    if (!now) return;
    At("Content.beForVipLevel").SetText(Format("VIP {0}", old ? old->VIPgrade : 0));
    At("Content.curVipLevel").SetText(Format("VIP {0}", now->VIPgrade));

    struct Line {
        std::string Text;
        bool IsNew;
    };
    std::vector<Line> lines; // what is new or more than it was, new things first
    for (const int id : now->VIPprivilege) {
        if (old && std::find(old->VIPprivilege.begin(), old->VIPprivilege.end(), id) != old->VIPprivilege.end())
            continue;
        const auto* privilege = TryGetVipPrevilegeById(id);
        const bool isKnown = old && std::any_of(old->VIPprivilege.begin(), old->VIPprivilege.end(), [&](int known) {
                                 const auto* one = TryGetVipPrevilegeById(known);
                                 return one && privilege && one->PrivilegeType == privilege->PrivilegeType;
                             });
        lines.push_back({PrivilegeText(id), !isKnown});
    }
    std::stable_partition(lines.begin(), lines.end(), [](const Line& line) { return line.IsNew; });
    Cells("Content.VipPropList", lines, [](Widget& cell, const Line& line) {
        cell.SetPage("type", line.IsNew ? 1 : 2);
        cell.At("desc").SetText(line.Text);
    });
}

}

#include "game/lobby/ads_ticket_form.h"

#include "game/core/adverts.h"
#include "game/core/asset_ids.h"
#include "game/core/setting_manager.h"
#include "game/meta/function_unlock.h"
#include "game/meta/mall/vip_manager.h"
#include "game/sdk/sdk_component.h"

namespace game {

void AdsTicketForm::Bind()
{
    BindCloseButton("BgBtn", UISounds::Toggle);
    BindClick("TipPanel.AdsBtn", [this] { Choose(false); });
    BindClick("TipPanel.UseBtn", [this] { Choose(true); });
    BindClick("TipPanel.defaultUseBtn", UISounds::Toggle, [this] {
        auto& settings = The<SettingManager>();
        settings.SetAdsTicketSetting(!settings.GetAdsTicketSetting());
        At("TipPanel.defaultUseBtn").IgnoreDoubleTap();
        Refresh();
    });
    RefreshOn<AdsLoadedRefreshEvent>();
}

void AdsTicketForm::Refresh()
{
    Widget& panel = At("TipPanel");
    panel.At("num").SetText(std::to_string(The<AdsTicketManager>().GetAdsTicketNum()));
    panel.At("costTip").SetValues("[color=#80C462]1[/color]");
    panel.At("vipTip").SetValues(The<VipManager>().GetNoAdsGrade());
    panel.At("vipTip").SetVisible(IsUnlocked(Function::Vip));
    panel.At("defaultUseBtn").SetPage(The<SettingManager>().GetAdsTicketSetting());
    panel.At("AdsBtn").SetPage(!The<SDKComponent>().HasVideo());
}

void AdsTicketForm::Choose(bool isTicket)
{
    PlayUISound(UISounds::Toggle);
    const auto& data = Need<AdsTicketData>();
    if (isTicket)
        m_Chosen = [data] { The<AdsTicketManager>().Buy(data); };
    else
        m_Chosen = data.adsFunc;
    Close();
}

void AdsTicketForm::OnOpened() { m_Chosen = Need<AdsTicketData>().neither; }

void AdsTicketForm::OnClosed()
{
    if (const auto call = std::exchange(m_Chosen, nullptr)) call();
}

}

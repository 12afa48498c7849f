#include "game/lobby/ads_ticket_manager.h"

#include "engine/app/forms.h"
#include "game/core/adverts.h"
#include "game/core/engine_names.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/setting_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/save/db_service.h"

namespace game {

void AdsTicketManager::Init()
{
    game::GetAdsTicketNum.SetHandler(m_Scope, [this] { return GetAdsTicketNum(); });
    game::OpenTicketFormOrJustUse.SetHandler(m_Scope, [this](auto ads, auto noAds, auto neither) {
        OpenTicketFormOrJustUse({std::move(ads), std::move(noAds), std::move(neither)});
        return true;
    });
}

int AdsTicketManager::GetAdsTicketNum() const { return The<ItemManager>().GetItemNum(ItemIdEnum::ADS_TICKET); }

bool AdsTicketManager::UseAdsTicket()
{
    if (The<ItemManager>().RemoveItem(ItemIdEnum::ADS_TICKET, 1, "使用观影券")) return true;
    Log(engine::Level::Warning, "在没有观影券的时候尝试使用");
    return false;
}

void AdsTicketManager::OpenTicketFormOrJustUse(AdsTicketData choices)
{
    if (The<SettingManager>().GetAdsTicketSetting())
        Buy(choices);
    else
        The<engine::Forms>().Open(UIFormId::AdsTicketForm, std::move(choices));
}

void AdsTicketManager::Buy(const AdsTicketData& choices)
{
    const DBService::Transaction exchange;
    if (const auto& call = GetAdsTicketNum() > 0 ? choices.noAdsFunc : choices.neither) call();
    UseAdsTicket(); // logs an error if the player has no ticket
}

}

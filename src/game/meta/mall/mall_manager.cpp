/*
 * Drives the shop's modules through one shared list: after loading, at subscription and on each
 * tick. It also joins them to the rest of the game by answering queries, lighting red dots and
 * routing late orders to the module that sells the goods. The modules write into one common save,
 * which is stored on request and after every fifth tick.
 */
#include "game/meta/mall/mall_manager.h"

#include "engine/app/tables.h"
#include "game/core/db_modules.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/goods.h"
#include "game/meta/function_unlock.h"
#include "game/meta/mall/lobby_offers.h"
#include "game/sdk/sdk_component.h"

namespace game {

MallManager::MallManager() : SavedFeature(Constant::DBModule::Mall) {}

void MallManager::OnLoaded()
{
    for (MallModule* module : m_Modules) module->OnLoaded();
}

// Appends the entries kept in RecommendGift.Unknown to the save passed in, so they are not lost
// when it is written.
void MallManager::AddUnknown(MallSave& saved) const
{
    auto& offers = saved.RecommendGiftInfo.AllOpenGift;
    offers.insert(offers.end(), RecommendGift.Unknown.begin(), RecommendGift.Unknown.end());
}

void MallManager::Subscribe()
{
    for (MallModule* module : m_Modules) module->Subscribe();
    // Only these three kinds get a deliverer here; others can be added through SetDeliverer.
    SetDeliverer(GoodsKind::Diamonds, [this](const DRRechargeLib& row) { DiamondMall.RecoverBuy(row); });
    SetDeliverer(GoodsKind::FirstCharge, [this](const DRRechargeLib& row) { FirstGift.RecoverBuy(row); });
    SetDeliverer(GoodsKind::Recommended, [this](const DRRechargeLib& row) { RecommendGift.RecoverBuy(row); });
    GetTrialLandShop.SetHandler(m_Scope, [this] { return ExchangeModule.GetTrialLandShopVOData(); });
    // The prefix is needed because the member RecoverBuy hides the query of the same name.
    game::RecoverBuy.SetHandler(m_Scope, [this](int goodsId) { return RecoverBuy(goodsId); });
    // Adds the shop's unlock to each condition, so a locked shop lights none of these dots.
    const auto dot = [](int node, auto isLit) {
        The<RedTags>().Check(node,
                             [isLit] { return The<FunctionUnlockManager>().IsUnlocked(Function::Shop) && isLit(); });
    };
    dot(RedDots::FreeDiamondsReady, [this] { return VideoGift.HasRed(VideoGiftModule::FreeDiamonds); });
    dot(RedDots::OnlineGiftReady, [this] { return OnLineGift.HasReward(); });
    dot(RedDots::FirstChestFree, [this] { return Chests.Box0RedTag(); });
    dot(RedDots::ThirdChestFree, [this] { return Chests.Box2RedTag(); });
    for (MallModule* module : m_Modules) module->Update(); // creates today's goods before the first page opens
    AddLobbyOffers();
}

void MallManager::Tick()
{
    for (MallModule* module : m_Modules) module->Update();
    // Ticks one to four stop here; the fifth resets the counter and saves.
    if (++m_SaveTime < 5) return;
    m_SaveTime = 0;
    SaveSoon();
}

// Restarts the count, so the next periodic save comes five ticks after this one.
bool MallManager::SaveData(bool updateRedTag)
{
    m_SaveTime = 0;
    return Save(updateRedTag);
}

// A second deliverer for the same kind replaces the first.
void MallManager::SetDeliverer(GoodsKind kind, Deliverer deliverer) { m_Deliverers[kind] = std::move(deliverer); }

bool MallManager::RecoverBuy(int goodsId)
{
    const DRRechargeLib* row = engine::Rows<DRRechargeLib>().Find(goodsId);
    // An unknown goods id takes the same path as a kind without a deliverer: both give end() and
    // return false.
    const auto deliverer = row ? m_Deliverers.find(row->RechargeType) : m_Deliverers.end();
    if (deliverer == m_Deliverers.end()) return false;
    deliverer->second(*row);
    return true;
}

}

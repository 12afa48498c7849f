#pragma once
#include "game/core/engine_names.h"
#include "game/data/cell_readers.h"
#include "game/data/tables.h"
#include "game/meta/mall/mall_events.h"
#include "game/save/db_service.h"

#include <functional>
#include <string>
#include <vector>

namespace game {

// Texts that describe a purchase in reports. Name is also reported as the source of the granted rewards.
struct PurchaseTexts {
    std::string Position, Kind, Name;
};

// One kind of goods, with its part of the shop's save. Owned by MallManager.
class MallModule {
public:
    MallModule(const MallModule&) = delete;
    virtual ~MallModule() = default;

    virtual void OnLoaded() {}  // called after every load: adds missing entries, removes outdated ones
    virtual void Subscribe() {} // called once, to subscribe with m_Scope
    virtual void Update() {}    // called once a second, also in battles
    int GetCommodityBuyTimes(int goodsId) const;

protected:
    explicit MallModule(DBMallBaseInfo& saved) : m_Purchases(saved) {}
    bool SaveData() const; // saves the whole shop and updates the red dots

    // Completes a purchase: takes the price, grants and counts the goods, shows them and fires DBCommodityBuyEvent.
    // The caller checks first whether the player can pay.
    void Deliver(const VOMallBaseInfo& goods, const PurchaseTexts& texts, const std::vector<Reward>& price = {});
    // Shows the granted rewards in a popup, whichever page is open.
    virtual void Show(const VOMallBaseInfo& goods, CommonGetRewardFormData granted);
    void Refuse(const VOMallBaseInfo& goods, const std::string& textKey);
    void NotifyAvailable(GoodsKind kind) const; // saves, and notifies the pages that these goods are available again
    Scope m_Scope;

private:
    DBMallBaseInfo& m_Purchases;
};

// T is the module's saved record, TT the view of its goods.
template <class T, class TT>
class MallModuleBase : public MallModule {
public:
    explicit MallModuleBase(T& saved) : MallModule(saved), DBData(saved) {}

    T& DBData; // this module's part of the shop's save
    TT GetVOCommodityInfo(const DRRechargeLib& row) const
    {
        TT view;
        view.Init(row, DBData);
        return view;
    }
    TT GetVOCommodityInfo(int goodsId) const { return GetVOCommodityInfo(GetDRRechargeLib(goodsId)); }
    // Returns the goods of this kind in table order.
    std::vector<TT> GetAllVOCommodityInfoByType(GoodsKind kind) const
    {
        std::vector<TT> all;
        for (const DRRechargeLib* row : GetDRRechargeLibByType(kind)) all.push_back(GetVOCommodityInfo(*row));
        return all;
    }

    // Completes or rejects a purchase after a payment, an advert or an exchange. The save files are written at the
    // end of this function.
    void BuyResult(bool isBought, TT goods, const PurchaseTexts& texts, const std::vector<Reward>& price = {})
    {
        if (!isBought) return BuyFailure(goods);
        const DBService::Transaction purchase;
        BuySuccess(goods);
        Deliver(goods, texts, price);
    }

protected:
    virtual void BuySuccess(TT& goods) {} // called before the goods are granted: can change them
    virtual void BuyFailure(const TT& goods) {}
};

// Lets the player pay in the app store and reports the purchase. `onPaymentEnd` is not called if the payment could
// not start.
void PayForGoods(const VORechargeInfo& goods, const PurchaseTexts& texts,
                 std::function<void(bool isPaid)> onPaymentEnd);
// texts for orders that are delivered late
inline const PurchaseTexts RecoveredOrderTexts{"漏单补偿", "漏单补偿", "漏单补偿"};
void ReportRecoveredOrder(int goodsId, const PurchaseTexts& texts = RecoveredOrderTexts);

// Goods that cost real money.
template <class T, class TT>
class PayMallModule : public MallModuleBase<T, TT> {
public:
    using MallModuleBase<T, TT>::MallModuleBase;

    void BuyCommodity(const TT& goods, const PurchaseTexts& texts)
    {
        if (goods.Surplus < 1) return BuyFailure(goods);
        PayForGoods(goods, texts, [this, goods, texts](bool isPaid) { this->BuyResult(isPaid, goods, texts); });
    }
    // Delivers goods that were paid for before the game last exited.
    void RecoverBuy(const DRRechargeLib& row)
    {
        const DBService::Transaction purchase;
        TT goods = this->GetVOCommodityInfo(row);
        this->BuySuccess(goods);
        ReportRecoveredOrder(goods.Id);
        this->Deliver(goods, RecoveredOrderTexts);
    }

protected:
    void BuyFailure(const TT& goods) override { this->Refuse(goods, "text_common_payfail"); }
};

}

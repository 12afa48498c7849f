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

struct PurchaseTexts { // of the reports. The name is also the reason of the grant
    std::string Position, Kind, Name;
};

// One kind of goods, with its part of the shop's record. MallManager owns them all.
class MallModule {
public:
    MallModule(const MallModule&) = delete;
    virtual ~MallModule() = default;

    virtual void Complete() {} // after every load: what tables gained, what was never set
    virtual void Listen() {}   // once: subscribe in m_Scope
    virtual void Update() {}   // once a second, in battles too
    int GetCommodityBuyTimes(int goodsId) const;

protected:
    explicit MallModule(DBMallBaseInfo& saved) : m_Counts(saved) {}
    bool SaveData() const; // the whole shop, and the red dots

    // Completes a purchase: takes the price, grants and counts the goods, shows them and fires DBCommodityBuyEvent.
    // Callers check before whether the player can pay.
    void Deliver(const VOMallBaseInfo& goods, const PurchaseTexts& texts, const std::vector<Reward>& price = {});
    virtual void Show(const VOMallBaseInfo& goods, CommonGetRewardFormData granted); // wherever the player is by now
    void Refuse(const VOMallBaseInfo& goods, const std::string& textKey);
    void Renewed(GoodsKind kind) const; // saves, and tells the pages that such goods are there again
    Scope m_Scope;

private:
    DBMallBaseInfo& m_Counts;
};

// T is the module's record, TT how its goods are seen.
template <class T, class TT>
class MallModuleBase : public MallModule {
public:
    explicit MallModuleBase(T& saved) : MallModule(saved), DBData(saved) {}

    T& DBData; // lies in the shop's own record
    TT GetVOCommodityInfo(const DRRechargeLib& row) const
    {
        TT view;
        view.Init(row, DBData);
        return view;
    }
    TT GetVOCommodityInfo(int goodsId) const { return GetVOCommodityInfo(GetDRRechargeLib(goodsId)); }
    std::vector<TT> GetAllVOCommodityInfoByType(GoodsKind kind) const // in table order
    {
        std::vector<TT> all;
        for (const DRRechargeLib* row : GetDRRechargeLibByType(kind)) all.push_back(GetVOCommodityInfo(*row));
        return all;
    }

    // What a payment, an advert or an exchange led to.
    void BuyResult(bool isBought, TT goods, const PurchaseTexts& texts, const std::vector<Reward>& price = {})
    {
        if (!isBought) return BuyFailure(goods);
        const DBService::Transaction purchase;
        BuySuccess(goods);
        Deliver(goods, texts, price);
    }

protected:
    virtual void BuySuccess(TT& goods) {} // before they are given: what this purchase changes in them
    virtual void BuyFailure(const TT& goods) {}
};

// In the store, with its reports. When nothing begins there is no answer.
void PayForGoods(const VORechargeInfo& goods, const PurchaseTexts& texts, std::function<void(bool isPaid)> answer);
inline const PurchaseTexts Recovered{"漏单补偿", "漏单补偿", "漏单补偿"}; // an order that comes late
void ReportRecovered(int goodsId, const PurchaseTexts& texts = Recovered);

// Goods for money.
template <class T, class TT>
class PayMallModule : public MallModuleBase<T, TT> {
public:
    using MallModuleBase<T, TT>::MallModuleBase;

    void BuyCommodity(const TT& goods, const PurchaseTexts& texts)
    {
        if (goods.Surplus < 1) return BuyFailure(goods);
        PayForGoods(goods, texts, [this, goods, texts](bool isPaid) { this->BuyResult(isPaid, goods, texts); });
    }
    // Delivers goods that were paid for in an earlier run.
    void RecoverBuy(const DRRechargeLib& row)
    {
        const DBService::Transaction purchase;
        TT goods = this->GetVOCommodityInfo(row);
        this->BuySuccess(goods);
        ReportRecovered(goods.Id);
        this->Deliver(goods, Recovered);
    }

protected:
    void BuyFailure(const TT& goods) override { this->Refuse(goods, "text_common_payfail"); }
};

}

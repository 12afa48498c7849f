/*
 * Compares shop prices by remembering, for each pair of payment item and bought item, the first
 * price met and testing later goods against it. Goods with drawn content first pass through the
 * card pools, which turn each possible item into the same comparison. Tower offers come last
 * because they look up their price in the map that the walk over the shop has filled.
 */
#include "game/core/enums/items.h"
#include "game/data/cell_readers.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/goods.h"
#include "pack/table.h"

#include <map>

namespace pack {

using namespace engine;
using namespace game;

// Checks that each piece of an item costs the same in the whole shop. Drawn goods have a fixed price, so their number
// must be fixed, too.
namespace {

class PriceChecks {
public:
    explicit PriceChecks(Job& job) : m_Job(job) {}

    void CheckAll()
    {
        using enum GoodsKind;
        for (const DRRechargeLib* goods : m_Shop) {
            const GoodsKind kind = goods->RechargeType;
            // These size checks guard the unchecked indexing below and in CheckPrice. Only the
            // first entry of RechargeItem is compared, so further entries have no effect.
            const bool isForItems = goods->RechargePrice.size() == 3 && !goods->RechargeItem.empty() &&
                                    goods->RechargeItem[0].size() == 3 &&
                                    (kind == BlackMarket || kind == HeroShop || kind == TrialShop);
            if (!isForItems || goods->Surprise) continue;
            const Ints& content = goods->RechargeItem[0];
            // For an item, the entry is id and count. For other kinds, the second number is taken
            // as a card group to search in the pools.
            content[0] == ItemReward ? CheckPrice(goods, content[1], content[2]) : CheckDrawn(goods, content[1]);
        }
        for (const DRTrialLandRewardLib* offer : m_Tower) CheckOffer(offer);
    }

private:
    // Amount pays for all Count pieces together; it is not a price per piece.
    struct Price {
        int Amount, Count;
    };

    void CheckPrice(const DRRechargeLib* goods, int item, int count)
    {
        const int money = int(goods->RechargePrice[1]), amount = int(goods->RechargePrice[2]);
        // try_emplace keeps an existing entry, so the first goods in table order set the reference
        // and are compared with themselves.
        const Price& known = m_Prices.try_emplace({money, item}, Price{amount, count}).first->second;
        // Cross-multiplying avoids the rounding of a division: 100 for 5 and 60 for 3 agree, as
        // 100 * 3 == 60 * 5.
        if (amount * known.Count != known.Amount * count)
            m_Shop.Error(goods, "RechargePrice", "{0} for {1} pieces of item {2}; other goods cost {3} for {4}",
                         amount, count, item, known.Amount, known.Count);
    }
    void CheckDrawn(const DRRechargeLib* goods, int group)
    {
        for (const DRCardPool* pool : m_Cards) {
            if (pool->CardRewardGroup != group) continue;
            for (const IntLists* library :
                 {&pool->NormalLib, &pool->ExpItemLib, &pool->StarItemLib, &pool->RoleCardLib, &pool->EquipCardLib}) {
                for (const Ints& entry : *library) {
                    // An entry is item, least count and greatest count. Only equal counts give one
                    // number that a fixed price can be compared with.
                    if (entry.at(1) == entry.at(2))
                        CheckPrice(goods, entry[0], entry[1]);
                    else
                        m_Shop.Error(goods, "RechargeItem", "the price is fixed, but {0} to {1} pieces of item {2}",
                                     entry[1], entry[2], entry[0]);
                }
            }
        }
    }
    // The crossed-out price of an offer must be the price in the shop.
    void CheckOffer(const DRTrialLandRewardLib* offer)
    {
        for (const Ints& content : offer->Climbthetoweraward) {
            const auto price = m_Prices.find({int(ItemIdEnum::Diamond), content.at(1)});
            // Offers with an original price of 0, and items the shop does not sell for diamonds,
            // have nothing to compare.
            if (offer->Originalpricediamonds == 0 || price == m_Prices.end()) continue;
            // Multiplying first keeps the precision: at 10 for 4, six pieces give 10 * 6 / 4 = 15,
            // while 10 / 4 * 6 would give 12.
            const int amount = price->second.Amount * content.at(2) / price->second.Count;
            if (offer->Originalpricediamonds != amount)
                m_Tower.Error(offer, "Originalpricediamonds", "the shop's price is {0}", amount);
        }
    }

    // Must stay above the tables, whose initializers use it; members are initialized in order of
    // declaration.
    Job& m_Job;
    std::map<std::pair<int, int>, Price> m_Prices; // key: item that the player pays with, and the bought item
    Table<DRRechargeLib> m_Shop{m_Job};
    Table<DRCardPool> m_Cards{m_Job};
    Table<DRTrialLandRewardLib> m_Tower{m_Job};
};

}

void CheckPrices(Job& job) { PriceChecks(job).CheckAll(); }

}

/*
 * Draws random cards from a pool that is picked by card group and the player's current level.
 * Relic draws and the draw of hero fragments pass through filters that take the heroes into
 * account, while plain card draws use the pool as it is. The results are returned as values and
 * nothing is added to the save.
 */
#include "game/meta/relics/card_utility.h"

#include "game/core/queries.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/relics.h"
#include "game/data/tables.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/reward_utility.h"

namespace game::CardUtility {

namespace {
const DRCardPool& PoolOf(int group) { return GetDrCardPool(group, PlayerLevel()); }

Library FilterRelicFragLib(int, const Library& library)
{
    // Works on a copy, since the full library is needed again if the filter removes everything.
    // With three relics of which one belongs to an unlocked hero, that one is left; with none, all
    // three stay, so the draw still has candidates.
    Library owned = library;
    std::erase_if(owned, [](const LibraryEntry& relic) {
        return !IsRoleUnLock(GetDRRelicStarLevelLibById(relic.Id).RelicRole);
    });
    return owned.empty() ? library : owned;
}
}

std::vector<ExtractCardItemInfo> ExtractCardData(int group, int times)
{
    // The pool is looked up once, so all draws of one call use the same player level. A `times` of
    // zero or less gives an empty list.
    const DRCardPool& pool = PoolOf(group);
    std::vector<ExtractCardItemInfo> cards;
    for (int i = 0; i < times; ++i) {
        const auto relic = RewardUtility::DrawEntry(pool, 1, FilterRelicFragLib);
        cards.push_back({relic.Id, relic.Count});
    }
    return cards;
}

std::vector<VOUIItemInfo> ExtractCard(int group, int times)
{
    const DRCardPool& pool = PoolOf(group);
    std::vector<VOUIItemInfo> cards;
    // Passes no filter, unlike ExtractCardData.
    for (int i = 0; i < times; ++i) cards.push_back(RewardUtility::DrawReward(pool));
    return cards;
}

VOUIItemInfo ExtractCardOnlyRole(int group)
{
    const DRCardPool& pool = PoolOf(group);
    // Narrows the pool's hero library first and then makes a single weighted pick from what is
    // left.
    return RewardUtility::PropWeightReward(RewardUtility::FilterRoleFragLib(ReadLibrary(pool, pool.RoleCardLib)));
}

}

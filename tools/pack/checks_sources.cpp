/*
 * Collects which sources give each item, then compares the result with the items' GetWay lists.
 * Stages, shop, activities, recruiting and item choices all end in AddSource, which also follows
 * boxes and credits their contents to the same source. The comparison has to run after all of
 * these, since it treats a source that is not yet collected as wrong. An item that names one valid
 * way passes even if other sources give it too.
 */
#include "game/core/enums/items.h"
#include "game/core/enums/modes.h"
#include "game/core/enums/states.h"
#include "game/data/cell_readers.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/progress.h"
#include "game/meta/mall/battle_pass_manager.h"
#include "pack/table.h"

#include <map>
#include <set>

namespace pack {

using namespace engine;
using namespace game;

// Checks GetWay, the list of sources on an item's page: each listed source must really give the item, and an item
// that has sources must list at least one.
namespace {

using ItemSource = PropGetWayEnum;

// Several sources can lead to the same page. Items list only one of these sources, which this function returns.
ItemSource MainSource(ItemSource source)
{
    // CheckAll maps only the listed ways through this function. The Add methods must therefore
    // record the returned sources themselves: an item stored under ShopBlackMarket or
    // ShopDiamondExchange could never be matched.
    return source == ItemSource::ShopBlackMarket       ? ItemSource::ShopBoxGift
           : source == ItemSource::ShopDiamondExchange ? ItemSource::ShopStrengthenHero
                                                       : source;
}

class SourceChecks {
public:
    explicit SourceChecks(Job& job) : m_Job(job) {}

    void CheckAll()
    {
        AddStages();
        AddShop();
        AddActivities();
        for (const DRRecruitCard* card : m_RecruitCards) {
            // A card whose library is not found adds no sources and reports nothing here.
            if (const DRRecruitLib* library = m_RecruitLibraries.Find(card->RecruitLib))
                AddDrawnItems(ItemSource::Recruit, *library);
        }
        for (const DRItem* item : m_Items) {
            // Items that the player can choose from another item count as coming from the bag. The
            // id is the second number; the first is not looked at.
            for (const Ints& choice : item->Optionalrewards) AddSource(ItemSource::Bag, choice.at(1));
        }
        for (const DRItem* item : m_Items) {
            bool isNamed = false;
            for (const Ints& source : item->GetWay) {
                // Entries of another length or with way 0 count as not listed. An item with only
                // such entries is treated like one with an empty list and gets the error below if
                // it has sources.
                if (source.size() != 2 || source[1] == 0) continue;
                isNamed = true;
                // For an item without any source, operator[] inserts an empty set, so each way it
                // names is reported.
                if (!m_Sources[item->Id].contains(MainSource(ItemSource(source[1]))))
                    m_Items.Error(item, "GetWay", "way {0} does not give this item", source[1]);
            }
            const auto& sources = m_Sources[item->Id];
            // The message names just one source as an example: the one with the smallest enum
            // value, since the set is sorted.
            if (!isNamed && !sources.empty())
                m_Items.Error(item, "GetWay", "no way is listed, but way {0} gives this item", int(*sources.begin()));
        }
    }

private:
    // Records the source and then descends into boxes, calling itself through AddDrawnItems. If
    // box A holds B and B holds A, the second visit to A finds the source already present and
    // stops. Returning early loses nothing, because the first visit with this source takes care of
    // the contents.
    void AddSource(ItemSource source, int item)
    {
        // this source is already known; boxes may contain each other
        if (!m_Sources[item].insert(source).second) return;
        const DRItem* const box = m_Items.Find(item); // if the item is a box, `source` also gives its contents
        // A RandomBoxId of 0 or less means that the item is not a box; an id without a row is
        // treated the same way.
        const DRAdsReward* const inside = box && box->RandomBoxId > 0 ? m_Boxes.Find(box->RandomBoxId) : nullptr;
        if (inside) AddDrawnItems(source, *inside);
    }
    void AddSources(ItemSource source, const IntLists& rewards) // `rewards`: [kind, id, count]
    {
        for (const Ints& reward : rewards) {
            // Rewards of other kinds are skipped because their ids are not item ids and could
            // collide with them in m_Sources.
            if (reward.size() == 3 && reward[0] == ItemReward) AddSource(source, reward[1]);
        }
    }
    void AddDrawnItems(ItemSource source, const LibraryRow& row)
    {
        // The order must match LibWeight, which is paired with these lists by position.
        const IntLists* const libraries[] = {&row.NormalLib, &row.ExpItemLib, &row.StarItemLib, &row.RoleCardLib,
                                             &row.EquipCardLib};
        // A list without a weight, or with weight 0, can't be drawn and adds nothing. With weights
        // 10, 0, 5, only NormalLib and StarItemLib count.
        for (size_t i = 0; i < std::size(libraries) && i < row.LibWeight.size(); ++i) {
            for (const Ints& entry : *libraries[i]) {
                if (row.LibWeight[i] > 0) AddSource(source, entry.at(0));
            }
        }
    }

    void AddStages()
    {
        for (const DRChapterStage* stage : m_Stages)
            AddSources(stage->StageDifficulty == StageDifficulty::Hard ? ItemSource::DiffChapter
                                                                       : ItemSource::NormalChapter,
                       stage->RewardCommon);
        const std::map<int, ItemSource> missions{{DailyMissionId::HeroExp, ItemSource::ExpSecondary},
                                                 {DailyMissionId::Breakthrough, ItemSource::BreakthroughSecondary},
                                                 {DailyMissionId::Money, ItemSource::MoneySecondary},
                                                 {DailyMissionId::TrialLand, ItemSource::TrialLand}};
        for (const DRDailyMissionStage* stage : m_Missions) {
            const auto source = missions.find(stage->DailyMissionId);
            // Stages of missions that are not in the map above are left out, so their rewards
            // count as no source.
            if (source != missions.end()) AddSources(source->second, stage->StageRewards);
        }
        // The tower shares its source with the TrialLand missions; the set merges items that both
        // give.
        for (const DRTrialLandRewardLib* layer : m_Tower)
            AddSources(ItemSource::TrialLand, layer->Climbthetoweraward);
    }

    void AddShop()
    {
        // Keyed by Storetype and used for HeroShop goods only. Goods on another shelf give no
        // source.
        const std::map<int, ItemSource> shelves{{2, ItemSource::ShopStrengthenWeapon},
                                                {3, ItemSource::ShopStrengthenStar},
                                                {4, ItemSource::ShopStrengthenMaterial},
                                                {5, ItemSource::ShopStrengthSkill}};
        for (const DRRechargeLib* goods : m_Shop) {
            const auto shelf = shelves.find(goods->Storetype);
            switch (goods->RechargeType) {
            case GoodsKind::Video: AddSources(ItemSource::ShopViewProp, goods->RechargeItem); break;
            case GoodsKind::HeroShop:
                if (shelf != shelves.end()) AddSources(shelf->second, goods->RechargeItem);
                break;
            // Recorded under ShopStrengthenHero, so a listed ShopDiamondExchange matches these
            // goods as well, through MainSource.
            case GoodsKind::BlackMarket: AddSources(ItemSource::ShopStrengthenHero, goods->RechargeItem); break;
            case GoodsKind::Chest:
                for (const DRCardPool* pool : m_Cards) {
                    // The second number of an entry is a card group. Several pools may share a
                    // group, so the search goes on after a match.
                    for (const Ints& cards : goods->RechargeItem) {
                        if (pool->CardRewardGroup == cards.at(1)) AddDrawnItems(ItemSource::ShopBoxGift, *pool);
                    }
                }
                break;
            default: break;
            }
        }
    }

    void AddActivities()
    {
        for (const DRBattlePass* step : m_Passes) {
            const std::map<int, ItemSource> passes{{int(PassType::Star), ItemSource::BattlePassUpStar},
                                                   {int(PassType::Breakthrough), ItemSource::BattlePassBreak},
                                                   {int(PassType::Skill), ItemSource::BattlePassSkill}};
            // Steps of other pass types have no entry here and are skipped below, for the general
            // BattlePass source too.
            const auto pass = passes.find(step->BattlePassType);
            for (const IntLists* rewards : {&step->BattlePassNormalReward, &step->BattlePassSpecialReward}) {
                if (pass == passes.end()) continue;
                AddSources(pass->second, *rewards);
                // Each reward is recorded twice, so an item may list either its particular pass or
                // the general one.
                AddSources(ItemSource::BattlePass, *rewards);
            }
        }
        for (const DRTaskLib* task : m_Tasks) {
            for (const IntLists& rewards : task->TaskReward) AddSources(ItemSource::Task, rewards);
        }
        for (const DRTaskDaily* list : m_TaskLists) {
            for (const IntLists& box : list->DailyActivityRewards) {
                // These entries start with the item id and have no kind in front, so they can't go
                // through AddSources. The patrol rewards below have the same form.
                for (const Ints& reward : box) AddSource(ItemSource::Task, reward.at(0));
            }
        }
        for (const DROffLineReward* level : m_Patrols) {
            for (const IntLists* rewards : {&level->Hangupbonus1, &level->Hangupbonus2}) {
                for (const Ints& reward : *rewards) AddSource(ItemSource::HangUp, reward.at(0));
            }
        }
    }

    // Declared first because the tables below are initialized with it.
    Job& m_Job;
    // CheckAll reads this through operator[], which adds empty sets; an entry alone does not mean
    // that the item has a source.
    std::map<int, std::set<ItemSource>> m_Sources; // sources of each item, by item id
    Table<DRItem> m_Items{m_Job};
    Table<DRChapterStage> m_Stages{m_Job};
    Table<DRDailyMissionStage> m_Missions{m_Job};
    Table<DRTrialLandRewardLib> m_Tower{m_Job};
    Table<DRRechargeLib> m_Shop{m_Job};
    Table<DRCardPool> m_Cards{m_Job};
    Table<DRRecruitCard> m_RecruitCards{m_Job};
    Table<DRRecruitLib> m_RecruitLibraries{m_Job};
    Table<DRAdsReward> m_Boxes{m_Job};
    Table<DRBattlePass> m_Passes{m_Job};
    Table<DRTaskLib> m_Tasks{m_Job};
    Table<DRTaskDaily> m_TaskLists{m_Job};
    Table<DROffLineReward> m_Patrols{m_Job};
};

}

void CheckSources(Job& job) { SourceChecks(job).CheckAll(); }

}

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

using Way = PropGetWayEnum;

// Several sources can lead to the same page. Items list only one of these sources, which this function returns.
Way MainSource(Way way)
{
    return way == Way::ShopBlackMarket       ? Way::ShopBoxGift
           : way == Way::ShopDiamondExchange ? Way::ShopStrengthenHero
                                             : way;
}

class SourceChecks {
public:
    explicit SourceChecks(Job& job) : m_Job(job) {}

    void All()
    {
        AddStages();
        AddShop();
        AddActivities();
        for (const DRRecruitCard* card : m_Notices) {
            if (const DRRecruitLib* answers = m_Answers.Find(card->RecruitLib)) AddDrawnItems(Way::Recruit, *answers);
        }
        for (const DRItem* item : m_Items) {
            for (const Ints& choice : item->Optionalrewards) AddSource(Way::Bag, choice.at(1));
        }
        for (const DRItem* item : m_Items) {
            bool isNamed = false;
            for (const Ints& way : item->GetWay) {
                if (way.size() != 2 || way[1] == 0) continue;
                isNamed = true;
                if (!m_Sources[item->Id].contains(MainSource(Way(way[1]))))
                    m_Items.Error(item, "GetWay", "way {0} does not give this item", way[1]);
            }
            const auto& ways = m_Sources[item->Id];
            if (!isNamed && !ways.empty())
                m_Items.Error(item, "GetWay", "no way is listed, but way {0} gives this item", int(*ways.begin()));
        }
    }

private:
    void AddSource(Way way, int item)
    {
        if (!m_Sources[item].insert(way).second) return; // this source is already known; boxes may contain each other
        const DRItem* const box = m_Items.Find(item);    // if the item is a box, `way` also gives its contents
        const DRAdsReward* const inside = box && box->RandomBoxId > 0 ? m_Boxes.Find(box->RandomBoxId) : nullptr;
        if (inside) AddDrawnItems(way, *inside);
    }
    void AddSources(Way way, const IntLists& rewards) // `rewards`: [kind, id, count]
    {
        for (const Ints& reward : rewards) {
            if (reward.size() == 3 && reward[0] == ItemReward) AddSource(way, reward[1]);
        }
    }
    void AddDrawnItems(Way way, const LibraryRow& row)
    {
        const IntLists* const libraries[] = {&row.NormalLib, &row.ExpItemLib, &row.StarItemLib, &row.RoleCardLib,
                                             &row.EquipCardLib};
        for (size_t i = 0; i < std::size(libraries) && i < row.LibWeight.size(); ++i) {
            for (const Ints& entry : *libraries[i]) {
                if (row.LibWeight[i] > 0) AddSource(way, entry.at(0));
            }
        }
    }

    void AddStages()
    {
        for (const DRChapterStage* stage : m_Stages)
            AddSources(stage->StageDifficulty == StageDifficulty::Hard ? Way::DiffChapter : Way::NormalChapter,
                       stage->RewardCommon);
        const std::map<int, Way> missions{{DailyMissionId::HeroExp, Way::ExpSecondary},
                                          {DailyMissionId::Breakthrough, Way::BreakthroughSecondary},
                                          {DailyMissionId::Money, Way::MoneySecondary},
                                          {DailyMissionId::TrialLand, Way::TrialLand}};
        for (const DRDailyMissionStage* stage : m_Missions) {
            const auto way = missions.find(stage->DailyMissionId);
            if (way != missions.end()) AddSources(way->second, stage->StageRewards);
        }
        for (const DRTrialLandRewardLib* layer : m_Tower) AddSources(Way::TrialLand, layer->Climbthetoweraward);
    }

    void AddShop()
    {
        const std::map<int, Way> shelves{{2, Way::ShopStrengthenWeapon},
                                         {3, Way::ShopStrengthenStar},
                                         {4, Way::ShopStrengthenMaterial},
                                         {5, Way::ShopStrengthSkill}};
        for (const DRRechargeLib* goods : m_Shop) {
            const auto shelf = shelves.find(goods->Storetype);
            switch (goods->RechargeType) {
            case GoodsKind::Video: AddSources(Way::ShopViewProp, goods->RechargeItem); break;
            case GoodsKind::HeroShop:
                if (shelf != shelves.end()) AddSources(shelf->second, goods->RechargeItem);
                break;
            case GoodsKind::BlackMarket: AddSources(Way::ShopStrengthenHero, goods->RechargeItem); break;
            case GoodsKind::Chest:
                for (const DRCardPool* pool : m_Cards) {
                    for (const Ints& cards : goods->RechargeItem) {
                        if (pool->CardRewardGroup == cards.at(1)) AddDrawnItems(Way::ShopBoxGift, *pool);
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
            const std::map<int, Way> passes{{int(PassType::Star), Way::BattlePassUpStar},
                                            {int(PassType::Breakthrough), Way::BattlePassBreak},
                                            {int(PassType::Skill), Way::BattlePassSkill}};
            const auto pass = passes.find(step->BattlePassType);
            for (const IntLists* rewards : {&step->BattlePassNormalReward, &step->BattlePassSpecialReward}) {
                if (pass == passes.end()) continue;
                AddSources(pass->second, *rewards);
                AddSources(Way::BattlePass, *rewards);
            }
        }
        for (const DRTaskLib* task : m_Tasks) {
            for (const IntLists& rewards : task->TaskReward) AddSources(Way::Task, rewards);
        }
        for (const DRTaskDaily* list : m_TaskLists) {
            for (const IntLists& box : list->DailyActivityRewards) {
                for (const Ints& reward : box) AddSource(Way::Task, reward.at(0));
            }
        }
        for (const DROffLineReward* level : m_Patrols) {
            for (const IntLists* rewards : {&level->Hangupbonus1, &level->Hangupbonus2}) {
                for (const Ints& reward : *rewards) AddSource(Way::HangUp, reward.at(0));
            }
        }
    }

    Job& m_Job;
    std::map<int, std::set<Way>> m_Sources; // ways to get each item, by item id
    Table<DRItem> m_Items{m_Job};
    Table<DRChapterStage> m_Stages{m_Job};
    Table<DRDailyMissionStage> m_Missions{m_Job};
    Table<DRTrialLandRewardLib> m_Tower{m_Job};
    Table<DRRechargeLib> m_Shop{m_Job};
    Table<DRCardPool> m_Cards{m_Job};
    Table<DRRecruitCard> m_Notices{m_Job};
    Table<DRRecruitLib> m_Answers{m_Job};
    Table<DRAdsReward> m_Boxes{m_Job};
    Table<DRBattlePass> m_Passes{m_Job};
    Table<DRTaskLib> m_Tasks{m_Job};
    Table<DRTaskDaily> m_TaskLists{m_Job};
    Table<DROffLineReward> m_Patrols{m_Job};
};

}

void CheckSources(Job& job) { SourceChecks(job).All(); }

}

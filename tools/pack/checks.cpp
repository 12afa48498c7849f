/*
 * Compares rows, tables, texts, scene files and objects of the game's data with each other and
 * reports what does not fit through Table::Error or Job::Error. CheckTables() creates one Checks
 * object, which holds a Table for each row type, and CheckAll() runs its checks one after another.
 * The order matters: CheckBattles() fills m_ElitesAndBosses and m_HasDrops, which CheckStages()
 * reads, and CheckMonsters() reads the former again. A report does not end the pass, so one pass
 * can list many errors.
 */
#include "engine/app/entity.h"
#include "engine/base/json.h"
#include "engine/base/lists.h"
#include "game/battle/population/item_effects.h"
#include "game/battle/register.h"
#include "game/core/enums/states.h"
#include "game/data/cell_readers.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/drops.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/relics.h"
#include "game/data/rows/system.h"
#include "game/data/rows/trial.h"
#include "game/data/rows/weapons.h"
#include "game/data/sceneconfig/scene_config.h"
#include "pack/growth.h"
#include "pack/objects.h"
#include "pack/records.h"
#include "pack/table.h"
#include "pack/texts.h"

#include <map>
#include <set>

namespace pack {

using namespace engine;
using namespace game;

// Checks that need more than one cell: rows that must fit each other, and values that make a stage impossible to win.
// Rules for a single cell are declared with its column in game/data/rows/.
namespace {

// An object is meant for a single pass. The sets filled by CheckBattles() and the start remembered
// by CheckScene() are not cleared, so a second CheckAll() would begin with leftovers of the first.
class Checks {
public:
    explicit Checks(Job& job) : m_Job(job), m_Texts(ReadTextKeys(job)) {}

    void CheckAll()
    {
        CheckBattles();
        CheckDrops();
        CheckStages();
        CheckMonsters();
        CheckHeroes();
        CheckGoods();
        CheckShop();
        CheckLevels();
        CheckTasks();
        CheckGoals();
        CheckPatrols();
        CheckPasses();
        CheckTalents();
        CheckOffers();
        CheckBossCutscenes();
    }

private:
    void CheckBattles()
    {
        const int limit = ReadQuietly<GameConfigInfo>(m_Job, "config/game.json").BATTLE_ENEMY_MAX_LIMIT;
        for (const DRBattleBase* battle : m_Battles) {
            // If the cell cannot be read, Read() has reported it and returns no waves. The loop is
            // then skipped, and the libraries of this battle are not checked.
            const std::vector<Wave> waves =
                Read(m_Battles, battle, "NaturalRefresh", ReadWaves, battle->NaturalRefresh);
            if (battle->NaturalRefresh.empty())
                m_Battles.Error(battle, "NaturalRefresh", "empty; a battle needs at least one wave");
            for (size_t i = 0; i < waves.size(); ++i) {
                const Wave& wave = waves[i];
                if (wave.Normal < 0 || wave.Elite < 0 || wave.Seconds < 0 || wave.Pause < 0)
                    m_Battles.Error(battle, "NaturalRefresh", "wave {0}: numbers below 0 are not allowed", int(i));
                CheckWaveLibrary(battle, i, "NaturalRefreshLibNormal", battle->NaturalRefreshLibNormal, wave.Normal);
                CheckWaveLibrary(battle, i, "NaturalRefreshLibElite", battle->NaturalRefreshLibElite, wave.Elite);
                // Remembered for CheckScene(), which then demands drop points in the scene of each
                // stage that uses this battle.
                if (wave.AirDropStrategy > 0 || wave.ComposeStrategy > 0) m_HasDrops.insert(battle->Id);
                // An elite library counts only if its wave has elites. The list may be shorter
                // than the waves, which CheckWaveLibrary() reports, so the index must be tested
                // before the access below.
                if (wave.Elite < 1 || i >= battle->NaturalRefreshLibElite.size()) continue;
                for (const Ints& entry : battle->NaturalRefreshLibElite[i]) {
                    if (!entry.empty()) m_ElitesAndBosses[battle->Id].insert(entry[0]);
                }
            }
            if (battle->NaturalRefreshLibBoss > 0)
                m_ElitesAndBosses[battle->Id].insert(battle->NaturalRefreshLibBoss);
            // Without waves, 1 stands in for the number, because the cell has been reported
            // already and the test for at least 1 enemy should not report it again.
            const int first = waves.empty() ? 1 : waves[0].Normal;
            if (first < 1) m_Battles.Error(battle, "NaturalRefresh", "the first wave needs at least 1 normal enemy");
            // The limit itself is too many: with a limit of 50, a first wave of 49 passes and one
            // of 50 is reported. A limit of 0 or less turns this test off.
            if (limit > 0 && first >= limit)
                m_Battles.Error(battle, "NaturalRefresh",
                                "the first wave has {0} enemies; fewer than {1} are allowed (BATTLE_ENEMY_MAX_LIMIT)",
                                first, limit);
        }
    }

    // Checks the schedules of supplies and recruits that are dropped during a battle.
    void CheckDrops()
    {
        for (const DRBattleRoleComposeStrategy* row : m_Recruits)
            CheckSchedule(m_Recruits, row, "RefreshLib", row->RefreshLib);
        for (const DRAirDropStrategy* row : m_AirDrops)
            CheckSchedule(m_AirDrops, row, "AirDropRefreshLib", row->AirDropRefreshLib);
    }
    // Serves both tables, whose rows share IntervalTime and DropDistance. The drops are passed in
    // with their column name because that column is named differently in each table. The n-th
    // waiting time belongs to the n-th drop, so the two lists must be equally long.
    template <class Row>
    void CheckSchedule(const Table<Row>& table, const Row* row, const char* column,
                       const std::vector<IntLists>& drops)
    {
        if (drops.size() != row->IntervalTime.size())
            table.Error(row, "IntervalTime", "{0} waiting times for {1} drops in {2}", int(row->IntervalTime.size()),
                        int(drops.size()), column);
        if (row->DropDistance.empty())
            table.Error(row, "DropDistance", "empty; expected distances from the leading hero in metres");
    }

    void CheckWaveLibrary(const DRBattleBase* battle, size_t wave, const char* column,
                          const std::vector<IntLists>& libraries, int count)
    {
        // The number of libraries concerns the whole battle, so it is compared at the first wave
        // only; otherwise each wave would repeat the error.
        if (wave == 0 && libraries.size() != battle->NaturalRefresh.size())
            m_Battles.Error(battle, column, "{0} libraries for {1} waves; each wave needs one", int(libraries.size()),
                            int(battle->NaturalRefresh.size()));
        // A wave beyond the end of the list has no library to look at. The missing one has been
        // reported at wave 0.
        if (wave >= libraries.size()) return;
        const auto entries = Read(m_Battles, battle, column, ReadLibrary, libraries[wave]);
        int sum = 0;
        bool isSmall = false; // true: an entry's weight is below 2, which makes the first entry too frequent
        for (const LibraryEntry& entry : entries) {
            sum += entry.Weight;
            isSmall |= entry.Weight < 2;
        }
        // Looks at the raw cell, not at `entries`, which is also empty after a reading error that
        // Read() has reported. A wave without enemies may have any weights. Otherwise 45 and 45
        // pass with a sum of 90, while 60, 39 and 1 are reported despite their sum of 100, because
        // of the 1.
        if (count > 0 && libraries[wave].empty())
            m_Battles.Error(battle, column, "wave {0} has {1} enemies, but no library to draw them from", int(wave),
                            count);
        else if (count > 0 && !entries.empty() && (isSmall || sum < 90 || sum > 110))
            m_Battles.Error(battle, column,
                            "the weights of wave {0} sum to {1}; expected about 100 in all and at least 2 each",
                            int(wave), sum);
    }

    void CheckStages()
    {
        std::map<int, std::set<int>> difficulties;
        // The Id of the stage read last, for each chapter and difficulty. A missing entry starts
        // at 0, so the first Id must be at least 1.
        std::map<std::pair<int, int>, int> last;
        for (const DRChapterStage* stage : m_Stages) {
            // The lookup adds an empty set for a battle without elites and bosses. That does no
            // harm, as CheckMonsters() only joins the sets.
            for (const int monster : m_ElitesAndBosses[stage->BattleId]) {
                if (!Contains(stage->MonsterInfo, monster))
                    m_Stages.Error(stage, "MonsterInfo", "{0} is missing: battle {1} has this elite or boss", monster,
                                   stage->BattleId);
            }
            if (stage->BattleRoleLimited < 1)
                m_Stages.Error(stage, "BattleRoleLimited", "no hero could join the battle; at least 1 is needed");
            // Lent heroes take places as well: 3 places and 2 lent heroes pass, 3 and 3 are
            // reported.
            if (stage->BattleRoleLimited + int(stage->TryRole.size()) > 5)
                m_Stages.Error(stage, "BattleRoleLimited",
                               "{0} places and {1} lent heroes; together at most 5 are allowed",
                               stage->BattleRoleLimited, int(stage->TryRole.size()));
            // A reference into the map, so that the assignment below updates the entry. It takes
            // over the Id even after an error: for 1101, 1103, 1102, 1104 only 1102 is reported,
            // since 1104 is compared with 1102.
            int& before = last[{stage->Chapter, stage->StageDifficulty}];
            if (stage->Id <= before)
                m_Stages.Error(stage, "Id", "stages are listed in the order of play; expected an Id above {0}",
                               before);
            before = stage->Id;
            difficulties[stage->Chapter].insert(stage->StageDifficulty);
            // Must be called in the order of the table, because CheckScene() compares each stage
            // with the one before.
            CheckScene(stage);
        }
        for (const DRChapterBase* chapter : m_Chapters) {
            if (chapter->IsTestChapter) continue; // test chapters are not shown on any map
            // Looks for maps only where the chapter has stages. A chapter without stages gets an
            // empty set here, so no map is checked, but the comparison below reports it.
            for (const int difficulty : difficulties[chapter->Chapter]) CheckMap(chapter, difficulty);
            if (difficulties[chapter->Chapter] != std::set<int>{1, 2})
                m_Chapters.Error(chapter, "Chapter", "the chapter needs stages of both difficulties, 1 and 2");
        }
    }

    void CheckMap(const DRChapterBase* chapter, int difficulty)
    {
        // The difficulty comes before the chapter: chapter 3 at difficulty 2 uses ChapterMap_2_3.
        const std::string map = Format("Arts/3DUI/ChapterMap/ChapterMap_{0}_{1}", difficulty, chapter->Chapter);
        if (!m_Job.Has("objects/" + map + ".json"))
            return m_Chapters.Error(chapter, "Id", "there is no object {0}", map);
        const Node top = ReadObject(m_Job, map);
        // Points into `top`, which must live as long as the pointer is used. Null means that the
        // map has no such child; that is reported as 0 points.
        const Node* points = top.FindChild("Points");
        const auto isOnIt = [&](const DRChapterStage* stage) {
            return stage->Chapter == chapter->Chapter && stage->StageDifficulty == difficulty;
        };
        const int stages = int(std::count_if(m_Stages.begin(), m_Stages.end(), isOnIt));
        if (!points || int(points->Children.size()) != stages)
            m_Chapters.Error(chapter, "Id", "{0} has {1} points for {2} stages; each stage needs one", map,
                             points ? int(points->Children.size()) : 0, stages);
        if (!top.FindChild("CameraPoint")) m_Chapters.Error(chapter, "Id", "{0} has no CameraPoint", map);
    }

    void CheckScene(const DRChapterStage* stage)
    {
        const std::string file = Format("config/ChapterMode/{0}.json", stage->SceneConfigId);
        const DRBattleBase* battle = m_Battles.Find(stage->BattleId);
        // Without the battle or the scene file there is nothing to compare, so the stage is passed
        // over without a report.
        if (!battle || !m_Job.Has(file)) return;
        const auto config = ReadQuietly<SaveChapterModeBaseConfigInfo>(m_Job, file);
        const auto isPlayed = [stage](const DRChapterBase* chapter) {
            return chapter->Chapter == stage->Chapter && !chapter->IsTestChapter;
        };
        // Stages of test chapters neither are compared nor replace m_PreviousStart. A test stage
        // between two played ones therefore does not hide that these look alike.
        if (std::any_of(m_Chapters.begin(), m_Chapters.end(), isPlayed)) {
            // Scene and positions form one text, so that a single comparison covers both. The same
            // scene with other start positions counts as different.
            std::string start = config.commonInfo.sceneName + Join(config.commonInfo.playerBornPosNameList, ",");
            if (start == m_PreviousStart)
                m_Stages.Error(stage, "SceneConfigId",
                               "same scene and start positions as the previous stage, so both would look alike");
            m_PreviousStart = std::move(start);
        }
        if (m_HasDrops.contains(battle->Id) && config.commonInfo.airDropPointNameList.empty())
            m_Stages.Error(stage, "SceneConfigId",
                           "battle {0} drops supplies or recruits, but airDropPointNameList in {1} is empty",
                           battle->Id, file);
        m_Battles.CheckReference(battle, "TriggerRefresh", battle->TriggerRefresh, config.commonInfo.triggerNameList,
                                 "triggerNameList in " + file);
        // What follows concerns boss battles alone. A check meant for all battles must stand above
        // this return.
        if (battle->NaturalRefreshLibBoss == 0) return;
        if (config.commonInfo.bossWarInfo.bossBornPosNameList.empty())
            m_Stages.Error(stage, "SceneConfigId", "battle {0} has a boss, but bossBornPosNameList in {1} is empty",
                           battle->Id, file);
    }

    void CheckMonsters()
    {
        constexpr int TreasureChest = 1003, TreasureCoin = 1004; // these two items have special models
        for (const DRDropLib* drop : m_Drops) {
            for (const LibraryEntry& entry : Read(m_Drops, drop, "Reward", ReadDrops, drop->Reward)) {
                if (entry.Id == TreasureChest || entry.Id == TreasureCoin)
                    m_Drops.Error(drop, "Reward",
                                  "item {0} is not allowed: it would look like the treasure chest or its coins",
                                  entry.Id);
            }
        }
        std::set<std::string> inAlbum; // models with a row in the album; monsters with the same model share a row
        for (const DRMonsterManual* row : m_Album) {
            // An album row names one monster, but its model is what counts. If monsters 7 and 12
            // share an AssetName, a row for 7 covers 12 as well.
            if (const DRMonsterBase* monster = m_Monsters.Find(row->UnlockMonsterId))
                inAlbum.insert(monster->AssetName);
        }
        // Joins the elites and bosses of all battles, whether or not a stage uses the battle.
        // Monsters outside this set need no album row.
        std::set<int> strong;
        for (const auto& [battle, monsters] : m_ElitesAndBosses) strong.insert(monsters.begin(), monsters.end());
        for (const DRMonsterBase* monster : m_Monsters) {
            if (strong.contains(monster->Id) && !inAlbum.contains(monster->AssetName))
                m_Monsters.Error(monster, "Id", "this elite or boss has no row in {0}", m_Album.Name());
        }
    }

    void CheckHeroes()
    {
        for (const DRNewRoleBase* hero : m_Heroes) {
            // Skills and unlock numbers belong together by position, so a list of another length
            // would leave a skill without its number or a number without a skill.
            if (hero->RoleSkill.size() != hero->RoleSkillUnlock.size())
                m_Heroes.Error(hero, "RoleSkillUnlock", "one number for each skill was expected");
            CheckGrowth(m_Heroes, hero, "RoleLevel", hero->RoleLevel, 1, MaxLevel);
            CheckGrowth(m_Heroes, hero, "RoleStar", hero->RoleStar, 0, MaxStar);
        }
        for (const DRNewWeaponBase* weapon : m_Weapons) {
            CheckGrowth(m_Weapons, weapon, "WeaponLevel", weapon->WeaponLevel, 1, MaxLevel);
            CheckGrowth(m_Weapons, weapon, "WeaponStar", weapon->WeaponStar, 0, MaxStar);
        }
    }
    // Checks that growth.cpp makes a row for each level or star that a hero or weapon can reach.
    template <class Row>
    void CheckGrowth(const Table<Row>& table, const Row* row, const char* column, const Ints& range, int min, int max)
    {
        // Both ends are inside the limits if the lowest is not below `min`, the highest not above
        // `max`, and they are in order. Equal ends such as 5,5 pass. A cell without exactly two
        // numbers is not judged here, and the size test keeps the accesses within the list.
        if (range.size() == 2 && (range[0] < min || range[0] > range[1] || range[1] > max))
            table.Error(row, column,
                        "{0},{1}; expected a lowest and a highest number from {2} to {3} (tools/pack/growth.h)",
                        range[0], range[1], min, max);
    }

    void CheckGoods()
    {
        for (const DRItem* item : m_Items) {
            if (item->GetWay.empty())
                m_Items.Error(item, "GetWay", "empty; expected where players get this item, or [0,0]: nowhere");
            const bool isHeroes = item->ItemType == ItemTypeEnum::ROLE_FRAG;
            const bool isWeapons = item->ItemType == ItemTypeEnum::WEAPON_FRAG;
            // Hero pieces drop the last digit of their id: item 10010 uses
            // text_name_piece_role_1001, and so would item 10011. Weapon pieces and all other
            // items use the whole id. The same key serves for the name and the description.
            const std::string key = isHeroes    ? Format("piece_role_{0}", item->Id / 10)
                                    : isWeapons ? Format("piece_weapon_{0}", item->Id)
                                                : Format("item_{0}", item->Id);
            CheckText(m_Items, item, "text_name_" + key);
            CheckText(m_Items, item, "text_des_" + key);
        }
        for (const DRAdsReward* box : m_Boxes) {
            if (box->LibWeight.size() != 8) m_Boxes.Error(box, "LibWeight", "8 weights were expected");
        }
        for (const DRGameBasic* basic : m_Basic) {
            // Writing the row as JSON and parsing it again gives each column with its name. A new
            // unlock column is thus checked without a change here, as long as its name has the
            // ending that CheckUnlock() looks for.
            for (const auto& [column, value] : ParseJson(WriteJson(*basic)).Members)
                CheckUnlock(basic, column, value);
            const std::string& refresh = basic->FunctionRefresh;
            try {
                // Parsed only to see whether it throws; the result is dropped. A text without a
                // hyphen is taken as a time alone and gets a date in front, so 05:00:00 becomes
                // 2000-01-01 05:00:00.
                DateTime::Parse(refresh.find('-') == refresh.npos ? "2000-01-01 " + refresh : refresh);
            } catch (const std::exception&) {
                m_Basic.Error(basic, "FunctionRefresh", "{0} is not a time of day like 05:00:00", refresh);
            }
        }
        for (const DRVip* grade : m_Vip) {
            // The row with Id 10003 must be grade 3. CheckAdFreePack() relies on this when it
            // finds a grade by 10000 plus its number.
            if (grade->VIPgrade != grade->Id - 10000)
                m_Vip.Error(grade, "VIPgrade", "{0} was expected for this Id", grade->Id - 10000);
        }
    }

    // Checks the goods that the shop sells.
    void CheckShop()
    {
        using enum GoodsKind;
        std::map<GoodsKind, int> ofType;
        std::map<std::pair<GoodsKind, int>, std::vector<const DRRechargeLib*>> dailyGoods; // key: shop and panel
        for (const DRRechargeLib* goods : m_Shop) {
            const GoodsKind type = goods->RechargeType;
            ++ofType[type];
            if (goods->RechargePrice.empty()) m_Shop.Error(goods, "RechargePrice", "a price was expected");
            // Goods whose first content does not have three values are reported and kept out of
            // dailyGoods. The comparison of goods below can therefore read the kind and id of that
            // content without checking its size.
            if (goods->RechargeItem.empty() || goods->RechargeItem[0].size() != 3)
                m_Shop.Error(goods, "RechargeItem", "expected [kind, id, count] for each content");
            else if ((type == BlackMarket || type == TrialShop) && !goods->Surprise)
                dailyGoods[{type, goods->Storetype}].push_back(goods);
            if (type == AdFree) CheckAdFreePack(goods);
            const std::string shelf = Format("text_shop_1_title_panel{0}", goods->Storetype);
            if ((type == HeroShop || type == BlackMarket) && !m_Texts.contains(shelf))
                m_Shop.Error(goods, "Storetype", "there is no text {0}", shelf);
        }
        for (const auto& [panel, goods] : dailyGoods) {
            // Compares kind and id of the first content but not the count: packs of 10 and 20
            // pieces of one item are alike.
            const auto isAlike = [&first = goods[0]->RechargeItem[0]](const DRRechargeLib* one) {
                return one->RechargeItem[0][0] == first[0] && one->RechargeItem[0][1] == first[1];
            };
            // One or two goods may sell the same item; from three on, at least one must differ. A
            // single different one is enough.
            if (goods.size() > 2 && std::all_of(goods.begin(), goods.end(), isAlike))
                m_Shop.Error(goods[0], "RechargeItem", "all {0} goods in this panel sell the same item",
                             int(goods.size()));
        }
        for (const auto& [type, min, text] : {std::tuple{Chest, 3, "chests"}, {OnLine, 1, "gifts for playing"}}) {
            // The map is empty only if the shop has no rows, and then there is no first row to
            // attach the error to. The test must come first, because ofType[type] adds an entry
            // for a missing type.
            if (!ofType.empty() && ofType[type] < min)
                m_Shop.Error(*m_Shop.begin(), "RechargeType", "at least {0} {1} are needed", min, text);
        }
    }

    // Checks that a pack that removes adverts contains enough VIP experience to raise players from VIP grade From, at
    // which the pack is offered, to grade To, at which adverts disappear.
    void CheckAdFreePack(const DRRechargeLib* goods)
    {
        struct AdFreePack {
            int Goods, From, To;
        };
        // Holds the grades for each pack by its goods id. A new pack in the shop needs an entry
        // here, or it is reported as offered by no page.
        static constexpr AdFreePack packs[] = {{6001, 0, 2}, {6002, 0, 3}, {6003, 2, 4}, {6004, 1, 4}, {6005, 3, 4}};
        const auto adFreePack = std::find_if(std::begin(packs), std::end(packs),
                                             [&](const AdFreePack& w) { return w.Goods == goods->Id; });
        if (adFreePack == std::end(packs)) return m_Shop.Error(goods, "Id", "no page offers this pack");
        int needed = 0;
        // Starts one above From, because the player has that grade already. Pack 6003 leads from 2
        // to 4 and adds up the experience of rows 10003 and 10004. A missing row adds 0.
        for (int grade = adFreePack->From + 1; grade <= adFreePack->To; ++grade) {
            const DRVip* row = m_Vip.Find(10000 + grade);
            needed += row ? row->Levelupexperience : 0;
        }
        int brings = 0;
        // Adds up all contents that are VIP experience, so the amount may be split: two contents
        // of 100 and 200 bring 300. Contents without three values are ignored here; CheckShop()
        // reports only the first content for that.
        for (const Ints& item : goods->RechargeItem)
            brings += item.size() == 3 && item[1] == int(ItemIdEnum::VIP_EXP) ? item[2] : 0;
        if (brings < needed)
            m_Shop.Error(goods, "RechargeItem", "not enough VIP experience to rise from VIP grade {0} to {1}",
                         adFreePack->From, adFreePack->To);
    }

    // Checks when a feature unlocks. `value`: [player level] or [difficulty, chapter, stage]; empty: never.
    void CheckUnlock(const DRGameBasic* basic, const std::string& column, const Json& value)
    {
        // Leaves out the first letter and allows both spellings, so that Unlock, unlock and UnLock
        // all match. Other columns are not unlock conditions and are passed over.
        if (!column.ends_with("nlock") && !column.ends_with("nLock")) return;
        std::vector<int> n;
        for (const auto& [name, number] : value.Members) n.push_back(ToInt(number.Text));
        // Reads three numbers, so it may be called only when `n` has that many; the condition
        // below tests the size first. The value [2,3,5] looks for stage 5 of chapter 3 at
        // difficulty 2.
        const auto isIt = [&n](const DRChapterStage* stage) {
            return stage->StageDifficulty == n[0] && stage->Chapter == n[1] && stage->StageNumber == n[2];
        };
        if (n.size() == 3 && std::none_of(m_Stages.begin(), m_Stages.end(), isIt))
            m_Basic.Error(basic, column.c_str(), "there is no stage {1}-{2} of difficulty {0}", n[0], n[1], n[2]);
        else if (n.size() == 2 || n.size() > 3)
            m_Basic.Error(basic, column.c_str(), "expected a player level, or a difficulty, chapter and stage");
    }

    void CheckLevels()
    {
        int level = 0;
        for (const DRPlayerLevel* row : m_Levels) {
            if (row->PlayerGrade != ++level) m_Levels.Error(row, "PlayerGrade", "{0} was expected here", level);
            // Continues from the row's own number, so that one gap gives one error: for 1, 2, 4, 5
            // only 4 is reported.
            level = row->PlayerGrade;
            const auto rewards = Read(m_Levels, row, "PlayerReward", ReadLevelRewards, row->PlayerReward);
            // Reads rewards[0] without a test. That works because any_of calls it only for an
            // existing reward; with an empty list it is not called at all.
            const auto isOther = [&](const Reward& reward) { return reward.Kind != rewards[0].Kind; };
            // The first level is exempt, as players start with it. If the cell could not be read,
            // `rewards` is empty and the kinds are not compared, so the reading error is not
            // followed by a second one.
            if (level > 1 && (row->PlayerReward.empty() || row->PlayerReward.size() > 2 ||
                              std::any_of(rewards.begin(), rewards.end(), isOther)))
                m_Levels.Error(row, "PlayerReward", "one or two rewards of one kind were expected");
        }
    }

    // Checks that the tasks of a day or week give 100 points in all: the last reward box opens at 100.
    void CheckTasks()
    {
        std::map<int, int> levels; // key: Tasktype; value: task level in the last row read for this type
        for (const DRTaskDaily* list : m_TaskLists) {
            // Each type has its own count, so rows of daily and weekly tasks may be mixed in the
            // table, as long as the levels of each type rise by one from 1.
            const int level = ++levels[list->Tasktype];
            if (list->DailyTaskLevel != level)
                m_TaskLists.Error(list, "DailyTaskLevel", "{0} was expected here", level);
            int points = 0;
            // An id without a row in m_Tasks adds no points, so it shows up as a sum that is too
            // low.
            for (const int id : list->TaskLibIds) points += m_Tasks.Find(id) ? m_Tasks.Find(id)->TaskActivity : 0;
            if (points != 100)
                m_TaskLists.Error(list, "TaskLibIds", "the tasks give {0} points in all; expected 100", points);
        }
        // The counts can differ only if the table has a row, so begin() may be dereferenced for
        // the report.
        if (levels[1] != levels[2])
            m_TaskLists.Error(*m_TaskLists.begin(), "Tasktype",
                              "{0} levels of daily tasks, but {1} of weekly tasks; expected as many", levels[1],
                              levels[2]);
    }

    // Checks that players can reach the goals of all tasks, and that each goal has a reward.
    void CheckGoals()
    {
        using enum TaskEnum;
        int floors = 0, hardStages = 0;
        for (const DRBattleBaseRoadOfTrial* floor : m_Tower) floors = std::max(floors, floor->PushTowerlayers);
        for (const DRChapterStage* stage : m_Stages) hardStages += stage->StageDifficulty == StageDifficulty::Hard;
        std::map<int, int> chips; // number of skill chips by hero id; hero id 0: the maximum of all heroes
        // Counts the chip for its hero and keeps the highest count so far under 0. If hero 3 has 4
        // chips and hero 5 has 6, chips[0] is 6, not 10: a goal without a hero must be within
        // reach of one hero alone.
        for (const DRSkillChipLib* chip : m_Chips) chips[0] = std::max(chips[0], ++chips[chip->Roleid]);
        const auto check = [&](const auto& table, const auto* task, const char* column, TaskEnum kind, int hero,
                               int goal) {
            // For other kinds of task no maximum is known here. They get the goal itself as the
            // maximum, so that the comparison below does not report them.
            const int max = kind == TrialRoadPassCount       ? floors
                            : kind == SkillChipCount         ? chips[hero]
                            : kind == DifficultModePassCount ? hardStages
                                                             : goal;
            if (goal > max) table.Error(task, column, "{0} can never be reached: the maximum is {1}", goal, max);
        };
        for (const DRTaskLib* task : m_Tasks) {
            // The hero is the second number of the cell. With fewer numbers the task is for no
            // particular hero, and 0 selects the highest count in `chips`.
            const int hero = task->TaskRoleId.size() > 1 ? task->TaskRoleId[1] : 0;
            for (const int goal : task->TaskValues) check(m_Tasks, task, "TaskValues", task->TaskType, hero, goal);
            if (task->TaskReward.size() != task->TaskValues.size())
                m_Tasks.Error(task, "TaskReward", "{0} rewards for {1} goals; each goal needs one, separated by *",
                              int(task->TaskReward.size()), int(task->TaskValues.size()));
            const Ints& goals = task->TaskValues;
            // Finds two neighbours of which the first is not lower: 10, 20, 20 is reported, 10,
            // 20, 30 is not.
            if (std::adjacent_find(goals.begin(), goals.end(), std::greater_equal()) != goals.end())
                m_Tasks.Error(task, "TaskValues", "each goal must be higher than the one before");
        }
        // Translates the kinds of the second task table, so that both tables share the maxima in
        // `check`. Kinds that are not listed have no maximum to compare and are skipped below. A
        // kind with a new maximum needs an entry here and a case in `check`.
        const std::map<SurviveWayTaskEnum, TaskEnum> kinds{
            {SurviveWayTaskEnum::TrialWayPassCount, TrialRoadPassCount},
            {SurviveWayTaskEnum::SkillChipCount, SkillChipCount},
            {SurviveWayTaskEnum::DifficultPass, DifficultModePassCount}};
        for (const DRSurviveWayTask* task : m_WayTasks) {
            const auto kind = kinds.find(task->SurvivalTasktype);
            if (kind == kinds.end()) continue;
            check(m_WayTasks, task, "SurvivalTaskValues", kind->second, task->SurvivalTaskRoleId,
                  task->SurvivalTaskValues);
        }
    }

    // Checks how long patrols earn rewards, and that each quick patrol that a player can buy in a day has a price.
    void CheckPatrols()
    {
        int more = 0; // additional patrols a day for VIP players
        for (const DRVipPrivilegeLib* privilege : m_Privileges) {
            // Takes the highest privilege, not the sum: values of 1, 2 and 3 allow 3 more patrols.
            if (privilege->PrivilegeType == VipPrevilegeEnum::hangupCount)
                more = std::max(more, int(privilege->Numericalvalue));
        }
        int level = 0;
        for (const DROffLineReward* patrol : m_Patrols) {
            if (patrol->Hanguptime < 3600)
                m_Patrols.Error(patrol, "Hanguptime", "{0} seconds; expected at least an hour (3600)",
                                patrol->Hanguptime);
            if (patrol->Offlinelevel != ++level)
                m_Patrols.Error(patrol, "Offlinelevel", "{0} was expected here", level);
            // Calculated for the best VIP player: 2 patrols a day and 3 more need 5 prices.
            // Additional prices do no harm and are not reported.
            const int max = patrol->HangupMaxNum + more, prices = int(patrol->Bezahlenaufgelegt.size());
            if (prices < max)
                m_Patrols.Error(patrol, "Bezahlenaufgelegt",
                                "{0} prices for {1} patrols a day; each patrol needs one", prices, max);
        }
    }

    // Checks that no two steps of a battle pass require the same stage to be won.
    void CheckPasses()
    {
        std::set<std::pair<int, int>> steps;
        for (const DRBattlePass* step : m_Passes) {
            // emplace does not insert a pair that exists already and says so in `second`. The pass
            // type is part of the pair, so two different passes may require the same stage.
            if (!steps.emplace(step->BattlePassType, step->BattlePassCondition).second)
                m_Passes.Error(step, "BattlePassCondition", "stage {0} is in pass {1} already",
                               step->BattlePassCondition, step->BattlePassType);
        }
    }

    // Reports talents that need more relics than a hero can wear at once: one in each slot, and no two of the same
    // type.
    void CheckTalents()
    {
        std::map<int, std::set<int>> carriers; // for each talent: types of the relics that have it
        // The sets hold types, not relics: ten relics of one type that have the same talent count
        // once, because a hero can wear just one of them.
        for (const DRRelicStarLevelLib* relic : m_Relics) {
            for (const int talent : relic->Relicctalent) carriers[talent].insert(relic->RelicType);
        }
        const int slots = int(std::distance(m_RelicSlots.begin(), m_RelicSlots.end()));
        for (const DRRelicTalentLib* step : m_Talents) {
            // The smaller number decides: with 6 slots and 4 types a hero reaches 4. A talent that
            // no relic has gets an empty set, so its maximum is 0 and each step above 0 is
            // reported.
            const int max = std::min(slots, int(carriers[int(step->Talenttype)].size()));
            if (step->Talentunlocked > max)
                m_Talents.Error(step, "Talentunlocked", "{0} can never be reached: a hero wears at most {1}",
                                step->Talentunlocked, max);
        }
    }

    // Checks that each talent of the trial tower is in a list from which the game draws its offers.
    void CheckOffers()
    {
        std::set<int> offered;
        for (const DRRoadOfTrialTalentStrategy* layer : m_TalentOffers) {
            // Ordinary and rare offers count alike, and one mention in one row is enough.
            for (const Ints* list : {&layer->Talentordinary, &layer->Talentrare})
                offered.insert(list->begin(), list->end());
        }
        for (const DRRoadOfTrialTalentLib* talent : m_TowerTalents) {
            if (!offered.contains(talent->Id))
                m_TowerTalents.Error(talent, "Id", "no row of {0} offers this talent", m_TalentOffers.Name());
        }
    }

    // Checks the cutscene in which bosses appear: each such boss needs a figure, and each figure a voice and a size.
    void CheckBossCutscenes()
    {
        const std::string name = "BossFilms";
        // Without this object the whole check is skipped, including the one for monsters with
        // IsShowTimeLine.
        if (!m_Job.Has("objects/" + name + ".json")) return;
        Node films = ReadObject(m_Job, name);
        Node* enter = films.FindChild("BossEnter");
        Node* skins = enter ? enter->FindChild("Skins") : nullptr;
        const ComponentData* cast = skins ? skins->FindComponent("ArtsTimelineBossSkinController") : nullptr;
        // Returns the values of a field, or an empty list if the object, the component or the
        // field is missing. With no component all three lists are empty and their sizes agree; the
        // missing figures are then reported through the monsters below.
        const auto list = [&](const char* field) {
            const Json* values = cast ? cast->Fields.Find(field) : nullptr;
            return values ? values->Members : Json().Members;
        };
        const auto figures = list("m_AnimatorList");
        for (const char* field : {"voices", "sizes"}) {
            if (list(field).size() != figures.size())
                m_Job.Error("objects/" + name + ".json", 0,
                            Format("{0}: {1} values for {2} figures; each figure needs one", field,
                                   int(list(field).size()), int(figures.size())));
        }
        for (const DRMonsterBase* boss : m_Monsters) {
            // A figure belongs to a boss if its text equals the boss's AssetName exactly. The
            // figure's position is not used here.
            const auto isIts = [boss](const auto& figure) { return figure.second.Text == boss->AssetName; };
            if (boss->IsShowTimeLine && std::none_of(figures.begin(), figures.end(), isIts))
                m_Monsters.Error(boss, "IsShowTimeLine", "{0} has no figure in objects/{1}.json", boss->AssetName,
                                 name);
        }
    }

    // Reads a cell with the game's own reader. If that throws, reports the error and returns an empty list.
    template <class Row, class List>
    List Read(const Table<Row>& table, const Row* row, const char* column,
              List (*read)(const DataRow&, const IntLists&), const IntLists& cell)
    {
        // An empty list can mean an empty cell or a failed read. Callers that must tell them apart
        // look at the cell itself, as CheckBattles() does for waves and CheckLevels() for rewards.
        try {
            return read(*row, cell);
        } catch (const std::exception& error) {
            table.Error(row, column, "{0}", error.what());
            return {};
        }
    }
    template <class Row>
    void CheckText(const Table<Row>& table, const Row* row, const std::string& key)
    {
        if (!m_Texts.contains(key)) table.Error(row, "Id", "there is no text {0}", key);
    }

    // Must be declared above the tables. Members are initialised in the order of their
    // declaration, and each table's initialiser uses m_Job. The Job itself belongs to the caller
    // and must outlive this object.
    Job& m_Job;
    const TextKeys m_Texts;
    Table<DRBattleBase> m_Battles{m_Job};
    Table<DRChapterBase> m_Chapters{m_Job};
    Table<DRChapterStage> m_Stages{m_Job};
    Table<DRMonsterBase> m_Monsters{m_Job};
    Table<DRMonsterManual> m_Album{m_Job};
    Table<DRDropLib> m_Drops{m_Job};
    Table<DRAirDropStrategy> m_AirDrops{m_Job};
    Table<DRBattleRoleComposeStrategy> m_Recruits{m_Job};
    std::set<int> m_HasDrops;                       // ids of battles that drop supplies or recruits
    std::map<int, std::set<int>> m_ElitesAndBosses; // ids of elites and bosses, by battle id
    std::string m_PreviousStart;                    // scene and start positions of the previous stage
    Table<DRNewRoleBase> m_Heroes{m_Job};
    Table<DRNewWeaponBase> m_Weapons{m_Job};
    Table<DRItem> m_Items{m_Job};
    Table<DRAdsReward> m_Boxes{m_Job};
    Table<DRGameBasic> m_Basic{m_Job};
    Table<DRRechargeLib> m_Shop{m_Job};
    Table<DRVip> m_Vip{m_Job};
    Table<DRPlayerLevel> m_Levels{m_Job};
    Table<DRTaskLib> m_Tasks{m_Job};
    Table<DRTaskDaily> m_TaskLists{m_Job};
    Table<DRSurviveWayTask> m_WayTasks{m_Job};
    Table<DRBattleBaseRoadOfTrial> m_Tower{m_Job};
    Table<DRSkillChipLib> m_Chips{m_Job};
    Table<DRVipPrivilegeLib> m_Privileges{m_Job};
    Table<DROffLineReward> m_Patrols{m_Job};
    Table<DRBattlePass> m_Passes{m_Job};
    Table<DRRelicStarLevelLib> m_Relics{m_Job};
    Table<DRRelicTalentLib> m_Talents{m_Job};
    Table<DRRelicGridLib> m_RelicSlots{m_Job};
    Table<DRRoadOfTrialTalentLib> m_TowerTalents{m_Job};
    Table<DRRoadOfTrialTalentStrategy> m_TalentOffers{m_Job};
};

}

void CheckTables(Job& job) { Checks(job).CheckAll(); }

}

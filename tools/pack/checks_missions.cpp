/*
 * Checks the battle tables first and the mission stages last, because the stages need what the
 * battle checks leave behind. On the way, CheckWaves and CheckLibraries collect elites and bosses
 * in m_ElitesAndBosses, and CheckLayer counts the layers of the tower in m_LastLayer; CheckStage
 * reads both. CheckStage chooses its checks by the type of the mission and loads scene
 * configurations through ReadConfig to compare them with the battles. Each error goes to the table
 * and row that it concerns.
 */
#include "game/data/cell_readers.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/drops.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/trial.h"
#include "game/data/sceneconfig/scene_config.h"
#include "pack/objects.h"
#include "pack/records.h"
#include "pack/table.h"

#include <algorithm>
#include <map>
#include <set>

namespace pack {

using namespace engine;
using namespace game;

// Checks the missions of the adventure tab: their battles and scenes must exist, and it must be possible to win.
namespace {

class MissionChecks {
public:
    explicit MissionChecks(Job& job) : m_Job(job) {}

    void CheckAll()
    {
        for (const DRBattleBaseSpider* battle : m_Spider) {
            const int enemies = CheckWaves(m_Spider, battle, 7);
            // The upper limit is the sum over all waves: with waves of 5 + 1 and 8 + 2 enemies, 16
            // kills pass and 17 do not. If the waves cannot be read, the sum is 0 and any number
            // of kills is an error too.
            if (battle->TargetKillNumber < 1 || battle->TargetKillNumber > enemies)
                m_Spider.Error(battle, "TargetKillNumber",
                               "{0} kills are needed; expected 1 to {1}, the number of enemies",
                               battle->TargetKillNumber, enemies);
            if (battle->TrapNumber > 0 && battle->TrapResidue == 0)
                m_Spider.Error(battle, "TrapResidue", "0; expected the row of Residue that the traps leave behind");
        }
        for (const DRBattleBaseMiniGun* battle : m_MiniGun) CheckWaves(m_MiniGun, battle, 6);
        for (const DRRoadOfTrialEnemyLib* enemies : m_TowerEnemies) {
            CheckWaves(m_TowerEnemies, enemies, 7);
            if (enemies->MonsterInfo.empty() || enemies->MonsterInfo.size() > 2)
                m_TowerEnemies.Error(enemies, "MonsterInfo", "expected one or two monsters to show");
        }
        // CheckLayer counts the calls, so the layers must be passed in the order of the table.
        for (const DRBattleBaseRoadOfTrial* layer : m_Layers) CheckLayer(layer);
        for (const DRBattleBaseRunaway* battle : m_Runaway) CheckLibraries(battle);
        for (const DRBattleBaseStory* round : m_Story) {
            CheckWaves(m_Story, round, 7);
            // Equal limits pass, and a list of another length is not compared.
            if (round->MonsterNumber.size() == 2 && round->MonsterNumber[0] > round->MonsterNumber[1])
                m_Story.Error(round, "MonsterNumber", "the minimum is above the maximum");
            if (round->MonsterType.empty())
                m_Story.Error(round, "MonsterType", "empty; expected the enemies on patrol");
        }
        for (const DRDailyMissionBase* mission : m_Missions) CheckShownLevel(m_Missions, mission);
        std::map<std::pair<int, int>, int> orders; // ids of stages, by mission and Order
        for (const DRDailyMissionStage* stage : m_Stages) {
            CheckShownLevel(m_Stages, stage);
            // Without its mission, a stage has no type to choose the checks by, so the rest is
            // skipped.
            const DRDailyMissionBase* mission = m_Missions.Find(stage->DailyMissionId);
            if (!mission) continue;
            // try_emplace keeps the first stage with this Order, so the error on a later one can
            // name it.
            const auto [other, isNew] = orders.try_emplace({mission->Id, stage->Order}, stage->Id);
            if (!isNew)
                m_Stages.Error(stage, "Order", "stage {1} of this mission already has {0}", stage->Order,
                               other->second);
            // Compares with all easier stages and not just with the one before. If the stages of
            // Order 1, 2 and 3 ask for 500, 400 and 450, the second and the third are both
            // reported against the first.
            for (const DRDailyMissionStage* easier : m_Stages) {
                if (easier->DailyMissionId == stage->DailyMissionId && easier->Order < stage->Order &&
                    easier->RecommendBattle > stage->RecommendBattle)
                    m_Stages.Error(stage, "RecommendBattle", "{0}, but the easier stage {1} asks for {2}",
                                   stage->RecommendBattle, easier->Id, easier->RecommendBattle);
            }
            // CheckStage takes the first entry of both lists without a test of its own, so empty
            // lists must be stopped here.
            if (stage->BattleId.empty() || stage->SceneConfigId.empty())
                m_Stages.Error(stage, "BattleId", "a battle and a scene configuration were expected");
            else if (mission->UnlockPlayerLevel >= 0) // below 0: the mission never opens and may be incomplete
                CheckStage(stage, mission->Type);
        }
    }

private:
    // Checks that a locked page names the player level that unlocks it.
    template <class Row>
    void CheckShownLevel(const Table<Row>& table, const Row* row)
    {
        // The texts must be equal character by character: for level 5, "5" passes and "05" does
        // not. A level below 0 is not compared.
        if (row->UnlockPlayerLevel >= 0 && row->UnlockStageStr != std::to_string(row->UnlockPlayerLevel))
            table.Error(row, "UnlockStageStr", "\"{0}\"; expected {1}, as in UnlockPlayerLevel", row->UnlockStageStr,
                        row->UnlockPlayerLevel);
    }

    // Checks the waves of a battle and returns their number of enemies.
    template <class Row>
    int CheckWaves(const Table<Row>& table, const Row* battle, size_t numbers)
    {
        int sum = 0;
        // An exception while reading the waves becomes an error of this row, so the checks of the
        // other rows go on. The sum then holds what was counted so far, which is 0 if ReadWaves
        // itself failed.
        try {
            const std::vector<Wave> waves = ReadWaves(*battle, battle->NaturalRefresh, numbers);
            // The test for empty must come first, because waves[0] would not exist.
            if (waves.empty() || waves[0].Normal < 1)
                table.Error(battle, "NaturalRefresh", "the first wave needs at least 1 normal enemy");
            for (size_t i = 0; i < waves.size(); ++i) {
                sum += waves[i].Normal + waves[i].Elite;
                // Waves and libraries belong together by index: wave i draws from entry i of each
                // column.
                CheckLibrary(table, battle, "NaturalRefreshLibNormal", battle->NaturalRefreshLibNormal, i,
                             waves[i].Normal);
                CheckLibrary(table, battle, "NaturalRefreshLibElite", battle->NaturalRefreshLibElite, i,
                             waves[i].Elite);
                RememberElites(battle->Id, battle->NaturalRefreshLibElite, i, waves[i].Elite);
            }
        } catch (const std::exception& error) {
            table.Error(battle, "NaturalRefresh", "{0}", error.what());
        }
        return sum;
    }
    template <class Row>
    void CheckLibrary(const Table<Row>& table, const Row* battle, const char* column,
                      const std::vector<IntLists>& all, size_t wave, int count)
    {
        // A wave without enemies of this sort needs no library, so its entry may be missing or
        // empty. The message counts waves from 0, so the second wave is called wave 1.
        if (count == 0) return;
        if (wave >= all.size() || all[wave].empty())
            table.Error(battle, column, "wave {0} has {1} enemies, but no library to draw them from", int(wave),
                        count);
    }

    // Remembers which elites and bosses a battle has, for the page that shows its enemies in advance.
    void RememberElites(int battle, const std::vector<IntLists>& libraries, size_t wave, int count)
    {
        // A missing library is passed over here, because CheckLibrary or CheckLibraries reports
        // it.
        if (count < 1 || wave >= libraries.size()) return;
        for (const Ints& entry : libraries[wave]) {
            // The first number of an entry is the id of the monster, which CheckStage looks for in
            // MonsterInfo. The set drops repeats from other waves.
            if (!entry.empty()) m_ElitesAndBosses[battle].insert(entry[0]);
        }
    }

    // Checks a layer of the trial tower. Players climb layer by layer, so an incomplete layer would end their climb.
    void CheckLayer(const DRBattleBaseRoadOfTrial* layer)
    {
        // The count grows with each row, even after an error, so the layers must be numbered 1, 2,
        // 3 and so on without a gap. With 1, 2, 4, 5, both 4 and 5 are reported, because 3 and 4
        // were expected.
        if (layer->PushTowerlayers != ++m_LastLayer)
            m_Layers.Error(layer, "PushTowerlayers", "layer {0} was expected", m_LastLayer);
        if (layer->PushTowermonstergroup.size() < 2)
            m_Layers.Error(layer, "PushTowermonstergroup", "two groups to choose from were expected");
        for (size_t i = 0; i < layer->PushTowermonstergroup.size(); ++i) {
            // The place of a group in the list is its difficulty: the first must have 0 and the
            // second 1. A group that is not in the table is not compared.
            const DRRoadOfTrialStrategy* group = m_Groups.Find(layer->PushTowermonstergroup[i]);
            if (group && group->Monsterdifficulty != int(i))
                m_Layers.Error(layer, "PushTowermonstergroup", "group {0} is not one of difficulty {1}",
                               layer->PushTowermonstergroup[i], int(i));
        }
        const std::string file = Format("config/RoadOfTrialMode/{0}.json", layer->SceneConfigId);
        const Texts& sceneConfig = layer->SceneConfig;
        // The indexes in SceneConfig can be tested only against the lists in this file, so without
        // it the whole column is skipped.
        if (!m_Job.Has(file)) return;
        const auto scene = ReadQuietly<SaveRoadOfTrialModeBaseConfigInfo>(m_Job, file);
        // Text that is not a number fails, and so does an index outside the list: with 3 entries,
        // "2" passes and "3" does not. An empty list lets nothing pass.
        const auto isIndex = [](const std::string& text, const Texts& list) {
            const auto index = ReadNumber<int>(text);
            return index && *index >= 0 && *index < int(list.size());
        };
        // Only these four spellings pass; "TRUE" or "1" does not.
        const auto isSwitch = [](const std::string& text) {
            return text == "true" || text == "True" || text == "false" || text == "False";
        };
        // The size is tested first, so that entries 0 to 4 exist when the later conditions read
        // them.
        if (sceneConfig.size() < 5 || !FromName<CameraPosType>(sceneConfig[0]) || !isSwitch(sceneConfig[1]) ||
            !isSwitch(sceneConfig[2]) || !isIndex(sceneConfig[3], scene.styleScenes) ||
            !isIndex(sceneConfig[4], scene.weathers))
            m_Layers.Error(
                layer, "SceneConfig",
                "expected a camera position, true or false twice, and the indexes of a style and a weather in {0}",
                file);
    }

    // Checks that there is a library of enemies for each trigger that fires and for each waiting group.
    void CheckLibraries(const DRBattleBaseRunaway* battle)
    {
        // Groups and libraries belong together by index, so with too few libraries the last groups
        // have none. Spare libraries pass.
        const auto monsters = [&](const char* column, const std::vector<IntLists>& libraries, size_t needed) {
            if (libraries.size() < needed)
                m_Runaway.Error(battle, column, "{0} libraries for {1} groups; each group needs one",
                                int(libraries.size()), int(needed));
        };
        monsters("TriggerRefreshLib", battle->TriggerRefreshLib, battle->TriggerRefresh.size());
        monsters("TriggerStackNormalLib", battle->TriggerStackNormalLib, battle->TriggerStackGroup.size());
        monsters("TriggerStackEliteLib", battle->TriggerStackEliteLib, battle->TriggerStackGroup.size());
        for (size_t i = 0; i < battle->TriggerStackGroup.size(); ++i) {
            const Texts& group = battle->TriggerStackGroup[i]; // trigger, zombies, elites
            // A group without a third entry, or with text there that is not a number, counts as 0
            // elites, and RememberElites then adds nothing.
            const int elites = group.size() < 3 ? 0 : ReadNumber<int>(group[2]).value_or(0);
            RememberElites(battle->Id, battle->TriggerStackEliteLib, i, elites);
        }
    }

    // Checks the names of triggers and pick-up points in the scene configuration and in the scene.
    void CheckPoints(const DRBattleBaseRunaway* battle, const SaveRunawayModeBaseConfigInfo& config, int scene)
    {
        const std::string file = Format("config/RunawayMode/{0}.json", scene);
        const auto need = [&](const char* column, const TextLists& entries, const Texts& names, const char* list) {
            m_Runaway.CheckReference(battle, column, entries, names, Format("{0} in {1}", list, file));
        };
        need("TriggerStackGroup", battle->TriggerStackGroup, config.commonInfo.triggerNameList, "triggerNameList");
        need("TriggerRefresh", battle->TriggerRefresh, config.commonInfo.triggerNameList, "triggerNameList");
        need("PickThingConfig", battle->PickThingConfig, config.pickupPoints, "pickupPoints");
        // Without the scene file the drop points cannot be looked up, but the names above have
        // already been compared with the configuration.
        if (!m_Job.Has("scenes/" + config.commonInfo.sceneName + ".json")) return;
        const Node sceneRoot = ReadScene(m_Job, config.commonInfo.sceneName);
        // Points into sceneRoot. If the scene has no such node, each drop group of the battle is
        // reported.
        const Node* groups = sceneRoot.FindChild("战斗道具点");
        for (const std::string& group : battle->DropBattleItemPointGroup) {
            if (!groups || !groups->FindChild(group))
                m_Runaway.Error(battle, "DropBattleItemPointGroup", "{0} has no {1} below 战斗道具点",
                                config.commonInfo.sceneName, group);
        }
    }

    void CheckStage(const DRDailyMissionStage* stage, DailyMissionType type)
    {
        // The spider, runaway and minigun branches use only the first battle and scene, while
        // CheckStory reads further entries from the stage itself. Both lists must have an entry
        // here.
        const int battle = stage->BattleId[0], scene = stage->SceneConfigId[0];
        m_Stages.CheckReference(stage, "Id", stage->Id, m_Difficulties);
        // A stage of the tower gets an empty list here, so its MonsterInfo is not compared.
        for (const int id : type == DailyMissionType::ROADOFTRIAL ? Ints() : stage->BattleId) {
            // For a battle without elites or bosses, the [] adds an empty set and the loop does
            // not run. The check goes one way: MonsterInfo may name more monsters than were
            // collected.
            for (const int monster : m_ElitesAndBosses[id]) {
                if (!Contains(stage->MonsterInfo, monster))
                    m_Stages.Error(stage, "MonsterInfo", "{0} is missing: battle {1} has this elite or boss", monster,
                                   id);
            }
        }
        if (type == DailyMissionType::SPIDER) {
            m_Stages.CheckReference(stage, "BattleId", battle, m_Spider);
            const auto config = ReadConfig<SaveSpiderModeBaseConfigInfo>(stage, "SpiderMode", scene);
            const DRBattleBaseSpider* row = m_Spider.Find(battle);
            // If the battle does not exist, row is null and there is no number of traps to
            // compare. With 4 traps, 4 positions pass and 3 do not.
            if (row && int(config.poisonTrapPointNameList.size()) < row->TrapNumber)
                m_Stages.Error(stage, "SceneConfigId", "{0} traps, but only {1} positions in poisonTrapPointNameList",
                               row->TrapNumber, int(config.poisonTrapPointNameList.size()));
        } else if (type == DailyMissionType::RUNAWAy) {
            m_Stages.CheckReference(stage, "BattleId", battle, m_Runaway);
            const auto config = ReadConfig<SaveRunawayModeBaseConfigInfo>(stage, "RunawayMode", scene);
            // The points depend on the scene as well as on the battle, so this runs from the stage
            // and is repeated for each stage that uses the battle.
            if (const DRBattleBaseRunaway* row = m_Runaway.Find(battle)) CheckPoints(row, config, scene);
        } else if (type == DailyMissionType::MINIGUN) {
            m_Stages.CheckReference(stage, "BattleId", battle, m_MiniGun);
            if (ReadConfig<SaveMiniGunModeBaseConfigInfo>(stage, "MiniGunMode", scene)
                    .commonInfo.bornInfoList.size() < 3)
                m_Stages.Error(stage, "SceneConfigId",
                               "the scene configuration needs 3 born groups: ahead, left and right");
        } else if (type == DailyMissionType::ROADOFTRIAL) {
            // The result is not used: the call is made for the error that it reports if the file
            // is missing.
            ReadConfig<SaveRoadOfTrialModeBaseConfigInfo>(stage, "RoadOfTrialMode", scene);
            // The count is still 0 only if the loop over the layers in CheckAll found no row.
            if (m_LastLayer == 0) m_Stages.Error(stage, "BattleId", "the tower has no layers");
        } else if (type == DailyMissionType::STORY) {
            CheckStory(stage);
        }
    }
    // Checks the rounds of a story mission. The game plays them in the order of BattleBaseStory.
    void CheckStory(const DRDailyMissionStage* stage)
    {
        // The second entry is read below, so a shorter list must end the check.
        if (stage->SceneConfigId.size() < 2)
            return m_Stages.Error(stage, "SceneConfigId",
                                  "expected two scene configurations: one to guard, one to search");
        const auto guard = ReadConfig<SaveGuardModeBaseInfo>(stage, "StoryMode", stage->SceneConfigId[0]);
        const auto search = ReadConfig<SaveSearchModeSceneConfigInfo>(stage, "StoryMode", stage->SceneConfigId[1]);
        const int positionCount = int(search.CollectionRefreshPointNameList.size());
        const DRBattleBaseStory* first = nullptr;
        int gears = 0;
        size_t next = 0;
        // Goes through the table and not through BattleId, so that the rounds come in the order of
        // play. next is the index that the round should have in BattleId, and it grows for each
        // round found, even after an error.
        for (const DRBattleBaseStory* round : m_Story) {
            const auto listed = std::find(stage->BattleId.begin(), stage->BattleId.end(), round->Id);
            if (listed == stage->BattleId.end()) continue;
            // With rounds 11 and 12 in the table, a BattleId of 12, 11 gives two errors: 11 is at
            // index 1 instead of 0, and 12 is at 0 instead of 1.
            if (size_t(listed - stage->BattleId.begin()) != next++)
                m_Stages.Error(stage, "BattleId", "expected the rounds in the order of BattleBaseStory");
            if (!first) first = round;
            gears += round->RefreshGearUpperLimit;
            CheckRound(round, guard, positionCount);
        }
        // next is now the number of rounds found. An id that is not in the table makes it smaller
        // than the list, and so does an id that is listed twice, because the table is searched
        // once per row.
        if (next != stage->BattleId.size()) m_Stages.Error(stage, "BattleId", "a round is not in BattleBaseStory");
        if (!first) return;
        if (first->CarHp < 1) m_Story.Error(first, "CarHp", "expected more than 0, or the battle is lost at once");
        // Only the first round's target counts here, but the gears are summed over all rounds:
        // limits of 3, 4 and 5 allow a target of up to 12.
        if (first->TargetGearNumber < 1 || first->TargetGearNumber > gears)
            m_Story.Error(first, "TargetGearNumber",
                          "{0} gears must be found; expected 1 to {1}, the number of gears in all rounds",
                          first->TargetGearNumber, gears);
    }
    void CheckRound(const DRBattleBaseStory* round, const SaveGuardModeBaseInfo& guard, int positionCount)
    {
        for (const Ints& wave : round->NaturalRefresh) {
            const auto& circles = guard.MonsterRefreshCircleInfoList;
            // The seventh number of a wave is the RefreshId of its circle. A wave of another
            // length counts as 0, so an entry with RefreshId 0 must exist for it.
            const int id = wave.size() == 7 ? wave[6] : 0;
            if (std::none_of(circles.begin(), circles.end(), [id](const auto& item) { return item.RefreshId == id; }))
                m_Story.Error(round, "NaturalRefresh",
                              "no entry of MonsterRefreshCircleInfoList has the RefreshId {0}", id);
        }
        // More entries than positions pass this test, but each one must still be an index from 0
        // to positionCount - 1: with 4 positions, 3 passes, and 4 or -1 does not.
        if (int(round->CollectSort.size()) < positionCount)
            m_Story.Error(round, "CollectSort", "{0} entries for {1} positions; each position needs one",
                          int(round->CollectSort.size()), positionCount);
        for (const int index : round->CollectSort) {
            if (index < 0 || index >= positionCount)
                m_Story.Error(round, "CollectSort", "position {0} does not exist in CollectionRefreshPointNameList",
                              index);
        }
    }
    template <class Config>
    Config ReadConfig(const DRDailyMissionStage* stage, const char* mode, int id)
    {
        const std::string file = Format("config/{0}/{1}.json", mode, id);
        // If the file is missing, the callers go on with a default configuration after the error.
        // One missing file can therefore bring further errors, for example about a list that is
        // too short.
        if (m_Job.Has(file)) return ReadQuietly<Config>(m_Job, file);
        m_Stages.Error(stage, "SceneConfigId", "there is no {0}", file);
        return {};
    }

    Job& m_Job;
    Table<DRBattleBaseSpider> m_Spider{m_Job};
    Table<DRBattleBaseMiniGun> m_MiniGun{m_Job};
    Table<DRBattleBaseRoadOfTrial> m_Layers{m_Job};
    Table<DRRoadOfTrialStrategy> m_Groups{m_Job};
    Table<DRRoadOfTrialEnemyLib> m_TowerEnemies{m_Job};
    // Number of layers checked so far, which is also the number that the latest of them should
    // have.
    int m_LastLayer = 0;
    // The keys are row ids from the spider, minigun, tower enemy, story and runaway tables alike,
    // so rows with equal ids in two of them share one set.
    std::map<int, std::set<int>> m_ElitesAndBosses; // by battle
    Table<DRBattleBaseRunaway> m_Runaway{m_Job};
    Table<DRBattleBaseStory> m_Story{m_Job};
    Table<DRDailyMissionBase> m_Missions{m_Job};
    Table<DRDailyMissionStage> m_Stages{m_Job};
    Table<DRStageDifficulty> m_Difficulties{m_Job};
};

}

void CheckMissions(Job& job) { MissionChecks(job).CheckAll(); }

}

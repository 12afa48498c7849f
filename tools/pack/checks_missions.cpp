#include "game/data/rows/activities.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/drops.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/trial.h"
#include "game/data/sceneconfig/scene_config.h"
#include "game/data/shapes.h"
#include "pack/records.h"
#include "pack/table.h"

namespace pack {

using namespace engine;
using namespace game;

// Battles behind the adventure tab: each must be there, and to be won.
namespace {

class MissionChecks {
public:
    explicit MissionChecks(Job& job) : m_Job(job) {}

    void All()
    {
        for (const DRBattleBaseSpider* battle : m_Spider) {
            const int enemies = Waves(m_Spider, battle, 7);
            if (battle->TargetKillNumber < 1 || battle->TargetKillNumber > enemies)
                m_Spider.Error(battle, "TargetKillNumber", "{0} are to fall, and {1} come", battle->TargetKillNumber,
                               enemies);
            if (battle->StageTime < 1) m_Spider.Error(battle, "StageTime", "it would be lost at once");
            if (battle->TrapNumber > 0) m_Spider.Need(battle, "TrapResidue", battle->TrapResidue, m_Residues);
        }
        for (const DRBattleBaseMiniGun* battle : m_MiniGun) {
            Waves(m_MiniGun, battle, 6);
            if (battle->ObstructionsHp < 1) m_MiniGun.Error(battle, "ObstructionsHp", "it would be lost at once");
        }
        for (const DRRoadOfTrialEnemyLib* enemies : m_TowerEnemies) {
            Waves(m_TowerEnemies, enemies, 7);
            if (enemies->MonsterInfo.empty() || enemies->MonsterInfo.size() > 2)
                m_TowerEnemies.Error(enemies, "MonsterInfo", "one kind or two can be shown");
        }
        for (const DRBattleBaseRoadOfTrial* layer : m_Layers) Layer(layer);
        for (const DRTrialLandRewardLib* reward : m_TowerRewards)
            m_TowerRewards.Need(reward, "ClimbthetowerLayers", reward->ClimbthetowerLayers, m_Layers);
        for (const DRDailyMissionStage* stage : m_Stages) {
            const DRDailyMissionBase* mission = m_Missions.Find(stage->DailyMissionId);
            if (!mission)
                m_Stages.Error(stage, "DailyMissionId", "no row {0} in DailyMissionBase", stage->DailyMissionId);
            else if (stage->BattleId.empty() || stage->SceneConfigId.empty())
                m_Stages.Error(stage, "BattleId", "a battle and a scene configuration were expected");
            else if (mission->UnlockPlayerLevel >= 0) // the others may still lack theirs
                Stage(stage, mission->Type);
        }
    }

private:
    // How many come; an error for each wave that cannot.
    template <class Row>
    int Waves(const Table<Row>& table, const Row* battle, size_t numbers)
    {
        int sum = 0;
        try {
            const std::vector<Wave> waves = ReadWaves(*battle, battle->NaturalRefresh, numbers);
            if (waves.empty() || waves[0].Normal < 1)
                table.Error(battle, "NaturalRefresh", "the first entry places nobody");
            for (size_t i = 0; i < waves.size(); ++i) {
                sum += waves[i].Normal + waves[i].Elite;
                Library(table, battle, "NaturalRefreshLibNormal", battle->NaturalRefreshLibNormal, i,
                        waves[i].Normal);
                Library(table, battle, "NaturalRefreshLibElite", battle->NaturalRefreshLibElite, i, waves[i].Elite);
                table.Need(battle, "NaturalRefresh", waves[i].AirDropStrategy, m_AirDrops);
            }
        } catch (const std::exception& error) {
            table.Error(battle, "NaturalRefresh", "{0}", error.what());
        }
        return sum;
    }
    template <class Row>
    void Library(const Table<Row>& table, const Row* battle, const char* column, const std::vector<IntLists>& all,
                 size_t wave, int count)
    {
        if (count == 0) return;
        if (wave >= all.size() || all[wave].empty())
            return table.Error(battle, column, "wave {0} has {1} enemies and no library", int(wave), count);
        for (const Ints& entry : all[wave]) table.Need(battle, column, entry.empty() ? 0 : entry[0], m_Monsters);
    }

    // A run goes from layer to layer: what one of them lacks ends it there.
    void Layer(const DRBattleBaseRoadOfTrial* layer)
    {
        if (layer->PushTowerlayers != ++m_LastLayer)
            m_Layers.Error(layer, "PushTowerlayers", "layer {0} was expected", m_LastLayer);
        m_Layers.Need(layer, "DifficultyId", layer->DifficultyId, m_Difficulties);
        m_Layers.Need(layer, "PushTowertalent", layer->PushTowertalent, m_Talents);
        m_Layers.Need(layer, "Difficultyunlocked", layer->Difficultyunlocked, m_ChapterStages);
        if (layer->PushTowermonstergroup.size() < 2)
            m_Layers.Error(layer, "PushTowermonstergroup", "two groups to choose from were expected");
        for (size_t i = 0; i < layer->PushTowermonstergroup.size(); ++i) {
            const DRRoadOfTrialStrategy* group = m_Groups.Find(layer->PushTowermonstergroup[i]);
            if (!group || group->Monsterdifficulty != int(i))
                m_Layers.Error(layer, "PushTowermonstergroup", "group {0} is not one of difficulty {1}",
                               layer->PushTowermonstergroup[i], int(i));
            if (!group) continue;
            for (const Ints& enemies : group->MonsterConfiguration)
                m_Groups.Need(group, "MonsterConfiguration", enemies.at(0), m_TowerEnemies);
        }
        const std::string file = Format("config/RoadOfTrialMode/{0}.json", layer->SceneConfigId);
        const Texts& looks = layer->SceneConfig;
        if (!m_Job.Has(file)) return m_Layers.Error(layer, "SceneConfigId", "there is no {0}", file);
        const auto scene = Peek<SaveRoadOfTrialModeBaseConfigInfo>(m_Job, file);
        const auto isPlace = [](const std::string& text, const Texts& list) {
            const auto place = ReadNumber<int>(text);
            return place && *place >= 0 && *place < int(list.size());
        };
        const auto isSwitch = [](const std::string& text) { return text == "true" || text == "false"; };
        if (looks.size() < 5 || !FromName<CameraPosType>(looks[0]) || !isSwitch(looks[1]) || !isSwitch(looks[2]) ||
            !isPlace(looks[3], scene.styleScenes) || !isPlace(looks[4], scene.weathers))
            m_Layers.Error(layer, "SceneConfig",
                           "a camera's place, true or false twice, and the places of a style and a weather of {0} "
                           "were expected",
                           file);
    }

    void Stage(const DRDailyMissionStage* stage, DailyMissionType type)
    {
        const int battle = stage->BattleId[0], scene = stage->SceneConfigId[0];
        m_Stages.Need(stage, "Id", stage->Id, m_Difficulties);
        for (const int monster : stage->MonsterInfo) m_Stages.Need(stage, "MonsterInfo", monster, m_Monsters);
        if (type == DailyMissionType::SPIDER) {
            m_Stages.Need(stage, "BattleId", battle, m_Spider);
            const auto config = Scene<SaveSpiderModeBaseConfigInfo>(stage, "SpiderMode", scene);
            const DRBattleBaseSpider* row = m_Spider.Find(battle);
            if (row && int(config.poisonTrapPointNameList.size()) < row->TrapNumber)
                m_Stages.Error(stage, "SceneConfigId", "{0} traps have {1} places", row->TrapNumber,
                               int(config.poisonTrapPointNameList.size()));
        } else if (type == DailyMissionType::MINIGUN) {
            m_Stages.Need(stage, "BattleId", battle, m_MiniGun);
            if (Scene<SaveMiniGunModeBaseConfigInfo>(stage, "MiniGunMode", scene).commonInfo.bornInfoList.size() < 3)
                m_Stages.Error(stage, "SceneConfigId", "groups ahead, left and right were expected");
        } else if (type == DailyMissionType::ROADOFTRIAL) {
            Scene<SaveRoadOfTrialModeBaseConfigInfo>(stage, "RoadOfTrialMode", scene);
            if (m_LastLayer == 0) m_Stages.Error(stage, "BattleId", "the tower has no layers");
        }
    }
    template <class Config>
    Config Scene(const DRDailyMissionStage* stage, const char* mode, int id)
    {
        const std::string file = Format("config/{0}/{1}.json", mode, id);
        if (m_Job.Has(file)) return Peek<Config>(m_Job, file);
        m_Stages.Error(stage, "SceneConfigId", "there is no {0}", file);
        return {};
    }

    Job& m_Job;
    Table<DRBattleBaseSpider> m_Spider{m_Job};
    Table<DRBattleBaseMiniGun> m_MiniGun{m_Job};
    Table<DRBattleBaseRoadOfTrial> m_Layers{m_Job};
    Table<DRRoadOfTrialStrategy> m_Groups{m_Job};
    Table<DRRoadOfTrialEnemyLib> m_TowerEnemies{m_Job};
    Table<DRRoadOfTrialTalentStrategy> m_Talents{m_Job};
    Table<DRTrialLandRewardLib> m_TowerRewards{m_Job};
    Table<DRChapterStage> m_ChapterStages{m_Job};
    int m_LastLayer = 0;
    Table<DRDailyMissionBase> m_Missions{m_Job};
    Table<DRDailyMissionStage> m_Stages{m_Job};
    Table<DRStageDifficulty> m_Difficulties{m_Job};
    Table<DRMonsterBase> m_Monsters{m_Job};
    Table<DRResidue> m_Residues{m_Job};
    Table<DRAirDropStrategy> m_AirDrops{m_Job};
};

}

void CheckMissions(Job& job) { MissionChecks(job).All(); }

}

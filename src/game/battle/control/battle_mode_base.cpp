#include "game/battle/control/battle_mode_base.h"

#include "engine/app/tables.h"
#include "engine/base/random.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/anim_gpu_component.h"
#include "game/battle/hud/pause_form.h"
#include "game/battle/population/role_events.h"
#include "game/battle/shown_events.h"
#include "game/core/asset_names.h"
#include "game/core/scene_events.h"
#include "game/core/test_component.h"
#include "game/data/rows/fighters.h"
#include "game/save/views/role_view.h"

namespace game {

BattleModeBase::BattleModeBase(BattleModeEnum battleMode)
    : m_BattleEnemyManager(std::make_unique<BattleEnemyManagerBase>()), m_BattleMode(battleMode)
{}

void BattleModeBase::Init()
{
    m_IsEnded = false;
    m_UI.Init(m_Scope);
    m_Report.Init(m_Scope);
    m_Scope.On<BattleRoleAllDeadResponseEventArgs>([this] { OnRoleAllDead(); });
    m_Scope.On<BattleRoleChangeMainResponseEventArgs>([this] {
        The<BattleManager>().SetMainRoleBTreeValue();
        m_Scene.CameraFollowMainRole();
    });
    m_Scope.On<CameraFollowBossEventArgs>([this](const auto& event) {
        if (event.Boss) m_Scene.CameraFollow(event.Boss.Get());
    });
}

void BattleModeBase::InitLogic()
{
    m_BattleRoleGroup.Init({});
    m_BattleEnemyManager->Init();
}

void BattleModeBase::MakePhases()
{
    m_Phases.emplace(*this, m_Scope);
    m_Phases->SetRescue([](const std::string& message) { Fire(LeadBackToLobby{message}); });
}

const engine::SceneObject* BattleModeBase::AnyPoint(const Texts& names)
{
    return names.empty() ? nullptr : The<engine::World>().Find(The<engine::Random>().OneOf(names));
}

void BattleModeBase::PlaceTeam(LoadGate& gate, BattleRoleGroupBase::RoleInfos team, const TeamRules& rules)
{
    const engine::SceneObject* start = AnyPoint(m_CommonInfo.playerBornPosNameList);
    if (!start) engine::Fail("当前场景中找不到{0}!", "playerBornPosNameList");
    const Vec3 place = start->Position();
    m_Scene.SetLookAtPoint(place);
    m_BattleRoleGroup.Init(std::move(team), rules);
    const auto& heroes = m_BattleRoleGroup.InitRoleList();
    const auto offsets = BattleRoleGroupBase::GetInitRoleResetPointOffsetList(int(heroes.size()));
    for (size_t i = 0; i < std::min(heroes.size(), offsets.size()); ++i) {
        gate.Await(Format("hero {0}", heroes[i]->RoleId),
                   m_BattleRoleGroup.CreateRole(heroes[i], place + offsets[i], RoleCreateType::Normal, 0));
    }
}

void BattleModeBase::PreloadMonsters(LoadGate& gate, const std::set<int>& monsterIds)
{
    std::set<std::string> models;
    for (const int id : monsterIds) {
        const DRMonsterBase* row = engine::Rows<DRMonsterBase>().Find(id);
        if (!row || !models.insert(row->AssetName).second) continue; // its wave tells
        m_Models.push_back(The<engine::Assets>().Load<engine::Template>(AssetUtility::GetEnemyAsset(row->AssetName)));
        gate.Await(row->AssetName, m_Models.back());
        if (row->MonsterType == EnemyType::NORMAL || row->MonsterType == EnemyType::SPECIAL)
            gate.Await(row->AssetName + "'s clips", The<AnimGPUComponent>().LoadAnimData(row->AssetName));
    }
}

void BattleModeBase::End()
{
    m_IsEnded = true;
    m_Scope.End();
}

bool BattleModeBase::BattleFinish(BattleFinishResultEnum finishResult)
{
    const bool isEndless = m_StageConfig.StageId == The<Test::TestComponent>().TEST_STAGE_ID;
    if (isEndless && finishResult != BattleFinishResultEnum::GIVE_UP) return false;
    if (!m_Verdict.Finish(finishResult)) return false;
    m_BattleEnemyManager->NotifyKillEnemyCount();
    if (finishResult != BattleFinishResultEnum::GIVE_UP) PauseForm::CloseOpen();
    OnFinish();
    return true;
}

void BattleModeBase::LeadBack(const std::string& reason)
{
    if (m_IsEnded || m_Verdict.IsOver()) return;
    m_Verdict.Finish(BattleFinishResultEnum::MISSION_FAILURE);
    Log(engine::Level::Warning, "the battle cannot go on: {0}", reason);
    Fire(LeadBackToLobby{reason});
}

}

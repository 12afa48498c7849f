#include "game/battle/population/battle_role_compose_manager.h"

#include "engine/app/entity.h"
#include "engine/world/template.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/population/battle_role_compose_entity.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/questions.h"
#include "game/core/asset_names.h"
#include "game/core/chosen_battle.h"
#include "game/core/common_utility.h"
#include "game/core/constants.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/drops.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

void BattleRoleComposeManager::Init(Scope& battle, const std::vector<std::string>& dropPoints)
{
    *this = {};
    m_Battle = &battle;
    m_Places.Read(dropPoints);
    battle.On<BattleRoleComposeEntityCreateRequestEventArgs>(
        [this](const auto& landed) { CreateRoleComposeEntity(landed); });
    battle.On<BattleRoleComposeActivatedResponseEventArgs>(
        [this](const auto& touched) { RoleComposeActivate(touched); });
    battle.On<BattleRoleDeadResponseEventArgs>([this](const BattleRoleDeadResponseEventArgs& dead) {
        const auto lost = std::find_if(m_RoleComposeInfoList.begin(), m_RoleComposeInfoList.end(),
                                       [&](const BattleRoleComposeInfo& one) {
                                           return one.RoleId == dead.RoleId && one.ComposeLevel == dead.ComposeLevel;
                                       });
        // Removes only one entry: an equal hero may still be alive.
        if (lost != m_RoleComposeInfoList.end()) m_RoleComposeInfoList.erase(lost);
        m_RoleComposeDropLib.insert(dead.RoleId);
    });
    battle.On<engine::EntityShown>([this](const engine::EntityShown& event) { // no other event reports revivals
        const auto* role = dynamic_cast<const RoleBase*>(event.Shown.Get());
        if (!role || role->GetRoleData().CreateType != RoleCreateType::Revive) return;
        m_RoleComposeInfoList.push_back({role->GetRoleData().TypeId, role->GetRoleData().ComposeLevel});
    });
}

void BattleRoleComposeManager::SetHeroes(std::vector<BattleRoleComposeInfo> heroes)
{
    m_RoleComposeInfoList = std::move(heroes);
}

void BattleRoleComposeManager::InitRoleComposeInfos(RoleInfos initRoleInfoList)
{
    if (initRoleInfoList.empty()) return;
    m_InitRoleInfoList = std::move(initRoleInfoList);
    m_RoleComposeInfoList.clear();
    m_RoleComposeDropLib.clear();
    for (const auto& info : m_InitRoleInfoList) {
        m_RoleComposeInfoList.push_back({info->RoleId, 0});
        m_RoleComposeDropLib.insert(info->RoleId);
    }
}

void BattleRoleComposeManager::Preload(LoadGate& gate)
{
    const auto load = [&](const std::string& object) {
        m_Models.push_back(The<engine::Assets>().Load<engine::Template>(AssetUtility::GetEntityAsset(object)));
        gate.Await(object, m_Models.back());
    };
    load(BattleRoleComposeParachuteEntityData::Asset);
    for (const auto& info : m_InitRoleInfoList) load(BattleRoleComposeEntityData::AssetOf(info->RoleId));
}

// ---- Spawning recruits

namespace {
float GetWaitShowTipTime() // seconds until a recruit shows its hint; 0: shows none
{
    using namespace Const::StageId;
    switch (The<ChosenBattle>().CurrentBattleStageId) {
    case CHAPTER_SIMPLE_1_1: return 3;
    case CHAPTER_SIMPLE_1_2:
    case CHAPTER_SIMPLE_1_3:
    case CHAPTER_SIMPLE_1_4:
    case CHAPTER_SIMPLE_1_5: return 10;
    default: return 0;
    }
}
}

void BattleRoleComposeManager::StartCreateRoleCompose(int roleComposeStrategyId)
{
    const DRBattleRoleComposeStrategy& row = GetDRBattleRoleComposeStrategy(roleComposeStrategyId);
    const DropSchedule schedule{"战斗角色合成策略表", "策略库",         row.Id,
                                row.RefreshLib,       row.IntervalTime, row.DropDistance};
    m_Battle->Run([this, schedule, &row] {
        return PlayDrops(schedule, [this, &row](const IntLists& library) {
            const bool isRight =
                std::all_of(library.begin(), library.end(), [](const Ints& entry) { return entry.size() == 3; });
            if (!isRight) Log(engine::Level::Error, "合成角色策略配置不正确！errMsg:配置长度不为3");
            if (isRight && !library.empty()) CreateRoleComposeParachute(row.DropDistance);
        });
    });
}

namespace {
// False during a boss fight: its arena is closed, so heroes could not reach recruits outside it.
bool CanRecruitsLand()
{
    const auto& battle = The<BattleManager>();
    return !battle.IsBattleFinish() && !battle.Battle().Verdict().IsBossCalled();
}
}

void BattleRoleComposeManager::CreateRoleComposeParachute(const Ints& dropDistance)
{
    const auto middle = MiddleOfTeam();
    if (!CanRecruitsLand() || !middle) return;
    const int roleId = SelectRoleIdByNewStrategy();
    if (roleId == 0) return;
    m_RoleComposeDropLib.erase(roleId);
    const RoleBase* role = The<BattleManager>().GetRoleById(roleId);
    const auto data = std::make_shared<BattleRoleComposeParachuteEntityData>(
        roleId, role ? role->GetRoleData().ComposeLevel : 0); // a recruit merges only with a hero of its own level
    data->TargetPosition = m_Places.Reserve(data->Id, *middle, dropDistance);
    data->Position = data->TargetPosition + engine::Up * 15;
    The<engine::Entities>().Show<BattleRoleComposeParachuteEntity>(data);
    if (!m_IsTipTriggered) m_TipDelay = GetWaitShowTipTime();
}

int BattleRoleComposeManager::SelectRoleIdByNewStrategy() const
{
    std::vector<int> ids, weights;
    for (const int id : m_RoleComposeDropLib) {
        const RoleBase* role = The<BattleManager>().GetRoleById(id);
        if (role && role->GetRoleData().ComposeLevel >= GameConfig().BATTLE_ATTR_STRENGTH_MAX_LEVEL) continue;
        ids.push_back(id);
        weights.push_back(GameConfig().BATTLE_ROLE_COMPOSE_WEIGHT_DICT.Get(id));
    }
    return ids.empty() ? 0 : ids[size_t(CommonUtility::GetRandomIndexByWeight(weights))];
}

void BattleRoleComposeManager::CreateRoleComposeEntity(const BattleRoleComposeEntityCreateRequestEventArgs& landed)
{
    if (!CanRecruitsLand()) return;
    const auto data = std::make_shared<BattleRoleComposeEntityData>(landed.RoleId, landed.ComposeLevel,
                                                                    GetWeaponInfoByRoleId(landed.RoleId));
    data->Position = landed.BornPos;
    data->TipShowDuration = std::exchange(m_TipDelay, 0.f);
    m_RoleComposeEntityList.push_back({data->Id, landed.RoleId, landed.BornPos});
    The<engine::Entities>().Show<BattleRoleComposeEntity>(data);
}

VONewWeaponInfo BattleRoleComposeManager::GetWeaponInfoByRoleId(int roleId) const
{
    const auto info = FindInfo(roleId);
    return info ? info->WeaponInfo : VONewWeaponInfo(GetDRRoleBaseNew(roleId).RoleWeapon);
}

// ---- Waiting recruits

GuidePoints BattleRoleComposeManager::GetAllRoleComposeEntityPos() const
{
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader || m_RoleComposeEntityList.empty()) return {};
    const Vec3 from = leader->Object().Position();
    const auto& nearest = *std::min_element(
        m_RoleComposeEntityList.begin(), m_RoleComposeEntityList.end(),
        [from](const Recruit& a, const Recruit& b) { return Distance(a.Place, from) < Distance(b.Place, from); });
    return {{nearest.EntityId, nearest.Place, nearest.RoleId}};
}

void BattleRoleComposeManager::ClearAllEntity()
{
    for (const Recruit& one : m_RoleComposeEntityList) The<engine::Entities>().Hide(one.EntityId);
    m_RoleComposeEntityList.clear();
}

bool BattleRoleComposeManager::CanJoin(int roleId, int composeLevel) const
{
    return CheckCanCompose(roleId, composeLevel, 1) || The<BattleManager>().BattleRoleGroup().HasRoom();
}

// ---- A hero touches a recruit

namespace {
constexpr int MaxMergeLevel = 2; // highest level that can merge: two heroes of level 2 become one of level 3, the top
}

bool BattleRoleComposeManager::CheckCanCompose(int roleId, int composeLevel, int others) const
{
    const auto isAlike = [=](const BattleRoleComposeInfo& one) {
        return one.RoleId == roleId && one.ComposeLevel == composeLevel;
    };
    return composeLevel <= MaxMergeLevel &&
           std::count_if(m_RoleComposeInfoList.begin(), m_RoleComposeInfoList.end(), isAlike) >= others;
}

int BattleRoleComposeManager::Forget(int roleId, int composeLevel)
{
    return int(std::erase_if(m_RoleComposeInfoList, [=](const BattleRoleComposeInfo& one) {
        return one.RoleId == roleId && one.ComposeLevel == composeLevel;
    }));
}

void BattleRoleComposeManager::RoleComposeActivate(const BattleRoleComposeActivatedResponseEventArgs& touched)
{
    const int roleId = touched.RoleId, before = touched.ComposeLevel;
    m_TipDelay = 0;
    The<engine::Entities>().Hide(touched.RoleComposeEntityId);
    std::erase_if(m_RoleComposeEntityList,
                  [&](const Recruit& one) { return one.EntityId == touched.RoleComposeEntityId; });
    m_RoleComposeDropLib.insert(roleId);

    // Adds the recruit to the known heroes: it can merge with an equal hero, and the merged hero can merge again.
    m_RoleComposeInfoList.push_back({roleId, before});
    std::vector<BattleRoleComposeInfo> removed;
    int level = before;
    // A hero can be dead while the event of his death is still pending.
    const auto hasDied = [roleId](int composeLevel) {
        const Roles same = The<BattleManager>().BattleRoleGroup().GetRolesById(roleId);
        return std::any_of(same.begin(), same.end(), [=](const RoleBase* one) {
            return one->IsDead() && one->GetRoleData().ComposeLevel == composeLevel;
        });
    };
    for (; CheckCanCompose(roleId, level, 2) && !hasDied(level); ++level) {
        removed.insert(removed.end(), size_t(Forget(roleId, level)), {roleId, level});
        m_RoleComposeInfoList.push_back({roleId, level + 1});
    }
    if (level > before)
        Fire(BattleRoleComposeRequestEventArgs{roleId, before, level, std::move(removed), touched.BornPos});
    else {
        TipManger::RoleJoins(roleId);
        Fire(BattleRoleCreateRequestEventArgs{GetCreateRoleInfo(roleId), touched.BornPos, RoleCreateType::Normal,
                                              before});
    }
}

std::shared_ptr<VONewRoleInfo> BattleRoleComposeManager::FindInfo(int roleId) const
{
    const auto found = std::find_if(m_InitRoleInfoList.begin(), m_InitRoleInfoList.end(),
                                    [roleId](const auto& info) { return info->RoleId == roleId; });
    return found == m_InitRoleInfoList.end() ? nullptr : *found;
}

// A hero who is not in the team gets the levels of the player's second-best hero.
std::shared_ptr<VONewRoleInfo> BattleRoleComposeManager::GetCreateRoleInfo(int roleId) const
{
    auto info = FindInfo(roleId);
    if (!info) {
        auto owned = GetUnlockRoleInfoList();
        if (owned.empty()) engine::Fail("玩家已解锁库中没有角色！！");
        std::stable_sort(owned.begin(), owned.end(),
                         [](const auto& a, const auto& b) { return a->RoleLevel > b->RoleLevel; });
        const VONewRoleInfo& like = *owned[owned.size() > 1 ? 1 : 0];
        info = std::make_shared<VONewRoleInfo>(roleId, like.RoleLevel, like.RoleStar, like.WeaponInfo.WeaponLevel,
                                               like.WeaponInfo.WeaponStar, like.SkillInfoList.at(0).SkillLevel);
    }
    info->ComposeSkillData = nullptr;
    return info;
}

}

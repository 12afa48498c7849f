/*
 * Decides when recruits appear, which hero each one copies and what a touch leads to. A strategy
 * row drives a schedule whose drops send down parachutes; the landing event turns a parachute into
 * a waiting recruit, and the touch event removes him and asks the team for a merge or a new hero.
 * The stages share m_RoleComposeDropLib: an id leaves it when a parachute starts and returns when
 * the recruit is touched or a hero with that id dies, which keeps a hero who is already on his way
 * from being drawn again. Init has to run first, since it stores the scope that the events and
 * schedules use.
 */
#include "game/battle/population/battle_role_compose_manager.h"

#include "engine/app/entity.h"
#include "engine/world/template.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/population/battle_role_compose_entity.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/role_events.h"
#include "game/battle/queries.h"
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

// Begins by resetting the whole object, so InitRoleComposeInfos and Preload must be called after
// it. Otherwise the starting team and the loaded models would be lost.
void BattleRoleComposeManager::Init(Scope& battle, const std::vector<std::string>& dropPoints)
{
    *this = {};
    m_Battle = &battle;
    m_DropPoints.Read(dropPoints);
    battle.On<BattleRoleComposeEntityCreateRequestEventArgs>(
        [this](const auto& landed) { CreateRoleComposeEntity(landed); });
    battle.On<BattleRoleComposeActivatedResponseEventArgs>(
        [this](const auto& touched) { RoleComposeActivate(touched); });
    // Makes a dead hero available as a recruit again, even one who was not in the starting team.
    // The library is a set, so an id that is already there is not added twice.
    battle.On<BattleRoleDeadResponseEventArgs>(
        [this](const auto& dead) { m_RoleComposeDropLib.insert(dead.RoleId); });
}

void BattleRoleComposeManager::InitRoleComposeInfos(RoleInfos initRoleInfoList)
{
    // An empty list changes nothing: the previous team and its drop library stay in place.
    if (initRoleInfoList.empty()) return;
    m_InitRoleInfoList = std::move(initRoleInfoList);
    m_RoleComposeDropLib.clear();
    for (const auto& info : m_InitRoleInfoList) m_RoleComposeDropLib.insert(info->RoleId);
}

// Loads the parachute and one model for each hero of the starting team, so it needs the list from
// InitRoleComposeInfos.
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
    // The result is kept in m_TipDelay until the next recruit lands and becomes his
    // TipShowDuration, where 0 starts no timer.
    switch (The<ChosenBattle>().CurrentBattleStageId()) {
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
    // The routine goes on after this method has returned. It therefore holds `schedule` by value,
    // while `row` is held by reference and must stay in its table for as long.
    m_Battle->Run([this, schedule, &row] {
        return RunDropSchedule(schedule, [this, &row](const IntLists& library) {
            // The library decides only whether a recruit comes, not which one. A single entry
            // without exactly three numbers cancels the drop with an error. An empty library
            // counts as correct, because all_of is true for an empty range, but it brings no
            // recruit either.
            const bool isRight =
                std::all_of(library.begin(), library.end(), [](const Ints& entry) { return entry.size() == 3; });
            if (!isRight) Log(engine::Level::Error, "合成角色策略配置不正确！errMsg:配置长度不为3");
            if (isRight && !library.empty()) CreateRoleComposeParachute(row.DropDistance);
        });
    });
}

namespace {
// False during a boss fight: its arena is closed, so heroes could not reach recruits outside it.
bool CanRecruitsLand() { return !The<BattleManager>().Battle().Verdict().IsBossCalled(); }
}

void BattleRoleComposeManager::CreateRoleComposeParachute(const Ints& dropDistance)
{
    if (!CanRecruitsLand()) return;
    const int roleId = SelectRoleIdByNewStrategy();
    if (roleId == 0) return;
    // Comes after both early returns, so that a drop that does not take place leaves the id in the
    // library.
    m_RoleComposeDropLib.erase(roleId);
    const RoleBase* role = The<BattleManager>().GetRoleById(roleId);
    const auto data = std::make_shared<BattleRoleComposeParachuteEntityData>(
        roleId, role ? role->GetRoleData().ComposeLevel : 0); // a recruit merges only with a hero of its own level
    // The landing point has to be known first, because the parachute starts 15 units straight
    // above it: a target at height 2 gives a start at height 17.
    data->TargetPosition = m_DropPoints.Reserve(data->Id, The<BattleManager>().TeamPosition(), dropDistance);
    data->Position = data->TargetPosition + engine::Up * 15;
    The<engine::Entities>().Show<BattleRoleComposeParachuteEntity>(data);
    m_Battle->AtEnd([id = data->Id] { The<engine::Entities>().Hide(id); });
    if (!m_IsTipTriggered) m_TipDelay = GetWaitShowTipTime();
}

// Keeps `ids` and `weights` parallel, so that the index drawn from the weights also selects the
// id. A hero who is not in the team remains a candidate, since he can join as a new member.
int BattleRoleComposeManager::SelectRoleIdByNewStrategy() const
{
    std::vector<int> ids, weights;
    for (const int id : m_RoleComposeDropLib) {
        const RoleBase* role = The<BattleManager>().GetRoleById(id);
        if (role && !role->CanRoleStrength()) continue; // merging would not make this hero stronger
        ids.push_back(id);
        weights.push_back(GameConfig().BATTLE_ROLE_COMPOSE_WEIGHT_DICT.Get(id));
    }
    return ids.empty() ? 0 : ids[size_t(CommonUtility::GetRandomIndexByWeight(weights))];
}

void BattleRoleComposeManager::CreateRoleComposeEntity(const BattleRoleComposeEntityCreateRequestEventArgs& landed)
{
    // Checked again because the boss may have been called while the parachute was in the air. In
    // that case no entity appears and no recruit is listed.
    if (!CanRecruitsLand()) return;
    const auto data = std::make_shared<BattleRoleComposeEntityData>(landed.RoleId, landed.ComposeLevel,
                                                                    GetWeaponInfoByRoleId(landed.RoleId));
    data->Position = landed.BornPos;
    // The first recruit to land takes the delay and leaves 0, so the next one shows no tip unless
    // another parachute has set it again.
    data->TipShowDuration = std::exchange(m_TipDelay, 0.f);
    m_RoleComposeEntityList.push_back({data->Id, landed.RoleId, landed.BornPos});
    The<engine::Entities>().Show<BattleRoleComposeEntity>(data);
}

VONewWeaponInfo BattleRoleComposeManager::GetWeaponInfoByRoleId(int roleId) const
{
    const auto info = FindInfo(roleId);
    // Ids enter the drop library through deaths and touches too, so the hero may be missing from
    // the starting team. He then carries the weapon from his table row.
    return info ? info->WeaponInfo : VONewWeaponInfo(GetDRRoleBaseNew(roleId).RoleWeapon);
}

// ---- Waiting recruits

GuidePoints BattleRoleComposeManager::GetAllRoleComposeEntityPos() const
{
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader || m_RoleComposeEntityList.empty()) return {};
    const Vec3 from = leader->Object().Position();
    // The result is dereferenced at once, which is valid because the empty list was handled above.
    // Of two recruits at the same distance, the one who landed earlier wins.
    const auto& nearest = *std::min_element(m_RoleComposeEntityList.begin(), m_RoleComposeEntityList.end(),
                                            [from](const Recruit& a, const Recruit& b) {
                                                return Distance(a.Position, from) < Distance(b.Position, from);
                                            });
    return {{nearest.EntityId, nearest.Position, nearest.RoleId}};
}

void BattleRoleComposeManager::ClearAllEntity()
{
    for (const Recruit& recruit : m_RoleComposeEntityList) The<engine::Entities>().Hide(recruit.EntityId);
    m_RoleComposeEntityList.clear();
}

// A merge needs no free place, because the recruit takes no extra one. So a full team can still
// accept him if it has an equal hero.
bool BattleRoleComposeManager::CanJoin(int roleId, int composeLevel) const
{
    const auto& team = The<BattleManager>().BattleRoleGroup();
    return !team.GetCanComposeRoles(roleId, composeLevel).empty() || team.HasRoom();
}

// ---- A hero touches a recruit

void BattleRoleComposeManager::RoleComposeActivate(const BattleRoleComposeActivatedResponseEventArgs& touched)
{
    const int roleId = touched.RoleId, before = touched.ComposeLevel;
    // Also cancels a delay meant for a recruit who is still in the air, so that he lands without a
    // tip.
    m_TipDelay = 0;
    The<engine::Entities>().Hide(touched.RoleComposeEntityId);
    std::erase_if(m_RoleComposeEntityList,
                  [&](const Recruit& recruit) { return recruit.EntityId == touched.RoleComposeEntityId; });
    m_RoleComposeDropLib.insert(roleId);

    // The recruit can merge with an equal hero, and the merged hero can merge again while this makes him stronger.
    std::vector<BattleRoleComposeInfo> removed;
    int level = before;
    // Each round is one merge. A recruit of level 0 meets a hero of level 0 and strength 2:
    // `strength` rises to 2, then the loop step makes level 1 and strength 3. The next round looks
    // for heroes of level 1. The loop ends when there is none or when `strength` reaches the
    // maximum.
    for (int strength = before; strength < GameConfig().BATTLE_ATTR_STRENGTH_MAX_LEVEL; ++level, ++strength) {
        const Roles equal = The<BattleManager>().BattleRoleGroup().GetCanComposeRoles(roleId, level);
        if (equal.empty()) break;
        for (const RoleBase* hero : equal) strength = std::max(strength, hero->GetRoleData().RoleAttrStrengthLevel);
        // The extra entry stands for the recruit or, in later rounds, for the result of the
        // previous merge. Neither is in the team, and BattleRoleGroupBase::Compose skips entries
        // that it cannot find.
        removed.insert(removed.end(), equal.size() + 1, {roleId, level});
    }
    // The level has risen only if at least one round found an equal hero. Otherwise the recruit
    // joins as a separate hero with the level he came with.
    if (level > before)
        Fire(BattleRoleComposeRequestEventArgs{roleId, before, level, std::move(removed), touched.BornPos});
    else {
        TipManger::RoleJoins(roleId);
        Fire(BattleRoleCreateRequestEventArgs{GetCreateRoleInfo(roleId), touched.BornPos, RoleCreateType::Normal,
                                              before});
    }
}

// Returns the list's own entry, not a copy, so a change made through the result also changes the
// starting team.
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
        // Levels 30, 50 and 40 are sorted to 50, 40, 30, and index 1 gives the hero with 40. A
        // player with a single hero gets the levels of that one.
        const VONewRoleInfo& like = *owned[owned.size() > 1 ? 1 : 0];
        info = std::make_shared<VONewRoleInfo>(roleId, like.RoleLevel, like.RoleStar, like.WeaponInfo.WeaponLevel,
                                               like.WeaponInfo.WeaponStar, like.SkillInfoList.at(0).SkillLevel);
    }
    // An entry of the starting team can still carry skills from an earlier merge. Clears them so
    // that the new hero does not receive them.
    info->ComposeSkillData = nullptr;
    return info;
}

}

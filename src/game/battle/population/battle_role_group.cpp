/*
 * Keeps the heroes of a battle in one ordered line and derives from it the leader, the formation,
 * the free places and the defeat. Heroes are requested through ShowRole but enter the line only in
 * AddRole, once their entity exists; they leave it by death, by removal of the leader or by a
 * merge. Because loading takes time, separate counters and a set of ids record who is still on the
 * way, and the checks for room, succession and defeat take them into account. A hero's place in
 * the line is also his formation index, so the line has to be numbered again after it changes.
 * Init connects the battle's events to these methods and clears the state of the previous battle.
 */
#include "game/battle/population/battle_role_group.h"

#include "engine/app/entity.h"
#include "engine/base/random.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/shields.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/population/air_drops.h"
#include "game/battle/population/role_events.h"
#include "game/battle/queries.h"
#include "game/data/config/game_config.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

namespace {
constexpr int MaxAliveToRevive = 4; // a dead hero can return only if at most 4 are alive

int MaxBattleRoleCount() { return The<GameConfigComponent>().BattleConfigInfo().MaxBattleRoleCount; }

template <class List>
RoleBase* RandomOrNull(const List& roles)
{
    return roles.empty() ? nullptr : The<engine::Random>().OneOf(roles);
}
}

void BattleRoleGroupBase::Init(RoleInfos initRoleList, const TeamRules& rules)
{
    m_Scope.Begin();
    m_Rules = rules;
    m_InitRoleList = std::move(initRoleList);
    m_AliveRoleList.clear();
    m_DeadRoleIdList.clear();
    m_RevivingList.clear();
    // A count left over from an earlier battle would do harm: m_PendingCount would take places
    // from the new team and hold back the defeat, and m_MergingCount would block the choice of a
    // new leader.
    m_PendingCount = m_MergingCount = m_MoveCount = 0;
    m_MainRole = {};
    m_IsLeaderless = false;
    m_Scope.On<BattleRoleChangeMainRequestEventArgs>(
        [this](const auto& event) { ChangeMainRole(event.RoleId, event.RoleEntityId); });
    m_Scope.On<BattleRoleStrengthRequestEventArgs>([this](const auto& event) {
        const Roles same = GetRolesById(event.RoleId); // the weakest copy of this hero gets stronger
        // Of copies with equal strength, the first in the line is chosen. If there is no copy,
        // min_element returns the end and the request has no effect.
        const auto weakest = std::min_element(same.begin(), same.end(), [](const RoleBase* a, const RoleBase* b) {
            return a->GetRoleData().RoleAttrStrengthLevel < b->GetRoleData().RoleAttrStrengthLevel;
        });
        if (weakest != same.end()) (*weakest)->RoleStrength();
    });
    m_Scope.On<BattleRoleReviveRequestEventArgs>([this](const auto& event) { Revive(event.RevivePosition); });
    m_Scope.On<BattleRoleDeadResponseEventArgs>(
        [this](const auto& event) { OnRoleDead(event.RoleId, event.RoleEntityId); });
    m_Scope.On<BattleRoleCreateRequestEventArgs>([this](const BattleRoleCreateRequestEventArgs& event) {
        // A nonzero CreateType in the team rules replaces the one from the event for each hero
        // created this way.
        CreateRole(event.RoleInfo, event.BornPos, m_Rules.CreateType ? m_Rules.CreateType : event.CreateType,
                   event.ComposeLevel);
    });
    m_Scope.On<BattleRoleComposeRequestEventArgs>([this](const auto& event) { Compose(event); });
}

// ---- Adding heroes

void BattleRoleGroupBase::CreateRole(int roleId, Vec3 bornPos, int createType)
{
    if (const auto info = FindInfo(roleId)) CreateRole(info, bornPos, createType, 0);
}

Loading BattleRoleGroupBase::CreateRole(const std::shared_ptr<const VONewRoleInfo>& roleInfo, Vec3 bornPos,
                                        int createType, int composeLevel)
{
    // Room is checked here and not in ShowRole, so heroes restored from a memento and merged
    // heroes appear even if the team is full.
    if (!HasRoom()) return {};
    const auto data = std::make_shared<RoleData>(roleInfo);
    data->ComposeLevel = composeLevel;
    return ShowRole(data, bornPos, createType);
}

Loading BattleRoleGroupBase::CreateRole(const BattleRoleMemento& memento, Vec3 bornPos, int createType)
{
    const auto info = FindInfo(memento.RoleId);
    return info ? ShowRole(std::make_shared<RoleData>(info, memento), bornPos, createType) : Loading();
}

Loading BattleRoleGroupBase::ShowRole(std::shared_ptr<RoleData> data, Vec3 bornPos, int createType)
{
    data->Position = bornPos;
    data->CreateType = createType;
    data->AssetName = Format("Role/Role{0}", data->TypeId);
    data->Name = engine::FormatWithoutCopy("Role{0}_{1}", data->TypeId, data->Id);
    data->IsActive = true;
    const bool doesJoin = data->CreateType != RoleCreateType::Npc;
    if (!doesJoin) data->Rotation = engine::Euler(0, 180, 0);
    // Remembers how often the team had been moved when loading began. AddRole compares this with
    // the current count to notice a move in between.
    data->TeamMoves = m_MoveCount;
    // Reserves a place before loading starts; the callback below gives it back with the same value
    // of doesJoin. For an NPC both steps add or subtract 0.
    m_PendingCount += doesJoin;
    const Loading showing = The<engine::Entities>().Show(Format("Role{0}", data->TypeId), data);
    if (createType == RoleCreateType::Revive) m_RevivingList.insert(data->Id);
    m_Scope.When(showing, [this, doesJoin, id = data->Id](const Loading& shown) {
        m_PendingCount -= doesJoin;
        // After a success AddRole removes the id; after a failure this is the place that does it.
        // An id left behind would keep IsLost false, and the defeat would not be reported.
        if (shown.IsFailed()) m_RevivingList.erase(id);
    });
    return showing;
}

bool BattleRoleGroupBase::HasRoom() const
{
    // Heroes who are still loading count too, so that two quick requests cannot both take the last
    // place. With a maximum of 5, four alive and one loading, 4 + 1 < 5 is false.
    return !IsBattleFinish() && GetAliveRoleCount() + m_PendingCount < MaxBattleRoleCount();
}

std::vector<BattleRoleMemento> BattleRoleGroupBase::GetMementos() const
{
    std::vector<BattleRoleMemento> mementos;
    for (const RoleBase* role : GetAllAliveRoles()) {
        const RoleData& data = role->GetRoleData();
        mementos.push_back({data.TypeId, data.Hp(), data.MaxHp(), data.RoleAttrStrengthLevel});
    }
    return mementos;
}

// Switches the agent off around the jump, so that the position is set while the agent is not
// steering the hero.
static void PlaceHero(RoleBase& role, Vec3 position)
{
    role.EnableNavMeshAgent(false);
    role.Object().SetPosition(position);
    role.EnableNavMeshAgent(true);
}

void BattleRoleGroupBase::AddRole(RoleBase& role)
{
    // A second call for the same hero must not list him twice, because he would then take two
    // places in the formation.
    if (Contains(m_AliveRoleList, &role)) return;
    m_AliveRoleList.push_back(&role);
    const int roleId = role.GetRoleData().TypeId;
    const bool isAlone = m_AliveRoleList.size() == 1; // `role` is the only living hero: m_MainRole is dead or null
    // The hero has to be in the line already, since ChangeMainRole looks for the new leader there.
    if ((!m_MainRole || isAlone) && IsCanSetCaption(roleId)) ChangeMainRole(roleId, role.Id());
    // The dead are recorded by hero id, not by entity. So any copy that joins ends the possibility
    // to revive this hero, until a copy dies again.
    m_DeadRoleIdList.erase(roleId);
    m_RevivingList.erase(role.Id());
    // Also needed when the leader has not changed, because the new hero must learn whom to follow
    // and get his index in the line.
    FollowMainRole(false);
    if (role.GetRoleData().TeamMoves == m_MoveCount) return;
    // The whole team was moved while this hero was loading. Moves the hero to the same position, because the path to
    // the team may be closed now.
    PlaceHero(role, m_LastMovePosition);
    PlaceHero(role, role.GetRoleResetPosition());
}

void BattleRoleGroupBase::Revive(Vec3 position)
{
    const int id = GetCanReviveRoleId();
    if (id == 0) return;
    // Removes the id before loading starts, so that a second request cannot choose the same hero
    // while he is on his way.
    m_DeadRoleIdList.erase(id);
    CreateRole(id, position, RoleCreateType::Revive);
}

bool BattleRoleGroupBase::CanRevive() const
{
    return m_Rules.CanRevive && HasRoom() && !m_DeadRoleIdList.empty() && GetAliveRoleCount() <= MaxAliveToRevive;
}

int BattleRoleGroupBase::GetCanReviveRoleId() const
{
    if (!CanRevive()) return 0;
    // CanRevive has made sure that the set is not empty. std::next walks to the entry because a
    // set has no access by index.
    return *std::next(m_DeadRoleIdList.begin(), The<engine::Random>().Int(0, int(m_DeadRoleIdList.size())));
}

void BattleRoleGroupBase::EndRevivals()
{
    auto& entities = The<engine::Entities>();
    // Empties m_RevivingList first and loops over the old content, so that changes to the member
    // while entities are hidden cannot disturb the loop.
    for (const int id : std::exchange(m_RevivingList, {})) entities.Hide(id);
    for (engine::Entity* entity : entities.InGroup(AirDropHelicopter::Kind.Group)) {
        if (dynamic_cast<AirDropHelicopter*>(entity)) entities.Hide(*entity);
    }
}

// ---- Merging

Roles BattleRoleGroupBase::GetCanComposeRoles(int roleId, int composeLevel) const
{
    // Starts from living heroes who can still get stronger, so a hero at his limit takes no part
    // in merges. `found` is a separate list and can be cut down freely.
    Roles found = GetCanAttrStrengthRoles();
    std::erase_if(found, [=](const RoleBase* role) {
        return role->GetRoleData().TypeId != roleId || role->GetRoleData().ComposeLevel != composeLevel;
    });
    return found;
}

void BattleRoleGroupBase::Compose(const BattleRoleComposeRequestEventArgs& merge)
{
    if (m_Rules.Merges == TeamRules::Merge::No || IsBattleFinish()) return;
    const auto find = [this](int roleId, int composeLevel) { // also finds a hero who has died in this step
        return std::find_if(m_AliveRoleList.begin(), m_AliveRoleList.end(), [&](const Ref<RoleBase>& role) {
            return role && role->GetRoleData().TypeId == roleId && role->GetRoleData().ComposeLevel == composeLevel &&
                   role->CanRoleStrength();
        });
    };
    const auto found = find(merge.RoleId, merge.ComposeLevelBefore);
    if (found != m_AliveRoleList.end()) TipManger::RoleMerges(merge.RoleId);
    // Merging in place keeps the existing entity and only raises its level. If the equal hero is
    // gone by now, the recruit joins as a normal hero with his old level, provided that he is in
    // the starting team and there is room.
    if (m_Rules.Merges == TeamRules::Merge::InPlace) {
        if (found != m_AliveRoleList.end())
            (*found)->SetComposeLevel(merge.ComposeLevelAfter);
        else if (const auto info = FindInfo(merge.RoleId))
            CreateRole(info, merge.BornPos, RoleCreateType::Normal, merge.ComposeLevelBefore);
        return;
    }
    if (found == m_AliveRoleList.end()) return;
    auto info = FindInfo(merge.RoleId); // shared: changes to `info` also apply when the hero is revived
    if (!info) info = std::make_shared<VONewRoleInfo>((*found)->VORoleInfo());
    // Has to happen before the loop below, which takes the old heroes out of the line.
    // GetSkillRole would no longer find them there.
    if (const RoleBase* source = GetSkillRole(merge.RoleId); source && m_Rules.Merges == TeamRules::Merge::WithSkills)
        info->ComposeSkillData = std::make_shared<RoleComposeSkillData>(
            RoleComposeSkillData{SkillManager(source->Skills()), source->Bonuses().ChipManager()});
    const auto merged = std::make_shared<RoleData>(info);
    merged->ComposeLevel = merge.ComposeLevelAfter;
    for (const BattleRoleComposeInfo& removed : merge.RemovedRoleComposeInfoList) {
        const auto old = find(removed.RoleId, removed.ComposeLevel);
        if (old == m_AliveRoleList.end()) continue; // the recruit is not in the team yet
        // Holds its own reference, because erasing the entry invalidates `old` while the hero is
        // still needed below.
        const Ref<RoleBase> role = *old;
        // Strength of the merged hero before the last merge. A hero with a lower merge level has merged before.
        const int merges = merge.ComposeLevelAfter - 1 - removed.ComposeLevel;
        // For a ComposeLevelAfter of 2, a hero of level 0 and strength 2 counts as 2 + 1 = 3, and
        // one of level 1 and strength 1 as 1 + 0 = 1. The larger value, 3, is kept.
        merged->RoleAttrStrengthLevel =
            std::max(merged->RoleAttrStrengthLevel, role->GetRoleData().RoleAttrStrengthLevel + merges);
        // Does not go through RemoveRole, because that would record the hero as dead and he could
        // be revived in addition to the merged one.
        m_AliveRoleList.erase(old);
        // With no leader set, AddRole can give the lead to the merged hero when he arrives.
        if (role.Get() == m_MainRole.Get()) m_MainRole = {};
        The<engine::Entities>().Hide(*role);
    }
    // Keeps CheckLeaderAndDefeat from appointing another hero while the merged one loads. The
    // callback makes up for the check, which also covers a load that fails.
    ++m_MergingCount;
    m_Scope.When(ShowRole(merged, merge.BornPos, RoleCreateType::Compose), [this] {
        --m_MergingCount;
        CheckLeaderAndDefeat();
    });
}

// Chooses the living copy whose skill with the id roleId * 10 + 2 has the highest TriggerNumber;
// for hero 12 that is skill 122. A copy without this skill counts as 0, and of equal copies the
// first in the line wins. Returns null if no copy is alive.
const RoleBase* BattleRoleGroupBase::GetSkillRole(int roleId) const
{
    const RoleBase* best = nullptr;
    float longest = 0;
    for (const RoleBase* role : GetAllAliveRoles()) {
        if (role->GetRoleData().TypeId != roleId) continue;
        const SkillData* ultimate = role->Skills().GetSkillDataByID(roleId * 10 + 2);
        const float charge = ultimate ? ultimate->TriggerNumber() : 0;
        if (!best || charge > longest) {
            best = role;
            longest = charge;
        }
    }
    return best;
}

// ---- Leader

bool BattleRoleGroupBase::IsCanSetCaption(int roleId) const
{
    if (m_IsLeaderless) return false;
    return !m_Rules.OnlyFirstLeads || (!m_InitRoleList.empty() && m_InitRoleList.front()->RoleId == roleId);
}

void BattleRoleGroupBase::RemoveMainRole()
{
    if (!m_MainRole) return;
    RoleBase& leader = *m_MainRole;
    m_MainRole = {};
    m_IsLeaderless = true;
    // Records the leader as dead but skips the check in OnRoleDead, so this call neither appoints
    // a successor nor reports a defeat. The flag set above keeps heroes who join later from taking
    // the lead in AddRole.
    RemoveRole(leader.GetRoleData().TypeId, leader.Id());
    The<engine::Entities>().Hide(leader);
}

// Makes m_MainRole lead and all other heroes follow. In battles that no hero leads, all follow.
void BattleRoleGroupBase::FollowMainRole(bool isFirst)
{
    for (const Ref<RoleBase>& role : m_AliveRoleList) {
        if (role) role->SetMainRoleOrFollow(role.Get() == m_MainRole.Get(), isFirst);
    }
    UpdateRoleIndexInList();
}

void BattleRoleGroupBase::UpdateRoleIndexInList()
{
    // An empty reference still uses up its number until RemoveRole erases it.
    for (size_t i = 0; i < m_AliveRoleList.size(); ++i) {
        if (m_AliveRoleList[i]) m_AliveRoleList[i]->GetRoleData().RoleIndexInTeam = int(i);
    }
}

void BattleRoleGroupBase::ChangeMainRole(int roleId, int roleEntityId)
{
    // Two stable passes keep the order within each part. In the line A, B1, C, B2 with B2 as the
    // new leader, the first gives B1, B2, A, C and the second B2, B1, A, C.
    std::stable_partition(m_AliveRoleList.begin(), m_AliveRoleList.end(), [roleId](const Ref<RoleBase>& role) {
        return role && role->GetRoleData().TypeId == roleId;
    });
    std::stable_partition(m_AliveRoleList.begin(), m_AliveRoleList.end(), [roleEntityId](const Ref<RoleBase>& role) {
        return role && role->Id() == roleEntityId; // lists the new leader first, before other copies of the hero
    });
    // If no hero has this entity id, the old leader stays in place.
    for (const Ref<RoleBase>& role : m_AliveRoleList) {
        if (role && role->Id() == roleEntityId) m_MainRole = role;
    }
    FollowMainRole(false);
    Fire(BattleRoleChangeMainResponseEventArgs{});
}

// The second hero of the remaining line becomes the leader: if M dies in the line M, A, B, C, the new line is B, C,
// A.
void BattleRoleGroupBase::ChangeMainRole()
{
    if (m_AliveRoleList.empty()) return;
    // With no old leader set, for example after he went into a merge, the line is not rotated and
    // its first hero takes over.
    const bool isFirst = !m_MainRole;
    if (m_MainRole) std::rotate(m_AliveRoleList.begin(), m_AliveRoleList.begin() + 1, m_AliveRoleList.end());
    m_MainRole = m_AliveRoleList.front();
    FollowMainRole(isFirst);
    Fire(BattleRoleChangeMainResponseEventArgs{});
}

void BattleRoleGroupBase::OnRoleDead(int roleId, int roleEntityId)
{
    // Must come before the check, which would otherwise still find the dead hero in the line.
    RemoveRole(roleId, roleEntityId);
    CheckLeaderAndDefeat();
}

void BattleRoleGroupBase::RemoveRole(int roleId, int roleEntityId)
{
    std::erase_if(m_AliveRoleList,
                  [roleEntityId](const Ref<RoleBase>& role) { return !role || role->Id() == roleEntityId; });
    // The set holds one entry per hero id, so two dead copies of a hero allow one revival, not
    // two.
    m_DeadRoleIdList.insert(roleId);
    UpdateRoleIndexInList();
}

// Chooses a new leader if the leader has died, except while a merged hero is loading. If no hero is left, reports the
// defeat as soon as none can join any more.
void BattleRoleGroupBase::CheckLeaderAndDefeat()
{
    // Tested before the merge count and the succession rule, so that teams without succession can
    // also lose.
    if (m_AliveRoleList.empty()) return void(m_Scope.Run([this] { return WaitForDefeat(); }));
    if (m_MergingCount > 0 || !m_Rules.HasSuccession) return;
    // The old leader may still exist as an object after his death, so it is not enough to test the
    // reference; he must also be in the line.
    if (!m_MainRole || !Contains(m_AliveRoleList, m_MainRole)) ChangeMainRole();
}

Routine BattleRoleGroupBase::WaitForDefeat()
{
    while (m_AliveRoleList.empty() && !IsLost()) co_await NextStep{};
    // The loop also ends when a hero has joined in the meantime. In that case the battle goes on
    // and no defeat is reported.
    if (m_AliveRoleList.empty()) Fire(BattleRoleAllDeadResponseEventArgs{});
}

bool BattleRoleGroupBase::IsLost() const
{
    // A merge can empty the line for a while, but the merged hero is counted in m_PendingCount as
    // he loads, so this is not taken for a defeat.
    return GetAllAliveRoles().empty() && m_PendingCount == 0 && m_RevivingList.empty() &&
           AirDropProp_ReviveRole::PendingRevivals() == 0;
}

// ---- Formation

std::vector<Vec3> BattleRoleGroupBase::GetInitRoleResetPointOffsetList(int roleCount)
{
    switch (roleCount) {
    case 0: return {};
    case 1: return {{}};
    case 2: return {{}, {1, 0, 0}};
    case 3: return {{}, {1, 0, 0}, {-1, 0, 0}};
    case 4: return {{}, {1, 0, 0}, {-1, 0, 0}, {0, 0, -1}};
    default: break;
    }
    std::vector<Vec3> five{{}, {1, 0, 1}, {-1, 0, 1}, {1, 0, -1}, {-1, 0, -1}};
    // Six heroes get the sixth point, seven or more get both. The list ends at seven points, so a
    // caller with a larger team must not index it by hero.
    if (roleCount > 5) five.push_back({0, 0, 3});
    if (roleCount > 6) five.push_back({0, 0, -1.5f});
    return five;
}

namespace {
// Called for each hero in each step, so it allocates no memory.
Vec3 ResetPoint(int index, int roleCount, Vec3 position, Vec3 forward, Vec3 right)
{
    const Vec3 f = forward * 0.8f, r = right * 0.8f;
    // Does not check the index: callers must keep it below roleCount and MaxResetPoints. With five
    // heroes, forward (0, 0, 1) and right (1, 0, 0), index 1 lies at (0.8, 0, 0.8) from
    // `position`. Index 0 is `position` itself, the place of the first hero in the line.
    const Vec3 few[]{{}, r, -r, -f}, many[]{{}, f + r, f - r, r - f, -f - r, f * 3, f * -1.5f};
    return position + (roleCount < 5 ? few[index] : many[index]);
}
// Must match the number of entries in `many`, since it is the bound that keeps the index inside
// the array.
constexpr int MaxResetPoints = 7;
}

std::vector<Vec3> BattleRoleGroupBase::GetRoleResetPointList(int roleCount, Vec3 position, Vec3 forward, Vec3 right)
{
    std::vector<Vec3> points;
    for (int i = 0; i < std::min(roleCount, MaxResetPoints); ++i)
        points.push_back(ResetPoint(i, roleCount, position, forward, right));
    return points;
}

Vec3 BattleRoleGroupBase::GetRoleResetPoint(int roleIndex) const
{
    const RoleBase* leader = m_MainRole.Get();
    if (!leader || m_AliveRoleList.empty()) return {};
    // Turns the forward direction by 90 degrees in the horizontal plane: (0, 0, 1) gives (1, 0,
    // 0), and (1, 0, 0) gives (0, 0, -1).
    const Vec3 forward = leader->SelectionForward(), right{forward.Z, 0, -forward.X};
    const Vec3 position = leader->Object().Position();
    const int count = GetAliveRoleCount();
    const bool hasPoint = roleIndex >= 0 && roleIndex < std::min(count, MaxResetPoints);
    // A hero without a point of his own, such as the eighth, is sent to the leader's position.
    return hasPoint ? ResetPoint(roleIndex, count, position, forward, right) : position;
}

// ---- Changes for all heroes

void BattleRoleGroupBase::AllRoleActivate(bool isActive)
{
    // Like the loops for shields, buffs, cooldowns and effects below, this skips empty references
    // but not heroes who have died and are still in the line. AllRoleShowHp reaches living heroes
    // only.
    for (const auto& role : m_AliveRoleList) {
        if (role) role->SetActivate(isActive);
    }
}

void BattleRoleGroupBase::AllRoleAddShield(const ShieldData& shield)
{
    for (const auto& role : m_AliveRoleList) {
        if (role) role->AddShield(shield);
    }
}

void BattleRoleGroupBase::AllRoleAddBuff(TargetableObject* caster, int buffID)
{
    for (const auto& role : m_AliveRoleList) {
        if (role) role->AddBuff(caster, buffID);
    }
}

void BattleRoleGroupBase::AllRoleReduceBigSkillCD(float reduceTime)
{
    for (const auto& role : m_AliveRoleList) {
        if (role) role->Skills().ReduceRoleBigSkillCD(reduceTime);
    }
}

void BattleRoleGroupBase::AllRoleAddEffect(int effectId, float lifeTime)
{
    for (const auto& role : m_AliveRoleList) {
        if (role) role->AddGameEffect(effectId, lifeTime);
    }
}

void BattleRoleGroupBase::AllRoleShowHp(bool isShow)
{
    for (RoleBase* role : GetAllAliveRoles()) role->ShowHp(isShow);
}

void BattleRoleGroupBase::AllRoleChangePosition(Vec3 centerPos)
{
    if (!m_MainRole) return;
    // The count and the position let AddRole bring along heroes who are still loading during this
    // move.
    ++m_MoveCount;
    m_LastMovePosition = centerPos;
    // Copies the list, because GetAllAliveRoles returns a shared cache that a call from inside the
    // loops would refill.
    const Roles all = GetAllAliveRoles();
    for (RoleBase* role : all) PlaceHero(*role, centerPos); // formation positions are relative to the leader
    for (RoleBase* role : all) PlaceHero(*role, role->GetRoleResetPosition());
}

// ---- Queries

const Roles& BattleRoleGroupBase::GetAllAliveRoles() const
{
    // Each call overwrites the list that earlier calls returned by reference. Callers that keep or
    // change the result need their own copy.
    m_CacheAliveRoleList.clear();
    for (const auto& role : m_AliveRoleList) {
        if (role && !role->IsDead()) m_CacheAliveRoleList.push_back(role.Get());
    }
    return m_CacheAliveRoleList;
}

RoleBase* BattleRoleGroupBase::GetRandomAliveRole() const { return RandomOrNull(GetAllAliveRoles()); }

// Includes heroes who have died but are still in the line; HasRole filters these out itself.
Roles BattleRoleGroupBase::GetRolesById(int roleId) const
{
    Roles found;
    for (const auto& role : m_AliveRoleList) {
        if (role && role->GetRoleData().TypeId == roleId) found.push_back(role.Get());
    }
    return found;
}

RoleBase* BattleRoleGroupBase::GetRoleById(int roleId) const
{
    const auto found = GetRolesById(roleId);
    return found.empty() ? nullptr : found.front();
}

bool BattleRoleGroupBase::HasRole(int roleId) const
{
    const auto found = GetRolesById(roleId);
    return std::any_of(found.begin(), found.end(), [](const RoleBase* role) { return !role->IsDead(); });
}

Roles BattleRoleGroupBase::GetRolesByMaxMinHp() const
{
    RoleBase *least = nullptr, *most = nullptr;
    for (const auto& role : m_AliveRoleList) {
        // The strict comparison keeps the first hero of the line when shares are equal.
        if (role && (!least || role->HpRatio() < least->HpRatio())) least = role.Get();
    }
    if (!least) return {};
    most = least;
    for (const auto& role : m_AliveRoleList) {
        if (role && role->HpRatio() > most->HpRatio()) most = role.Get();
    }
    // If all heroes have the same share, the result is one hero, not the same one twice. Otherwise
    // the most hurt comes first.
    return most == least ? Roles{least} : Roles{least, most};
}

// Returns the n heroes with the lowest share of health, lowest first. Of heroes with the same share, the last in the
// team's order comes first.
Roles BattleRoleGroupBase::GetRolesByMinHp(int n) const
{
    Roles found;
    found.reserve(m_AliveRoleList.size());
    const auto isHurtMore = [](const RoleBase* a, const RoleBase* b) { return a->HpRatio() < b->HpRatio(); };
    for (auto role = m_AliveRoleList.rbegin(); role != m_AliveRoleList.rend(); ++role) {
        if (!*role || (*role)->HpRatio() > 1) continue;
        // Shares of 0.5, 0.3 and 0.5 for A, B and C are read from the back: C, then B, C, then B,
        // C, A, because upper_bound inserts behind equal values. For n = 2 the result is B, C.
        found.insert(std::upper_bound(found.begin(), found.end(), role->Get(), isHurtMore), role->Get());
    }
    // A negative n becomes 0 before the conversion to size_t, which would turn it into a huge
    // number. The minimum keeps resize from adding null pointers.
    found.resize(std::min(found.size(), size_t(std::max(n, 0))));
    return found;
}

Roles BattleRoleGroupBase::GetCanAttrStrengthRoles() const
{
    Roles found = GetAllAliveRoles();
    std::erase_if(found, [](const RoleBase* role) { return !role->CanRoleStrength(); });
    return found;
}

RoleBase* BattleRoleGroupBase::GetCanAttrStrengthRole(Vec3 centerPos, float range) const
{
    Roles found = GetCanAttrStrengthRoles();
    std::erase_if(found,
                  [&](const RoleBase* role) { return Distance(role->Object().Position(), centerPos) >= range; });
    return RandomOrNull(found);
}

RoleBase* BattleRoleGroupBase::GetCanCureRole(Vec3 centerPos, float range) const
{
    Roles found;
    for (const auto& role : m_AliveRoleList) {
        // Heroes with full health are left out, and so is one who stands exactly `range` away.
        if (role && role->HpRatio() < 1 && Distance(role->Object().Position(), centerPos) < range)
            found.push_back(role.Get());
    }
    return RandomOrNull(found);
}

std::shared_ptr<VONewRoleInfo> BattleRoleGroupBase::FindInfo(int roleId) const
{
    const auto found = std::find_if(m_InitRoleList.begin(), m_InitRoleList.end(),
                                    [roleId](const auto& info) { return info->RoleId == roleId; });
    return found == m_InitRoleList.end() ? nullptr : *found;
}

// The temporary shared pointer ends here, but the object lives on because m_InitRoleList holds it.
// The result is valid until that list is replaced.
const VONewRoleInfo* BattleRoleGroupBase::GetRoleInfo(int roleId) const { return FindInfo(roleId).get(); }

namespace {
void Describe(const RoleBase& role, const SkillData& skill, BattleUIRoleInfo& state)
{
    state.roleId = role.GetRoleData().TypeId;
    state.roleEntityId = role.Id();
    state.roleStrengthLevel = role.GetRoleData().RoleAttrStrengthLevel;
    state.CDPercent = skill.ChargeShare();
    state.CDTime = skill.Number;
    state.HpRatio = role.HpRatio();
}
}

std::map<int, BattleUIRoleInfo> BattleRoleGroupBase::GetRoleBigSkillStates() const
{
    std::map<int, BattleUIRoleInfo> states;
    for (const auto& role : m_AliveRoleList) {
        // The key is the entity id, so two copies of the same hero get separate records. A hero
        // without a big skill gets none.
        if (const SkillData* skill = role ? role->Skills().BigSkill() : nullptr)
            Describe(*role, *skill, states[role->Id()]);
    }
    return states;
}

void BattleRoleGroupBase::GetRoleActiveSkillStates(std::vector<BattleUIRoleInfo>& states) const
{
    size_t count = 0; // number of filled records; `states` is reused, because the HUD calls this in every frame
    for (const auto& role : m_AliveRoleList) {
        if (!role) continue;
        // A hero fills up to two records, with the big skill before the active one.
        for (const SkillData* skill : {role->Skills().BigSkill(), role->Skills().ActiveSkill()}) {
            if (!skill) continue;
            if (count == states.size()) states.emplace_back();
            BattleUIRoleInfo& state = states[count++];
            Describe(*role, *skill, state);
            state.SkillId = skill->ID;
            if (state.SkillIcon != skill->SkillIcon) state.SkillIcon = skill->SkillIcon;
        }
    }
    // Cuts off records from the previous call: if six were filled then and four now, the last two
    // go.
    states.resize(count);
}

}

/*
 * Applies the talents taken during a run to the heroes in battle and keeps the record and sums
 * that skills and pages read later. AddTalent is the centre: it records the talent with its hero,
 * adds its value to the sum of its type, then applies the matching rows of TalentEffects to the
 * heroes that TargetsOf returns. Restoring a run replays the same path, so the immediate effects
 * reach only heroes that the battle holds at that moment. The combat power and the pause page are
 * computed from the record and the main team, without the battle.
 */
#include "game/meta/activities/role_talent_manager.h"

#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/core/engine_names.h"
#include "game/core/enums/heroes.h"
#include "game/core/enums/states.h"
#include "game/core/enums/teams.h"
#include "game/core/exact_share.h"
#include "game/data/rows/trial.h"
#include "game/data/tables.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

namespace {

// Heroes that a talent applies to; other values are a hero's id.
enum Target { Team, RandomOne, Weakest };

// Immediate effect of taking a talent. Talent types without such an effect only raise sums that skills read.
struct TalentEffect {
    TalentTypeEnum Type;
    // A Target or a hero's id in one number, so no hero may have the id 0, 1 or 2.
    int Target;
    void (*Apply)(RoleBase& role, float value, int skillId);
    // Read by Lengthen only; the rows of the other effects leave it at 0.
    int SkillId = 0;
};

// Shares are stored in thousandths: a table value of 150 becomes 0.15 here. The unnamed int lets
// these functions fit the pointer in TalentEffect.
void Cure(RoleBase& role, float value, int) { role.AddHPPercent(value / 1000); }
void ReduceCooldown(RoleBase& role, float value, int) { role.Skills().PermanentReduceRoleSkillCd(value / 1000); }
void MaxHp(RoleBase& role, float value, int) { role.Bonuses().AddMaxHpPercent(value / 1000); }
void Defence(RoleBase& role, float value, int) { role.Bonuses().AddRoleDefPercent(value / 1000); }
void CritRate(RoleBase& role, float value, int) { role.Bonuses().AddRoleCritRate(value / 1000); }
// Passes the value on undivided, unlike the shares above.
void Lengthen(RoleBase& role, float value, int skillId) { role.Skills().AddSkillDuration(skillId, value); }

using enum TalentTypeEnum;
constexpr TalentEffect TalentEffects[] = {
    {TeamAddCurePercent, Team, Cure},
    {TeamReduceSkillCdPercent, Team, ReduceCooldown},
    {TeamAddMaxHpLimitPercent, Team, MaxHp},
    {TeamRoleDefPercent, Team, Defence},
    {TeamRoleCritRatePercent, Team, CritRate},
    {RandomRoleAddMaxHp, RandomOne, MaxHp},
    {RandomReduceSkillCd, RandomOne, ReduceCooldown},
    {LeastRoleAddHp, Weakest, Cure},
    {ReduceSkillCd_1001, HeroId::Daric, ReduceCooldown},
    {ReduceSkillCd_1002, HeroId::Jarrow, ReduceCooldown},
    {ReduceSkillCd_1004, HeroId::Daisy, ReduceCooldown},
    {ReduceSkillCd_1005, HeroId::Omega, ReduceCooldown},
    {ReduceSkillCd_1006, HeroId::MrV, ReduceCooldown},
    {ReduceSkillCd_1007, HeroId::Julia, ReduceCooldown},
    {ReduceSkillCd_1008, HeroId::Carl, ReduceCooldown},
    {ReduceSkillCd_1009, HeroId::Jero, ReduceCooldown},
    {ReduceSkillCd_1010, HeroId::Rosalia, ReduceCooldown},
    {ReduceSkillCd_1011, HeroId::Talon, ReduceCooldown},
    {ReduceSkillCd_1017, HeroId::Lycuris, ReduceCooldown},
    {ReduceSkillCd_1018, HeroId::Orissa, ReduceCooldown},
    {ReduceSkillCd_1019, HeroId::Jessyca, ReduceCooldown},
    {AddSkillDuration_1006, HeroId::MrV, Lengthen, 10062},
    {AddSkillDuration_1008, HeroId::Carl, Lengthen, 10085},
};

// The result may be empty, and the effect is then skipped. The hero with the least health is
// looked up at each call, so taking such a talent twice can help two different heroes.
Roles TargetsOf(int target, RoleBase* randomHero)
{
    const auto& group = The<BattleManager>().BattleRoleGroup();
    if (target == Team) return group.GetAllAliveRoles();
    if (target == Weakest) return group.GetRolesByMinHp(1);
    RoleBase* role = target == RandomOne ? randomHero : group.HasRole(target) ? group.GetRoleById(target) : nullptr;
    return role ? Roles{role} : Roles();
}

}

void RoleTalentManager::Init()
{
    game::GetTalentValueByType.SetHandler(m_Scope,
                                          [this](TalentTypeEnum type) { return GetTalentValueByType(type); });
}

void RoleTalentManager::AddTalent(int talentId)
{
    const DRRoadOfTrialTalentLib& talent = GetRoadOfTrialTalentLib(talentId);
    const auto& battle = The<BattleManager>();
    const RoleTalentInfo* taken = m_ActiveTalent.Find(talentId);
    // A talent for a random hero keeps its hero when taken again, as long as that hero is alive.
    RoleBase* randomHero = nullptr;
    if (talent.TalentRole == TalentRole::RandomHero)
        randomHero =
            taken && battle.HasRole(taken->RoleId) ? battle.GetRoleById(taken->RoleId) : battle.GetRandomRole();
    // Only the first call stores whom the talent belongs to; later calls just count. This also
    // keeps the hero that DealReconnectTalent has stored beforehand.
    if (!taken) {
        const int role = talent.TalentRole != TalentRole::RandomHero ? talent.TalentRole
                         : randomHero                                ? randomHero->VORoleInfo().RoleId
                                                                     : 0;
        m_ActiveTalent.Set(talentId, {role, 0});
    }
    // Looks the entry up again, because `taken` is null when the talent is new. Number starts at
    // 0, so the first call makes it 1.
    ++m_ActiveTalent.Find(talentId)->Number;
    m_ValueByType[talent.TalentType] += talent.Talentvalue;
    // A type without a row here changes no hero; the sum above is then its only result.
    for (const TalentEffect& effect : TalentEffects) {
        if (effect.Type != talent.TalentType) continue;
        for (RoleBase* role : TargetsOf(effect.Target, randomHero))
            effect.Apply(*role, talent.Talentvalue, effect.SkillId);
    }
}

void RoleTalentManager::DealReconnectTalent(const std::vector<DBTalentInfo>& talents)
{
    for (const DBTalentInfo& talent : talents) {
        // Keeps the talent's hero instead of choosing a new one.
        if (talent.RoleId > 0) m_ActiveTalent.Set(talent.TalentId, {talent.RoleId, 0});
        // Each call adds 1 to Number and applies the effect once. For TalentNum 3, an entry set to
        // 0 above ends at 3 and the value is added three times. Sums from before are not reset, so
        // ClearTalent has to run first if an earlier run left any.
        for (int i = 0; i < talent.TalentNum; ++i) AddTalent(talent.TalentId);
    }
}

// Forgets the record and the sums only. Bonuses that AddTalent has already given to heroes are not
// taken back here.
void RoleTalentManager::ClearTalent()
{
    m_ActiveTalent = {};
    m_ValueByType.clear();
}

float RoleTalentManager::GetTalentValueByType(TalentTypeEnum type) const
{
    const auto sum = m_ValueByType.find(type);
    return sum == m_ValueByType.end() ? 0 : sum->second;
}

int RoleTalentManager::GetAttckNumber() const
{
    auto& heroes = The<NewRoleManager>();
    int power = 0;
    for (const int roleId : heroes.GetTeam(TeamId::Main).HeroIdsBySlot()) {
        if (roleId == 0) continue;
        float bonus = 0;
        for (const auto& [id, talent] : m_ActiveTalent) {
            // Team talents count for each hero. A talent taken twice with a Talentaddition of 50
            // gives 2 * 50 / 1000 = 0.1, so the hero counts with 1.1 times its attack.
            if (talent.RoleId == 0 || talent.RoleId == roleId)
                bonus += float(talent.Number * GetRoadOfTrialTalentLib(id).Talentaddition) / 1000;
        }
        power += ShareOf(1 + bonus, heroes.GetRoleAttack(roleId));
    }
    return power;
}

std::vector<VOTrialLandPauseInfo> RoleTalentManager::GetVOHaveTalentInfo() const
{
    std::vector<VOTrialLandPauseInfo> all;
    for (const int roleId : The<NewRoleManager>().GetTeam(TeamId::Main).HeroIdsBySlot()) {
        if (roleId != 0) all.push_back({roleId, {}});
    }
    // Team talents are stored with RoleId 0, so the search below finds this entry without a
    // special case. Empty slots are skipped above because their id 0 would create an earlier entry
    // that catches these talents.
    all.push_back({0, {}});
    for (const auto& [id, talent] : m_ActiveTalent) {
        const auto his =
            std::find_if(all.begin(), all.end(), [&](const auto& item) { return item.RoleId == talent.RoleId; });
        // A talent whose hero is not in the main team has no entry and is left out.
        if (his != all.end()) his->AddTalent(GetRoadOfTrialTalentLib(id), talent.Number);
    }
    return all;
}

}

/*
 * Runs a hero who shoots with alternating hands and keeps a stock of healing fairies. Fire picks
 * the hand and delays the shot to fit the animation, and ShootBullet builds the hit. OnUpdate
 * drives the fairies with three timers: one adds a fairy, one records an HP limit for each living
 * hero, and one compares the heroes with these limits and spends fairies on those who fell below.
 * m_Talismans.Count decides whether a heal is possible, while m_TimeFairyList holds the visible
 * fairies, which join through OnAttached.
 */
#include "game/battle/actors/role1006_mr_v.h"

#include "engine/base/random.h"
#include "game/battle/actors/time_fairy.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/skills/hero/skills_1006_mr_v.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

#include <algorithm>

namespace game {

constexpr GameEffectId FairyArrivesEffect = 100608;
constexpr GameSoundId WatchShotSound = 20601;
constexpr GameSoundId SecondWatchShotSound = 20602;
constexpr GameSoundId FairyArrivesSound = 20606;

void Role1006::OnShow(engine::EntityData& data)
{
    // The state is cleared before the base call, so a fairy attached during that call would stay
    // in the list. m_FireMode is not reset: the hands go on alternating from where they were.
    m_Talismans = {};
    m_TriggerHpList.clear();
    m_TimeFairyList.clear();
    RoleBase::OnShow(data);
}

void Role1006::OnAttached(engine::Entity& child)
{
    RoleBase::OnAttached(child);
    auto* fairy = dynamic_cast<TimeFairy*>(&child);
    if (!fairy) return;
    m_TimeFairyList.emplace_back(fairy);
    ReArrange();
}

void Role1006::OnUpdate(float elapsed, float realElapsed)
{
    RoleBase::OnUpdate(elapsed, realElapsed);
    if (IsDead() || !IsActive() || !Skills().HasSkill(TimeFlies::Skill)) return;
    // The timers stand still while he is dead, inactive or without the skill. A fairy added in
    // this update can already be spent by the last call below.
    m_Talismans.Timer += elapsed;
    m_Talismans.CheckHpTimer += elapsed;
    m_Talismans.TriggerHpTimer += elapsed;
    AddTalisman();
    UpdateTalismansCheckHP();
    CheckTalismansTriggerHP();
}

// ---- Shots

bool Role1006::Fire(TargetableObject& target)
{
    static const Name clip{"Atk_R"};
    if (!CanFire(target)) return false;
    TowardsTarget(target.Object().Position());
    // The exchange returns the hand for this shot and stores the other for the next: 1, then -1,
    // then 1. The local copy matters because the shot leaves later, when m_FireMode already names
    // the next hand.
    const int hand = std::exchange(m_FireMode, -m_FireMode);
    AnimController().SetAttackMode(hand);
    AnimController().FireTrigger();
    // The bullet leaves at 60% of the clip, so a clip of 0.5 seconds gives a wait of 0.3.
    const float seconds = 0.6f * AnimController().GetAnimatorLength(clip);
    UntilDeath().After(seconds, [this, hand, aim = Ref<TargetableObject>(&target)] {
        TargetableObject* currentTarget = aim.Get();
        if (!currentTarget || !currentTarget->IsValidTarget()) // killed in the meantime
            currentTarget = SkillUtility::FindNearlyTargetEnemy(Object().Position(), AttackRange(), true, true);
        if (currentTarget) ShootBullet(*currentTarget, hand);
    });
    return true;
}

void Role1006::ShootBullet(TargetableObject& target, int hand)
{
    static const std::vector<int> sounds{WatchShotSound, SecondWatchShotSound};
    const Hit hit = MakeShotHit(GetRoleData().Attack());
    hit->UsesTargetMarks = true;
    Bonuses().ProWeaponSkill4(*hit);
    if (Skills().IsCanUsedSkill(SlowHands::Skill)) {
        const DRNewRoleSkill& row = SkillRow(SlowHands::Skill);
        // Buffs and rates are paired by index, and the shorter list sets the end: three buffs with
        // two rates leave the third unused. Each pair has its own roll, and the skill counts as
        // used even if no roll succeeds.
        for (size_t i = 0; i < std::min(row.SkillBuff.size(), row.SkillBuffAddRate.size()); ++i) {
            if (The<engine::Random>().Percent(float(row.SkillBuffAddRate[i])))
                hit->BuffList.push_back({row.SkillBuff[i], this, 0});
        }
        Skills().UsedSkill(SlowHands::Skill);
    }
    WeaponBase* glove = hand > 0 ? MainWeapon() : SecondaryWeapon();
    if (glove) glove->ShootBullet(target, hit);
    PlayGameSoundRandom(sounds);
}

// ---- Fairies

void Role1006::AddTalisman()
{
    const auto numbers = ReadSkill<TimeFlies>(*this);
    if (m_Talismans.Timer < numbers.Window - numbers.IntervalReduction) return;
    // The timer restarts even when the stock is full, so a place that becomes free is filled at
    // the end of the running wait, not at once. A Window of 10 and a reduction of 2 give a wait of
    // 8 seconds.
    m_Talismans.Timer = 0;
    if (m_Talismans.Count >= numbers.Fairies) return;
    ++m_Talismans.Count;
    auto fairy = engine::MakePooled<TimeFairyData>();
    fairy->Position = Object().Position();
    fairy->Owner = this;
    The<engine::Entities>().Show<TimeFairy>(fairy);
}

void Role1006::UpdateTalismansCheckHP()
{
    const auto numbers = ReadSkill<TimeFlies>(*this);
    if (m_Talismans.CheckHpTimer < numbers.Window) return;
    m_Talismans.CheckHpTimer = 0;
    m_TriggerHpList.clear();
    // A hero with 800 of 1000 HP and Lost at 20% gets the limit 600. At 100 HP the limit would be
    // -100, which HP of 0 or more cannot fall below. Heroes who arrive later have no limit until
    // the next round.
    for (RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles())
        m_TriggerHpList.emplace_back(hero, hero->CurHp() - numbers.Lost.Of(hero->MaxHp()));
}

void Role1006::CheckTalismansTriggerHP()
{
    if (m_Talismans.TriggerHpTimer < 0.1f) return;
    m_Talismans.TriggerHpTimer = 0;
    const Percent heal = ReadSkill<TimeFlies>(*this).Heal;
    for (const auto& [hero, hp] : m_TriggerHpList) {
        // Heroes are served in list order, so with one fairy left the first hero below the limit
        // gets it.
        if (m_Talismans.Count < 1) return;
        // HP equal to the limit is not enough: with a limit of 600 the heal comes at 599.
        if (!hero || hero->IsDead() || hero->CurHp() >= hp) continue;
        --m_Talismans.Count;
        PlayGameSound(FairyArrivesSound);
        hero->AddGameEffect(FairyArrivesEffect, 3);
        hero->AddGameEffect(GameEffects::Heal, 3);
        hero->AddHP(heal.Of(hero->MaxHp()));
        // The heal has already been given, since it depends on the count and not on a visible
        // fairy. The list can be shorter than the count while a new fairy is not attached yet.
        if (m_TimeFairyList.empty()) continue;
        if (TimeFairy* fairy = m_TimeFairyList.front().Get()) fairy->Heal(*hero);
        m_TimeFairyList.pop_front();
        ReArrange();
    }
}

// Tells each fairy the total and its own place, counted from 1. A destroyed fairy that is still in
// the list keeps its place, so the others leave a gap there.
void Role1006::ReArrange()
{
    int index = 0;
    for (const Ref<TimeFairy>& fairy : m_TimeFairyList) {
        ++index;
        if (fairy) fairy->ChangeAngle(int(m_TimeFairyList.size()), index);
    }
}

}

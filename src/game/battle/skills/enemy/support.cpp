/*
 * Lets enemies create fog, summon others, heal and strengthen their neighbours, or change their
 * own state. Help for zombies is split in two: a setup task reads the limits from the skill's row,
 * and a HelpForZombies action walks through the enemies from near to far and lets Treat decide
 * what each zombie gets. The Arsonist's conditions act directly while they are being checked.
 * RegisterEnemySupport makes the types available as tasks, two of them under different names.
 */
#include "engine/base/random.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/residue.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/elites.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/enemies/normal_enemy.h"
#include "game/battle/skills/enemy/enemy_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/exact_share.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

// Skills with which enemies help each other or themselves.
namespace game {

namespace {

// The caller must have checked DrSkillData first, because the search radius is the first entry of
// its SkillRange.
Enemies EnemiesAround(const EnemySkillBaseAction& skill) // returns the nearest enemies first, including the caster
{
    return SkillUtility::FindEnemyListSortByDistance(skill.GetSelf().Object().Position(),
                                                     skill.DrSkillData()->SkillRange.at(0), true, true);
}

// Returns false if a buff forbids healing, so that callers do not count this enemy towards their
// maximum. The share is a fraction of the maximum HP: a SkillApplyValue of 20 arrives as 0.2.
// Current HP are not checked, so an unhurt enemy counts as healed too.
bool Heal(Enemy& enemy, float share)
{
    if (enemy.IsHaveBuff(BuffType::NO_HEAL) || enemy.IsHaveBuff(BuffType::STASIS)) return false;
    The<EffectManager>().AddGameEffect(GameEffects::Heal, 3, enemy);
    enemy.AddHP(ShareOf(share, enemy.MaxHp()));
    return true;
}

constexpr ResidueId CoughedFog = 2004;

struct Elite3SKill1 : EnemySkillBaseAction { // creates a cloud of fog at the caster's position
    Status OnUpdate() override
    {
        ResidueBase::Create(CoughedFog, Owner().Position(), &Self(), Constant::Layer::PlayerLayerMask);
        return EnemySkillBaseAction::OnUpdate();
    }
};

// Summons enemies, which dig themselves out of the ground around the caster. The battle counts them before they
// appear.
struct SkillSummonMonster : EnemySkillBaseAction {
    int Count = 0, MonsterId = 0;
    // Index 1, counted from zero, is the place of MonsterId in Read below; the two must change
    // together.
    void GetRequirements(ModelRequirements& requirements) const override { requirements.MonsterIdIndex = 1; }
    void Read(EnemySkillReader& row) override { row(Count)(MonsterId); }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        if (!DrSkillData()) return;
        const float radius = DrSkillData()->SkillRange.at(0);
        Fire(BattleEnemyTargetNumUpdateRequestEventArgs{Count});
        for (int i = 0; i < Count; ++i) {
            auto& random = The<engine::Random>();
            const Vec3 direction = engine::AngleAxis(random.Float(0, 360), engine::Up) * engine::Forward;
            const auto called = engine::MakePooled<EnemyData>(MonsterId);
            // Starting at 0.1 keeps the summoned enemies off the caster, and the square root
            // spreads them evenly over the remaining ring. With a radius of 5 they appear between
            // about 1.6 and 5 m away.
            called->Position = Owner().Position() + direction * (radius * std::sqrt(random.Float(0.1f, 1)));
            called->BeCreateType = EnemyBeCreateType::TRIGGER;
            called->BronType = EnemyBronType::CLIMBOUT;
            // Staggers the arrivals by a tenth of a second: the first has no delay, the fourth 0.3
            // seconds.
            Fire(BattleEnemyCreateRequestEventArgs{.EnemyData = called, .Delay = float(i) * 0.1f});
        }
    }
};

// ---- Help for the nearest zombies

struct SetHelpForZombies : EnemySkillBaseAction {
    int MaxZombies = 0; // maximum number of zombies helped
    void Read(EnemySkillReader& row) override { row(MaxZombies); }
};

struct SetSkill_Treatment : SetHelpForZombies {
    // Read again for each zombie, and independent of each other: one adds speed, the other
    // healing.
    Shared<bool> IsAddSpeed, IsAddHp;
    void Fields(Archive& a) override
    {
        SetHelpForZombies::Fields(a);
        a("IsAddSpeed", IsAddSpeed)("IsAddHp", IsAddHp);
    }
};

// Setup has to offer MaxZombies and DrSkillData, as the types derived from SetHelpForZombies do.
template <class Setup>
struct HelpForZombies : Action<Enemy> {
    engine::TaskRef<Setup> m_Data;
    void Fields(Archive& a) override { a("m_Data", m_Data); }
    Status OnUpdate() override
    {
        if (!m_Data || !m_Data->DrSkillData() || Self().IsDead()) return Status::Failure;
        int remaining = m_Data->MaxZombies;
        for (Enemy* enemy : EnemiesAround(*m_Data.Get())) {
            // Enemies of other classes are passed over without using up the maximum.
            auto* zombie = dynamic_cast<NormalEnemy*>(enemy);
            // The limit is tested before Treat, because Treat already changes the zombie. With a
            // maximum of 2 and a nearest zombie that refuses, the second and third are treated.
            if (zombie && remaining > 0 && Treat(*zombie)) --remaining;
        }
        return Status::Success;
    }
    // Applies the help and returns whether this zombie counts towards the maximum.
    virtual bool Treat(NormalEnemy& zombie) = 0;
};

struct Skill_Treatment : HelpForZombies<SetSkill_Treatment> {
    bool Treat(NormalEnemy& zombie) override
    {
        const DRMonsterSkill& row = *m_Data->DrSkillData();
        // A zombie that cannot be healed gets no buffs or speed either, and its place goes to the
        // next one. With IsAddHp off, healing is not attempted, so such a zombie still gets the
        // rest.
        if (m_Data->IsAddHp && !Heal(zombie, float(row.SkillApplyValue) * 0.01f)) return false;
        for (const int buff : row.SkillBuff) {
            if (buff != 0) zombie.AddBuff(&zombie, buff);
        }
        if (m_Data->IsAddSpeed) {
            zombie.SetEnemyCanKnockDown(false);
            zombie.SetVariant(true, 1);
        }
        return true;
    }
};

struct Skill_AddDefDurability : HelpForZombies<SetHelpForZombies> {
    bool Treat(NormalEnemy& zombie) override
    {
        // SkillApplyValue is passed on unchanged as durability here, whereas the healing skills
        // read it as a percentage.
        zombie.SetDefenseDurability(m_Data->DrSkillData()->SkillApplyValue);
        zombie.SetVariant(true, 0);
        return true;
    }
};

struct Skill_30052 : EnemySkillBaseAction { // the caster heals itself and the enemies nearest to it
    int MaxEnemies = 0;                     // maximum number of enemies healed
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{"Skill_2"}}; }
    void Read(EnemySkillReader& row) override { row(MaxEnemies); }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        // The task ends half a second before its animation does: a clip of 2 seconds keeps it
        // running for 1.5. The healing itself happens at the start.
        m_Remaining = Self().Body().ClipSeconds("Skill_2") - 0.5f;
        if (!DrSkillData()) return;
        int remaining = MaxEnemies;
        for (Enemy* enemy : EnemiesAround(*this)) {
            // The caster stands at distance zero and so normally takes one of the places. Unlike
            // HelpForZombies, this includes enemies of any class.
            if (remaining > 0 && Heal(*enemy, float(DrSkillData()->SkillApplyValue) * 0.01f)) --remaining;
        }
    }
    Status OnUpdate() override
    {
        if (!DrSkillData()) return Status::Failure;
        m_Remaining -= DeltaTime();
        return m_Remaining > 0 ? Status::Running : Status::Success;
    }

private:
    float m_Remaining = 0;
};

// ---- Help for the enemy itself

constexpr int CriticalHitsBuff = 10901;

struct SetSkillAdrenaline : EnemySkillBaseAction {
    SetSkillAdrenaline() { SkillId = 3003; }
};
struct SkillAdrenaline : EnemySkill<SetSkillAdrenaline> {
    void Plan() override { Self().AddBuff(&Self(), CriticalHitsBuff); }
};

// The Arsonist's last two skills are conditions in the behaviour tree, because actions at the start of a branch would
// interrupt his other actions every time.
struct Skill_30072 : Condition<Elite_Arsonist> { // used once: the Arsonist burns, runs faster and stops throwing
    static constexpr int SKILLID = 30072, ThrowSkill = 30071;
    bool Check() override
    {
        // The flag is set below and not cleared here, so the condition is true for a single check
        // and false afterwards.
        if (Self().isSelfCombustion) return false;
        const DRMonsterSkill& row = GetDRMonsterSkill(SKILLID);
        if (Self().HpRatio() >= row.HpTriggerValue) return false;
        Self().isSelfCombustion = true;
        for (const int buff : row.SkillBuff) {
            // A 0 in SkillBuff stands for no buff.
            if (buff != 0) Self().AddBuff(&Self(), buff);
        }
        Self().Skills().RemoveSkill(ThrowSkill);
        // Based on the run speed in the enemy's data, not on the present speed: 5 becomes 6.
        Self().SetEnemySeekSpeed(1.2f * Self().GetEnemyData().RunSpeed());
        return true;
    }
};

struct Skill_30073 : Condition<Elite_Arsonist> { // the Arsonist explodes near his target when his HP are low
    static constexpr int SKILLID = 30073;
    Shared<Target> target;
    void Fields(Archive& a) override { a("target", target); }
    bool Check() override
    {
        const SceneObject* found = target.Get().Get();
        const DRMonsterSkill& row = GetDRMonsterSkill(SKILLID);
        if (found && Self().HpRatio() < row.HpTriggerValue &&
            Distance(found->Position(), Owner().Position()) <= row.SkillRange.at(0))
            Self().BoomSelf();
        // False even after the explosion, so the check never lets its branch start; BoomSelf is
        // its whole effect.
        return false;
    }
};

}

void RegisterEnemySupport(engine::Tasks& tasks)
{
    tasks.Add<Elite3SKill1, SkillSummonMonster, SetSkill_Treatment, Skill_Treatment, Skill_AddDefDurability,
              Skill_30052, SetSkillAdrenaline, SkillAdrenaline, Skill_30072, Skill_30073>();
    // Skill_AddDefDurability needs nothing beyond MaxZombies, so the common setup serves it under
    // this name.
    tasks.Add<SetHelpForZombies>("SetSkill_AddDefDurability");
    tasks.Add<EnemySkillBaseAction>("SummonMonster");
}

}

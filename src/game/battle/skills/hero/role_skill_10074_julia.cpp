/*
 * Julia plants a bomb at her feet, and its explosion leaves a mirage that taunts ordinary enemies
 * for a time. Play looks for a target, starts the animation and calls Drop, which packs damage,
 * radius, buffs and the mirage's time into the bomb's data. When the bomb explodes, it deals the
 * blast and copies those values into the data of the mirage. From Drop on, bomb and mirage run on
 * their own, so the cast waits for neither of them.
 */
#include "game/battle/actors/role1007_julia.h"
#include "game/battle/combat/blast.h"
#include "game/battle/combat/bombs.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/taunt.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"

#include <limits>
#include <optional>

namespace game {

constexpr GameEffectId MirageLeavesEffect = 100708;
constexpr GameEffectId MirageEffect = 100709;
constexpr GameEffectId MirageBombEffect = 100710;
constexpr GameSoundId MirageSound = 20705;

namespace {

struct WrongJulia : SkillValues<WrongJulia, 10074> {
    static constexpr auto UsedAttack = AttackKind::Base;
    float Stays = 0, ExtraRange = 0; // seconds that the mirage stays; metres added to its range
    void Read(SkillReader& row)
    {
        row("Stays", Stays, ChipType::AddKeepTime, TalentTypeEnum::AddSkillDuration_1007);
        // No column name and an empty chip type are passed here, so the talent is the only source
        // named for this value. Drop adds it to the range from the row.
        row(ChipType{}, ExtraRange, TalentTypeEnum::AddSkillScope_1007);
    }
};

class SkillMirageData : public SceneEntityData {
public:
    SkillMirageData() : SceneEntityData(MirageEffect) { AssetName = GetDRGameEffect(MirageEffect).AssetName; }
    float MirageTime = 0, RidiculeRange = 0;
    BuffDatas BuffList; // buffs for enemies that attack the mirage
};

// A mirage of Julia. Ordinary enemies near it attack nothing else until it disappears.
class SkillMirage : public SceneEntity {
public:
    // Names the entity kind for a class that derives straight from SceneEntity.
    static constexpr const engine::EntityKind& Kind = Kinds::SkillEffect;

private:
    void OnShow(engine::EntityData& data) override
    {
        SceneEntity::OnShow(data);
        m_Data = &dynamic_cast<SkillMirageData&>(data);
        // The taunt takes plain buff ids, so they are drawn out of the full buff data first.
        engine::PooledVector<int> buffs;
        for (const BuffData& buff : m_Data->BuffList) buffs.push_back(buff.BuffId);
        m_Taunt.emplace(Object(), buffs);
        // The scan repeats so that enemies who walk into range later are caught too. An enemy that
        // stays near is handed to the taunt again on each scan.
        m_Scope.Every(0.3f, [this] { FindTargets(); });
        m_Scope.After(m_Data->MirageTime, [this] { HideSelf(); });
    }
    void OnHide(bool isShutdown) override
    {
        // The taunt was built on this entity's scene object, so it goes before the base class
        // hides that object.
        m_Taunt.reset();
        SceneEntity::OnHide(isShutdown);
    }

    void FindTargets()
    {
        const Sphere near{Object().Position(), m_Data->RidiculeRange};
        // The game:: prefix is needed: inside this class the plain name finds the member function,
        // which hides the free one.
        for (TargetableObject* target : game::FindTargets(near, Constant::Layer::EnemyLayerMask)) {
            // The cast gives null for targets that are not an Enemy, and these are skipped
            // together with elites and bosses.
            auto* enemy = dynamic_cast<Enemy*>(target);
            if (enemy && !IsEliteOrBoss(enemy->GetEnemyData().EnemyType)) m_Taunt->Add(*enemy);
        }
    }

    // Set in OnShow and not owned here. FindTargets reads the range through it on each scan, so
    // the data must live as long as the mirage is shown.
    SkillMirageData* m_Data = nullptr;
    std::optional<Taunt> m_Taunt;
};

class SkillMirageBombData : public BulletNormalData {
public:
    using BulletNormalData::BulletNormalData;
    // The bomb only carries these two; Explode passes them on to the mirage.
    float MirageTime = 0, MirageScale = 1;
};

// A bomb at Julia's feet. When an enemy touches it, it explodes and leaves a mirage.
class SkillMirageBomb : public ThrownWeapon {
    void OnShow(engine::EntityData& data) override
    {
        ThrownWeapon::OnShow(data);
        // The bomb is not meant to fly: it stays where Drop placed it.
        StopFlight(true);
    }
    void Explode(Vec3 position) override
    {
        const auto& bomb = dynamic_cast<const SkillMirageBombData&>(Data());
        Blast blast = MakeBlast(position.Horizontal() + engine::Up * 0.1f, 5);
        blast.SoundCount = 3;
        blast.IsHeavy = true;
        TriggerBlast(blast);
        auto mirage = engine::MakePooled<SkillMirageData>();
        mirage->Position = position.Horizontal();
        mirage->Scale = Vec3{1, 1, 1} * bomb.MirageScale;
        mirage->MirageTime = bomb.MirageTime;
        // The mirage taunts exactly as far as the bomb's blast range.
        mirage->RidiculeRange = bomb.BombRange;
        mirage->BuffList = bomb.Damage->BuffList;
        The<engine::Entities>().Show<SkillMirage>(mirage);
        HideSelf();
    }
};

struct RoleSkill_10074 : HeroSkill<RoleSkill_10074, Role1007, WrongJulia> {
    bool UseSkill() override
    {
        // The start is not reported here because Play does it, once it has looked for a target.
        return !m_IsRunning && CanStart() && StartCast(nullptr, {.ReportsStart = false, .RecordsDamage = false});
    }

private:
    Routine Play(Cast& cast) override
    {
        m_IsRunning = true;
        // Registered before the first wait. Without it the flag would stay true and UseSkill would
        // refuse each later cast.
        cast.AtEnd([this] { m_IsRunning = false; });
        Role1007& role = Self();
        const TargetableObject* target = SkillUtility::FindMaxHitTarget(role.Object().Position(), 6);
        cast.ReportStart(target ? &target->Object() : nullptr);
        // Without a target no bomb is dropped, but the waits below still run. With a SkillDuration
        // of 5 the cast takes 1 + 4 = 5 s without a target and 5.4 s with one; shooting is allowed
        // after 1 s or 1.4 s. A duration below 1 makes the last wait zero.
        if (target) {
            static const engine::Name skill4{"Skill4"};
            role.TowardsTargetDirectly(target->Object().Position());
            PlayGameSound(MirageSound);
            role.AnimController().PlaySkill(skill4);
            co_await Seconds(0.4f);
            Drop();
        }
        co_await Seconds(1);
        cast.AllowShooting();
        co_await Seconds(std::max(Row().SkillDuration - 1, 0.f));
    }

    void Drop()
    {
        Role1007& role = Self();
        const DRNewRoleSkill& row = Row();
        const Hit hit = MakeHit(&role);
        hit->Damage = Damage();
        // This radius also sets the bomb range and the mirage's size. A SkillRange of 4 with an
        // ExtraRange of 1 gives a radius of 5 and a MirageScale of 5 / 4 = 1.25. SkillRange must
        // not be zero, as it is the divisor.
        hit->BoomRaduis = row.SkillRange + m_Numbers.ExtraRange;
        hit->ObsDamageValue = row.ObsDamageValue;
        hit->DamageType = DamageType::NORMAL;
        hit->BoomNearFarRatio = 0.7f;
        hit->BuffList = BuffUtility::GetBuffDataList(row.SkillBuff, &role);
        auto bomb = engine::MakePooled<SkillMirageBombData>(MirageLeavesEffect);
        bomb->Position = role.Object().Position();
        // The bomb has no time limit, so it can wait for an enemy as long as needed.
        bomb->LifeTime = std::numeric_limits<float>::infinity();
        bomb->Damage = hit;
        bomb->TargetMask = Constant::Layer::MonsterLayerMask;
        bomb->BombRange = hit->BoomRaduis;
        bomb->BombEffectId = MirageBombEffect;
        bomb->BombSoundId = GameSounds::Explosion;
        bomb->MirageTime = m_Numbers.Stays;
        bomb->MirageScale = hit->BoomRaduis / row.SkillRange;
        The<engine::Entities>().Show<SkillMirageBomb>(bomb);
    }

    bool m_IsRunning = false; // true until the cast ends; Julia can shoot again before that
};

}

}

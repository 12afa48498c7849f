#include "game/battle/combat/effects.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/skills/enemy/throw_base.h"
#include "game/core/asset_ids.h"
#include "game/data/rows/fighters.h"

#include <algorithm>

// Skills of the Captain: shots along a straight path, hits in front of him, a ship, and the ship's guns.
namespace game {

constexpr GameEffectId LandingMarkEffect = 200205;

namespace {

// ---- Volleys: rounds of equal length, in which the Captain turns towards his target, then fires straight ahead

struct SetSkillFireNegotiation : ThrowBase {
    std::string Clip = "Skill_3_1"; // animation of one round: aiming, attack and pause
    // Fire, Rest: shares of KeepTime after which the shot and, in the last round, the closing clip start.
    float AnimScale = 1, Fire = 0.66f, Rest = 0.67f;
    SetSkillFireNegotiation()
    {
        ClassName = "SkillFireBulletEntity";
        AssetName = "Skill/FireBall";
    }
    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{Clip, "Skill_3_3"}, {"Bip001 Prop1"}};
    }
    void Read(EnemySkillReader& row) override
    {
        row(AttackNum)(Speed)(MaxDistance)(HitInterval)(RotaSpeed)(WarnTime);
    }
    void OnStart() override
    {
        ThrowBase::OnStart();
        if (!DrSkillData()) return;
        KeepTime = Self().Body().ClipSeconds(Clip) / AnimScale;
        SetSkillTime(Self().Body().ClipSeconds("Skill_3_3") + KeepTime * float(AttackNum));
    }
    int AttackNum = 1;                      // number of volleys
    float MaxDistance = 0, HitInterval = 0; // range of a ball in metres; seconds between its hits
    float RotaSpeed = 0, WarnTime = 0;      // turn in degrees per step; seconds that the red warning area is shown
    float KeepTime = 1;                     // duration of one round (aiming, attack and pause) in seconds
};

struct SetSkillFireNegotiationPlus : SetSkillFireNegotiation {
    SetSkillFireNegotiationPlus()
    {
        Clip = "Skill_6";
        AnimScale = 0.8f;
        Fire = 0.8f;
        Rest = 0.95f;
    }
};

template <class Setup>
struct Volleys : EnemySkill<Setup> {
    static constexpr float Aimed = 0.45f; // share of each attack in which the Captain aims, before the warning

    void Plan() override
    {
        const Setup& setup = *this->skillData.Get();
        const float round = setup.KeepTime;
        this->Self().SetPlaySpeed(setup.AnimScale);
        this->Self().UseSkill(setup.SkillId, setup.Clip, 0.1f);
        for (int i = 0; i < setup.AttackNum; ++i) {
            const float from = round * float(i);
            this->During(from, from + Aimed * round, TurnToTarget{setup.RotaSpeed});
            this->At(from + Aimed * round, [this] { Show(); });
            this->At(from + setup.Fire * round, [this] { Fire(); });
        }
        this->At(std::max(setup.AttackNum - 1, 0) * round + setup.Rest * round, [this] {
            this->Self().SetPlaySpeed(1);
            this->Self().Body().Play("Skill_3_3", 0.05f);
        });
    }
    Vec3 PositionAhead(float metres) const
    {
        return this->Owner().Position() + Normalize(this->Owner().Forward()) * metres;
    }
    virtual void Show() = 0;
    virtual void Fire() = 0;
};

struct SkillFireNegotiation : Volleys<SetSkillFireNegotiation> {
    void Show() override // shows a red warning area early, so that heroes have time to leave the ball's path
    {
        m_Ball = Ball();
        ShowHitWarning(*m_Ball, skillData->WarnTime);
    }
    void Fire() override { ShowSingleSKill(std::move(m_Ball)); }

private:
    std::shared_ptr<SkillSingleBaseData> Ball() const
    {
        constexpr float Chest = 1.2f; // height of a hero's chest in metres
        const SceneObject* muzzle = Owner().Find("Bip001 Prop1");
        const Vec3 forward = Normalize(Owner().Forward()), out = (muzzle ? *muzzle : Owner()).Position();
        // Metres from the Captain to the ball's first position.
        const float reach = Dot(out - Owner().Position(), forward) + 2;
        const float height = std::min(out.Y - Owner().Position().Y, Chest); // else the ball flies over the heroes
        auto ball = skillData->MakeProjectile(PositionAhead(reach) + Owner().Right() * 0.2f + engine::Up * height);
        ball->Rotation = engine::LookRotation(forward);
        ball->MaxDistance = skillData->MaxDistance;
        ball->DamageIntervalTime = skillData->HitInterval;
        return ball;
    }
    std::shared_ptr<SkillSingleBaseData> m_Ball; // the fireball that Show prepares and Fire shoots
};

struct SkillFireNegotiationPlus : Volleys<SetSkillFireNegotiationPlus> {
    void Show() override
    {
        const auto& range = skillData->DrSkillData()->SkillRange;
        SkillUtility::ShowSkillRange(0.3f * skillData->KeepTime, PositionAhead(3), SkillDamageCountType::SECTOR,
                                     range.at(0), range.at(1), Owner().Forward());
    }
    void Fire() override { skillData->SkillDamage(PositionAhead(3)); }
};

// ---- The ship: moves from behind the Captain, through his target, to a marked point behind the target

struct SetGhostSailboat : ThrowBase {
    float HitInterval = 0, StopDistance = 0; // seconds between hits; metres behind the target where the ship stops
    SetGhostSailboat()
    {
        ClassName = "SkillGhostSailBoatEntity";
        AssetName = "Skill/Boat";
    }
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{"Skill_5"}}; }
    void Read(EnemySkillReader& row) override { row(HitInterval)(StopDistance)(Speed); }
    void OnStart() override
    {
        ThrowBase::OnStart();
        SetSkillTime(Self().Body().ClipSeconds("Skill_5"));
    }
};

struct SkillGhostSailboat : EnemySkill<SetGhostSailboat> {
    void Plan() override
    {
        At(0.41f * skillData->SkillTime(), [this] { Mark(); });
        At(0.51f * skillData->SkillTime(), [this] { Launch(); });
    }
    void OnEnd() override
    {
        // The ship was not launched: remove its landing mark.
        if (std::exchange(m_Ship, nullptr)) The<EffectManager>().RemoveGameEffect(m_EffectId);
        EnemySkillPlan::OnEnd();
    }

private:
    void Mark()
    {
        const SceneObject* target = GetTarget();
        if (!target) return;
        const Vec3 direction = Normalize((target->Position() - Owner().Position()).Horizontal());
        const Vec3 from = Owner().Position() - direction * 10,
                   to = target->Position() + direction * skillData->StopDistance;
        m_EffectId = The<EffectManager>().AddGameEffect(LandingMarkEffect, 999, to);
        m_Ship = skillData->MakeProjectile(from);
        m_Ship->Rotation = engine::LookRotation(direction);
        m_Ship->TargetPos = to;
        m_Ship->MaxDistance = Distance(from, to);
        m_Ship->DamageIntervalTime = skillData->HitInterval;
        m_Ship->OtherParams = {m_EffectId}; // when it arrives, the ship removes this mark
        // The red warning areas on the ship's path and at its end point are visible until the ship has arrived.
        const float seconds = 0.1f * skillData->SkillTime() + m_Ship->MaxDistance / skillData->Speed;
        ShowHitWarning(*m_Ship, seconds);
        SkillUtility::ShowSkillRange(seconds, to, SkillDamageCountType::SECTOR, 4, 360, direction);
    }
    void Launch()
    {
        if (m_Ship) ShowSingleSKill(std::exchange(m_Ship, nullptr));
    }

    std::shared_ptr<SkillSingleBaseData> m_Ship;
    int m_EffectId = 0;
};

// ---- The ship's guns

struct SetNavalArtilleryBombing : ThrowBase {
    int Salvoes = 0, Bombs = 0;        // number of salvoes; bombs in each salvo
    int Radius = 0, SalvoInterval = 0; // metres around the target where the bombs fall; seconds between salvoes
    float HitInterval = 0;             // seconds between two hits of a bomb
    SetNavalArtilleryBombing()
    {
        ClassName = "SkillNavalArtilleryBombingEntity";
        AssetName = "Skill/FireBall";
    }
    void Read(EnemySkillReader& row) override { row(Salvoes)(Bombs)(Radius)(SalvoInterval)(HitInterval); }
};

struct SkillNavalArtilleryBombing : Action<Enemy> {
    engine::TaskRef<SetNavalArtilleryBombing> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    Status OnUpdate() override
    {
        if (!skillData || !skillData->DrSkillData()) return Status::Failure;
        const auto guns = skillData->MakeProjectile(Owner().Position());
        guns->OtherParams = {skillData->Salvoes, skillData->Bombs, skillData->Radius, skillData->SalvoInterval};
        guns->DamageIntervalTime = skillData->HitInterval;
        guns->EndsWithSender = true;
        ShowSingleSKill(guns);
        return Status::Success;
    }
};

}

void RegisterCaptainSkills(engine::Tasks& tasks)
{
    tasks.Add<SetSkillFireNegotiation, SkillFireNegotiation, SetSkillFireNegotiationPlus, SkillFireNegotiationPlus,
              SetGhostSailboat, SkillGhostSailboat, SetNavalArtilleryBombing, SkillNavalArtilleryBombing>();
}

}

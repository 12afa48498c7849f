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

// OtherParams in the row: number of volleys; speed of a ball in metres per second; its range in metres; seconds
// between its hits; the Captain's turn in degrees per step; seconds that the red warning area is shown.
struct SetSkillFireNegotiation : ThrowBase {
    std::string Clip = "Skill_3_1"; // animation of one round: aiming, attack and pause
    // Fire, Rest: shares of KeepTime after which the shot and, in the last round, the closing clip start.
    float AnimScale = 1, Fire = 0.66f, Rest = 0.67f;
    SetSkillFireNegotiation() { ClassName = "SkillFireBulletEntity", AssetName = "Skill/FireBall"; }
    void Tell(FigureNeeds& needs) const override { needs = {{Clip, "Skill_3_3"}, {"Bip001 Prop1"}, 6}; }
    void OnStart() override
    {
        ThrowBase::OnStart();
        if (!DrSkillData()) return;
        AttackNum = ToInt(DrSkillData()->OtherParams.at(0));
        Speed = Number(1);
        KeepTime = Self().Body().Length(Clip) / AnimScale;
        SetSkillTime(Self().Body().Length("Skill_3_3") + KeepTime * float(AttackNum));
    }
    int AttackNum = 1;
    float KeepTime = 1; // duration of one round (aiming, attack and pause) in seconds
};

struct SetSkillFireNegotiationPlus : SetSkillFireNegotiation {
    SetSkillFireNegotiationPlus() { Clip = "Skill_6", AnimScale = 0.8f, Fire = 0.8f, Rest = 0.95f; }
};

template <class First>
struct Volleys : EnemySkill<First> {
    static constexpr float Aimed = 0.45f; // share of each attack in which the Captain aims, before the warning

    void Plan() override
    {
        const First& set = *this->skillData.Get();
        const float round = set.KeepTime;
        this->Self().SetPlaySpeed(set.AnimScale);
        this->Self().UseSkill(set.SkillId, set.Clip, 0.1f);
        for (int i = 0; i < set.AttackNum; ++i) {
            const float from = round * float(i);
            this->During(from, from + Aimed * round, TurnTo{set.Number(4)});
            this->At(from + Aimed * round, [this] { Show(); });
            this->At(from + set.Fire * round, [this] { Fire(); });
        }
        this->At(std::max(set.AttackNum - 1, 0) * round + set.Rest * round, [this] {
            this->Self().SetPlaySpeed(1);
            this->Self().Body().Play("Skill_3_3", 0.05f);
        });
    }
    Vec3 Ahead(float metres) const { return this->Owner().Position() + Normalize(this->Owner().Forward()) * metres; }
    virtual void Show() = 0;
    virtual void Fire() = 0;
};

struct SkillFireNegotiation : Volleys<SetSkillFireNegotiation> {
    void Show() override // shows a red warning area early, so that heroes have time to leave the ball's path
    {
        m_Ball = Ball();
        AnnounceHits(*m_Ball, skillData->Number(5));
    }
    void Fire() override { ShowSingleSKill(std::move(m_Ball)); }

private:
    std::shared_ptr<SkillSingleBaseData> Ball() const
    {
        constexpr float Chest = 1.2f; // height of a hero's chest in metres
        const SceneObject* muzzle = Owner().Child("Bip001 Prop1");
        const Vec3 forward = Normalize(Owner().Forward()), out = (muzzle ? *muzzle : Owner()).Position();
        // Metres from the Captain to the ball's first position.
        const float reach = Dot(out - Owner().Position(), forward) + 2;
        const float height = std::min(out.Y - Owner().Position().Y, Chest); // else the ball flies over the heroes
        auto ball = skillData->Make(Ahead(reach) + Owner().Right() * 0.2f + engine::Up * height);
        ball->Rotation = engine::LookRotation(forward);
        ball->MaxDistance = skillData->Number(2);
        ball->DamageIntervalTime = skillData->Number(3);
        return ball;
    }
    std::shared_ptr<SkillSingleBaseData> m_Ball; // the fireball that Show prepares and Fire shoots
};

struct SkillFireNegotiationPlus : Volleys<SetSkillFireNegotiationPlus> {
    void Show() override
    {
        const auto& range = skillData->DrSkillData()->SkillRange;
        SkillUtility::ShowSkillRange(0.3f * skillData->KeepTime, Ahead(3), SkillDamageCountType::SECTOR, range.at(0),
                                     range.at(1), Owner().Forward());
    }
    void Fire() override { skillData->SkillDamage(Ahead(3)); }
};

// ---- The ship: moves from behind the Captain, through his target, to a marked point behind the target

// OtherParams in the row: seconds between the ship's hits; metres behind the target where the ship stops; its speed
// in metres per second.
struct SetGhostSailboat : ThrowBase {
    SetGhostSailboat() { ClassName = "SkillGhostSailBoatEntity", AssetName = "Skill/Boat"; }
    void Tell(FigureNeeds& needs) const override { needs = {{"Skill_5"}, {}, 3}; }
    void OnStart() override
    {
        ThrowBase::OnStart();
        if (DrSkillData()) Speed = Number(2);
        SetSkillTime(Self().Body().Length("Skill_5"));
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
        const Vec3 way = Normalize((target->Position() - Owner().Position()).Level());
        const Vec3 from = Owner().Position() - way * 10, to = target->Position() + way * skillData->Number(1);
        m_EffectId = The<EffectManager>().AddGameEffect(LandingMarkEffect, 999, to);
        m_Ship = skillData->Make(from);
        m_Ship->Rotation = engine::LookRotation(way);
        m_Ship->TargetPos = to;
        m_Ship->MaxDistance = Distance(from, to);
        m_Ship->DamageIntervalTime = skillData->Number(0);
        m_Ship->OtherParams = {m_EffectId}; // when it arrives, the ship removes this mark
        // The red warning areas on the ship's path and at its end point are visible until the ship has arrived.
        const float seconds = 0.1f * skillData->SkillTime() + m_Ship->MaxDistance / skillData->Speed;
        AnnounceHits(*m_Ship, seconds);
        SkillUtility::ShowSkillRange(seconds, to, SkillDamageCountType::SECTOR, 4, 360, way);
    }
    void Launch()
    {
        if (m_Ship) ShowSingleSKill(std::exchange(m_Ship, nullptr));
    }

    std::shared_ptr<SkillSingleBaseData> m_Ship;
    int m_EffectId = 0;
};

// ---- The ship's guns

// OtherParams in the row: number of salvoes; bombs per salvo; spread of the bombs in metres; seconds between two
// salvoes; seconds between two hits of a bomb.
struct SetNavalArtilleryBombing : ThrowBase {
    SetNavalArtilleryBombing() { ClassName = "SkillNavalArtilleryBombingEntity", AssetName = "Skill/FireBall"; }
    void Tell(FigureNeeds& needs) const override { needs.Numbers = 5; }
};

struct SkillNavalArtilleryBombing : Action<Enemy> {
    engine::TaskRef<SetNavalArtilleryBombing> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    Status OnUpdate() override
    {
        if (!skillData || !skillData->DrSkillData()) return Status::Failure;
        const auto guns = skillData->Make(Owner().Position());
        for (size_t i = 0; i < 4; ++i) guns->OtherParams.push_back(int(skillData->Number(i)));
        guns->DamageIntervalTime = skillData->Number(4);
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

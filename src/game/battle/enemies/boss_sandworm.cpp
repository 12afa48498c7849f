/*
 * Moves a worm boss through the sand by means of one tree task with two modes. Dive makes the worm
 * impossible to target or hurt and stores a hero's position; Surface puts it beside a hero,
 * strikes nearby enemies and makes it vulnerable again once the clip is over. A tree must
 * therefore let a Surface follow each Dive. Both modes last as long as their clip.
 */
#include "game/battle/enemies/boss_sandworm.h"

#include "engine/base/random.h"
#include "engine/motion/particles.h"
#include "engine/world/navigation.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/model_requirements.h"
#include "game/battle/queries.h"
#include "game/battle/tree_tasks.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"

namespace game {

constexpr GameEffectId SandAroundWormEffect = 200161;

void Boss_Sandworm::OnShow(engine::EntityData& data)
{
    BossEnemy::OnShow(data);
    The<EffectManager>().AddGameEffect(SandAroundWormEffect, 999, *this);
}

namespace {

struct SandwormMove : Action<SkillEnemy>, ModelUser {
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{AnimationName}}; }
    enum { Dive = 1, Surface };
    int MoveType = Dive;
    std::string AnimationName;
    float RotaSpeed = 0.5f; // turning speed in degrees per step
    // Output: where the chosen hero stood when the task started. It keeps its old value if there
    // is no hero.
    Shared<Vec3> Move_point;
    void Fields(Archive& a) override
    {
        a("MoveType", MoveType)("AnimationName", AnimationName)("RotaSpeed", RotaSpeed)("Move_point", Move_point);
    }
    void OnStart() override
    {
        // Clears the hero of an earlier run, so that surfacing without a hero does not turn the
        // worm towards him.
        target = nullptr;
        m_AnimatorTime = Self().Body().ClipSeconds(AnimationName);
        // The task sets the position itself, so the navigation agent must not steer meanwhile.
        Self().EnableAgent(false);
        TargetableObject* hero = RandomHero();
        if (MoveType == Dive) {
            Self().SetPlaySpeed(1);
            Self().SetFightState(FightStateEnum::NO_SELECTED_AND_NO_HURT);
            // Without a hero the dive plays no clip, but OnUpdate still waits for the clip's
            // length.
            if (!hero) return;
            Move_point = hero->Object().Position();
        } else {
            // Moves first and strikes afterwards, so that the blow lands around the new place.
            // Without a hero the worm surfaces and strikes where it is.
            if (hero) SurfaceBeside(hero->Object());
            MoveAttack();
        }
        Self().Body().Play(AnimationName);
    }
    Status OnUpdate() override
    {
        if (MoveType == Surface && target) {
            const Vec3 offset = (target->Position() - Owner().Position()).Horizontal();
            if (offset != Vec3{})
                Owner().SetRotation(RotateTowards(Owner().Rotation(), engine::LookRotation(offset), RotaSpeed));
        }
        m_AnimatorTime -= DeltaTime();
        if (m_AnimatorTime > 0) return Status::Running;
        if (auto* sand = Owner().FindInChildren<engine::ParticleSystem>()) { // hides the ring of sand during a dive
            if (MoveType == Surface)
                sand->Play();
            else
                sand->Stop();
        }
        if (MoveType == Surface) Self().SetFightState(FightStateEnum::SELECTED_AND_HURT);
        return Status::Success;
    }

private:
    // Returns a random hero. A dive ignores heroes within 1 m, unless all heroes are that close.
    TargetableObject* RandomHero() const
    {
        const auto alive = AllAliveRoles();
        std::vector<TargetableObject*> heroes(alive.begin(), alive.end());
        const auto firstNear = std::partition(heroes.begin(), heroes.end(), [this](const TargetableObject* hero) {
            return MoveType != Dive || Distance(hero->Object().Position(), Owner().Position()) >= 1;
        });
        // The partition puts the permitted heroes first. With three heroes, one of them 0.5 m
        // away, a dive chooses between the other two. If none is permitted, the whole list counts;
        // an empty list gives count 0 and thus null.
        const auto end = firstNear != heroes.begin() ? firstNear : heroes.end();
        const int count = int(end - heroes.begin());
        return count == 0 ? nullptr : heroes[size_t(The<engine::Random>().Int(0, count))];
    }
    void SurfaceBeside(SceneObject& hero)
    {
        target = &hero;
        Move_point = hero.Position();
        const engine::Vec2 aside = The<engine::Random>().InCircle();
        // The direction is random and the distance at least 3: a random vector of length 0.4 gives
        // 3.4.
        const Vec3 offset = Normalize(Vec3{aside.X, 0, aside.Y}) * (3 + engine::Length(aside));
        // If navigation finds no point near the wanted place, the worm comes up where it already
        // is.
        const Vec3 position =
            The<engine::Navigation>().Nearest(hero.Position() + offset, 4).value_or(Owner().Position());
        Owner().SetPosition(position);
        const Vec3 direction = (hero.Position() - position).Horizontal();
        if (direction != Vec3{}) Owner().SetForward(direction);
    }
    void MoveAttack() // hits all other enemies within 5 m of the worm, but no heroes
    {
        // All targets receive the same Hit, so a change that one of them made to it would reach
        // the next.
        const Hit hit = MakeHit(&Self());
        hit->Damage = Self().GetEnemyData().Attack();
        for (TargetableObject* other : FindTargets(Sphere{Owner().Position(), 5},
                                                   Constant::Layer::EnemyLayerMask | Constant::Layer::EliteLayerMask |
                                                       Constant::Layer::BossLayerMask)) {
            if (other != &Self()) other->ApplyDamage(hit);
        }
    }

    engine::Ref<SceneObject> target;
    float m_AnimatorTime = 0; // seconds until the clip ends
};

}

void RegisterSandwormTasks(engine::Tasks& tasks) { tasks.Add<SandwormMove>(); }

}

/*
 * Splits each of the Bride's four skills into a setup task, which holds the values and the skill
 * time, and an action that reads them through skillData. The setup has to start first, because the
 * action reads SkillTime() to place its steps. The claws and the teleport lay out their whole
 * timeline in Plan, while the mirror skill counts seconds in OnUpdate and ends according to the
 * mirror count that Boss_Bride keeps. That count, and the choice of the next skill, are the state
 * that outlives a single action.
 */
#include "engine/base/random.h"
#include "engine/world/navigation.h"
#include "game/battle/combat/fade_outs.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/boss_bride.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/skills/enemy/enemy_skill.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

// Skills of the Bride: claw attacks, a teleport to her target, and mirrors that fight for her.
namespace game {

namespace {

// ---- Claw attacks. Their hit times are shares of the length of an animation that the behaviour tree plays.

struct SetSkillDeathClaw : EnemySkillBaseAction {
    Shared<std::string> SkillAniName;
    float MoveSpeed = 5, RotaSpeed = 3, Acceleration = 0.3f, MoveDistance = 2.5f, StopDistance = 0;
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{SkillAniName}}; }
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("SkillAniName", SkillAniName)("MoveSpeed", MoveSpeed)("RotaSpeed", RotaSpeed);
        a("Acceleration", Acceleration)("MoveDistance", MoveDistance)("StopDistance", StopDistance);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        SetSkillTime(Self().Body().ClipSeconds(SkillAniName));
    }
    void ShowWarning(float seconds) override
    {
        // These shares must match SkillDeathClaw::Plan: the hit comes at 0.5, which is 0.1 after
        // the lunge starts at 0.4. With a clip of 2 seconds, the lunge starts at 0.8 s and the hit
        // lands at 1 s.
        MakeLunge().ShowWarning(*this, seconds + 0.5f * SkillTime(), 0.1f * SkillTime(), 0.1f * SkillTime());
    }
    Lunge MakeLunge() const { return {MoveSpeed, Acceleration, RotaSpeed, StopDistance, MoveDistance}; }
};
struct SetSkillDeathClawTripleHit : SetSkillDeathClaw {
    SetSkillDeathClawTripleHit() { StopDistance = 3; }
    void ShowWarning(float seconds) override // warns of hits 1 and 2; the third hit has its own warning
    {
        // Derived from the Plan of the triple hit: 0.326 is the time of hit 2, 0.014 is hit 1
        // minus the start of the lunge (0.164 - 0.15), and 0.06 is the length of the lunge (0.21 -
        // 0.15). Change them together.
        MakeLunge().ShowWarning(*this, seconds + 0.326f * SkillTime(), 0.014f * SkillTime(), 0.06f * SkillTime());
    }
};

struct SkillDeathClaw : EnemySkill<SetSkillDeathClaw> {
    void Plan() override
    {
        const float a = skillData->SkillTime();
        During(0.4f * a, 0.6f * a, skillData->MakeLunge());
        At(0.5f * a, Strike{});
    }
};

struct SkillDeathClawTripleHit : EnemySkill<SetSkillDeathClawTripleHit> {
    void Plan() override
    {
        const float a = skillData->SkillTime(), wide = skillData->DrSkillData()->SkillRange.at(0) + 5;
        During(0.15f * a, 0.21f * a, skillData->MakeLunge());
        At(0.164f * a, Strike{});
        At(0.326f * a, Strike{});
        // Starts just after the lunge ends at 0.21, so the area is centred where she has stopped;
        // the position is read when this step runs, not when the plan is made. It lasts until the
        // third hit: 0.22 + 0.37 = 0.59. The 5 added to its size matches the ExtraSize of that
        // hit.
        At(0.22f * a, [this, a, wide] { WarningArea{Owner().Position(), 0.37f * a, wide}(*this, 0); });
        During(0.5f * a, 0.65f * a, TurnToTarget{10 * skillData->RotaSpeed});
        At(0.59f * a, Strike{.ExtraSize = {5, 0}});
    }
};

// ---- Teleport to the target

struct SetSkillPhantomWithoutATrace : EnemySkillBaseAction {
    float StopDis = 1.5f, DisappearTime = 0.3f, playSpeed = 8;
    std::vector<int> nextSkillList; // skill ids; one of the first two becomes the Bride's next skill
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{"Skill_3_2"}}; }
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("StopDis", StopDis)("DisappearTime", DisappearTime)("playSpeed", playSpeed)("nextSkillList", nextSkillList);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        // Hidden time plus the sped-up clip: a clip of 2.4 seconds at speed 8 takes 0.3 s, so with
        // DisappearTime 0.3 the skill lasts 0.6 s. playSpeed must not be 0.
        SetSkillTime(Self().Body().ClipSeconds("Skill_3_2") / playSpeed + DisappearTime);
    }
    void SetValidSkill() const
    {
        // The upper bound 2 is exclusive, so the index is 0 or 1. The list needs at least two
        // entries, because at() throws beyond its end.
        const int next = nextSkillList.at(size_t(The<engine::Random>().Int(0, 2)));
        if (GetSelf().Skills().HasSkill(next))
            GetSelf().Skills().SetNextValidDisposeSkill(next);
        else
            LogOnce(engine::Level::Warning, "{0}: skill {1} missing, not used next", GetSelf().Object().Name(), next);
    }
};

struct SkillPhantomWithoutATrace : EnemySkill<SetSkillPhantomWithoutATrace> {
    void Plan() override
    {
        Hold(StatusEffect::Inactive);
        Hold(StatusEffect::NoAgent);
        ShowModel(false);
        Trail(false);
        At(skillData->DisappearTime, [this] { Appear(); });
        At(skillData->SkillTime(), [this] { skillData->SetValidSkill(); });
    }

private:
    void Trail(bool isOn)
    {
        auto* trail = Owner().FindInChildren<EffectMotionGhost>(engine::Inactive::Include);
        if (trail) {
            // Emptied at both switches, so that the trail starts afresh at the new place.
            trail->ClearList();
            trail->SetEnabled(isOn);
        }
    }
    void Appear()
    {
        Self().SetPlaySpeed(skillData->playSpeed);
        Self().Body().Play("Skill_3_2", 0.1f);
        const SceneObject* target = GetTarget();
        // Stays zero without a target, or if she stands exactly above or below it. She then
        // reappears where she is, with her facing unchanged.
        const Vec3 offset = target ? (target->Position() - Owner().Position()).Horizontal() : Vec3{};
        if (offset != Vec3{}) {
            // Stops short of the target on the side she came from: from x = 0 to a target at x =
            // 10, she lands at 8.5. If no walkable point lies within 3 of it, she keeps her
            // position.
            const Vec3 position = target->Position() - Normalize(offset) * skillData->StopDis;
            Owner().SetPosition(The<engine::Navigation>().Nearest(position, 3).value_or(Owner().Position()));
            Owner().SetForward(offset);
        }
        ShowModel(true);
        Trail(true);
    }
};

// ---- Mirrors. SkillApplyValue in the skill's row is the number of mirrors.

struct SetSkillNetherMagicMirror : EnemySkillBaseAction {};

struct SkillNetherMagicMirror : Action<Boss_Bride> {
    engine::TaskRef<SetSkillNetherMagicMirror> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    void OnStart() override
    {
        m_PassedSeconds = 0;
        m_LoadingMirrors.clear();
        if (!skillData || !skillData->DrSkillData()) return;
        const int count = skillData->DrSkillData()->SkillApplyValue;
        for (int k = 0; k < count; ++k) CreateMirror(k, count);
        Self().SetMainRender(false);
        TipManger::Boss_Bride_Mirror();
    }
    Status OnUpdate() override
    {
        if (!skillData) return Status::Failure;
        // CreateMirror counts a mirror before it has loaded, so a failed load must be taken off
        // again, or the count would never reach zero and the skill would not end. Finished loads
        // leave the list in the same pass, so that a failure is subtracted once.
        std::erase_if(m_LoadingMirrors, [this](const engine::Loading& coming) {
            if (coming.IsFailed()) Self().UpdateMirrorCount(false); // mirrors that failed to load do not count
            return coming.IsDone();
        });
        m_PassedSeconds += DeltaTime();
        if (m_PassedSeconds <= skillData->SkillTime()) return Status::Running;
        if (Self().GetMirrorCount() < 1) return Status::Success;
        // The check for empty holds lets this happen once per cast. A second call would save the
        // sunken position as m_Position and lower her by another 8.
        if (m_PassedSeconds > skillData->SkillTime() + 0.7f && m_Holds.empty()) PauseState();
        return Status::Running;
    }
    void OnEnd() override // the Bride returns when all mirrors are destroyed or the battle has ended
    {
        if (auto* trail = Owner().FindInChildren<EffectMotionGhost>(engine::Inactive::Include))
            trail->SetEnabled(false);
        // Without holds she never went below the ground, so m_Position was not set in this cast
        // and must not be used.
        if (m_Holds.empty()) return;
        m_Holds.clear();
        Owner().SetPosition(m_Position);
    }

private:
    void CreateMirror(int k, int count)
    {
        constexpr int Row = 100;
        // Spreads the mirrors over an arc, starting at -10 degrees. The division is between
        // integers: for 3 mirrors, 170 / 3 is 56 and the step is -55, which gives -10, -65 and
        // -120. The angles are measured from the world's right axis, whatever way she faces.
        const float angle = -10 + float(k * (1 - 170 / count));
        const Vec3 offset = engine::AngleAxis(angle, engine::Up) * engine::Right * 7;
        const auto mirror = engine::MakePooled<EnemyData>(Row);
        mirror->Position =
            The<engine::Navigation>().Nearest(Owner().Position() + offset, 4).value_or(Owner().Position());
        mirror->Creator = &Self();
        // Grows with each mirror: 5, 10 and 15 for three of them.
        mirror->WaitTime = 5 * float(k + 1);
        Self().UpdateMirrorCount(true);
        m_LoadingMirrors.push_back(The<engine::Entities>().Show(mirror->ClassName, mirror));
    }
    void PauseState() // the Bride waits below the ground while her mirrors fight
    {
        for (const StatusEffect effect : {StatusEffect::NoAgent, StatusEffect::NoCollider, StatusEffect::Inactive})
            m_Holds.push_back(Self().Hold(effect));
        // Saved before the move, since OnEnd puts her back exactly here.
        m_Position = Owner().Position();
        Owner().SetPosition(m_Position - engine::Up * 8);
    }

    float m_PassedSeconds = 0; // seconds since the skill began
    Vec3 m_Position;
    engine::NotCopied<std::vector<engine::Loading>> m_LoadingMirrors;
    engine::NotCopied<std::vector<StatusHold>> m_Holds;
};

}

void RegisterBrideSkills(engine::Tasks& tasks)
{
    tasks.Add<SetSkillDeathClaw, SkillDeathClaw, SetSkillDeathClawTripleHit, SkillDeathClawTripleHit,
              SetSkillPhantomWithoutATrace, SkillPhantomWithoutATrace, SetSkillNetherMagicMirror,
              SkillNetherMagicMirror>();
}

}

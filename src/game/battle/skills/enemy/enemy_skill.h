#pragma once
#include "engine/base/clock.h"
#include "game/battle/skills/enemy/enemy_skill_base_action.h"

#include <optional>

namespace game {

// The second half of an enemy's skill. It plans its moments and windows, in seconds from its beginning; each update
// does what is due:
//
//     void Plan() override
//     {
//         During(0.5f, 1.2f, Lunge{.Speed = 5, .Turn = 3});
//         At(0.9f, Strike{.Ahead = 1});
//     }
//
// What it takes from its enemy comes back however it ends. Things that must outlive it are started by Run.
class EnemySkillPlan : public Action<Enemy> {
public:
    void OnStart() override;
    Status OnUpdate() override;
    void OnEnd() override;

    Enemy& GetSelf() const { return Self(); }
    virtual const EnemySkillBaseAction* Skill() const = 0; // its first half
    SceneObject* GetTarget() const;                        // whom the enemy has locked

protected:
    virtual void Plan() = 0;

    // A deed is called with nothing, or with the skill and the seconds of a step.
    template <class F>
    void At(float seconds, F deed)
    {
        Add(seconds, seconds, 0, std::move(deed));
    }
    template <class F>
    void Every(float interval, float from, float to, F deed)
    {
        Add(from, to, interval, std::move(deed));
    }
    template <class F>
    void During(float from, float to, F deed) // in every step
    {
        Add(from, to, 0, std::move(deed));
    }
    void Take(Held what) { m_Taken.push_back(Self().Hold(what)); }
    void TakeOut(); // of the fight: nobody can aim at it, hit it or meet it
    void ShowModel(bool isShown);

private:
    struct Deed {
        virtual ~Deed() = default;
        virtual void Do(EnemySkillPlan& skill, float elapsed) = 0;
    };
    template <class F>
    struct Doing : Deed {
        explicit Doing(F f) : What(std::move(f)) {}
        void Do(EnemySkillPlan& skill, float elapsed) override
        {
            if constexpr (std::is_invocable_v<F&>)
                What();
            else
                What(skill, elapsed);
        }
        F What;
    };
    struct Step {
        float Next, To, Interval;
        bool IsMoment;
        std::shared_ptr<Deed> What;
    };
    template <class F>
    void Add(float from, float to, float interval, F deed)
    {
        m_Steps.push_back({from, to, interval, from == to, engine::MakePooled<Doing<F>>(std::move(deed))});
    }

    void DoWhatIsDue();

    engine::PooledVector<Step> m_Steps;
    engine::Fresh<engine::PooledVector<HeldState>> m_Taken;
    float m_Seconds = 0;
    bool m_IsUnseen = false;
};

template <class First>
class EnemySkill : public EnemySkillPlan {
public:
    engine::TaskRef<First> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    const EnemySkillBaseAction* Skill() const override { return skillData.Get(); }
};

// ---- What many skills do

struct Strike {               // the area of the skill's row
    std::optional<Vec3> From; // none: where it stands by then
    float Ahead = 0;          // metres
    Vec2 More;                // added to its radius and angle, or length and width
    void operator()(EnemySkillPlan& skill, float elapsed) const;
};

struct TurnTo {     // its target
    float Most = 3; // degrees a step
    void operator()(EnemySkillPlan& skill, float elapsed) const;
};

struct Lunge {                   // ahead, along walls and never through them
    float Speed = 5, Gain = 0;   // metres a second, and what each second adds
    float Turn = 0, Stop = 1.5f; // degrees a step towards its target; so near to it it goes no farther
    float Most = 1000;           // metres in all
    bool TurnsNear = true;       // also when it goes no farther
    float* Kept = nullptr;       // what speed it has gained is kept here for its next charge
    float Beyond = 0;            // metres that Way and Announce add behind the place where it would stop
    float Way(const EnemySkillBaseAction& skill, float seconds) const; // metres, if its target stays where it is
    // Red ground below the blows on it, the first and the last of which come so long after it began.
    void Announce(const EnemySkillBaseAction& skill, float seconds, float first, float last, float ahead = 0) const;
    void operator()(EnemySkillPlan& skill, float elapsed);
};

// The first half of a charge: the enemy runs along a lane and strikes all around itself. The lane leads through the
// place where its target stood when the ground turned red and ends behind it, so that stepping straight back is no
// escape. Turning on the way would lead the enemy off its lane.
struct Charge : EnemySkillBaseAction {
    float MoveSpeed = 5, RotaSpeed = 3, StopDistance = 1.5f, Acceleration = 0, AtkInterval = 0.4f;
    void Announce(float seconds) override;
    Lunge Run();

protected:
    virtual float RunTime() const { return SkillTime(); }
    bool StrikesAtOnce = false; // else his first blow comes after an interval

private:
    Lunge Lane() const;
    std::optional<float> m_Way; // metres, as announced; null: no task has announced this run
};

// Again and again in what is planned During some time.
template <class F>
struct Beat {
    float Interval;
    F Do;
    float Since = 0;
    void operator()(EnemySkillPlan& skill, float elapsed)
    {
        Since += elapsed;
        if (Since < Interval - engine::Clock::Nearly) return;
        Since = 0;
        if constexpr (std::is_invocable_v<F&>)
            Do();
        else
            Do(skill, elapsed);
    }
};
template <class F>
Beat(float, F) -> Beat<F>;

struct Show {           // an effect ahead of where it stands by then
    int Effect = 30001; // the ground gives in
    float Ahead = 0;    // metres
    float Seconds = 6;
    void operator()(EnemySkillPlan& skill, float elapsed) const;
};

struct Warn { // red ground: leave
    Vec3 Place;
    float Seconds = 1, Radius = 1, Angle = 360;
    Vec3 Ahead = engine::Forward; // the middle of its angle
    void operator()(EnemySkillPlan& skill, float elapsed) const;
};

// In an instant, and never into a house.
void Blink(Enemy& enemy, Vec3 place);

// One of them, by luck, is ready now and comes next.
void ChooseNext(Enemy& enemy, const std::vector<int>& nextSkillList);

}

#include "engine/motion/particles.h"
#include "game/battle/combat/buffs.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/enemies/skill_field.h"

using namespace enemy_arena;

namespace {

// Places dummy heroes just inside and just outside the edge of each red area, to find out where a skill really does
// damage.
struct RedGroundTest : BaseTest, SkillField {
    struct Ground {
        Vec3 Position, Middle;
        float Radius = 0, VanishedAt = -1; // VanishedAt: seconds since the beginning of the cast; -1: still visible
        bool IsMoving = false;             // the red area follows a hero
    };
    struct Witness {
        DummyHero* Hero = nullptr;
        int Red = 0;
        bool IsWithin = false, IsOnOtherArea = false; // the hero is on the red area `Red`; on another one
        Vec3 Position;
    };
    struct Outcome {
        std::string Spared, Struck; // positions that were red without damage; positions with damage that were not red
    };
    std::vector<DummyHero*> Idle;
    std::vector<Witness> Watching;
    std::map<int, Ground> All;

    RedGroundTest()
    {
        Hero({});
        for (int i = 0; i < 40; ++i) {
            Idle.push_back(&Hero({30, 0, 30}));
            // Removes this hero from the enemies' targets: he only checks whether the ground below him does damage.
            Heroes.pop_back();
        }
    }
    static float Edge(const ShowSkillRange& red, Vec3 from, Vec3 direction)
    {
        float far = 0;
        while (far < 30 && red.Covers(from + direction * (far + 0.05f))) far += 0.05f;
        return far;
    }
    void Surround(const ShowSkillRange& red, float turned)
    {
        const Vec3 from = red.Object().Position().Horizontal(), ahead = red.Object().Forward();
        const Vec3 middle = from + ahead * ((Edge(red, from, ahead) - Edge(red, from + ahead * 0.01f, -ahead)) / 2);
        Ground& ground = All[red.Id()];
        ground.Position = from;
        ground.Middle = middle;
        for (const float angle : {0.f, 90.f, 180.f, 270.f}) {
            const Vec3 direction = engine::AngleAxis(turned + angle, engine::Up) * ahead;
            const float edge = Edge(red, middle, direction);
            ground.Radius = std::max(ground.Radius, edge);
            for (const float aside : {-0.4f, 0.6f}) { // metres beyond the edge; at 0.6 heroes do not touch the area
                if (Idle.empty()) return;
                DummyHero& who = *Idle.back();
                Idle.pop_back();
                who.Hits.clear();
                who.Buffs().Clear();
                who.AddHP(who.MaxHp() - who.CurHp());
                Watching.push_back({&who, red.Id(), aside < 0, false, middle + direction * (edge + aside)});
            }
        }
    }
    static bool IsHurt(const DummyHero& who)
    {
        return !who.Hits.empty() || who.IsHaveBuff(BuffType::POISON) || who.IsHaveBuff(BuffType::BURN) ||
               who.IsHaveBuff(BuffType::FROZEN_SLOW);
    }
    bool IsOnOther(const Witness& each, std::span<const ShowSkillRange* const> red, float now) const
    {
        return std::any_of(All.begin(), All.end(), [&](const auto& other) {
            const auto& [id, ground] = other;
            if (id == each.Red) return false;
            if (ground.VanishedAt >= 0) // the area has vanished, but some skills hit a moment later
                return now < ground.VanishedAt + 1 && Distance(each.Position, ground.Middle) < ground.Radius + 0.6f;
            return std::any_of(red.begin(), red.end(), [&, id = id](const auto* item) {
                return item->Id() == id && item->Covers(each.Position);
            });
        });
    }
    Outcome Cast(int id, int skill, float far)
    {
        Heroes[0]->Object().SetPosition({});
        Enemy& caster = Caster(id, skill, 0, far);
        EXPECT_TRUE(WaitUntilCast(caster, skill));
        caster.Skills().GetSkillDataByID(skill)->Number = -1000; // so that the enemy casts only once
        return Watch(caster, far * 60);
    }
    Outcome Watch(Enemy& who, float turned)
    {
        const engine::Ref<Enemy> caster(&who);
        All.clear();
        Watching.clear();
        Outcome outcome;
        for (int i = 0; i < 14 * 60; ++i) {
            Step();
            if (caster) PreventAttacks(*caster);
            const float now = float(i) / 60;
            const auto red = RedGround();
            for (const auto* one : red) {
                if (!All.contains(one->Id())) Surround(*one, turned);
                All[one->Id()].IsMoving |=
                    Distance(one->Object().Position().Horizontal(), All[one->Id()].Position) > 0.1f;
            }
            for (auto& [number, ground] : All) {
                const auto isIt = [n = number](const auto* item) { return item->Id() == n; };
                if (ground.VanishedAt < 0 && std::none_of(red.begin(), red.end(), isIt)) ground.VanishedAt = now;
            }
            std::erase_if(Watching, [&](Witness& each) { return IsFinished(each, red, now, outcome); });
            if (now > 4 && red.empty() && Watching.empty()) break; // the skill has ended
        }
        for (const char* group : {"Enemy", "Skill"}) { // removes what the skill has left, such as ghosts and winds
            for (engine::Entity* remaining : The<engine::Entities>().InGroup(group))
                The<engine::Entities>().Hide(remaining->Id());
        }
        Wait(1);
        return outcome;
    }
    bool IsFinished(Witness& each, std::span<const ShowSkillRange* const> red, float now, Outcome& outcome)
    {
        each.Hero->Object().SetPosition(each.Position); // move the hero back, because some skills drag heroes along
        each.IsOnOtherArea |= IsOnOther(each, red, now);
        const Ground& ground = All[each.Red];
        if (ground.VanishedAt < 0 || now < ground.VanishedAt + (each.IsWithin ? 2 : 0.4f)) return false;
        const std::string place = engine::Format(" ({0}, {1})", each.Position.X, each.Position.Z);
        if (each.IsWithin && !ground.IsMoving && !IsHurt(*each.Hero)) outcome.Spared += place;
        if (!each.IsWithin && !each.IsOnOtherArea && IsHurt(*each.Hero)) outcome.Struck += place;
        each.Hero->Object().SetPosition({30, 0, 30});
        Idle.push_back(each.Hero);
        return true;
    }
};

// All red ground hurts, and no other ground does.
TEST_F(RedGroundTest, OnlyRedGroundHurts)
{
    for (const EnemyType type : {EnemyType::ELITE, EnemyType::BOSS}) {
        for (const auto& [id, skill] : AllSkills(type)) {
            for (const float far : {0.1f, 0.5f, 0.9f}) {
                const Outcome outcome = Cast(id, skill, far);
                EXPECT_EQ(outcome.Spared, "") << id << " casts " << skill << " from " << far;
                EXPECT_EQ(outcome.Struck, "") << id << " casts " << skill << " from " << far;
            }
        }
    }
}

// The Boomer bursts when he dies, and shows red ground before.
TEST_F(RedGroundTest, BurstHurtsOnlyOnRedGround)
{
    for (const float turned : {0.f, 30.f}) {
        Enemy& boomer = Caster(3105, 30042);
        boomer.ConsumeHP(boomer.MaxHp());
        const Outcome outcome = Watch(boomer, turned);
        EXPECT_EQ(All.size(), 1u);
        EXPECT_EQ(outcome.Spared + outcome.Struck, "") << turned;
    }
}

// A hero who stands still sees as many red areas and takes as many hits as the skill's text says.
TEST_F(RedGroundTest, SkillsHitAsOftenAsDescribed)
{
    struct {
        int Id, Skill, Grounds, Hits; // Grounds: number of red areas; Hits 0: random number
    } const promises[] = {{3110, 30023, 6, 0}, {4104, 9004, 6, 0}, {4106, 6002, 2, 3}, {3103, 31031, 1, 2},
                          {4107, 5001, 1, 2},  {4101, 3002, 1, 3}, {4103, 8001, 3, 3}};
    for (const auto& [id, skill, grounds, hits] : promises) {
        for (const float far : {0.1f, 0.9f}) {
            Heroes[0]->AddHP(Heroes[0]->MaxHp());
            static_cast<DummyHero*>(Heroes[0])->Hits.clear();
            Cast(id, skill, far);
            EXPECT_EQ(int(All.size()), grounds) << skill << " from " << far;
            if (hits > 0) {
                EXPECT_EQ(int(static_cast<DummyHero*>(Heroes[0])->Hits.size()), hits) << skill << " from " << far;
            }
        }
    }
}

// Venom and fire fly as far as their target.
TEST_F(RedGroundTest, JetsReachTheirTarget)
{
    for (const auto& [id, skill, jet] : {std::tuple(3105, 30041, "Effect_300130"), {3107, 30071, "Effect_300203"}}) {
        Enemy& caster = Caster(id, skill, 0, 0.9f);
        const float far = Length(caster.Object().Position());
        EXPECT_TRUE(WaitUntilCast(caster, skill));
        float nearest = far;
        for (int i = 0; i < 3 * 60; ++i) {
            Step();
            for (engine::Entity* effect : The<engine::Entities>().InGroup("Effect")) {
                if (effect->Object().Name() != jet) continue;
                effect->Object().ForEachInChildren<engine::ParticleSystem>([&](engine::ParticleSystem& system) {
                    for (const engine::Particle& drop : system.Live())
                        nearest = std::min(nearest, Length(drop.Position));
                });
            }
        }
        EXPECT_GT(far, 5) << skill;
        EXPECT_LT(nearest, 0.6f) << skill;
        caster.HideSelf(true);
        Wait(8);
    }
}

}

#include "game/battle/combat/skill_range.h"
#include "game/battle/combat/skill_slots.h"
#include "game/battle/enemies/skill_enemy.h"
#include "game/data/tables.h"
#include "tests/engine/base/beat.h"
#include "tests/game/battle/enemies/enemy_field.h"

using namespace enemy_arena;
using engine::Vec3;

namespace {

struct BossesTest : BaseTest, EnemyField {
    static std::vector<std::pair<int, int>> AllSkills() // of each boss, those that he casts
    {
        std::vector<std::pair<int, int>> all;
        for (const DRMonsterBase* kind : engine::Rows<DRMonsterBase>().All()) {
            if (kind->MonsterType != EnemyType::BOSS || kind->Id > 4104)
                continue; // those after him are not whole yet
            for (const int skill : kind->Skill) all.emplace_back(kind->Id, skill);
        }
        return all;
    }

    // He has shown himself, knows this skill alone, and stands where he can cast it at the middle of the field.
    Enemy& Caster(int id, int skill, float turned = 0)
    {
        const DRMonsterSkill& row = GetDRMonsterSkill(skill);
        const float distance = std::clamp((row.ReleaseDis.at(0) + row.ReleaseDis.at(1)) / 2, 2.5f, 8.f);
        Enemy& boss = Show(id, engine::AngleAxis(turned, engine::Up) * Vec3{0, 0, distance});
        dynamic_cast<SkillEnemy&>(boss).IsShow = true;
        boss.ShowRenderer(true);
        Lasts(boss);
        if (row.HpTriggerValue < 1) boss.ConsumeHP(int(float(boss.MaxHp()) * (1.05f - row.HpTriggerValue)));
        for (const auto& [other, its] : boss.GetEnemyData().SkillDatas()) {
            if (other != skill) boss.Skills().RemoveSkill(other);
        }
        SkillData& ready = *boss.Skills().GetSkillDataByID(skill);
        ready.Number = ready.TriggerNumber();
        return boss;
    }
    static bool Begins(const Enemy& boss, int skill)
    {
        for (int i = 0; i < 6 * 60 && boss.CurrentSkillId() != skill; ++i) Step();
        return boss.CurrentSkillId() == skill;
    }
    static bool IsRed(Vec3 place)
    {
        for (engine::Entity* entity : The<engine::Entities>().InGroup("Skill")) {
            const auto* red = dynamic_cast<ShowSkillRange*>(entity);
            if (red && red->Covers(place)) return true;
        }
        return false;
    }
    // A step on the shortest way to where the ground isn't red, as fast as heroes walk.
    static Vec3 Leave(Vec3 place)
    {
        for (float distance = 0.3f; distance < 9; distance += 0.3f) {
            for (float angle = 0; angle < 360; angle += 15) {
                const Vec3 way = engine::AngleAxis(angle, engine::Up) * engine::Forward;
                if (!IsRed(place + way * distance)) return place + way * (4.8f / 60);
            }
        }
        return place;
    }

    struct Suffered {
        int Damage = 0;
        float Warned = -1, Hit = -1; // seconds from the beginning of the cast
    };
    // One cast at a hero who stands there, or leaves red ground.
    Suffered Cast(int id, int skill, bool isLeaving)
    {
        Straw& hero = *static_cast<Straw*>(Heroes[0]);
        hero.Object().SetPosition({});
        Enemy& boss = Caster(id, skill);
        Suffered told;
        EXPECT_TRUE(Begins(boss, skill));
        hero.Hits.clear();
        boss.Skills().RemoveSkill(skill); // once
        float red = 0; // seconds that he has been standing on it: he needs a quarter of one to notice
        for (int i = 0; i < 14 * 60; ++i) {
            Step();
            const float now = float(i) / 60;
            const bool isRed = IsRed(hero.Object().Position());
            red = isRed ? red + 1 / 60.f : 0;
            if (told.Warned < 0 && isRed) told.Warned = now;
            if (told.Hit < 0 && !hero.Hits.empty()) told.Hit = now;
            if (isLeaving && red > 0.25f) hero.Object().SetPosition(Leave(hero.Object().Position()));
            const std::string& clip = boss.Body().Current(); // no ordinary blows
            if (clip == "Atk" || clip == "Run") boss.EnableBTree(false);
        }
        for (const int hit : hero.Hits) told.Damage += hit;
        boss.HideSelf(true);
        Wait(1);
        return told;
    }
};

TEST_F(BossesTest, RedGroundComesFirstAndWhoLeavesItIsSpared)
{
    Hero({});
    for (const auto& [id, skill] : AllSkills()) {
        if (id == 4101) continue; // his chops reach too far: one goes before he lifts his arm
        SCOPED_TRACE(skill);
        Suffered stood, left;
        for (int i = 0; i < 4; ++i) { // some scatter
            const Suffered once = Cast(id, skill, false);
            const bool isWarned = once.Warned >= 0 && once.Hit >= once.Warned + 0.8f;
            EXPECT_TRUE(once.Hit < 0 || isWarned) << once.Hit << " s, warned " << once.Warned;
            stood.Damage += once.Damage, left.Damage += Cast(id, skill, true).Damage;
        }
        EXPECT_GT(stood.Damage, 0);
        EXPECT_LE(left.Damage, stood.Damage / 3);
        Log(engine::Level::Info, "skill {0}: {1}, leaving {2}", skill, stood.Damage / 4, left.Damage / 4);
    }
}

// At every tenth of a second. Once all that flew has landed nothing is left, and each death is told once.
TEST_F(BossesTest, DeathCutsEachSkillShort)
{
    Hero({});
    for (const auto& [id, skill] : AllSkills()) {
        SCOPED_TRACE(skill);
        Deaths.clear();
        const int cuts = 60;
        std::vector<engine::Ref<Enemy>> bosses;
        std::vector<int> begun(cuts, -1);
        for (int i = 0; i < cuts; ++i) bosses.push_back(&Caster(id, skill, float(i) * 360 / float(cuts)));
        int killed = 0;
        for (int step = 0; step < 20 * 60 && killed < cuts; ++step) {
            Step();
            for (size_t i = 0; i < bosses.size(); ++i) {
                if (!bosses[i] || bosses[i]->IsDead()) continue;
                if (begun[i] < 0 && bosses[i]->CurrentSkillId() == skill) begun[i] = step;
                if (begun[i] < 0 || step < begun[i] + int(i) * 6) continue;
                bosses[i]->ApplyDamage(Blow(9999999, DamageType::REAL, Heroes[0]));
                killed += bosses[i]->IsDead(); // some are out of reach for a while
            }
        }
        EXPECT_EQ(killed, cuts);
        Wait(16);
        EXPECT_EQ(int(Deaths.size()), cuts);
        for (const char* group : {"Enemy", "Skill", "Effect"}) {
            for (engine::Entity* left : The<engine::Entities>().InGroup(group))
                ADD_FAILURE() << group << ": " << left->Object().Name();
        }
        for (engine::Entity* left : The<engine::Entities>().InGroup("Enemy"))
            dynamic_cast<Enemy&>(*left).HideSelf(true);
    }
}

}

#pragma once
#include "game/battle/combat/skill_manager.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/boss_ele_saw_man.h"
#include "game/core/enums/battles.h"
#include "game/data/tables.h"
#include "tests/game/battle/enemies/enemy_field.h"

// A field in which an elite or a boss casts a single skill, aimed at the middle of the field.
namespace enemy_arena {

using engine::Vec3;

struct SkillField : EnemyField {
    SkillField()
    {
        Events.On<BattleBossShowRequestEventArgs>([](const auto& e) { // sends the replies that cutscenes would send
            if (e.ExhibitType != BossExhibitEnum::CHANGESTATE) return;
            engine::Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::CONTINUATIONANI});
            engine::Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::CHANGESTATE});
        });
    }
    // Returns pairs of enemy and skill, without skills that are never cast.
    static std::vector<std::pair<int, int>> AllSkills(EnemyType type)
    {
        std::vector<std::pair<int, int>> all;
        for (const DRMonsterBase* kind : engine::Rows<DRMonsterBase>().All()) {
            if (kind->MonsterType != type) continue;
            for (const int skill : kind->Skill) {
                if (GetDRMonsterSkill(skill).SkillPriority < 100) all.emplace_back(kind->Id, skill);
            }
        }
        return all;
    }

    // Shows an enemy that knows only this skill and can cast it at the middle of the field from its position. `far`
    // chooses the distance: 0 is the nearest from which this is possible, 1 the farthest.
    Enemy& Caster(int id, int skill, float turned = 0, float far = 0.5f)
    {
        const DRMonsterSkill& row = GetDRMonsterSkill(skill);
        const float min = row.ReleaseDis.at(0), max = row.ReleaseDis.at(1);
        const float distance = std::clamp(min + (max - min) * far, 2.5f, 11.f);
        Enemy& caster = Show(id, engine::AngleAxis(turned, engine::Up) * Vec3{0, 0, distance});
        dynamic_cast<SkillEnemy&>(caster).IsShow = true;
        if (auto* sawMan = dynamic_cast<Boss_EleSawMan*>(&caster)) sawMan->IsChangeState = true; // so that he can die
        caster.ShowRenderer(true);
        SetHealth(caster);
        if (row.HpTriggerValue < 1) caster.ConsumeHP(int(float(caster.MaxHp()) * (1.05f - row.HpTriggerValue)));
        for (const auto& [other, its] : caster.GetEnemyData().SkillDatas()) {
            if (other != skill) caster.Skills().RemoveSkill(other);
        }
        SkillData& ready = *caster.Skills().GetSkillDataByID(skill);
        ready.Number = ready.TriggerNumber();
        return caster;
    }
    static bool WaitUntilCast(const Enemy& caster, int skill)
    {
        for (int i = 0; i < 6 * 60 && caster.CurrentSkillId() != skill; ++i) Step();
        return caster.CurrentSkillId() == skill;
    }
    static void PreventAttacks(Enemy& caster) // stops the enemy if it runs or attacks again after its skill
    {
        const std::string& clip = caster.Body().CurrentClip();
        if (clip == "Atk" || clip == "Run") caster.EnableBTree(false);
    }
    static std::vector<const ShowSkillRange*> RedGround()
    {
        std::vector<const ShowSkillRange*> all;
        for (engine::Entity* entity : The<engine::Entities>().InGroup("Skill")) {
            if (const auto* red = dynamic_cast<ShowSkillRange*>(entity)) all.push_back(red);
        }
        return all;
    }
    static bool IsRed(Vec3 position)
    {
        const auto all = RedGround();
        return std::any_of(all.begin(), all.end(), [position](const auto* red) { return red->Covers(position); });
    }
};

}

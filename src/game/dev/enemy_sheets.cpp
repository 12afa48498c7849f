/*
 * Takes pictures of enemies for viewing their animations and skills. DrawEnemies starts the game
 * once, and the photographer's constructor brings it into a battle that cannot end. Draw then sets
 * up one kind of enemy in several poses and saves a picture; for an elite or boss it also calls
 * DrawSkill for each skill. Both use Show to create enemies that do not act, and hide the enemies
 * of the previous picture first. All of this shares the one running battle, so the order of steps
 * matters.
 */
#include "game/dev/enemy_sheets.h"

#include "engine/app/entity.h"
#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/base/clock.h"
#include "engine/world/navigation.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/anim_gpu_component.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/core/form_ids.h"
#include "game/core/test_component.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"
#include "game/dev/player.h"
#include "game/dev/sheet.h"
#include "game/run/procedures.h"

#include <algorithm>
#include <cstdio>
#include <set>

namespace game {

namespace {

struct Pose {
    const char* Clip;
    float Progress; // moment of the picture within the animation, 0–1
};
// Ordinary enemies use only the first four entries, so the skill poses must stay behind them.
constexpr Pose Poses[] = {{"Idle", 0.2f},     {"Run", 0.35f},     {"Atk", 0.45f},     {"Die", 1},
                          {"Skill_1", 0.45f}, {"Skill_2", 0.45f}, {"Skill_3", 0.45f}, {"Skill_4", 0.45f}};

// Player supplies the running game and the functions that wait. This class adds the battle and
// keeps it going for all pictures.
class EnemyPhotographer : public Player {
public:
    explicit EnemyPhotographer(engine::RunOptions options) : Player(std::move(options))
    {
        WaitForLobby();
        // Set before the battle starts, so that no hero is lost while enemies are drawn.
        The<Test::TestComponent>().IsRoleInvincible = true;
        EnterStage(1031); // a stage at dusk
        WaitFor("the battle", [this] { return App->Procedures().IsIn<ProcedureBattle>(); });
        The<BattleManager>().BattleEnemyManager().StopAcceptingEnemies(); // enemies created later do not act
        // Keeps the battle from ending: it waits for this enemy, which only spawns after 1,000,000 seconds.
        constexpr int Shambler = 1101;
        Fire(BattleEnemyCreateRequestEventArgs{.EnemyData = engine::MakePooled<EnemyData>(Shambler), .Delay = 1e6f});
        Frames(60);
        // Remembers where the heroes stand before any skill can push them.
        for (RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles())
            m_Heroes.emplace_back(hero, hero->Object().Position());
    }

    void Draw(const DRMonsterBase& kind)
    {
        auto& entities = The<engine::Entities>();
        // Enemies from the last picture still exist in the group, so they are hidden to keep them
        // out of this one.
        for (engine::Entity* entity : entities.InGroup("Enemy")) dynamic_cast<Enemy&>(*entity).HideSelf(true);
        // Ordinary enemies need their clips loaded before they are shown. The loading takes
        // several frames, so the code waits for it.
        if (!IsEliteOrBoss(kind.MonsterType)) {
            const auto clips = The<AnimGPUComponent>().LoadAnimData(kind.AssetName);
            WaitFor("its animation clips", [&] { return clips.IsDone(); });
        }
        const Vec3 leader = The<BattleManager>().GetMainRolePoint();
        const bool isLarge = IsEliteOrBoss(kind.MonsterType);
        const float width = isLarge ? 2.6f : 1.7f;
        // Holds Ref and not plain pointers, because many frames pass below and an enemy may
        // disappear in that time.
        std::vector<std::pair<Ref<Enemy>, Pose>> all;
        for (size_t i = 0; i < std::size(Poses); ++i) {
            if (!isLarge && i > 3) break;
            // Four enemies to a row, centred on the leader, with rows 4 apart. For a large enemy,
            // i = 5 gives x = (1 - 1.5) * 2.6 = -1.3 and z = 8.
            const Vec3 position{(float(i % 4) - 1.5f) * width, 0, 4 + float(i / 4) * 4};
            if (Enemy* enemy = Show(kind, leader + position)) all.emplace_back(enemy, Poses[i]);
        }
        for (int i = 0; i < (isLarge ? 0 : 12); ++i) {
            // A group of twelve in three rows behind the poses, with the middle row moved by 0.5
            // so that it shows between the others. For i = 5, x = 1.4 - 2.1 + 0.5 = -0.2 and z =
            // 9.6. Each runner stops at another twelfth of the animation, so the picture shows the
            // whole run.
            const Vec3 position{float(i % 4) * 1.4f - 2.1f + float(i / 4 % 2) * 0.5f, 0, 8 + float(i / 4) * 1.6f};
            if (Enemy* enemy = Show(kind, leader + position)) all.emplace_back(enemy, Pose{"Run", float(i) / 12});
        }
        // Starts all clips together, after the last enemy has been created.
        for (const auto& [enemy, pose] : all) enemy->Body().Play(pose.Clip);
        for (int frame = 0; frame < 180; ++frame) {
            Frames(1);
            for (const auto& [enemy, pose] : all) {
                // Each animation is stopped on its own once it reaches its moment. The margin of
                // 0.02 lets "Die" stop at 0.98, so it need not reach exactly 1. The 180 frames are
                // the time that all clips have for this.
                if (enemy && enemy->Body().Progress() >= pose.Progress - 0.02f) enemy->Body().Pause();
            }
        }
        const std::string file = Format("build/pictures/enemy_{0}.png", kind.Id);
        if (App->SavePicture(file)) std::printf("%s  %s\n", file.c_str(), kind.AssetName.c_str());
        if (!isLarge) return;
        for (const int skill : kind.Skill) {
            // A zero in the list is an empty place, not a skill.
            if (skill != 0) DrawSkill(kind, skill);
        }
    }

private:
    // Makes the enemy cast the skill at the heroes, and takes pictures at regular intervals until the skill has
    // ended.
    void DrawSkill(const DRMonsterBase& kind, int skill)
    {
        auto& entities = The<engine::Entities>();
        for (engine::Entity* entity : entities.InGroup("Enemy")) dynamic_cast<Enemy&>(*entity).HideSelf(true);
        // Leaves time for effects of the previous skill to fade before the next one starts.
        Frames(120);
        for (const auto& [hero, position] : m_Heroes) { // move the heroes back: some skills push them
            if (hero) hero->Object().Need<engine::NavAgent>().Warp(position);
        }
        const DRMonsterSkill& row = GetDRMonsterSkill(skill);
        // Uses the middle of the skill's range, limited to 3–7 so that caster and heroes fit into
        // the picture. A range of 2 to 8 gives 5; a range of 0 to 4 gives 2, which is raised to 3.
        const float distance = std::clamp((row.ReleaseDis.at(0) + row.ReleaseDis.at(1)) / 2, 3.f, 7.f);
        Enemy* caster = Show(kind, The<BattleManager>().GetMainRolePoint() + Vec3{0, 0, distance});
        if (!caster || row.SkillPriority >= 100) return; // enemies never choose skills with this priority
        dynamic_cast<SkillEnemy&>(*caster).IsShow = true;
        // Show leaves the enemy inactive, which suits a still picture. A caster has to act, so it
        // is brought to life here.
        caster->EnemyToBeBorn();
        // Some skills need low health. For a trigger value of 0.5, 1.02 - 0.5 = 0.52 of the health
        // is removed, which leaves 48 percent, just below the trigger. A value of 1 or more needs
        // no loss.
        if (row.HpTriggerValue < 1) caster->ConsumeHP(int(float(caster->MaxHp()) * (1.02f - row.HpTriggerValue)));
        // With the other skills removed, the caster cannot choose one of them first.
        for (const int other : kind.Skill) {
            if (other != skill) caster->Skills().RemoveSkill(other);
        }
        SkillData& ready = *caster->Skills().GetSkillDataByID(skill);
        // Fills the skill's counter up to its trigger, so that the skill does not have to be
        // earned in the fight.
        ready.Number = ready.TriggerNumber();
        const Ref<Enemy> activeCaster = caster;
        // Waits up to 480 frames for the caster to choose the skill, and gives up early if the
        // caster disappears. The check after the loop tells the two outcomes apart from success.
        for (int i = 0; i < 8 * 60 && activeCaster && activeCaster->CurrentSkillId() != skill; ++i) Frames(1);
        if (!activeCaster || activeCaster->CurrentSkillId() != skill)
            return void(std::printf("  skill %d did not start\n", skill));
        Sheet sheet;
        // Twelve pictures, 18 frames apart, cover 216 frames. The number is fixed, whatever the
        // length of the skill.
        for (int i = 0; i < 12; ++i) {
            Frames(18);
            sheet.AddPicture(*App);
        }
        const std::string file = Format("build/pictures/enemy_{0}_{1}.png", kind.Id, skill);
        sheet.Save(file);
        std::printf("  %s\n", file.c_str());
    }
    Enemy* Show(const DRMonsterBase& kind, Vec3 position)
    {
        const auto data = std::make_shared<EnemyData>(kind.Id);
        data->Position = position;
        The<engine::Entities>().Show(data->ClassName, data);
        // The entity is not available at once after the request, so two frames pass before it is
        // looked up by its id. Callers must handle null if it did not appear.
        Frames(2);
        auto* enemy = The<engine::Entities>().Find<Enemy>(data->Id);
        if (!enemy) return nullptr;
        enemy->ShowRenderer(true);
        enemy->EnableCollider(false);
        enemy->GetEnemyData().IsActive = false; // inactive, so that heroes do not shoot at it
        enemy->Object().SetRotation(engine::AngleAxis(180, engine::Up));
        return enemy;
    }
    std::vector<std::pair<Ref<TargetableObject>, Vec3>> m_Heroes; // heroes and the positions to which they return
};

}

int DrawEnemies(engine::RunOptions options, std::span<const std::string> monsters)
{
    // One photographer serves all enemies, so the game starts and enters the stage only once.
    EnemyPhotographer photographer(std::move(options));
    // Enemies with the same look and the same skills are drawn once.
    std::set<std::pair<std::string, std::vector<int>>> drawn;
    for (const DRMonsterBase* kind : engine::Rows<DRMonsterBase>().All()) {
        if (kind->MonsterType == EnemyType::OTHER) continue; // such enemies only appear together with another enemy
        // An empty list of IDs means all enemies.
        const bool isAsked = monsters.empty() || Contains(monsters, std::to_string(kind->Id));
        // The order matters: an enemy that was not asked for must not enter `drawn`, or it would
        // keep a requested enemy with the same look and skills from being drawn. The second part
        // of the result is true only for a new entry.
        if (isAsked && drawn.emplace(kind->AssetName, kind->Skill).second) photographer.Draw(*kind);
    }
    // Fails only if nothing at all was drawn; an unknown ID next to a known one passes without a
    // message.
    if (drawn.empty()) engine::Fail("there is no enemy with this ID");
    return 0;
}

}

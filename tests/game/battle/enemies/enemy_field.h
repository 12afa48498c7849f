/*
 * Builds a flat battle world for tests and benchmarks and moves its time by hand. The constructor
 * loads rows, classes, clips and a navigation mesh, answers the game's hero queries from Heroes
 * and collects enemy deaths in Deaths. Hero and Show add a fighter and run a step, so that it
 * exists when they return; Step, Wait and Clips then drive the simulation. The services behind The
 * are shared and outlive the field, whose destructor only ends its handlers and hides the
 * entities.
 */
#pragma once
#include "engine/app/app.h"
#include "engine/app/tables.h"
#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/trees/tasks.h"
#include "engine/world/nav_mesh.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/anim_gpu_component.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/queries.h"
#include "game/battle/register.h"
#include "game/core/asset_names.h"
#include "game/core/constants.h"
#include "game/data/config/game_config.h"
#include "game/data/read_tables.h"
#include "game/data/register.h"
#include "game/data/rows/fighters.h"
#include "game/run/components.h"
#include "game/run/tasks.h"
#include "game/save/views/attribute_view.h"

// A field with simple heroes and the game's own enemies, whose rows, objects, clips and trees are the packed ones.
namespace enemy_arena {

using namespace game;
using engine::The;

// A hero that does nothing but take hits. It records the damage as the attacker sent it and
// subtracts it without any defence, so tests can compare exact numbers.
struct DummyHero : TargetableObject {
    static constexpr const engine::EntityKind& Kind = Kinds::Role;
    std::vector<int> Hits; // damage of each hit
    bool IsHero() const override { return true; }
    void ApplyDamage(const Hit& hit) override
    {
        Hits.push_back(hit->Damage);
        ConsumeHP(hit->Damage);
    }
};
// The hero is active at once, and its million health points let it outlast long fights.
struct DummyHeroData : TargetableObjectData {
    DummyHeroData() : TargetableObjectData(Numbers()) { IsActive = true; }
    static VOAttributeInfo Numbers()
    {
        using enum AttributeTypeEnum;
        return {{ATTACK, 100},  {ATTACK_SPEED, 1}, {HP, 1e6f},       {DEFENSE, 0},    {SHIELD, 0},
                {CRIT_RATE, 0}, {CRIT_BOOST, 100}, {CRIT_RESIST, 0}, {MOVE_SPEED, 3}, {MAX_HP, 1e6f}};
    }
};

struct EnemyField {
    // Plain pointers to shown heroes. Whoever hides the heroes during a test has to clear this
    // list as well.
    std::vector<TargetableObject*> Heroes;
    std::vector<BattleEnemyDeadResponseEventArgs> Deaths;
    engine::Scope Events;

    EnemyField()
    {
        using namespace engine;
        The<World>();
        The<Physics>();
        The<Entities>();
        The<Tweens>();
        The<Animators>();
        The<Trees>();
        The<Assets>().Mount("build/assets");
        // The row classes must be known before ReadTables fills them, and the monster rows must be
        // there for the loop below.
        RegisterRows(The<Tables>().Classes);
        ReadTables({"MonsterBase", "MonsterSkill", "StageDifficulty", "Buff", "Residue", "GameEffect", "GameSound"});
        RegisterComponents(The<Registry<Component>>());
        RegisterTasks(The<Tasks>());
        RegisterEnemies(The<EntityClasses>());
        The<GameConfigComponent>().InitAssetData();
        for (const DRMonsterBase* kind : engine::Rows<DRMonsterBase>().All()) {
            if (kind->MonsterType == EnemyType::NORMAL || kind->MonsterType == EnemyType::SPECIAL)
                The<AnimGPUComponent>().LoadAnimData(kind->AssetName);
        }
        // The field reaches from -40 to 40 in X and Z and consists of two triangles. Fighters have
        // to be placed within it to find paths.
        const float half = 40;
        NavMeshSource source;
        source.Ground = {{-half, 0, -half}, {half, 0, -half}, {half, 0, half},
                         {-half, 0, -half}, {half, 0, half},  {-half, 0, half}};
        The<Navigation>().SetMesh(NavMesh::Read("field", BakeNavMesh(source)));
        // Both handlers look at Heroes anew at each call, so a hero that is added or removed
        // counts at once.
        AllAliveRoles.SetHandler(Events, [this] { return std::span<TargetableObject* const>(Heroes); });
        AliveHeroCount.SetHandler(Events, [this] { return int(Heroes.size()); });
        Events.On<BattleEnemyDeadResponseEventArgs>([this](const auto& death) { Deaths.push_back(death); });
        Step(3);
    }
    ~EnemyField()
    {
        // The handlers use this object, so they end first. Deaths or queries during HideAll then
        // no longer reach it.
        Events.End();
        The<engine::Entities>().HideAll();
    }

    // Each pass is a whole frame that lasts exactly one simulation step: assets and routines
    // first, then the step, then the end of the frame. This keeps a run independent of the real
    // time.
    static void Step(int steps = 1)
    {
        using namespace engine;
        for (int i = 0; i < steps; ++i) {
            The<Clock>().BeginFrame(Clock::StepSeconds);
            The<Assets>().Frame();
            The<Routines>().Frame();
            while (The<Clock>().NextStep()) App::Step();
            The<Clock>().EndSteps();
            The<World>().EndFrame();
        }
    }
    // A second has 60 steps. Adding 0.5 rounds to the nearest step: 0.01 s gives int(0.6 + 0.5) =
    // 1 step, not 0.
    static void Wait(float seconds) { Step(int(seconds * 60 + 0.5f)); }

    DummyHero& Hero(engine::Vec3 position)
    {
        const auto data = std::make_shared<DummyHeroData>();
        data->Position = position;
        The<engine::Entities>().Show<DummyHero>(data);
        // Showing an entity is only a request. The step carries it out, and Find needs the result.
        Step();
        DummyHero& hero = *The<engine::Entities>().Find<DummyHero>(data->Id);
        hero.Object().SetLayer(Constant::Layer::Player);
        hero.Object().GetOrAdd<engine::SphereCollider>().SetTrigger(true);
        Heroes.push_back(&hero);
        return hero;
    }

    Enemy& Show(int monster, engine::Vec3 position, EnemyBronType bornType = EnemyBronType::STANDOUT)
    {
        const auto data = std::make_shared<EnemyData>(monster);
        data->Position = position;
        data->BronType = bornType;
        return Show(data);
    }
    // Takes prepared data, so that a test can set patrol or rally points before the enemy appears.
    // It also starts the enemy's entrance, after which the enemy still needs time to become
    // active.
    Enemy& Show(const std::shared_ptr<EnemyData>& data)
    {
        The<engine::Entities>().Show(data->ClassName, data);
        Step();
        Enemy* enemy = The<engine::Entities>().Find<Enemy>(data->Id);
        if (!enemy) throw std::runtime_error("the enemy did not appear");
        enemy->EnemyToBeBorn();
        return *enemy;
    }

    static void SetHealth(TargetableObject& fighter, float hp = 1e6f) // enough health to survive the test
    {
        // The maximum is raised first, so that the health does not exceed it in between.
        for (const auto type : {AttributeTypeEnum::MAX_HP, AttributeTypeEnum::HP})
            fighter.GetAttributes().BaseAttr.Set(type, hp);
    }

    // Returns the clips that the enemy plays in the next `seconds`, in order and without their variants: "Run Atk".
    static std::string Clips(const Enemy& enemy, float seconds)
    {
        std::string clips, last;
        for (int i = 0; i < int(seconds * 60); ++i) {
            Step();
            std::string clip = enemy.Body().CurrentClip();
            // Cuts off the prefix of 6 characters and the variant. In "ZB001_Atk_2" the last
            // underscore is at 9, so 9 - 6 = 3 characters remain: "Atk". Names without the prefix,
            // such as "Skill_1", stay whole.
            if (clip.starts_with("ZB001_")) clip = clip.substr(6, clip.rfind('_') - 6);
            // Only changes are added, so a looping clip, or two variants of it in a row, appears
            // once.
            if (clip != last) clips += (clips.empty() ? "" : " ") + clip;
            last = clip;
        }
        return clips;
    }

    static Hit NewHit(int damage, DamageType type = DamageType::NORMAL, TargetableObject* attacker = nullptr)
    {
        const auto hit = engine::MakePooled<DamageInfo>(attacker);
        hit->Damage = damage;
        hit->DamageType = type;
        return hit;
    }
};

}

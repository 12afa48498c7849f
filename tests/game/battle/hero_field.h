/*
 * Places real heroes and enemies in a battle that the caller advances step by step. The
 * constructor loads tables and texts, registers the hero classes and starts the battle, all of
 * which must precede the first hero. Fighters are returned as references to entities that the
 * entity service holds, so do not use them after Clear or Restart.
 */
#pragma once
#include "engine/app/texts.h"
#include "engine/input/input.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/bullet.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/register.h"
#include "game/core/test_component.h"
#include "game/save/views/role_view.h"
#include "tests/game/battle/enemies/enemy_field.h"

namespace hero_field {

using namespace game;
using engine::The;

// Real heroes on an empty field, in a battle without rules.
struct HeroField : enemy_arena::EnemyField {
    HeroField()
    {
        ReadTables({"NewRoleBase", "NewRoleLevel", "NewRoleStar", "NewRoleSkill", "NewWeaponBase", "NewWeaponLevel",
                    "NewWeaponStar", "NewWeaponFeature", "RoleComposeLevel", "Item"});
        ReadTexts();
        RegisterHeroes(The<engine::EntityClasses>());
        The<BattleManager>().InitBattle(std::make_unique<BattleModeBase>());
        // With this camera position, heroes walk forwards when the stick is pushed up.
        The<BattleManager>().SetCameraPosType(CameraPosType::STRAIGHT_BACKWARD);
    }
    // Runs before the base class is destroyed, so the entities and the battle go while EnemyField
    // still exists.
    ~HeroField() { Clear(); }

    void Clear()
    {
        The<engine::Entities>().HideAll();
        The<BattleManager>().ClearBattle();
    }
    // Starts a new battle but keeps the loaded tables and registered classes. The steps in between
    // let the hidden entities go first.
    void Restart()
    {
        Clear();
        Step(2);
        The<BattleManager>().InitBattle(std::make_unique<BattleModeBase>());
    }

    // Finds the class by name, so 1007 needs a registered "Role1007".
    RoleBase& Hero(int id, Vec3 position, int level = 1, const std::function<void(RoleData&)>& change = {})
    {
        return Hero(*The<engine::EntityClasses>().Find(Format("Role{0}", id)), id, position, level, change);
    }
    template <class Role> // Role: hero class defined by the test; `id`: hero whose model it uses
    Role& Hero(int id, Vec3 position)
    {
        // Throws std::bad_cast if the entity shown is not a Role.
        return dynamic_cast<Role&>(Hero(engine::EntityClass::Of<Role>(), id, position, 1, {}));
    }
    RoleBase& Hero(const engine::EntityClass& role, int id, Vec3 position, int level,
                   const std::function<void(RoleData&)>& change)
    {
        const auto data = std::make_shared<RoleData>(std::make_shared<VONewRoleInfo>(id, level, 1, 1, 0, 1));
        data->AssetName = Format("Role/Role{0}", id);
        data->Position = position;
        data->IsActive = true;
        data->CreateType = RoleCreateType::Normal;
        // Runs after the defaults are set and before the hero is shown, so it can override any of
        // them.
        if (change) change(*data);
        The<engine::Entities>().Show(role, data);
        // The hero cannot be relied on right after Show, so it is looked up by id after two steps.
        Step(2);
        RoleBase* hero = The<engine::Entities>().Find<RoleBase>(data->Id);
        if (!hero) throw std::runtime_error("the hero did not appear");
        return *hero;
    }
    Enemy& Zombie(Vec3 position)
    {
        Enemy& enemy = Show(1101, position);
        // Activates all waiting enemies, not just this one.
        The<BattleManager>().BattleEnemyManager().ActivationEnemyAll();
        return enemy;
    }
    Enemy& Target(Vec3 position) // returns an active enemy with much health that cannot walk
    {
        // Activation may take some steps, so the agent is switched off only once the enemy is
        // active.
        Enemy& enemy = Zombie(position);
        SetHealth(enemy);
        while (!enemy.IsActive()) Step();
        enemy.EnableAgent(false);
        return enemy;
    }
    // Touch and movement go into separate frames, so the stick has a start point to measure from.
    // Direction {0, 1} drags from {360, 1000} to {360, 1200}.
    static void Steer(Vec2 direction) // moves the stick; zero releases it
    {
        using EventType = engine::InputEvent::Type;
        auto& input = The<engine::Input>();
        const Vec2 start{360, 1000};
        input.Feed({.Kind = direction == Vec2{} ? EventType::TouchUp : EventType::TouchDown, .Position = start});
        input.Frame({720, 1440});
        if (direction != Vec2{}) input.Feed({.Kind = EventType::TouchMove, .Position = start + direction * 200});
        input.Frame({720, 1440});
        The<BattleManager>().Update(0, 0);
    }
    static engine::PooledVector<BulletEntity*> Shots()
    {
        engine::PooledVector<BulletEntity*> shots;
        for (engine::Entity* entity : The<engine::Entities>().InGroup("Bullet")) {
            if (auto* shot = dynamic_cast<BulletEntity*>(entity)) shots.push_back(shot);
        }
        return shots;
    }
};

// Tests several heroes one after another, each with all his skills.
struct HeroesInTurn : HeroField {
    // The flags live in the shared TestComponent, and Clear does not reset them.
    HeroesInTurn()
    {
        auto& test = The<game::Test::TestComponent>();
        test.IsTestData = test.IsEnableRoleAllSkill = true;
    }
};

}

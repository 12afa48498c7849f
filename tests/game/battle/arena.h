/*
 * Builds a small scene without the real game's tables and lets a test drive it frame by frame. The
 * fixture's constructor registers the row classes, touches the world services and loads the short
 * tables, so a test can show fighters at once. Show() turns attributes into data, hands the data
 * to the entities and runs one frame before it returns the fighter. From then on time passes only
 * through Step(), while a fighter takes hits through ApplyDamage() and logs its hooks in Calls.
 */
#pragma once
#include "engine/app/app.h"
#include "engine/app/tables.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/actors/targetable_object.h"
#include "game/core/constants.h"
#include "game/core/entity_kinds.h"
#include "game/core/enums/fighting.h"
#include "game/data/register.h"
#include "game/save/views/attribute_view.h"
#include "tests/engine/base/base_test.h"

// An empty scene for tests: simple fighters, single steps, and short tables that the test writes itself.
namespace arena {

using namespace game;
using engine::The;

// `hp` fills both HP and MAX_HP, so a fighter starts unhurt; MakeAttributes(100, 50) gives 50 of
// 50.
inline VOAttributeInfo MakeAttributes(float attack = 100, float hp = 1000, float defense = 0)
{
    using enum AttributeTypeEnum;
    return {{ATTACK, attack}, {ATTACK_SPEED, 1}, {HP, hp},         {DEFENSE, defense}, {SHIELD, 0},
            {CRIT_RATE, 0},   {CRIT_BOOST, 100}, {CRIT_RESIST, 0}, {MOVE_SPEED, 3},    {MAX_HP, hp}};
}

// Columns of the table Buff: Id, remark, BuffName, BuffType, BuffStorey, BuffFigureType, BuffFigureList, BuffSec,
// BuffDot, BuffDamage, BuffCategory, BuffExclusiveList, BuffWeedOutList
inline const char* const Buffs = "\t1\t\tslow\t15\t0\t0\t30\t3\t0\t0\tDEBUFF\t0\t0\n"
                                 "\t2\t\tfreeze\t2\t0\t0\t0\t2\t0\t0\tDEBUFF\t0\t0\n"
                                 "\t3\t\tsoft\t10403\t0\t0\t30\t1\t0\t0\tDEBUFF\t0\t0\n"
                                 "\t4\t\tinvincible\t14\t0\t0\t0\t1\t0\t0\tBUFF\t0\t0\n"
                                 "\t5\t\tpoison\t6\t0\t0\t10\t3\t1\t0\tDEBUFF\t0\t0\n"
                                 "\t6\t\tslow2\t15\t0\t0\t90\t9\t0\t0\tDEBUFF\t3,0,2\t0\n"
                                 "\t7\t\tstun\t3\t0\t0\t0\t2\t0\t0\tDEBUFF\t0\t0\n"
                                 "\t8\t\tstop\t19\t0\t0\t0\t1\t0\t0\tDEBUFF\t0\t0\n"
                                 "\t9\t\thaste\t30\t0\t0\t13\t0.7\t0.2\t0\tBUFF\t0\t0\n"
                                 "\t10\t\tfriends\t10802\t0\t0\t7\t0.9\t0\t0\tBUFF\t0\t0\n"
                                 "\t11\t\tcalm\t10804\t0\t0\t20\t0.5\t0\t0\tBUFF\t0\t0\n"
                                 "\t12\t\torders\t11001\t0\t0\t5\t3\t1\t0\tBUFF\t0\t0\n";

struct FighterData : TargetableObjectData {
    explicit FighterData(const VOAttributeInfo& attributes) : TargetableObjectData(attributes) { IsActive = true; }
};

struct Fighter : TargetableObject {
    static constexpr const engine::EntityKind& Kind = Kinds::Enemy;
    std::string Calls; // names of the called hooks, in order

    // Works on a copy, because defense and scaling change the hit in place and the caller's hit
    // must keep its damage. The shield comes first, and only what ConsumeShield() returns is taken
    // from HP. Death is checked last, and a fighter that already counts as dead is not marked
    // again.
    void ApplyDamage(const Hit& hit) override
    {
        const Hit hitCopy = hit->CopySelf();
        ApplyDefense(*hitCopy);
        ScaleDamage(*hitCopy);
        ConsumeHP(ConsumeShield(hitCopy->Damage));
        AddBuffList(hitCopy->BuffList);
        if (IsDead() && !IsDeaded()) MarkDead();
    }
    std::optional<game::EnemyType> EnemyKind() const override { return game::EnemyType::NORMAL; }
    // Each hook adds its name with a trailing space, so freezing and then thawing reads "ice thaw
    // ".
    void StopAction() override { Calls += "stop "; }
    void ResumeAction() override { Calls += "go "; }
    void Frozen(bool isFreeze) override { Calls += isFreeze ? "ice " : "thaw "; }
    using TargetableObject::MarkDead;
};

struct ArenaTest : BaseTest {
    ArenaTest()
    {
        RegisterRows(The<engine::Tables>().Classes);
        The<engine::World>();
        The<engine::Physics>();
        The<engine::Entities>();
        Table("Buff", Buffs);
        std::string effects; // rows of all effects that the tests show; effect 8 can only be visible once at a time
        // Id 8 becomes "\t8\t\t\ttrue\n" and id 7 "\t7\t\t\tfalse\n"; the leading tab leaves the
        // first column empty, as in Buffs.
        for (const int id : {7, 8, 10018, 40001, 40005, 40007, 40008, 100101, 100405, 100406, 101702, 101706, 101707})
            effects += "\t" + std::to_string(id) + "\t\t\t" + (id == 8 ? "true\n" : "false\n");
        Table("GameEffect", effects);
        std::string sounds;
        for (const int id : {20405, 20406, 20407}) sounds += "\t" + std::to_string(id) + "\t\t\t0\tfalse\t1\t0\t0\n";
        Table("GameSound", sounds);
    }

    static void Table(const std::string& name, const std::string& rows)
    {
        The<engine::Tables>().ReadText(name, rows);
    }

    // Each round is one frame of 1/60 second, so Step(60) feeds the clock one second. The clock
    // decides how many fixed steps a frame contains, which need not be one.
    static void Step(int steps = 1)
    {
        using namespace engine;
        for (int i = 0; i < steps; ++i) {
            auto& clock = The<Clock>();
            clock.BeginFrame(1 / 60.f);
            The<Assets>().Frame();
            while (clock.NextStep()) App::Step();
            The<World>().EndFrame();
        }
    }

    // The position must be in the data before the entity is shown. The layer and the trigger
    // collider are set after the first frame, so that frame runs without them.
    template <class T = Fighter>
    static T& Show(engine::Vec3 position = {}, const VOAttributeInfo& attributes = MakeAttributes())
    {
        auto data = std::make_shared<FighterData>(attributes);
        data->Position = position;
        The<engine::Entities>().Show<T>(data);
        Step();
        T& fighter = *The<engine::Entities>().Find<T>(data->Id);
        fighter.Object().SetLayer(Constant::Layer::Enemy);
        fighter.Object().template GetOrAdd<engine::SphereCollider>().SetTrigger(true);
        return fighter;
    }
};

}

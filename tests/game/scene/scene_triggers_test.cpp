/*
 * Checks the triggers of a scene and the executers that they call, mostly in a running battle.
 * Triggers::Put builds an object with a box collider, a trigger and executers at a fixed place.
 * Heroes or bullets are then set inside or outside that place, and the game runs for a moment so
 * that the trigger notices. The results are read from a Counter, from battle events or from the
 * active states of child objects. One test calls a sound executer directly, without a trigger.
 */
#include "engine/app/entity.h"
#include "engine/sound/sounds.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"
#include "game/scene/scene_triggers.h"
#include "game/scene/style_scenes_setting.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;
using engine::SceneObject;

namespace {

// Counts how often something enters, stays in or leaves the trigger.
struct Counter : SceneObjectExecuter {
    int Entered = 0, Inside = 0, Left = 0;
    void OnTriggerEnterExecute() override { ++Entered; }
    // Grows for as long as something stays inside, so tests compare it with a lower bound and not
    // with an exact number.
    void OnTriggerUpdateExecute() override { ++Inside; }
    void OnTriggerExitExecute() override { ++Left; }
};

// A battle with triggers ten metres away from the heroes.
struct Triggers : BattleGame {
    static constexpr Vec3 InTrigger{0, 0, 10}, OutsideTrigger{0, 0, -8};

    Triggers() { Fight(1011); }
    // Both arguments are pasted into JSON lists. The text in has follows the collider and its
    // comma, so it needs no leading comma, but several components must be separated by commas.
    // Every trap lands on the same spot, so one walk visits all that exist.
    static SceneObject& Put(const std::string& has, const std::string& below = "")
    {
        return The<engine::World>().Make(*engine::Template::Read(
            "test", R"({"name":"Trap","at":[0,0,10],"has":[["BoxCollider",{"size":[4,3,2]}],)" + has + R"(],"in":[)" +
                        below + "]}"));
    }
    // Asks the battle again on each call, so a hero created later appears in the next result but
    // not in a list fetched earlier.
    static Roles Heroes() { return Battle().BattleRoleGroup().GetAllAliveRoles(); }
    // Heroes are placed, not walked. The 0.1 s afterwards give the trigger time to notice the
    // change, and without them two moves in a row would look like one.
    void Walk(Vec3 position)
    {
        for (RoleBase* hero : Heroes()) hero->Object().SetPosition(position);
        Run(0.1f);
    }
    void Visit()
    {
        Walk(InTrigger);
        Walk(OutsideTrigger);
    }
};

TEST(SceneTriggers, TriggersDetectHeroesTeamsAndShots)
{
    Triggers game;
    auto& any = Triggers::Put(R"(["RangeTrigger",{}])").Add<Counter>();
    auto& once = Triggers::Put(R"(["RangeTrigger",{"isOnceTrigger":true}])").Add<Counter>();
    auto& monsters = Triggers::Put(R"(["RangeTrigger",{"triggerType":"Monster"}])").Add<Counter>();
    auto& all = Triggers::Put(R"(["AllTeamTrigger",{}])").Add<Counter>();
    game.Run(0.1f);
    const auto heroes = game.Heroes();
    ASSERT_EQ(heroes.size(), 2u);
    for (const int round : {1, 2}) { // one hero who enters twice is not the whole team
        heroes[1]->Object().SetPosition(game.OutsideTrigger);
        heroes[0]->Object().SetPosition(game.InTrigger);
        game.Run(0.1f);
        heroes[0]->Object().SetPosition(game.OutsideTrigger);
        game.Run(0.1f);
        EXPECT_EQ(any.Entered, round);
        EXPECT_EQ(any.Left, round);
    }
    EXPECT_GT(any.Inside, 5);
    // A trigger with isOnceTrigger does not report leaving, although the hero has left twice.
    EXPECT_EQ(once.Left, 0);
    EXPECT_EQ(monsters.Entered, 0);
    EXPECT_EQ(all.Entered, 0);
    // heroes[0] stands outside at this moment. The team is therefore complete once each hero has
    // entered at some time, even if they are never inside together.
    heroes[1]->Object().SetPosition(game.InTrigger);
    game.Run(0.1f);
    EXPECT_EQ(all.Entered, 1);
    game.Walk(game.OutsideTrigger);
    game.Walk(game.InTrigger);
    EXPECT_EQ(all.Entered, 3); // two more, because both heroes have entered again

    game.Battle().BattleRoleGroup().CreateRole(heroes[0]->GetRoleData().TypeId, game.OutsideTrigger,
                                               RoleCreateType::Normal);
    // The new hero does not appear at once, so the game runs until the battle lists three.
    game.RunUntil([&] { return game.Heroes().size() == 3; });
    game.Heroes()[2]->Object().SetPosition(game.OutsideTrigger);
    auto& three = Triggers::Put(R"(["AllTeamTrigger",{}])").Add<Counter>();
    game.Run(0.1f);
    // The last walk left the first two heroes in the trigger, so it is the third hero's move that
    // completes the team.
    for (int i = 0; i < 3; ++i) { // the trigger waits for all three heroes, although two are of the same type
        EXPECT_EQ(three.Entered, 0) << i;
        game.Heroes()[size_t(i)]->Object().SetPosition(game.InTrigger);
        game.Run(0.1f);
    }
    EXPECT_EQ(three.Entered, 1);
    // Clears the area before the wall is made, so that only bullets touch it.
    game.Walk(game.OutsideTrigger);

    auto& wall = Triggers::Put(R"(["BeHitTrigger",{"beHitTimes":3}])").Add<Counter>();
    game.Run(0.1f);
    // With beHitTimes 3, shots 1 to 3 are absorbed and shot 4 counts as entering. Shot 5 must not
    // count again, so Entered stays 1. Each bullet is destroyed before the next one, which makes
    // every shot a new contact.
    for (int shot = 1; shot <= 5; ++shot) {
        auto& bullet = The<engine::World>().Make("Bullet");
        bullet.SetLayer(Constant::Layer::Bullet);
        bullet.Add<engine::SphereCollider>();
        bullet.SetPosition(game.InTrigger);
        game.Run(0.1f);
        bullet.Destroy();
        game.Run(0.1f);
        EXPECT_EQ(wall.Entered, shot > 3) << shot;
    }
}

TEST(SceneTriggers, EnemiesSpawnOnceAfterDelay)
{
    Triggers game;
    std::vector<std::string> requests;
    engine::Scope events;
    events.On<BattleEnemyTriggerCreateRequestEventArgs>([&](const auto& request) {
        requests.push_back(Format("{0} {1}", request.TriggerPoint, int(request.BornInfoList.size())));
    });
    const std::string group = R"({"bornGroupObj":"North","bornType":"CLIMBOUT"})";
    Triggers::Put(R"(["RangeTrigger",{}],["AddMonsterExecuter",{"m_DelayTime":1,"m_born_Info":[)" + group + "," +
                      group + "]}]",
                  R"({"name":"North"})");
    Triggers::Put(R"(["RangeTrigger",{}],["AddMonsterExecuter",{}])"); // this executer has no spawn groups
    // A visit takes 0.2 s, less than the delay of 1 s, so nothing has been requested yet. The
    // further second brings the request.
    game.Visit();
    EXPECT_TRUE(requests.empty());
    game.Run(1);
    game.Visit();
    game.Visit();
    // "Trap 2" is the name of the trigger object and its number of spawn groups: both groups
    // travel in one request, and the executer without groups adds none.
    EXPECT_EQ(requests, std::vector<std::string>{"Trap 2"});
}

TEST(SceneTriggers, SoundThatPlaysOnceIsNotStopped)
{
    const TestGame game;
    const std::string sound = R"(["PlaySoundExecuter",{"gameSoundId":20910,"isNeedStop":true,"isOnce":)";
    for (const bool isOnce : {false, true}) {
        auto& executer = Triggers::Put(sound + (isOnce ? "true}]" : "false}]")).Need<SceneObjectExecuter>();
        // Sounds get consecutive numbers, so the one started by the executer is previous + 1.
        // isNeedStop is true in both cases, which shows that isOnce takes precedence over it.
        const int previous = PlayEnvSound(20910);
        executer.OnTriggerEnterExecute();
        EXPECT_TRUE(The<engine::Sounds>().IsPlaying(previous + 1));
        executer.OnTriggerExitExecute();
        EXPECT_EQ(The<engine::Sounds>().IsPlaying(previous + 1), isOnce);
    }
}

// Each case: whether the objects A and B are active before, during and after a hero's visit to the trigger's area.
TEST(SceneTriggers, ExecutersSwitchObjects)
{
    Triggers game;
    const std::string things = R"({"name":"A","has":[["Body",{}]]},{"name":"B"})";
    // The first row reads: A is hidden, appears during the visit and is hidden again, while B
    // stays visible. In the second row the delay of 9 s outlasts the visit, so nothing changes.
    // Bridge, glass and door keep their new state after the hero has left.
    const struct {
        std::string Executer;
        std::array<std::pair<bool, bool>, 3> Are; // active states of A and B before, during and after a visit
    } cases[] = {
        {R"(["GameObjectActiveExecuter",{"target":"A","isTriggerActive":true}])", {{{0, 1}, {1, 1}, {0, 1}}}},
        {R"(["GameObjectActiveExecuter",{"target":"A","isTriggerActive":true,"delayTime":9}])",
         {{{0, 1}, {0, 1}, {0, 1}}}},
        {R"(["GameObjectGroupActiveExecuter",{"targets":["A","B"]}])", {{{1, 1}, {0, 0}, {1, 1}}}},
        {R"(["ChangeObjectShowExecuter",{"StaticMeshRenderers":["A"],"NotStaticMeshRenderers":["B"]}])",
         {{{1, 0}, {0, 1}, {0, 1}}}},
        {R"(["OpenBridgeExecuter",{"BridgeObjArray":["A"]}])", {{{0, 1}, {1, 1}, {1, 1}}}},
        {R"(["GlassBrokenDownExecuter",{"NormalGlass":"A"}])", {{{1, 1}, {0, 1}, {0, 1}}}},
        {R"(["OpenDoorExecuter",{"doorInfos":[{"DoorWayObj":"A"}]}])", {{{0, 1}, {1, 1}, {1, 1}}}},
        {R"(["GameObjectBoomExecuter",{"IsChange":true,"OldObject":"A","NewObject":"B"}])",
         {{{1, 0}, {0, 1}, {0, 1}}}},
        {R"(["GuideExecuter",{"GroupID":3}])", {{{1, 1}, {1, 1}, {1, 1}}}},
    };
    for (const auto& it : cases) {
        SCOPED_TRACE(it.Executer);
        game.Walk(game.OutsideTrigger);
        SceneObject& trap = Triggers::Put(R"(["RangeTrigger",{}],)" + it.Executer, things);
        const auto are = [&] { return std::pair(trap.Find("A")->IsSelfActive(), trap.Find("B")->IsSelfActive()); };
        // Lets the new components start, as some of them set the first state of A or B themselves.
        game.Run(0.1f);
        EXPECT_EQ(are(), it.Are[0]);
        game.Walk(game.InTrigger);
        EXPECT_EQ(are(), it.Are[1]);
        game.Walk(game.OutsideTrigger);
        EXPECT_EQ(are(), it.Are[2]);
        // The next case puts its trap in the same place, so this one has to go first.
        trap.Destroy();
    }
}

}

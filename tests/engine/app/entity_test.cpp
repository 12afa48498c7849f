/*
 * Tests how entities appear, are reused, attach, fail and end, by running frames and comparing the
 * recorded callbacks as one text. Walker and Lamp are shown through Entities, and Walker writes
 * its callbacks through the pointer Calls into the list of the running fixture. Show takes effect
 * only in a later frame, so a test runs Frames before it looks for the entity. In the texts, init
 * marks a newly made object, +name a showing and -name a hiding; a showing without init has reused
 * a hidden object.
 */
#include "tests/engine/app/run.h"

#include "engine/base/random.h"
#include "engine/world/world.h"

using namespace engine;

namespace {

constexpr EntityKind Plain{
    "Plain", [](const std::string& name) -> const std::string& { return engine::Name("Assets/" + name).Text(); }, 50};
// Entities are made by the engine and do not know the fixture, so they record through this
// pointer. SetUp must set it before the first Walker is shown.
std::vector<std::string>* Calls = nullptr;

struct Walker : Entity {
    static constexpr const EntityKind& Kind = Plain;
    std::string Name;
    std::function<void(Walker&)> Do;
    int Updates = 0;

    void OnInit() override { Calls->push_back("init"); }
    void OnShow(EntityData& data) override;
    void OnUpdate(float, float) override
    {
        ++Updates;
        if (Do) Do(*this);
    }
    void OnHide(bool isShutdown) override { Calls->push_back("-" + Name + (isShutdown ? "!" : "")); }
    void OnAttached(Entity&) override { Calls->push_back(Name + " holds"); }
    void OnAttachTo(Entity&) override { Calls->push_back(Name + " hangs"); }
    using Entity::m_Scope;
};

struct WalkerData : EntityData {
    explicit WalkerData(std::string name, std::function<void(Walker&)> act = {}) : Name(std::move(name)), Do(act) {}
    std::string Name;
    std::function<void(Walker&)> Do;
};

void Walker::OnShow(EntityData& data)
{
    const auto& mine = dynamic_cast<WalkerData&>(data);
    Name = mine.Name;
    Do = mine.Do;
    // OnShow runs for each showing, also of a reused object, so what the last showing left must be
    // reset here; OnInit does not run again.
    Updates = 0;
    Calls->push_back("+" + Name);
    if (Name == "broken") Fail("a broken one");
}

struct EntityTest : RunTest {
    void SetUp() override
    {
        RunTest::SetUp();
        ::Calls = &Calls;
    }
    // Returns null if the entity failed or hid itself in the frame run here. That frame already
    // updates the new entity once.
    Walker* Show(const std::string& name, std::function<void(Walker&)> act = {})
    {
        const auto data = std::make_shared<WalkerData>(name, std::move(act));
        The<Entities>().Show<Walker>(data);
        Frames();
        return The<Entities>().Find<Walker>(data->Id);
    }
};

}

TEST_F(EntityTest, EntitiesAppearInTheNextStepInOrder)
{
    Scope scope;
    // The ids recorded here are negative: -1 and -2 in the expected text are the ids of a and b,
    // not hidings. The cancelled c used up -3, which is why d gets -4.
    scope.On<EntityShown>([this](const EntityShown& shown) { RecordCall(std::to_string(shown.Id)); });
    auto& entities = The<Entities>();
    const Loading first = entities.Show<Walker>(std::make_shared<WalkerData>("a"));
    entities.Show<Walker>(std::make_shared<WalkerData>("b"));
    const auto never = std::make_shared<WalkerData>("c");
    const Loading cancelled = entities.Show<Walker>(never);
    EXPECT_FALSE(first.IsDone());
    EXPECT_TRUE(entities.Hide(never->Id));
    Frames();
    EXPECT_TRUE(first.IsDone());
    EXPECT_TRUE(cancelled.IsFailed());
    EXPECT_EQ(TakeCalls(), "init +a init +b -1 -2");

    The<Clock>().Pause();
    entities.Show<Walker>(std::make_shared<WalkerData>("d"));
    Frames();
    EXPECT_EQ(TakeCalls(), "init +d -4");
    EXPECT_FALSE(entities.Hide(99));
}

TEST_F(EntityTest, HidingInTheOwnUpdateEndsReferencesAndTimers)
{
    Ref<Walker> old;
    Ref<SceneObject> itsObject;
    const Walker* hit = nullptr;
    Show("hit", [&](Walker& self) {
        old = &self;
        itsObject = &self.Object();
        hit = &self;
        // The delay is shorter than a frame of 1/60 s, about 0.017 s, so the timer would record
        // its call within the three frames if hiding did not end the scope.
        self.m_Scope.After(0.01f, [] { ::Calls->push_back("late"); });
        The<Entities>().Hide(self);
        The<Entities>().Hide(self);
        EXPECT_EQ(old, nullptr);
    });
    Frames(3);
    EXPECT_EQ(TakeCalls(), "init +hit -hit");

    Walker* next = Show("next"); // the hidden object is reused
    EXPECT_EQ(next, hit);
    EXPECT_EQ(itsObject, nullptr);
    EXPECT_EQ(TakeCalls(), "+next");
}

struct Lamp : Entity {
    static constexpr const EntityKind& Kind = Plain;
    void OnInit() override
    {
        SceneObject& glass = The<World>().Make("glass", &Object());
        // UntilDestroyed keeps a reference through hidings, which a plain Ref does not survive.
        // Since OnInit runs once per object, Outside is null from the second showing on, while Own
        // still finds the glass.
        Own = Ref<SceneObject>::UntilDestroyed(&glass);
        Outside = &glass;
    }
    Ref<SceneObject> Own, Outside;
};

TEST_F(EntityTest, ReusedEntitiesHaveTheirInitialState)
{
    The<Clock>().Pause(); // hidden entities are also reused while the game is paused
    Lamp* lamp = nullptr;
    for (int i = 0; i < 3; ++i) {
        const auto data = std::make_shared<EntityData>();
        The<Entities>().Show<Lamp>(data);
        Frames();
        Lamp* shown = The<Entities>().Find<Lamp>(data->Id);
        ASSERT_TRUE(shown && (!lamp || shown == lamp));
        lamp = shown;
        ASSERT_TRUE(lamp->Own);
        EXPECT_EQ(bool(lamp->Outside), i == 0);
        EXPECT_TRUE(lamp->Own->IsActive());
        // Switched off before hiding, so that the next round proves that the child is active again
        // when the lamp reappears.
        lamp->Own->SetActive(false);
        The<Entities>().Hide(data->Id);
    }
}

TEST_F(EntityTest, DestroyingTheirObjectHidesEntities)
{
    SceneObject& house = The<World>().Make("house");
    Walker *guest = Show("guest"), *held = Show("held");
    // The first argument hangs on the second, so destroying house reaches guest as its child and
    // held through the attachment.
    The<Entities>().Attach(*held, *guest);
    guest->Object().SetParent(&house);
    house.Destroy();
    EXPECT_EQ(TakeCalls(), "init +guest init +held held hangs guest holds -guest -held");
    EXPECT_EQ(The<Entities>().Count(), 0);
    Frames(2);
    EXPECT_EQ(Show("next"), held); // Show reuses `held`, because `guest` was destroyed with its parent `house`
    EXPECT_EQ(TakeCalls(), "+next");
}

struct Fuse : Component {
    // The defaults are callable because each test object sets only one of the two, and calling an
    // empty std::function throws.
    std::function<void()> Enabled = [] {}, Disabled = [] {};
    void OnEnable() override { Enabled(); }
    void OnDisable() override { Disabled(); }
};

TEST_F(EntityTest, OnEnableAndOnDisableMayDestroyTheObject)
{
    const auto add = [](Walker& walker) -> Fuse& { return walker.Object().Add<Fuse>(); };
    Walker* hidden = Show("hidden");
    add(*hidden).Disabled = [hidden] { hidden->Object().Destroy(); };
    The<Entities>().Hide(*hidden);
    Frames(2);

    Walker* reused = Show("reused");
    ASSERT_TRUE(reused);
    add(*reused).Enabled = [reused] { reused->Object().Destroy(); };
    The<Entities>().Hide(*reused);
    TakeCalls();
    EXPECT_FALSE(Show("destroyed while it appears"));
    EXPECT_EQ(TakeCalls().find('+'), std::string::npos); // OnShow was not called
    EXPECT_EQ(The<Entities>().Count(), 0);

    Frames(2);
    EXPECT_TRUE(Show("next"));
}

TEST_F(EntityTest, AttachedEntitiesMoveAndHideWithTheirParent)
{
    Walker *hero = Show("hero"), *gun = Show("gun");
    // The parent's later move by (0, 0, 5) is added to this position, which gives (3, 0, 5).
    gun->Object().SetPosition({3, 0, 0});
    EXPECT_TRUE(The<Entities>().Attach(*gun, *hero));
    hero->Object().SetPosition({0, 0, 5});
    EXPECT_EQ(gun->Object().Position(), (Vec3{3, 0, 5}));
    const Ref<Entity> held = gun;
    The<Entities>().Hide(*hero);
    EXPECT_EQ(held, nullptr);
    EXPECT_FALSE(The<Entities>().Attach(*gun, *hero));
    EXPECT_EQ(TakeCalls(), "init +hero init +gun gun hangs hero holds -hero -gun");
    EXPECT_EQ(The<Entities>().Count(), 0);
}

TEST_F(EntityTest, FailingEntitiesDoNotStopOthers)
{
    Show("bad", [](Walker&) { Fail("a bad step"); });
    Walker* good = Show("good");
    Frames(3);
    // One update comes from the frame inside Show, three from Frames.
    EXPECT_EQ(good->Updates, 4);
    EXPECT_NE(TakeError().find("a bad step"), std::string::npos);

    EXPECT_EQ(Show("broken"), nullptr); // hidden again, because OnShow throws
    // The walker "bad" fails in each step, yet the next error in the list must be this one, so its
    // repeated failures may be logged only once.
    EXPECT_NE(TakeError().find("a broken one"), std::string::npos);
    const Loading unknown = The<Entities>().Show("GameMain.Nobody", std::make_shared<EntityData>());
    Frames();
    EXPECT_TRUE(unknown.IsFailed());
    EXPECT_NE(TakeError().find("GameMain.Nobody"), std::string::npos);
    Errors.clear();
}

// The same random seed gives the same result at every game speed, even if each frame takes a quarter of a second.
TEST_F(EntityTest, TheSameSeedGivesTheSameResultAtEverySpeed)
{
    const auto play = [this](float speed, float frame) {
        // Without this line, make_unique in Start would build the new engine while the old one
        // still exists.
        App = nullptr;
        Start();
        The<Clock>().SetSpeed(speed);
        Scope waves;
        waves.Every(0.2f, [] {
            The<Entities>().Show<Walker>(std::make_shared<WalkerData>("", [](Walker& self) {
                const Vec3 offset{The<Random>().Float(-1, 1), 0, The<Random>().Float(-1, 1)};
                self.Object().SetPosition(self.Object().Position() + offset * The<Clock>().Elapsed());
                if (The<Random>().Percent(1)) The<Entities>().Hide(self);
            }));
        });
        while (The<Clock>().StepCount() < 1200) App->Frame(frame);
        // Runs are comparable only after the same number of steps; a frame with several steps could exceed 1200.
        EXPECT_EQ(The<Clock>().StepCount(), 1200);
        Vec3 sum;
        for (const Entity* entity : The<Entities>().InGroup("Plain")) sum = sum + entity->Object().Position();
        waves.End();
        // The sums are compared exactly, which works only if the runs add the same numbers in the
        // same order. The state of the generator also reveals a single extra or missing random
        // draw.
        return std::make_tuple(The<Random>().State(), The<Entities>().Count(), sum.X, sum.Z);
    };
    const auto end = play(1, 1 / 60.f);
    EXPECT_EQ(play(2, 1 / 60.f), end);
    // With steps of 1/60 s, a quarter of a second holds 15 steps, and 80 such frames make exactly
    // 1200.
    EXPECT_EQ(play(1, 0.25f), end);
    EXPECT_GT(std::get<1>(end), 5);
}

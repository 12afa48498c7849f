/*
 * Tests the contacts, the spatial queries and the bodies of the physics world. PhysicsTest builds
 * objects that carry a ContactRecorder and a collider; the tests move, hide or destroy them, run
 * steps and compare the recorded string, in which the order of calls counts. New contacts are
 * found during a step, while hiding an object or disabling its collider ends contacts at once.
 * Queries go straight to the Physics object and see changes without a step. Then and ThenExit let
 * a test change the world in the middle of the contact calls.
 */
#include "engine/world/physics.h"
#include "tests/engine/world/world_test.h"

using namespace engine;

namespace {

// Records the contacts of its object: "+other" for OnEnter, "-other" for OnExit. OnStay is only counted.
struct ContactRecorder : Component {
    std::string Calls;
    int Stays = 0;
    // Both run inside the physics callback, after the call has been recorded, so the record stays
    // complete even if they hide or destroy objects.
    std::function<void(Collider&)> Then, ThenExit;
    void OnEnter(Collider& other) override
    {
        Calls += "+" + other.Object().Name();
        if (Then) Then(other);
    }
    void OnStay(Collider&) override { ++Stays; }
    void OnExit(Collider& other) override
    {
        Calls += "-" + other.Object().Name() + "/" + other.Object().Tag().Text();
        if (ThenExit) ThenExit(other);
    }
};

struct PhysicsTest : WorldTest {
    // The tag "t" shows up in the record of OnExit as "/t", which proves that the other object can
    // still be read at that time.
    ContactRecorder& Make(const std::string& name, Vec3 position, const char* layer = "Enemy")
    {
        SceneObject& object = World.Make(name);
        object.SetPosition(position);
        object.SetLayer(Name(layer));
        object.SetTag("t");
        return object.Add<ContactRecorder>();
    }
    ContactRecorder& Round(const std::string& name, Vec3 position, float radius, bool isTrigger,
                           const char* layer = "Enemy")
    {
        ContactRecorder& toucher = Make(name, position, layer);
        auto& sphere = toucher.Object().Add<SphereCollider>();
        sphere.SetRadius(radius);
        sphere.SetTrigger(isTrigger);
        return toucher;
    }
    // Boxes are on the layer "Default" unless told otherwise, so a query for "Enemy" does not find
    // them; round objects are on "Enemy".
    ContactRecorder& Box(const std::string& name, Vec3 position, Vec3 size, const char* layer = "Default")
    {
        ContactRecorder& toucher = Make(name, position, layer);
        toucher.Object().Add<BoxCollider>().SetSize(size);
        return toucher;
    }
};

TEST_F(PhysicsTest, ContactsReportEnterStayAndExit)
{
    // Radii 2 and 0.5 touch up to a distance of 2.5: "a" at 1 is inside, "b" at 4 is not.
    ContactRecorder& volume = Round("volume", {0, 0, 0}, 2, true);
    ContactRecorder& inside = Round("a", {1, 0, 0}, 0.5f, false);
    ContactRecorder& outside = Round("b", {4, 0, 0}, 0.5f, false);
    Step();
    EXPECT_EQ(volume.Calls, "+a");
    EXPECT_EQ(inside.Calls, "+volume");
    outside.Object().SetPosition({2.4f, 0, 0}); // will also touch "a", but two solid colliders do not report contacts
    inside.Object().SetPosition({1.6f, 0, 0});
    Step(3);
    EXPECT_EQ(volume.Calls, "+a+b");
    // "a" stays during all three steps. "b" enters in the first of them and stays in the other
    // two.
    EXPECT_EQ(volume.Stays, 3 + 2);
    EXPECT_EQ(outside.Calls, "+volume");
    inside.Object().SetPosition({9, 0, 0});
    Step();
    EXPECT_EQ(volume.Calls, "+a+b-a/t");
    EXPECT_EQ(inside.Calls, "+volume-volume/t");
    outside.Object().SetActive(false); // calls OnExit of the other object at once, but not of the disabled one
    EXPECT_EQ(volume.Calls, "+a+b-a/t-b/t");
    EXPECT_EQ(outside.Calls, "+volume");
    outside.Object().SetActive(true);
    Step();
    EXPECT_EQ(volume.Calls, "+a+b-a/t-b/t+b");
    // Disabling the collider alone ends the contact as quickly as hiding the whole object.
    outside.Object().Get<Collider>()->SetEnabled(false);
    EXPECT_EQ(volume.Calls, "+a+b-a/t-b/t+b-b/t");
    volume.Object().Destroy();
    Step();
    EXPECT_EQ(outside.Calls, "+volume+volume"); // no OnExit: the collider of `outside` was already disabled
}

TEST_F(PhysicsTest, ContactRules)
{
    struct Case {
        const char* Name;
        bool IsTriggerA, IsTriggerB;
        const char *LayerA, *LayerB;
        bool IsOneActor, DoMeet;
    };
    for (const Case& c : {
             Case{"two solid colliders", false, false, "Enemy", "Player", false, false},
             Case{"a trigger and a solid collider", true, false, "Enemy", "Player", false, true},
             Case{"two triggers", true, true, "Enemy", "Player", false, true},
             Case{"two bullets", true, true, "Bullet", "Bullet", false, false},
             Case{"a bullet and an enemy", true, false, "Bullet", "Enemy", false, true},
             Case{"two parts of one character", true, false, "Player", "Player", true, false},
             Case{"a house that can become transparent", true, false, "TransparentObj", "Player", false, false},
         }) {
        // Both spheres have the same centre, so the trigger flags, the layers and the common
        // parent alone decide whether they meet.
        ContactRecorder& a = Round("a", {}, 1, c.IsTriggerA, c.LayerA);
        ContactRecorder& b = Round("b", {}, 1, c.IsTriggerB, c.LayerB);
        if (c.IsOneActor) b.Object().SetParent(&a.Object());
        // The second step shows that a lasting contact does not report OnEnter again.
        Step(2);
        EXPECT_EQ(a.Calls, c.DoMeet ? "+b" : "") << c.Name;
        EXPECT_EQ(b.Calls, c.DoMeet ? "+a" : "") << c.Name;
        a.Object().Destroy();
        b.Object().Destroy();
        Step();
    }
}

TEST_F(PhysicsTest, FastBulletsHitEverythingOnTheirPathInOrder)
{
    ContactRecorder& bullet = Round("bullet", {0, 0, -5}, 0.1f, true, "Bullet");
    Round("far", {0, 0, 6}, 0.5f, false);
    // Created after "far" although it is hit earlier, so the order of creation cannot produce the
    // expected result by chance.
    Round("near", {0, 0, 2}, 0.5f, false);
    Box("wall", {0, 0, 9}, {4, 4, 0.05f});
    std::vector<float> places;
    bullet.Then = [&](Collider&) { places.push_back(bullet.Object().Position().Z); };
    Step();
    // The bullet moves 25 units within one step. Its end position touches nothing, so the contacts
    // must come from the path between the two positions.
    bullet.Object().SetPosition({0, 0, 20});
    Step();
    EXPECT_EQ(bullet.Calls, "+near+far+wall");
    ASSERT_EQ(places.size(), 3u);
    // The centre of the bullet stops short by both radii: 2 - 0.5 - 0.1 = 1.4, and 6 - 0.6 = 5.4
    // for the next. For the wall it is half its thickness and the radius: 9 - 0.025 - 0.1 = 8.875.
    EXPECT_NEAR(places[0], 1.4f, 0.01f); // in OnEnter the bullet is at the point of contact
    EXPECT_NEAR(places[1], 5.4f, 0.01f);
    EXPECT_NEAR(places[2], 8.875f, 0.01f);
    // After the calls the bullet is back at the place where it was sent, not at its last contact.
    EXPECT_EQ(bullet.Object().Position().Z, 20);
    Step();
    // OnExit follows the order in which the colliders were created, not the order on the path.
    EXPECT_EQ(bullet.Calls, "+near+far+wall-far/t-near/t-wall/t");
    bullet.Calls.clear();

    // If the first contact hides the bullet, it stays there and has no further contacts. Moving it while hidden
    // causes none either.
    bullet.Then = [&](Collider&) { bullet.Object().SetActive(false); };
    bullet.Object().SetPosition({0, 0, -9});
    Step();
    EXPECT_EQ(bullet.Calls, "+wall");
    // Now the bullet comes from the other side, so it stops at 9 + 0.025 + 0.1 = 9.125.
    EXPECT_NEAR(bullet.Object().Position().Z, 9.125f, 0.01f);
    // The way from 9.125 to -20 leads through "far" and "near". Showing the bullet again must
    // start a new path here.
    bullet.Object().SetPosition({0, 0, -20});
    bullet.Object().SetActive(true);
    Step(2);
    EXPECT_EQ(bullet.Calls, "+wall");
}

TEST_F(PhysicsTest, HiddenObjectsGetNoFurtherContacts)
{
    // When the two touch, `first` hides `second` in its OnEnter. `first` must then also get OnExit, and `second` no
    // call.
    ContactRecorder& first = Round("first", {}, 1, true);
    ContactRecorder& second = Round("second", {0.5f, 0, 0}, 1, true);
    ContactRecorder& third = Round("third", {-0.5f, 0, 0}, 1, true);
    // Hides `second` alone; the later contact with `third` must not hide anything.
    first.Then = [&](Collider& other) {
        if (&other.Object() == &second.Object()) other.Object().SetActive(false);
    };
    Step(2);
    EXPECT_EQ(first.Calls, "+second-second/t+third");
    EXPECT_EQ(second.Calls, "");
    // `second` and `third` overlap too, but `second` is already hidden when their turn comes, so
    // neither hears of the other.
    EXPECT_EQ(third.Calls, "+first");
    first.Then = nullptr;
    // `first` and `third` still touch, so this runs when `second` comes back. It destroys the
    // object that is being called as well as another one that `second` has just met.
    third.Then = [&](Collider&) {
        third.Object().Destroy();
        first.Object().Destroy();
    };
    second.Object().SetActive(true);
    Step(2);
    // `second` is told that `first` has gone, and hears nothing of `third`, which was destroyed
    // during its own call.
    EXPECT_EQ(second.Calls, "+first-first/t");
}

TEST_F(PhysicsTest, ColliderEnabledAgainInOnExitStartsNewContacts)
{
    ContactRecorder& volume = Round("volume", {}, 1, true);
    ContactRecorder& guest = Round("guest", {}, 0.5f, false);
    Step();
    // Shows the guest again while the SetActive(false) that hid it is still running.
    volume.ThenExit = [&](Collider& other) { other.Object().SetActive(true); };
    guest.Object().SetActive(false);
    // The new contact is not reported inside that call; it waits for the next step.
    EXPECT_EQ(volume.Calls, "+guest-guest/t");
    Step(2);
    EXPECT_EQ(volume.Calls, "+guest-guest/t+guest");
    // The guest gets two OnEnter calls without an OnExit between them, because its own collider
    // was the one disabled.
    EXPECT_EQ(guest.Calls, "+volume+volume");
}

TEST_F(PhysicsTest, QueriesUseTheCurrentState)
{
    // No step runs in this test, so the queries themselves must notice moved, turned, scaled and
    // hidden colliders.
    auto& physics = The<Physics>();
    const LayerMask enemies = Layers("Enemy");
    ContactRecorder& ball = Round("ball", {0, 0, 5}, 0.5f, false);
    ContactRecorder& trigger = Round("trigger", {0, 0, 5}, 1, true);
    ContactRecorder& box = Box("box", {5, 0, 0}, {2, 2, 2}, "Enemy");
    SceneObject& post = World.Make("post");
    post.SetLayer("Enemy");
    post.Add<CapsuleCollider>().SetHeight(4);
    post.SetPosition({-5, 0, 0});
    std::array<Collider*, 4> found;
    // Filled with a valid pointer first, so that the check of found[3] proves that unused places
    // are set to null.
    found.fill(post.Get<Collider>());
    // The sphere ends at z = 4, exactly where the trigger begins, and touching is enough. The ball
    // begins at 4.5 and needs the radius 1.6.
    EXPECT_EQ(physics.FindInSphere({0, 0, 3}, 1, enemies, found), 1);
    EXPECT_EQ(&found[0]->Object(), &trigger.Object());
    EXPECT_EQ(found[3], nullptr);
    EXPECT_EQ(physics.FindInSphere({0, 0, 3}, 1.6f, enemies, found), 2);
    EXPECT_EQ(&found[0]->Object(), &ball.Object()); // the older collider comes first
    EXPECT_EQ(physics.FindInSphere({0, 0, 3}, 1.6f, enemies, found, ColliderFilter::Solid), 1);
    // With radius 0 the query tests a single point.
    EXPECT_EQ(physics.FindInSphere({0, 0, 5}, 0, enemies, found), 2);
    EXPECT_EQ(physics.FindInSphere({0, 0, 5}, 0, Layers("Player"), found), 0);
    EXPECT_EQ(physics.FindInSphere({-5, 1.8f, 0}, 0, enemies, found), 1);
    EXPECT_EQ(physics.FindInSphere({-4.6f, 1.9f, 0}, 0, enemies, found), 0); // outside the capsule's round end
    // The point is 0.5 away from the box in x and in y, so the distance to the edge is about 0.71.
    // Comparing the axes one by one with 0.6 would wrongly find the box.
    EXPECT_EQ(physics.FindInSphere({6.5f, 1.5f, 0}, 0.6f, enemies, found), 0);
    box.Object().SetRotation(Euler(0, 45, 0));
    // Turned by 45 degrees, the corner reaches x = 5 + 1.41 = 6.41; without the turn the box ends
    // at 6.
    EXPECT_EQ(physics.FindInSphere({6.3f, 0, 0}, 0, enemies, found), 1); // inside a corner of the rotated box
    box.Object().SetScale({2, 1, 1});
    box.Object().SetRotation({});
    // The scale doubles the half width to 2, so the box now ends at x = 7.
    EXPECT_EQ(physics.FindInSphere({6.9f, 0, 0}, 0, enemies, found), 1);
    ball.Object().SetPosition({0, 0, 50});
    EXPECT_EQ(physics.NearestCollider({0, 0, 60}, 20, enemies), ball.Object().Get<Collider>());
    // The surface of the ball is at z = 50.5, which is 9.5 from the point: within 20 but not
    // within 9.
    EXPECT_EQ(physics.NearestCollider({0, 0, 60}, 9, enemies), nullptr);
    // Nearest compares the distances to the surfaces of the colliders.
    EXPECT_EQ(physics.NearestCollider({1, 0, 0}, 20, enemies), box.Object().Get<Collider>());

    const auto hit = physics.RayCast({0, 0, 100}, {0, 0, -3}, 200, enemies);
    ASSERT_TRUE(hit);
    EXPECT_EQ(&hit->Collider->Object(), &ball.Object());
    // The distance is in world units although the direction has length 3: 100 - 50.5 = 49.5.
    EXPECT_NEAR(hit->Distance, 49.5f, 0.01f);
    EXPECT_EQ(physics.RayCastAll({0, 0, 100}, {0, 0, -1}, 200, enemies).size(), 2u);
    EXPECT_FALSE(physics.RayCast({0, 0, 100}, {0, 0, -1}, 49, enemies));
    // The ray ignores a collider that contains its start.
    EXPECT_FALSE(physics.RayCast({0, 0, 50}, {0, 0, 1}, 49, enemies));
    trigger.Object().SetActive(false);
    EXPECT_EQ(physics.FindInSphere({0, 0, 5}, 1, enemies, found), 0);
}

// The search tree becomes deepest if the colliders are added in order along a line.
TEST_F(PhysicsTest, FindsEachOfManyColliders)
{
    auto& physics = The<Physics>();
    // Has more room than the 200 expected results, so the count is not cut off by the array.
    Collider* found[400];
    for (int i = 0; i < 300; ++i) Round("post", {float(2 * i), 0, 0}, 0.5f, false);
    for (int i = 0; i < 300; ++i)
        EXPECT_TRUE(physics.NearestCollider({float(2 * i), 0, 0}, 0.1f, Layers("Enemy"))) << i;

    // The posts at x = 8 and x = 10 leave the gap from 8.5 to 9.5. Bullets of radius 0.1 on x = 9
    // pass between them and can hit nothing but the target.
    Round("target", {9, 0, 0}, 0.2f, false);
    std::vector<ContactRecorder*> bullets; // all start at the same position
    for (int i = 0; i < 200; ++i) bullets.push_back(&Round("bullet", {9, 0, -9}, 0.1f, true, "Bullet"));
    EXPECT_EQ(physics.FindInSphere({9, 0, -9}, 0.1f, Layers("Bullet"), found), 200);
    // The bullets are triggers, so the filter must drop all of them, and the posts are too far
    // away.
    EXPECT_EQ(physics.FindInSphere({9, 0, -9}, 0.1f, AllLayers, found, ColliderFilter::Solid), 0);
    Step();
    for (ContactRecorder* bullet : bullets) bullet->Object().SetPosition({9, 0, 9});
    Step();
    for (const ContactRecorder* bullet : bullets) EXPECT_EQ(bullet->Calls, "+target");
}

TEST_F(PhysicsTest, LayerChangesApplyAtOnce)
{
    auto& physics = The<Physics>();
    ContactRecorder& ball = Round("ball", {}, 0.5f, true);
    ContactRecorder& bullet = Round("bullet", {}, 0.1f, true, "Bullet");
    Step();
    EXPECT_EQ(bullet.Calls, "+ball");
    ball.Object().SetLayer("Bullet");
    // The query sees the new layer before a step, while the contact ends in the next step.
    EXPECT_FALSE(physics.NearestCollider({}, 1, Layers("Enemy")));
    Step();
    EXPECT_EQ(bullet.Calls, "+ball-ball/t"); // two bullets never report contacts with each other
    ball.Object().SetLayer("Enemy");
    EXPECT_EQ(physics.NearestCollider({}, 1, Layers("Enemy")), ball.Object().Get<Collider>());
    Step();
    EXPECT_EQ(bullet.Calls, "+ball-ball/t+ball");
}

TEST_F(PhysicsTest, BodiesFallAndAreStoppedByTheGround)
{
    ContactRecorder& ground = Box("ground", {0, -1, 0}, {50, 2, 50});
    ContactRecorder& bomb = Round("bomb", {0, 3, 0}, 0.25f, false, "Bullet");
    // Lies in the path of the bomb, whose fall leads from y = 3 through the enemy to the ground at
    // y = 0.
    ContactRecorder& enemy = Round("enemy", {0, 1.6f, 0}, 0.5f, false);
    ContactRecorder& ghost = Round("ghost", {10, 3, 0}, 0.25f, true, "Bullet");
    auto& body = bomb.Object().Add<Body>();
    ghost.Object().Add<Body>();
    Step(40); // 0.67 seconds: 2.1 m of free fall
    EXPECT_EQ(bomb.Calls.substr(0, 6), "+enemy");
    // Free fall for 40 steps of 1/60 second gives about -6.54 units per second.
    EXPECT_NEAR(body.Velocity().Y, -9.81f * 40 / 60, 0.2f); // the enemy has not stopped the bomb
    Step(200);
    // Further contacts may follow, because the bomb can bounce.
    EXPECT_TRUE(bomb.Calls.starts_with("+enemy-enemy/t+ground")) << bomb.Calls;
    // The bomb comes to rest with its centre one radius above the ground.
    EXPECT_NEAR(bomb.Object().Position().Y, 0.25f, 0.02f);
    EXPECT_EQ(ground.Calls.substr(0, 5), "+bomb");
    // As a trigger the ghost is not held by the ground, although it is above it.
    EXPECT_LT(ghost.Object().Position().Y, -20);

    body.AddExplosionForce(1000, bomb.Object().Position() - Vec3{0, 0.5f, 0}, 1);
    // The centre of the explosion is half its radius away, which halves the force. Acting for one
    // step of 1/60 second, 1000 gives 1000 / 60 / 2, about 8.3.
    EXPECT_NEAR(body.Velocity().Y, 1000 / 60.f / 2, 0.1f);
    body.SetDynamic(false);
    bomb.Object().SetPosition({3, 3, 3});
    Step(20);
    // A body that is not dynamic stays where it was put, without falling.
    EXPECT_EQ(bomb.Object().Position(), Vec3(3, 3, 3));
    body.SetDynamic(true);
    body.SetGravity(false);
    body.SetVelocity({6, 0, 0});
    Step(10);
    // 6 units per second for 10 steps of 1/60 second add 1 to x = 3.
    EXPECT_NEAR(bomb.Object().Position().X, 4, 0.01f);
    bomb.Object().SetActive(false);
    enemy.Object().Destroy();
    Step();
}

}

/*
 * Builds the road of a chapter map from disc meshes and a line, and shows the player's progress
 * along it. Init reads the stage positions and prepares the line and the hidden boss marks;
 * without a "Points" child there are no points and no line, and the other methods allow for that.
 * ActivePoint makes new point marks and reveals them in a routine, PassBoss adds one growing mark,
 * and Hide takes all of this off the map. The routine and the growth share m_ShowScope, so Hide
 * stops both. PassBoss must come after ActivePoint, which starts with Hide and would destroy its
 * mark.
 */
#include "game/lobby/battle_line.h"

#include "engine/motion/tween.h"
#include "engine/world/world.h"
#include "game/data/rows/progress.h"
#include "game/lobby/chapter_manager.h"

#include <cmath>

namespace game {

using engine::Color;
using engine::SceneObject;
using engine::Vec3;

namespace {

// The fourth number is the strength of the glow.
constexpr Color PassedColor{0.36f, 0.72f, 0.42f, 0.1f}, NextColor{1, 0.78f, 0.23f, 0.6f},
    LockedColor{0.74f, 0.76f, 0.82f, 0.05f}, BossRed{0.94f, 0.25f, 0.2f, 0.3f}, Bone{0.96f, 0.95f, 0.88f, 0.2f},
    Dark{0.06f, 0.07f, 0.1f, 0};
const engine::Name LineProgress{"_LineProgress"};

// Vertex 0 is the middle of the top. Each of the 18 sides adds a vertex on the top edge and one at
// height 0 that lies 12% further out, so the rim slopes: a disc of radius 0.5 ends at 0.56. `wide`
// stretches only x, and `middle` moves the whole shape inside the mesh.
engine::MeshRef MakeDisc(float radius, float height, Color color, Vec3 middle = {}, float wide = 1)
{
    const auto at = [&](float x, float y, float z) { return middle + Vec3{x * wide, y, z}; };
    std::vector<Vec3> vertices{at(0, height, 0)};
    std::vector<uint32_t> triangles;
    constexpr int sides = 18;
    for (int i = 0; i < sides; ++i) {
        const float turn = 2 * engine::Pi * float(i) / sides, x = std::sin(turn) * radius,
                    z = std::cos(turn) * radius;
        vertices.push_back(at(x, height, z));
        vertices.push_back(at(x * 1.12f, 0, z * 1.12f));
    }
    for (uint32_t i = 0; i < sides; ++i) {
        // Top vertices have odd indices, and each is followed by its lower one. The remainder
        // closes the circle: for i = 17, `top` is 35 and `next` is 1 again. Each side gets one
        // slice of the top and two triangles for the slope.
        const uint32_t top = 1 + 2 * i, next = 1 + 2 * ((i + 1) % sides);
        triangles.insert(triangles.end(), {0, top, next, top, top + 1, next, next, top + 1, next + 1});
    }
    return engine::Mesh::Make(vertices, triangles, color);
}

// Adds a disc above a mark on the map. Discs are drawn from far to near without a depth test, so a higher disc covers
// the lower ones.
void AddDisc(SceneObject& mark, float height, const engine::MeshRef& mesh)
{
    SceneObject& drawn = engine::The<engine::World>().Make("Cover", &mark);
    drawn.SetLocalPosition({0, height, 0});
    auto& disc = drawn.Add<engine::MeshRenderer>();
    disc.SetMesh(mesh);
    disc.OwnMaterial().SetShader("Sign");
}

}

// A skull that lies on the stage's point: head and jaw, then eyes, nose and the gaps between the teeth.
void BattleLineManager::DrawSkull(SceneObject& mark)
{
    struct Part {
        float X, Z, Radius;
        Color Paint;
        float Wide = 1;
    };
    // The order matters: each part lies 0.02 above the one before, from 0.12 to 0.24, so the dark
    // parts must follow the bone ones or the bone would cover them.
    constexpr Part parts[] = {{0, 0.1f, 0.42f, Bone},
                              {0, -0.34f, 0.19f, Bone, 1.35f},
                              {-0.17f, 0.06f, 0.12f, Dark},
                              {0.17f, 0.06f, 0.12f, Dark},
                              {0, -0.13f, 0.05f, Dark},
                              {-0.09f, -0.38f, 0.11f, Dark, 0.2f},
                              {0.09f, -0.38f, 0.11f, Dark, 0.2f}};
    SceneObject& skull = engine::The<engine::World>().Make("Skull", &mark);
    float height = 0.1f;
    for (const Part& part : parts)
        AddDisc(skull, height += 0.02f, MakeDisc(part.Radius, 0, part.Paint, {part.X, 0, part.Z}, part.Wide));
}

// The mark is a child of the map but gets its position and scale in world terms, so it keeps its
// size on a scaled map. It starts inactive, and the caller decides when it appears.
SceneObject& BattleLineManager::MakeMark(const engine::MeshRef& mesh, Vec3 position)
{
    SceneObject& mark = engine::The<engine::World>().Make("Mark", &Object());
    mark.SetPosition(position);
    mark.SetScale({1, 1, 1});
    auto& disc = mark.Add<engine::MeshRenderer>();
    disc.SetMesh(mesh);
    disc.OwnMaterial().SetShader("Sign"); // drawn over roofs, and not darkened at night
    mark.SetActive(false);
    return mark;
}

void BattleLineManager::Init(int chapter, int difficulty)
{
    const SceneObject* points = Object().Find("Points");
    if (!points) return;
    std::vector<Vec3> path;
    for (const SceneObject* point : points->Children()) {
        // The road and the marks use the same raised position. The order of the children is the
        // order of the stages: the first child is stage 1.
        m_Points.push_back({point->Position() + Vec3{0, 0.12f, 0}});
        path.push_back(m_Points.back().Position);
    }
    m_Line = &engine::The<engine::World>().Make("Line", &Object()).Add<engine::Line>();
    m_Line->SetPoints(path);
    m_Line->SetWidth(0.22f, 0.22f);
    m_Line->Object().SetActive(false);

    const engine::MeshRef ring = MakeDisc(0.78f, 0.07f, BossRed); // shown under the points of boss stages
    for (const DRChapterStage* stage : engine::The<ChapterManager>().GetHasBossId(chapter, difficulty)) {
        // GetStagePos limits the number to the existing points. Without this test, a boss at stage
        // 12 on a map with 10 points would be marked at stage 10.
        if (stage->StageNumber > Count() || engine::The<ChapterManager>().IsStagePassed(stage->Id)) continue;
        m_Bosses.push_back({GetStagePos(stage->StageNumber)});
        m_Bosses.back().Mark = &MakeMark(ring, m_Bosses.back().Position);
        DrawSkull(*m_Bosses.back().Mark);
    }
}

void BattleLineManager::OnFrame(float) // gives the road the map's current colour, because the map fades in
{
    if (!m_Line) return;
    Color color = engine::The<engine::Shaders>().Get("_SimpleMainCol").Color();
    // Only the colour follows the map; the road keeps its own opacity.
    color.A = 0.85f;
    m_Line->SetColors(color, color);
}

void BattleLineManager::ActivePoint(int stage, bool areAllPassed, std::function<void()> shown)
{
    // This must come first: it stops a routine that is still running and destroys the old marks
    // before m_Points gets new ones.
    Hide();
    // `edge` is a dark ring around the point of the next stage. It separates this point from the arrow above it,
    // which has the same colour.
    const engine::MeshRef passed = MakeDisc(0.42f, 0.1f, PassedColor), locked = MakeDisc(0.36f, 0.1f, LockedColor),
                          next = MakeDisc(0.5f, 0.12f, NextColor), edge = MakeDisc(0.62f, 0.1f, Dark);
    for (int i = 0; i < Count(); ++i) {
        // `stage` counts from 1 and `i` from 0. For stage 3 of 5, points 0 and 1 are passed, point
        // 2 gets the ring and the bright disc, and points 3 and 4 are locked.
        const bool isPassed = areAllPassed || i < stage - 1;
        SceneObject& mark = MakeMark(isPassed         ? passed
                                     : i == stage - 1 ? edge
                                                      : locked,
                                     m_Points[size_t(i)].Position);
        if (!isPassed && i == stage - 1) AddDisc(mark, 0.05f, next);
        m_Points[size_t(i)].Mark = &mark;
    }
    m_ShowScope.Begin();
    // The road grows together with the marks: with 10 points, the third step sets its progress to
    // 0.3. `shown` runs after the last point but before the boss marks appear.
    m_ShowScope.Run([this, shown = std::move(shown)]() -> engine::Routine {
        if (m_Line) m_Line->Object().SetActive(true);
        for (size_t i = 0; i < m_Points.size(); ++i) {
            if (m_Points[i].Mark) m_Points[i].Mark->SetActive(true);
            if (m_Line) m_Line->Override(LineProgress, float(i + 1) / float(m_Points.size()));
            co_await engine::Seconds{0.03f};
        }
        if (shown) shown();
        for (const Point& boss : m_Bosses) {
            if (boss.Mark) boss.Mark->SetActive(true);
        }
    });
}

void BattleLineManager::Hide()
{
    // The routine has to end before the marks go, or it could switch the line and the boss marks
    // on again.
    m_ShowScope.End();
    for (Point& point : m_Points) {
        if (point.Mark) point.Mark->Destroy();
    }
    // Boss marks are only switched off, because Init makes them once and ActivePoint uses them
    // again.
    for (const Point& boss : m_Bosses) {
        if (boss.Mark) boss.Mark->SetActive(false);
    }
    if (m_PassedBoss) m_PassedBoss->Destroy();
    if (m_Line) m_Line->Object().SetActive(false);
}

void BattleLineManager::PassBoss(int stageNumber)
{
    if (m_Points.empty()) return;
    SceneObject& mark = MakeMark(MakeDisc(0.78f, 0.07f, PassedColor), GetStagePos(stageNumber));
    m_PassedBoss = &mark;
    DrawSkull(mark);
    const Vec3 fullScale = mark.LocalScale(); // the scale is not 1, because the map itself is scaled
    // The full scale has to be read before this line shrinks the mark to a hundredth. Growth
    // starts after 0.3 seconds and takes 0.8; it belongs to m_ShowScope, so Hide can stop it.
    mark.SetLocalScale(fullScale * 0.01f);
    mark.SetActive(true);
    engine::LocalScaleTo(m_ShowScope, mark, fullScale, 0.8f).Delay(0.3f).RealTime();
}

Vec3 BattleLineManager::GetCameraPoint() const
{
    const SceneObject* point = Object().Find("CameraPoint");
    return point ? point->Position() : Object().Position() + Vec3{0, 25, -15};
}

Vec3 BattleLineManager::GetBoxPoint() const
{
    const SceneObject* point = Object().Find("BoxPoint");
    // If both child objects are absent, the two offsets add up to (0, -8, -6.5) from the map's own
    // position.
    return point ? point->Position() : GetCameraPoint() + Vec3{0, -33, 8.5f};
}

Vec3 BattleLineManager::GetStagePos(int stage) const
{
    // std::clamp needs a lower limit that is not above the upper one, so an empty list must be
    // handled first. Otherwise stage 0 gives the first point.
    if (m_Points.empty()) return Object().Position();
    return m_Points[size_t(std::clamp(stage, 1, Count()) - 1)].Position;
}

}

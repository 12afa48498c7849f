/*
 * Shows a red area on the ground where a skill is about to hit, and marks the heroes who stand in
 * it. ShowSkillRange and ShowSkillPath pack the area into data and show an entity with it. The
 * entity draws a faint area with an outline once, then grows a second layer over it until
 * CompleteTime has passed and hides itself. RangeNumber_1 is the length or radius, RangeNumber_2
 * the width or the angle in degrees. Drawing and the test for heroes read the same data, so a
 * change to one shape concerns both.
 */
#include "game/battle/combat/skill_range.h"

#include "engine/draw/renderer.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/core/constants.h"
#include "game/core/engine_names.h"

#include <map>
#include <tuple>

namespace game {

using engine::MeshRenderer;
using engine::SceneObject;

namespace {

// Returns the edge of the area on the ground. The skill begins at the origin and points along +z.
std::vector<Vec3> MakeEdge(const ShowSkillRangeData& data)
{
    // The origin is the tip of a sector. A rectangle replaces this list.
    std::vector<Vec3> points{{}};
    if (data.RangeType == SkillDamageCountType::RECTANGLE) {
        const float half = data.RangeNumber_2 / 2, length = data.RangeNumber_1;
        points = {{-half, 0, 0}, {-half, 0, length}, {half, 0, length}, {half, 0, 0}};
        if (data.IsRound) points.clear();
        for (int i = 0; data.IsRound && i < 26; ++i) { // half circles: first at the far end, then at the near end
            const bool isFar = i < 13;
            // Each half circle has 13 points, 15 degrees apart. Subtracting 1 for the near half
            // makes it start at 180 degrees again, where the far half ended, so the gap between
            // the two forms a straight side. The far half covers 0 to 180 degrees, the near half
            // 180 to 360.
            points.push_back(engine::AngleAxis(15.f * float(i - !isFar), engine::Up) * Vec3{-half, 0, 0} +
                             Vec3{0, 0, isFar ? length : 0});
        }
    } else {
        const int pieces = 40;
        for (int i = 0; i <= pieces; ++i) {
            // Spreads 41 points evenly around the forward direction: an angle of 90 runs from -45
            // to 45 in steps of 2.25 degrees.
            const float angle = data.RangeNumber_2 * (float(i) / float(pieces) - 0.5f);
            points.push_back(engine::AngleAxis(angle, engine::Up) * Vec3{0, 0, data.RangeNumber_1});
        }
    }
    return points;
}

constexpr engine::Color Danger{0.94f, 0.31f, 0.235f, 1};

struct Shape {
    std::vector<Vec3> Edge; // points of the area's edge; the last point repeats the first one
    engine::MeshRef Area;
};

struct Shapes { // caches shapes, because the same skills are used again and again
    std::map<std::tuple<SkillDamageCountType, bool, float, float>, Shape> All;
};

Shape MakeShape(const ShowSkillRangeData& data)
{
    std::vector<Vec3> points = MakeEdge(data);
    std::vector<uint32_t> triangles;
    // Builds a fan of triangles around point 0, so the whole area must be visible in straight
    // lines from that point. Four points give the triangles 0, 1, 2 and 0, 2, 3.
    for (uint32_t i = 2; i < points.size(); ++i) triangles.insert(triangles.end(), {0, i - 1, i});
    engine::MeshRef area = engine::Mesh::Make(points, triangles, Danger);
    const bool isRound = data.RangeType != SkillDamageCountType::RECTANGLE && data.RangeNumber_2 >= 360;
    // The mesh above still needs the centre for its fan, so the point is removed only from the
    // outline.
    if (isRound) points.erase(points.begin()); // a full circle needs no corner at its centre
    points.push_back(points.front());
    return {std::move(points), std::move(area)};
}

// The reference is valid until a later call empties the cache, so use it at once and do not store
// it.
const Shape& ShapeOf(const ShowSkillRangeData& data)
{
    constexpr size_t MaxShapes = 200; // each position of a target can need a new shape
    auto& all = The<Shapes>().All;
    // The key holds all the values that MakeEdge and MakeShape read. A new value that affects the
    // shape must be added here, or skills with different areas would share one shape.
    const std::tuple key(data.RangeType, data.IsRound, data.RangeNumber_1, data.RangeNumber_2);
    if (const auto cached = all.find(key); cached != all.end()) return cached->second;
    // Empties the whole cache when it is full instead of tracking which shapes were used last.
    if (all.size() >= MaxShapes) all.clear();
    return all.emplace(key, MakeShape(data)).first->second;
}

MeshRenderer& GetLayer(SceneObject& object, const char* name, float alpha)
{
    SceneObject* child = object.Find(name);
    if (!child) {
        child = &The<engine::World>().Make(name, &object);
        child->Add<MeshRenderer>().SetSharedMaterial(engine::Material::Make("Notice"));
    }
    auto& layer = child->Need<MeshRenderer>();
    layer.OwnMaterial().Set("_FadeAlpha", alpha); // set each time, because hiding the object removes the value
    return layer;
}

}

void ShowSkillRange::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    // Throws if the entity is shown with data of another type. The pointer is kept, so the data
    // must live as long as the area is shown.
    m_Data = &dynamic_cast<ShowSkillRangeData&>(data);
    m_ShowTime = 0;
    // Must come before the two lines below, because Draw sets the alpha of both layers to 0.
    Draw();
    GetLayer(Object(), "Area", 0.3f);
    SceneObject& fill = GetLayer(Object(), "Fill", 0.4f).Object();
    // The fill starts with size 0 and lies slightly above the area, so that the two do not share
    // one plane.
    fill.SetLocalScale({});
    fill.SetLocalPosition({0, 0.01f, 0});
}

bool ShowSkillRange::Covers(Vec3 position) const
{
    const Vec3 from = Object().Position().Horizontal(), forward = Object().Forward();
    if (m_Data->IsRound) {
        // Finds the nearest point on the middle line and compares the distance with half the
        // width. With length 10 and width 4, a hero 12 m ahead is measured from the far end, 2 m
        // away, and is just inside.
        const float along = std::clamp(Dot(position.Horizontal() - from, forward), 0.f, m_Data->RangeNumber_1);
        return Distance(position.Horizontal(), from + forward * along) <= m_Data->RangeNumber_2 / 2;
    }
    return m_Data->RangeType == SkillDamageCountType::RECTANGLE
               ? IsIn(Rectangle{from, forward, m_Data->RangeNumber_1, m_Data->RangeNumber_2}, position.Horizontal())
               : IsIn(Sector{from, forward, m_Data->RangeNumber_1, m_Data->RangeNumber_2}, position.Horizontal());
}

void ShowSkillRange::Draw()
{
    const Shape& shape = ShapeOf(*m_Data);
    for (const char* layer : {"Area", "Fill"}) GetLayer(Object(), layer, 0).SetMesh(shape.Area);
    // The child exists, because GetLayer in the loop above created it if needed.
    auto& line = Object().Find("Area")->GetOrAdd<engine::Line>();
    // The edge points are relative to the object, so the outline follows its position and
    // rotation.
    line.SetLocal(true);
    line.SetPoints(shape.Edge);
    line.SetWidth(0.14f, 0.14f);
    line.SetColors(Danger, Danger);
}

void ShowSkillRange::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    m_ShowTime += elapsed;
    for (RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) {
        // Runs before the area can be hidden, so heroes are marked in the last step too.
        if (Covers(hero->Object().Position())) hero->MarkInDangerArea();
    }
    // If CompleteTime is 0, the red area is hidden immediately.
    const float progress = m_Data->CompleteTime > 0 ? m_ShowTime / m_Data->CompleteTime : 1;
    if (progress >= 1) return HideSelf();
    const bool isRectangle = m_Data->RangeType == SkillDamageCountType::RECTANGLE;
    // A rectangle fills along its length at full width, a sector grows outwards from its tip.
    // After 0.5 of 2 seconds, a quarter of the length or radius is filled.
    Object().Find("Fill")->SetLocalScale({isRectangle ? 1 : progress, 1, progress});
}

namespace {
std::shared_ptr<ShowSkillRangeData> MakeRange(float showTime, Vec3 showPoint, SkillDamageCountType rangeType,
                                              float range1, float range2, Vec3 dir)
{
    auto data = engine::MakePooled<ShowSkillRangeData>();
    // Raised a little so that the area lies above the ground point.
    data->Position = showPoint + engine::Up * 0.18f;
    data->Rotation = engine::LookRotation(dir);
    data->RangeType = rangeType;
    data->RangeNumber_1 = range1;
    data->RangeNumber_2 = range2;
    data->CompleteTime = showTime;
    data->TargetLayer = Constant::Layer::PlayerLayerMask;
    return data;
}
}

void SkillUtility::ShowSkillRange(float showTime, Vec3 showPoint, SkillDamageCountType rangeType, float range1,
                                  float range2, Vec3 dir)
{
    // The class name needs its namespace here, because inside this function the plain name means
    // the function.
    The<engine::Entities>().Show<game::ShowSkillRange>(
        MakeRange(showTime, showPoint, rangeType, range1, range2, dir));
}

void SkillUtility::ShowSkillPath(float showTime, Vec3 from, Vec3 to, float radius)
{
    const Vec3 offset = (to - from).Horizontal();
    // The path ignores height. From (0, 0, 0) to (3, 0, 4) with radius 1, it is 5 long and 2 wide,
    // and the round ends reach 1 m further. If both points coincide, a fixed direction replaces
    // the missing one and the area becomes a circle.
    const auto data = MakeRange(showTime, from, SkillDamageCountType::RECTANGLE, Length(offset), 2 * radius,
                                offset == Vec3{} ? engine::Forward : offset);
    // Set before Show, because the shape is chosen when the entity appears.
    data->IsRound = true;
    The<engine::Entities>().Show<game::ShowSkillRange>(data);
}

}

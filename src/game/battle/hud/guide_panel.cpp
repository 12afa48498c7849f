#include "game/battle/hud/guide_panel.h"

#include "engine/gui/gui.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/hud_events.h"
#include "game/save/views/pictures.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

const char* DirectionItem(GuideTypeEnum type, int iconId)
{
    using enum GuideTypeEnum;
    switch (type) {
    case LittleMonster: return "Battle/battle_direction_monsterItem";
    case EliteMonster: return "Battle/battle_direction_eliteItem";
    case SpiderCocoon: return "Battle/battle_direction_spiderCocoon";
    case StoryCollection:
        return iconId == GuardedCarIcon ? "Battle/battle_direction_storyCar"
                                        : "Battle/battle_direction_storyCollection";
    case RoleCompose: return "Battle/battle_direction_role";
    case AirBox: break;
    default: return "Battle/battle_direction_bossItem";
    }
    switch (AirDropItemTypeEnum(iconId)) {
    case AirDropItemTypeEnum::FROZON: return "Battle/battle_direction_xuehua";
    case AirDropItemTypeEnum::STOP_TIME: return "Battle/battle_direction_shalou";
    case AirDropItemTypeEnum::SUPER_BOMB: return "Battle/battle_direction_huojian";
    case AirDropItemTypeEnum::TEAM_STRENGTH: return "Battle/battle_direction_yaoji";
    default: return "Battle/battle_direction_airbox";
    }
}

// Returns a target's screen position. Target behind the camera: uses a point near the leader, towards the target.
std::optional<Vec2> OnScreen(Vec3 position, Vec3 leader)
{
    constexpr float Near = 15; // metres: points this close to the leader are always in front of the camera
    const auto& gui = The<engine::Gui>();
    const auto point = gui.FromWorld(position);
    return point ? point : gui.FromWorld(leader + Normalize(position - leader) * Near);
}

}

void BattleFormPointGuidePanel::Bind()
{
    On<BattleShowGuidePointEventArgs>([this](const BattleShowGuidePointEventArgs& event) { Show(event); });
}

void BattleFormPointGuidePanel::OnOpened()
{
    for (Indicator& indicator : m_Indicators) {
        indicator.IsSpare = true;
        indicator.Item->SetVisible(false);
    }
}

void BattleFormPointGuidePanel::Update(float, float realElapsed)
{
    m_CoveredAreas = FadeCoveringSigns(*Root().Parent(), realElapsed);
    const Vec2 corner{Root().X(), Root().Y()};
    for (ScreenArea& area : m_CoveredAreas) area = {area.Min - corner, area.Max - corner};
}

void BattleFormPointGuidePanel::Show(const BattleShowGuidePointEventArgs& event)
{
    const RoleBase* hero = The<BattleManager>().GetMainRole();
    if (!hero) return;
    const Vec3 from = hero->Object().Position();
    const float width = Root().Width(), height = Root().Height();
    for (Indicator& indicator : m_Indicators) indicator.IsSpare |= indicator.Type == event.GuideType;
    for (const GuidePoint& target : event.ShowPointDict) {
        const auto there = OnScreen(target.Position, from);
        if (!there) continue;
        const Vec2 point = *there - Vec2{Root().X(), Root().Y()};
        if (point.X >= 0 && point.X <= width && point.Y >= 0 && point.Y <= height) continue; // visible, no marker
        MoveIndicator(GetIndicator(event.GuideType, target.IconId, point), point, Distance(from, target.Position));
    }
    for (Indicator& indicator : m_Indicators) {
        if (indicator.IsSpare) indicator.Item->SetVisible(false);
    }
}

BattleFormPointGuidePanel::Indicator& BattleFormPointGuidePanel::GetIndicator(GuideTypeEnum type, int iconId,
                                                                              Vec2 point)
{
    const char* component = DirectionItem(type, iconId);
    // cost of reusing a marker: distance from its previous target
    const auto change = [&](const Indicator& indicator) {
        if (!indicator.IsSpare || indicator.Component != std::string_view(component)) return 2e9f;
        return indicator.Item->IsVisible() ? Length(indicator.Point - point) : 1e9f;
    };
    auto found = std::min_element(m_Indicators.begin(), m_Indicators.end(),
                                  [&](const Indicator& a, const Indicator& b) { return change(a) < change(b); });
    if (found == m_Indicators.end() || change(*found) > 1e9f) {
        found = m_Indicators.insert(m_Indicators.end(), {component, &Root().Add(component)});
        found->Item->SetVisible(false);
    }
    found->Type = type;
    found->IsSpare = false;
    found->Point = point;
    Widget* face = std::exchange(found->IconId, iconId) == iconId ? nullptr : found->Item->Find("icon");
    if (face) face->SetPicture(Pictures::RoleIcon(iconId));
    return *found;
}

std::optional<Vec2> BattleFormPointGuidePanel::FindFreePosition(const Indicator& indicator, Vec2 wished,
                                                                bool isAtSide) const
{
    const auto areaAt = [](const Indicator& marker, Vec2 middle) {
        constexpr float Solid = 0.76f; // share of a marker's width and height that hides what is behind it
        const Vec2 half = Vec2{marker.Item->Width(), marker.Item->Height()} * (Solid / 2);
        return ScreenArea{middle - half, middle + half};
    };
    ScreenAreas covered = m_CoveredAreas;
    for (const Indicator& other : m_Indicators) {
        if (&other == &indicator) break; // the following markers avoid this one
        if (other.Item->IsVisible()) covered.push_back(areaAt(other, other.Destination));
    }
    // The nearest free position is the wished one, or directly beside an area.
    engine::PooledVector<Vec2> positions{wished};
    const Vec2 distanceToArea = areaAt(indicator, {}).Max + Vec2{1, 1}; // 1: a gap, because of rounding errors
    for (const ScreenArea& area : covered) {
        for (const Vec2 beside : {area.Min - distanceToArea, area.Max + distanceToArea})
            positions.push_back(isAtSide ? Vec2{wished.X, beside.Y} : Vec2{beside.X, wished.Y});
    }
    std::erase_if(positions, [&](Vec2 position) {
        return position != ClampToPanel(*indicator.Item, position) ||
               areaAt(indicator, position).OverlapsAny(covered);
    });
    // A marker changes to the other side of an area only if that is much nearer.
    const auto distance = [&](Vec2 position) {
        return Length(position - wished) + Length(position - indicator.Destination);
    };
    const auto nearest = std::min_element(positions.begin(), positions.end(),
                                          [&](Vec2 a, Vec2 b) { return distance(a) < distance(b); });
    return nearest == positions.end() ? std::nullopt : std::optional(*nearest);
}

// Returns the position of a marker's middle that is nearest to `point` while the whole marker is in this panel.
Vec2 BattleFormPointGuidePanel::ClampToPanel(const Widget& item, Vec2 point) const
{
    const Vec2 half = Vec2{item.Width(), item.Height()} * 0.5f;
    return {std::clamp(point.X, half.X, Root().Width() - half.X),
            std::clamp(point.Y, half.Y, Root().Height() - half.Y)};
}

// Places a marker at the edge of the screen. A marker without an arrow is placed on a ring around the centre of the
// screen instead.
void BattleFormPointGuidePanel::MoveIndicator(Indicator& indicator, Vec2 point, float distance)
{
    Widget& item = *indicator.Item;
    const Vec2 whole{Root().Width(), Root().Height()}, offset = point - whole * 0.5f;
    Widget* arrow = indicator.Type == GuideTypeEnum::RoleCompose ? nullptr : item.Find("arrow");
    Vec2 middle =
        arrow ? ClampToPanel(item, point) : whole * 0.5f + Normalize(offset) * (whole.X - item.Width()) * 0.5f;
    if (!item.IsVisible()) indicator.Destination = middle;
    const auto free =
        FindFreePosition(indicator, middle, std::abs(offset.X) * whole.Y > std::abs(offset.Y) * whole.X);
    middle = indicator.Destination = free.value_or(middle);
    // In each update, a marker moves by the share Smoothing of the distance to its new position, but at most by
    // MaxStep units. If the distance is Far units or more, the marker fades in at its new position instead.
    constexpr float Far = 200, Smoothing = 0.15f, MaxStep = 10;
    const Vec2 before{item.X() + item.Width() / 2, item.Y() + item.Height() / 2};
    const float remaining = Length(middle - before);
    const bool isNew = !item.IsVisible() || remaining >= Far;
    if (!isNew) middle = engine::Lerp(before, middle, std::min(Smoothing, MaxStep / std::max(remaining, 1.f)));
    item.SetAlpha(isNew ? 0 : engine::Lerp(item.Alpha(), free ? 1 : CoveringSignAlpha, Smoothing));
    const float angle = engine::Degrees(std::atan2(point.Y - middle.Y, point.X - middle.X));
    item.SetVisible(true);
    item.SetMiddle(middle);
    if (arrow)
        arrow->SetRotation(angle);
    else if (Widget* pointer = item.Find("bigArrow")) // the picture of this arrow points up, so add 90°
        pointer->SetRotation(angle + 90);
    Widget* metres = item.Find("dir");
    if (metres && std::exchange(indicator.Metres, int(distance)) != int(distance))
        metres->SetText(Format("{0}[size=15]M[/size]", int(distance))); // small, so that it does not read as millions
}

}

#include "game/battle/hud/guide_panel.h"

#include "engine/gui/gui.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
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
    m_Skills = &Root().Parent()->At("roleItemPanel");
    for (const char* message : {"MonsterIcon", "battleReportPanel"})
        m_Messages.push_back(&Root().Parent()->At(message));
    On<BattleShowGuidePointEventArgs>([this](const BattleShowGuidePointEventArgs& event) { Show(event); });
}

void BattleFormPointGuidePanel::OnOpened()
{
    for (Indicator& indicator : m_Indicators) {
        indicator.IsSpare = true;
        indicator.Item->SetVisible(false);
    }
    m_Friends.clear(); // recruits of the previous battle
}

void BattleFormPointGuidePanel::Show(const BattleShowGuidePointEventArgs& event)
{
    const RoleBase* hero = The<BattleManager>().GetMainRole();
    if (!hero) return;
    const Vec3 from = hero->Object().Position();
    const float width = Root().Width(), height = Root().Height();
    for (Indicator& indicator : m_Indicators) indicator.IsSpare |= indicator.Type == event.GuideType;
    if (event.GuideType == GuideTypeEnum::RoleCompose) m_Friends = event.ShowPointDict;
    if (event.GuideType == GuideTypeEnum::StoryCollection) FadeSkills(event.ShowPointDict);
    if (!event.ShowPointDict.empty()) FindFightersOnScreen(from);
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

void BattleFormPointGuidePanel::FadeSkills(const GuidePoints& gears)
{
    // The skill cards fade to the opacity `Clear` while a gear is behind them or less than `Ring` units away. Each
    // call changes the opacity by the share Smoothing of the remaining difference.
    constexpr float Ring = 60, Clear = 0.3f, Smoothing = 0.15f;
    auto& gui = The<engine::Gui>();
    const Vec2 corner = m_Skills->PointIn(gui.Root());
    const bool isBelow = std::any_of(gears.begin(), gears.end(), [&](const GuidePoint& gear) {
        const auto at = gear.IconId == GuardedCarIcon ? std::nullopt : gui.FromWorld(gear.Position);
        return at && at->X > corner.X - Ring && at->X < corner.X + m_Skills->Width() + Ring &&
               at->Y > corner.Y - Ring && at->Y < corner.Y + m_Skills->Height() + Ring;
    });
    m_Skills->SetAlpha(engine::Lerp(m_Skills->Alpha(), isBelow ? Clear : 1, Smoothing));
}

void BattleFormPointGuidePanel::FindFightersOnScreen(Vec3 leader)
{
    m_FighterPositions.clear();
    const auto add = [this](Vec3 feet) {
        // Markers avoid the chests of fighters, which are Breast metres above the feet. This includes fighters
        // outside the screen, up to Sight interface units to its left or right.
        constexpr float Breast = 1.1f, Sight = 100;
        const auto seen = The<engine::Gui>().FromWorld(feet + Vec3{0, Breast, 0});
        if (!seen) return;
        const Vec2 position = *seen - Vec2{Root().X(), Root().Y()};
        if (position.X > -Sight && position.X < Root().Width() + Sight) m_FighterPositions.push_back(position);
    };
    for (const Enemy* enemy : The<BattleManager>().BattleEnemyManager().GetEnemyBySight(leader, 30))
        add(enemy->Object().Position());
    for (const GuidePoint& waiting : m_Friends) add(waiting.Position);
}

// Moves a marker along the screen's edge until it covers no fighter. Returns a lower opacity if it still covers one.
float BattleFormPointGuidePanel::AvoidFighters(Indicator& indicator, Vec2& middle, float room, bool isBeside) const
{
    const auto nearest = [this](Vec2 position) {
        const auto found =
            std::min_element(m_FighterPositions.begin(), m_FighterPositions.end(),
                             [position](Vec2 a, Vec2 b) { return Length(a - position) < Length(b - position); });
        return found == m_FighterPositions.end() ? Vec2{1e4f, 1e4f} : *found;
    };
    const Vec2 gap = middle - nearest(middle);
    if (Length(gap) > room * 1.3f) indicator.Side = 0;
    if (Length(gap) < room) {
        const float along = isBeside ? gap.Y : gap.X, across = isBeside ? gap.X : gap.Y;
        if (indicator.Side == 0) indicator.Side = std::copysign(1.f, along);
        const float step = indicator.Side * std::sqrt(room * room - across * across) - along;
        const float half = indicator.Item->Width() / 2;
        if (isBeside)
            middle.Y = std::clamp(middle.Y + step, half, Root().Height() - half);
        else
            middle.X = std::clamp(middle.X + step, half, Root().Width() - half);
    }
    return Length(middle - nearest(middle)) < room * 0.9f ? 0.5f : 1;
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

// Moves a marker up or down, so that no message at the left edge covers it.
void BattleFormPointGuidePanel::AvoidMessages(Vec2& middle, Vec2 half) const
{
    for (const Widget* message : m_Messages) {
        const Vec2 corner = message->PointIn(Root());
        const float top = corner.Y - half.Y, bottom = corner.Y + message->Height() + half.Y;
        if (!message->IsShown() || middle.X - half.X > corner.X + message->Width()) continue;
        if (middle.Y > top && middle.Y < bottom) middle.Y = middle.Y - top < bottom - middle.Y ? top : bottom;
    }
}

// Places a marker at the edge of the screen. A marker without an arrow is placed on a ring around the centre of the
// screen instead. Markers never cover the skill cards.
void BattleFormPointGuidePanel::MoveIndicator(Indicator& indicator, Vec2 point, float distance)
{
    Widget& item = *indicator.Item;
    const Vec2 whole{Root().Width(), Root().Height()}, half = Vec2{item.Width(), item.Height()} * 0.5f;
    if (!item.IsVisible()) indicator.Side = 0;
    Widget* arrow = indicator.Type == GuideTypeEnum::RoleCompose ? nullptr : item.Find("arrow");
    const Vec2 offset = point - whole * 0.5f;
    Vec2 middle =
        arrow ? Vec2{std::clamp(point.X, half.X, whole.X - half.X), std::clamp(point.Y, half.Y, whole.Y - half.Y)}
              : whole * 0.5f + Normalize(offset) * (whole.X * 0.5f - half.X);
    float alpha = AvoidFighters(indicator, middle, half.X,
                                arrow && std::abs(offset.X) * whole.Y > std::abs(offset.Y) * whole.X);
    const Widget& skills = *m_Skills;
    const Vec2 corner = skills.PointIn(Root());
    const bool isBeside = middle.Y + half.Y < corner.Y || middle.Y - half.Y > corner.Y + skills.Height();
    if (skills.IsShown() && !isBeside) middle.X = std::min(middle.X, corner.X - half.X);
    AvoidMessages(middle, half);
    // In each update, a marker moves by the share Smoothing of the distance to its new position. If this distance is
    // Far units or more, the marker jumps there.
    constexpr float Far = 200, Smoothing = 0.15f;
    const Vec2 before = Vec2{item.X(), item.Y()} + half;
    if (item.IsVisible() && Length(middle - before) < Far) {
        middle = engine::Lerp(before, middle, Smoothing);
        alpha = engine::Lerp(item.Alpha(), alpha, Smoothing);
    }
    item.SetAlpha(alpha);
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

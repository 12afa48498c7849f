/*
 * Finds the screen areas taken up by figures, tips and signs, and fades signs that cover something
 * more important. FadeCoveringSigns collects the areas in order of importance: figures and tips
 * first, then two groups of signs. Each group is tested against what was collected before it and
 * then joins the list, so the order of the calls decides which sign gives way. The full list goes
 * back to the caller.
 */
#include "game/battle/hud/sign_areas.h"

#include "engine/app/entity.h"
#include "engine/app/forms.h"
#include "engine/gui/gui.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/story_collection.h"
#include "game/battle/population/battle_role_compose_entity.h"
#include "game/battle/population/battle_role_group.h"
#include "game/core/form_ids.h"

#include <algorithm>

namespace game {

using engine::Widget;

static ScreenArea AreaOf(const Widget& sign)
{
    const Widget& screen = The<engine::Gui>().Root();
    // Both corners are converted to the root widget's coordinates, so that areas from different
    // forms can be compared.
    return {sign.PointIn(screen), sign.PointIn(screen, {sign.Width(), sign.Height()})};
}

static void AddTips(ScreenAreas& areas)
{
    for (const auto& [id, message] : {std::pair{UIFormId::InfoTipForm, "tip"}, {UIFormId::BossWarningForm, "band"}}) {
        const engine::Form* form = The<engine::Forms>().Find(id);
        if (form && form->RootWidget()->At(message).IsShown())
            areas.push_back(AreaOf(form->RootWidget()->At(message)));
    }
}

static void AddFigures(ScreenAreas& areas)
{
    const auto add = [&areas](const engine::SceneObject& object) {
        constexpr float Height = 1.8f, HalfWidth = 0.2f; // metres; share of the height
        const auto& gui = The<engine::Gui>();
        const auto feet = gui.FromWorld(object.Position()),
                   head = gui.FromWorld(object.Position() + Vec3{0, Height, 0});
        if (!feet || !head) return; // behind the camera
        // The width follows from the height on the screen, so it shrinks with distance. Feet at Y
        // 500 and head at Y 400 give 20 to each side, an area 40 wide and 100 high.
        const Vec2 side{(feet->Y - head->Y) * HalfWidth, 0};
        areas.push_back({*head - side, *feet + side});
    };
    for (const RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) add(hero->Object());
    for (const engine::Entity* drop : The<engine::Entities>().InGroup("Drop")) {
        // Of the drops, only recruits and story collection items count as figures; signs may cover
        // the others.
        const bool isRecruit = dynamic_cast<const BattleRoleComposeEntity*>(drop);
        if (isRecruit || dynamic_cast<const BattleStorySearchCollectionEntity*>(drop)) add(drop->Object());
    }
}

// Makes these signs transparent while they cover one of the areas. Then adds their own areas.
static void AddSigns(const engine::PooledVector<Widget*>& signs, ScreenAreas& areas, float realElapsed)
{
    // Share of the remaining change per second. Signs become opaque slowly, so that they do not flicker while heroes
    // walk past.
    constexpr float ToTransparent = 6, ToOpaque = 0.8f;
    // A copy, because the list grows in the loop: signs of the same group must not fade because of
    // each other.
    const ScreenAreas covered = areas;
    for (Widget* sign : signs) {
        const ScreenArea area = AreaOf(*sign);
        const bool isCovering = area.OverlapsAny(covered);
        // A frame of 0.05 seconds covers 0.3 of the way to transparent, but only 0.04 of the way
        // back. The limit of 1 keeps a long frame from overshooting.
        const float share = std::min(realElapsed * (isCovering ? ToTransparent : ToOpaque), 1.f);
        // A hidden sign is reset to opaque, so that it does not start out faded when it appears
        // again.
        sign->SetAlpha(sign->IsShown() ? engine::Lerp(sign->Alpha(), isCovering ? CoveringSignAlpha : 1, share) : 1);
        if (sign->IsShown()) areas.push_back(area);
    }
}

ScreenAreas FadeCoveringSigns(Widget& battleForm, float realElapsed)
{
    ScreenAreas areas;
    AddFigures(areas);
    AddTips(areas);
    AddSigns({&battleForm.At("ComposeSign"), &battleForm.At("BossPopupBubble")}, areas, realElapsed);
    engine::PooledVector<Widget*> signs{&battleForm.At("MonsterIcon"), &battleForm.At("battleReportPanel")};
    Widget &skills = battleForm.At("roleItemPanel"), &cards = skills.At("cards");
    // The icons are tested one by one, so only the cards that cover something fade, not the whole
    // panel.
    for (int i = 0; i < cards.ChildCount(); ++i) signs.push_back(&cards.Child(i).At("icon"));
    AddSigns(signs, areas, realElapsed);
    // Added after the fading, or the card icons would count as covering their own panel.
    if (skills.IsShown()) areas.push_back(AreaOf(skills)); // cards move everywhere in this panel
    return areas;
}

}

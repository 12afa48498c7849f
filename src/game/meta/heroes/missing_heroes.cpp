/*
 * Decides from a table of conditions whether a hero the player lacks appears in the hero list. A
 * hero's conditions must all hold, and those left out of its entry count as met.
 */
#include "game/meta/heroes/missing_heroes.h"

#include "game/core/engine_names.h"
#include "game/core/enums/heroes.h"
#include "game/meta/function_unlock.h"
#include "game/meta/mall/mall_manager.h"
#include "game/sdk/sdk_component.h"

#include <algorithm>
#include <iterator>
#include <optional>

namespace game {

namespace {
struct Rule {
    int RoleId;
    bool NeedsShop;
    std::optional<Function> RequiredFunction = {};
    int Gift = 0; // id of a pack: while it is on sale, the hero is not listed; 0: no pack
};
// Omitted members keep their defaults: Julia needs only the shop, with no function and no pack.
constexpr Rule Rules[] = {{HeroId::Daric, false, Function::DaricGift},
                          {HeroId::Jarrow, true, Function::Vip},
                          {HeroId::Daisy, true, Function::FirstCharge},
                          {HeroId::Omega, true, Function::OmegaGift},
                          {HeroId::Julia, true},
                          {HeroId::Jero, true, Function::Vip},
                          {HeroId::Rosalia, true, {}, FirstImpulseModule::Newcomer},
                          {HeroId::Orissa, true}};
}

bool IsMissingHeroListed(int roleId)
{
    const auto rule =
        std::find_if(std::begin(Rules), std::end(Rules), [&](const Rule& one) { return one.RoleId == roleId; });
    // Heroes without an entry in the table have no conditions.
    if (rule == std::end(Rules)) return true;
    // For example, Rosalia is listed when the shop switch is on and the Newcomer pack is no longer
    // offered. Daric ignores the switch and waits for the function DaricGift.
    return (!rule->NeedsShop || The<SDKComponent>().GetInpSwitch()) &&
           (!rule->RequiredFunction || IsUnlocked(*rule->RequiredFunction)) &&
           (!rule->Gift || !The<MallManager>().FirstGift.HasFirstGift(rule->Gift));
}

}

/*
 * Leads from a Jump to an open page. GoTo looks up the route, refuses it if the page is hidden or
 * locked, and otherwise opens it together with the lobby behind it. Pages that are tabs of the
 * lobby are not opened here: MenuForm receives the tab's number and opens them itself. Sources of
 * items arrive as numbers, which JumpToSource translates so that they pass through the same
 * checks. RequireItems builds on this when the player lacks something.
 */
#include "game/lobby/go_to.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/core/engine_names.h"
#include "game/core/enums/modes.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/progress.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/chapter_map.h"
#include "game/lobby/ready_data.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/prop_info_data.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/battle_pass_manager.h"
#include "game/meta/mall/mall_target.h"
#include "game/sdk/sdk_component.h"

#include <algorithm>

namespace game {

using engine::Text;

namespace {

// One row for each page. `Form` also decides the lobby tab, the hiding and part of the lock check,
// so it must be right even where `Open` does the opening. WhyLocked reads `A` as well: a value
// from DailyMissionId::HeroExp upwards counts as a mission, so arguments with another meaning must
// stay below it.
struct Route {
    using enum UIFormId;
    Jump To;
    UIFormId Form;               // the form that shows the page
    void (*Open)(int, int) = {}; // called with A and B; null: opens the form without data
    int A = 0, B = 0;            // arguments of Open: difficulty, mission, kind of pass, or position in the shop
    // function that must be unlocked; missions also require a player level
    std::optional<Function> RequiredFunction = {};
    static const Route All[];
};

void OpenMenuMain(int difficulty, int)
{
    // Switches the map first, so that the lobby behind the team page shows the same difficulty.
    The<ChapterMap>().SwitchDiff(difficulty);
    OpenMenuReadyBattleForm(The<ChapterManager>().GetUnlockedHighestStageId(difficulty));
}
void ShowMap(int difficulty, int)
{
    // All stages are passed: open the team page of the last one.
    if (The<ChapterManager>().GetStageToPlay(difficulty) == 0) return OpenMenuMain(difficulty, 0);
    // Nothing needs to be opened here, because GoTo opens MenuForm after this call.
    The<ChapterMap>().SwitchDiff(difficulty);
}
void OpenDialyMisson(int mission, int)
{
    The<engine::Forms>().Open(UIFormId::DailyMissionDetailsForm, GetDailyMissionInfo(mission));
}
// Only leaves a note of the wanted position, for example {0, 2} for StarShop. GoTo then opens the
// shop as a tab through MenuForm, so the note must be written before that.
void OpenMall(int area, int rolePanel) { The<MallTarget>() = {area, rolePanel}; }
void OpenBattlePass(int type, int) { The<engine::Forms>().Open(UIFormId::BattlePass, type); }

// Find searches by `To`, so the order of the rows is free. A battle pass row needs a
// RequiredFunction, because WhyLocked takes the tip from it even when another condition locked the
// pass.
const Route Route::All[] = {
    {Jump::Chapter, MenuReadyBattleForm, OpenMenuMain, StageDifficulty::Normal},
    {Jump::HardChapter, MenuReadyBattleForm, OpenMenuMain, StageDifficulty::Hard, 0, Function::HardMode},
    {Jump::Map, MenuForm, ShowMap, StageDifficulty::Normal},
    {Jump::HardMap, MenuForm, ShowMap, StageDifficulty::Hard, 0, Function::HardMode},
    {Jump::Tasks, TaskFrom, {}, 0, 0, Function::Task},
    {Jump::OffLine, OffLineRewardForm, {}, 0, 0, Function::OffLine},
    {Jump::Signin, SigninForm, {}, 0, 0, Function::Signin},
    {Jump::Bag, BackpackForm, {}, 0, 0, Function::Sidebar},
    {Jump::MoneyMission, DailyMissionDetailsForm, OpenDialyMisson, DailyMissionId::Money, 0, Function::Adventure},
    {Jump::ExpMission, DailyMissionDetailsForm, OpenDialyMisson, DailyMissionId::HeroExp, 0, Function::Adventure},
    {Jump::BreakthroughMission, DailyMissionDetailsForm, OpenDialyMisson, DailyMissionId::Breakthrough, 0,
     Function::Adventure},
    {Jump::TrialLand, TrialLandForm, {}, DailyMissionId::TrialLand, 0, Function::Adventure},
    {Jump::Adventure, DailyMissionForm, {}, 0, 0, Function::Adventure},
    {Jump::Relics, RelicForm, {}, 0, 0, Function::Relic},
    {Jump::Roles, RoleForm, {}, 0, 0, Function::Role},
    {Jump::Recruit, RecruitForm, {}, 0, 0, Function::Relic},
    {Jump::HeroShop, MallForm, OpenMall, 0, 0, Function::Shop},
    {Jump::WeaponShop, MallForm, OpenMall, 0, 1, Function::Shop},
    {Jump::StarShop, MallForm, OpenMall, 0, 2, Function::Shop},
    {Jump::MaterialShop, MallForm, OpenMall, 0, 3, Function::Shop},
    {Jump::SkillShop, MallForm, OpenMall, 0, 4, Function::Shop},
    {Jump::KeyShop, MallForm, OpenMall, 0, 5, Function::Shop},
    {Jump::BoxShop, MallForm, OpenMall, 1, 0, Function::Shop},
    {Jump::VideoShop, MallForm, OpenMall, 2, 0, Function::Shop},
    {Jump::DiamondShop, MallForm, OpenMall, 3, 0, Function::Shop},
    {Jump::TrialLandShop, MallForm, OpenMall, 4, 0, Function::TrialLandShop},
    {Jump::BattlePass, BattlePass, {}, 0, 0, Function::BattlePassStar},
    {Jump::StarPass, BattlePass, OpenBattlePass, int(PassType::Star), 0, Function::BattlePassStar},
    {Jump::BreakthroughPass, BattlePass, OpenBattlePass, int(PassType::Breakthrough), 0,
     Function::BattlePassBreakThrough},
    {Jump::SkillPass, BattlePass, OpenBattlePass, int(PassType::Skill), 0, Function::BattlePassSkill},
};

// The position is the meaning: source 3 leads to OffLine and source 10 to HeroShop. Inserting an
// entry in the middle would redirect the sources behind it; new ones belong at the end.
constexpr Jump SourceJumps[] = { // index: PropGetWayEnum
    Jump::None,         Jump::Chapter,    Jump::Tasks,        Jump::OffLine,
    Jump::MoneyMission, Jump::ExpMission, Jump::HardChapter,  Jump::BreakthroughMission,
    Jump::BoxShop,      Jump::TrialLand,  Jump::HeroShop,     Jump::BoxShop,
    Jump::BattlePass,   Jump::Bag,        Jump::MaterialShop, Jump::BreakthroughPass,
    Jump::HeroShop,     Jump::StarShop,   Jump::StarPass,     Jump::SkillPass,
    Jump::WeaponShop,   Jump::SkillShop,  Jump::VideoShop};

// MenuMain doubles as the answer for a form that is no tab, and GoTo relies on that to decide
// whether it must open the form itself.
MenuPanelIndexEnum PageOf(UIFormId form) // tab of the lobby that opens this form
{
    using enum UIFormId;
    switch (form) {
    case RelicForm: return MenuPanelIndexEnum::Relic;
    case DailyMissionForm: return MenuPanelIndexEnum::Adventure;
    case RoleForm: return MenuPanelIndexEnum::Role;
    case MallForm: return MenuPanelIndexEnum::Mall;
    default: return MenuPanelIndexEnum::MenuMain;
    }
}

// Returns the reason why the page is still locked. Empty: the page is unlocked.
std::string WhyLocked(const Route& route)
{
    // Comes first, so a page whose form does not exist is reported as locked, whatever its
    // function says.
    if (!The<engine::Forms>().Has(route.Form)) return Text("text_main_prompt_unlock");
    // The star pass has its own unlock condition; all other passes share one.
    const bool isOpen = route.Form == UIFormId::BattlePass && route.A != int(PassType::Star)
                            ? The<FunctionUnlockManager>().IsBattlePassUnlock()
                            : !route.RequiredFunction || IsUnlocked(*route.RequiredFunction);
    if (!isOpen) return GetUnlockTip(*route.RequiredFunction);
    // A negative level in the row keeps the mission locked for everybody. With level 10, a player
    // at level 8 gets the tip, and one at level 10 passes.
    if (route.A >= DailyMissionId::HeroExp) {
        const int level = engine::Rows<DRDailyMissionBase>().Get(route.A).UnlockPlayerLevel;
        return level >= 0 && PlayerLevel() >= level ? "" : GetUnlockTip({level});
    }
    // Unlocking the function is not enough for the hard pages: while no hard chapter is open, the
    // highest id is 0 and the page stays locked.
    const bool isHard = route.RequiredFunction == Function::HardMode;
    return isHard && The<ChapterManager>().GetHighestUnlockChapterId(StageDifficulty::Hard) == 0
               ? Text("text_main_prompt_unlock")
               : "";
}

// Returns null for Jump::None, which has no row. The pointer leads into the static table and stays
// valid.
const Route* Find(Jump to)
{
    const auto route =
        std::find_if(std::begin(Route::All), std::end(Route::All), [to](const Route& one) { return one.To == to; });
    return route == std::end(Route::All) ? nullptr : route;
}

// Closes pages that would cover the lobby's bar, because the player needs the bar to go back.
void CloseAboveLobby()
{
    auto& forms = The<engine::Forms>();
    for (const engine::Form* form : forms.OpenedForms()) {
        if (form->Group() == "Middle" && form->Id() != int(UIFormId::MenuForm)) forms.Close(form->Id());
    }
}

bool IsHidden(const Route& route) // true: a shop page while the shop is disabled
{
    return (route.Form == UIFormId::MallForm || route.Form == UIFormId::BattlePass) &&
           !The<SDKComponent>().GetInpSwitch();
}

}

bool GoTo(Jump to, const std::vector<UIFormId>& close)
{
    const Route* route = Find(to);
    // A hidden shop is refused silently, before any tip. A hidden battle pass gets through to the
    // lock check, so a locked pass still shows its tip, and the second IsHidden check stops an
    // unlocked one.
    if (!route || (route->Form == UIFormId::MallForm && IsHidden(*route))) return false;
    if (const std::string why = WhyLocked(*route); !why.empty()) {
        CommonUtility::FlyUIText(why);
        return false;
    }
    if (IsHidden(*route)) return false;

    auto& forms = The<engine::Forms>();
    const MenuPanelIndexEnum page = PageOf(route->Form);
    // `Open` has precedence. Without it, only a page that is no tab is opened here; a tab page
    // such as RoleForm is left to MenuForm below.
    if (route->Open)
        route->Open(route->A, route->B);
    else if (page == MenuPanelIndexEnum::MenuMain)
        forms.Open(route->Form);
    if (page != MenuPanelIndexEnum::MenuMain) CloseAboveLobby();
    // MenuForm reads the page when it opens and shows that tab.
    forms.Open(UIFormId::MenuForm, page);
    // Reached only after success, so a refused jump leaves the caller's forms open.
    for (const UIFormId form : close) forms.Close(form);
    return true;
}

bool CanGoTo(Jump to)
{
    const Route* route = Find(to);
    return route && !IsHidden(*route) && WhyLocked(*route).empty();
}

IntLists GetItemGotoInfo(int itemId) { return engine::Rows<DRItem>().Get(itemId).GetWay; }

static Jump JumpToSource(int gotoType)
{
    // Recruit is handled before the range check, because the table has no entry that leads there.
    // Numbers outside the table become None, which GoTo answers with false.
    if (gotoType == int(PropGetWayEnum::Recruit)) return Jump::Recruit;
    return gotoType < 0 || gotoType >= int(std::size(SourceJumps)) ? Jump::None : SourceJumps[gotoType];
}

std::string WhyLocked(int gotoType)
{
    const Route* route = Find(JumpToSource(gotoType));
    // A number without a route gives an empty text too; the caller notices it only when GoToForm
    // returns false.
    return route ? WhyLocked(*route) : "";
}

bool GoToForm(int gotoType, const std::vector<UIFormId>& closeForm)
{
    if (!GoTo(JumpToSource(gotoType), closeForm)) return false;
    // An empty list means that the details page stays open beneath the new page.
    if (!closeForm.empty()) The<engine::Forms>().Close(UIFormId::PropInfoForm);
    return true;
}

bool RequireItems(ItemIdEnum item, int count, const std::vector<UIFormId>& close)
{
    const int ownedCount = GetItemNum(int(item));
    if (ownedCount >= count) return true;
    auto& forms = The<engine::Forms>();
    // Dereferenced without a check, so the route table must keep its DiamondShop row.
    const Route& shop = *Find(Jump::DiamondShop);
    // With 30 of 100 needed items, this shows where to get more; diamonds have their own path, a
    // question that leads to the shop, or a plain message if the shop is hidden or locked. The
    // callback holds a copy of `close`, because it runs when the caller's list may no longer
    // exist.
    if (item != ItemIdEnum::Diamond)
        forms.Open(
            UIFormId::PropInfoForm,
            PropInfoFormData{RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(item, ownedCount)), true, close});
    else if (IsHidden(shop) || !WhyLocked(shop).empty())
        CommonUtility::FlyUIText(Text("text_core_nogems"));
    else
        forms.Open(UIFormId::PropsTipsForm, std::function<void()>([close] { GoTo(Jump::DiamondShop, close); }));
    return false;
}

}

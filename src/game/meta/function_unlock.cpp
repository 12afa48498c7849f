/*
 * Decides which features are open by comparing conditions from DRGameBasic with the player's level
 * and passed stages. One table links each feature to its condition and, for some, to a page; the
 * checks, the jump test and the texts all read it. A successful stage or level event leads to
 * FunctionUnlockCheck, which adds to m_Unlocked and notifies the menu. The set is only ever added
 * to here, so a feature does not lock again. Conditions are told apart by length: one value is a
 * level, three are a stage.
 */
#include "game/meta/function_unlock.h"

#include "engine/app/texts.h"
#include "game/core/engine_names.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/test_component.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_events.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/items/player_manager.h"

#include <algorithm>

namespace game {

namespace {

struct Rule {
    Function Opens;
    // A pointer to a member rather than a value, so the table can be constexpr while the condition
    // is read from the loaded row at each use.
    Ints DRGameBasic::*Condition;
    UIFormId Form = UIFormId::Undefined; // page to which the player can jump once the feature is unlocked
};
// Every value of Function has a row here. The lookups by function below dereference the row they
// find without testing for the end, so a new value needs a row as well.
constexpr Rule Rules[] = {
    {Function::Sidebar, &DRGameBasic::SidebarUnlock},
    {Function::MonsterManual, &DRGameBasic::MonsterManualUnlock},
    {Function::PermanentAdFreeGift, &DRGameBasic::PermanentAdFreeGiftUnlock, UIFormId::PermanentAdFreeForm},
    {Function::FirstCharge, &DRGameBasic::FirstChargeUnlock, UIFormId::FirstImpulseForm},
    {Function::OmegaGift, &DRGameBasic::OmegaGiftUnlock, UIFormId::RoleOmegaGiftForm},
    {Function::JarrowGift, &DRGameBasic::JarrowGiftUnlock, UIFormId::RoleJarrowGiftForm},
    {Function::Relic, &DRGameBasic::RecruitUnlock, UIFormId::RecruitForm},
    {Function::Shop, &DRGameBasic::ShopUnlock, UIFormId::MallForm},
    {Function::Task, &DRGameBasic::TaskUnlock, UIFormId::TaskFrom},
    {Function::Role, &DRGameBasic::RoleUnlock},
    {Function::Weapon, &DRGameBasic::WeaponUnlock},
    {Function::HardMode, &DRGameBasic::HardModeUnlock},
    {Function::AdBox, &DRGameBasic::AdBoxUnlock},
    {Function::AdShop, &DRGameBasic::AdGiftUnlock},
    {Function::Adventure, &DRGameBasic::AdventureUnlock},
    {Function::Signin, &DRGameBasic::SigninUnlock, UIFormId::SigninForm},
    {Function::OffLine, &DRGameBasic::OffLineUnLock},
    {Function::DaricGift, &DRGameBasic::DaricGiftUnlock, UIFormId::RoleDaricGiftForm},
    {Function::SurviveWay, &DRGameBasic::SurviveWayUnlock},
    {Function::TrialLandShop, &DRGameBasic::TrialLandShopUnLock, UIFormId::TrialLandForm},
    {Function::Vip, &DRGameBasic::VipUnlock, UIFormId::VipForm},
    {Function::BattlePassStar, &DRGameBasic::StarWarorderunlock},
    {Function::BattlePassBreakThrough, &DRGameBasic::BreakWarorderunlock},
    {Function::BattlePassSkill, &DRGameBasic::SkillWarorderunlock},
    {Function::UpFund, &DRGameBasic::Fundunlock, UIFormId::UpFund},
};

}

void FunctionUnlockManager::Init()
{
    // Events that report a failed save change nothing, so they are ignored.
    const auto check = [this](const auto& event) {
        if (event.ResponseResult == DBResponseResultEnum::SUCCESS) FunctionUnlockCheck();
    };
    m_Scope.On<DBChapterStagePassEvent>(check);
    m_Scope.On<DBPlayerLevelUpEvent>(check);
    // The set starts empty, so what the player has already earned must be worked out once before
    // any event arrives.
    FunctionUnlockCheck();
}

void FunctionUnlockManager::UnlockAll()
{
    using enum Function;
    m_Unlocked.insert({FirstCharge, Relic, Shop, Role, Weapon, HardMode, AdBox, AdShop, Adventure, Signin, Task, Vip,
                       TrialLandShop});
    Fire(UpdateMenuUnlock{});
}

// Fires UpdateMenuUnlock for each locked feature, even if it stays locked; for the three battle passes only when the
// first of them unlocks.
void FunctionUnlockManager::FunctionUnlockCheck()
{
    using enum Function;
    for (const Rule& rule : Rules) {
        if (IsUnlocked(rule.Opens)) continue;
        const bool isBattlePass =
            rule.Opens == BattlePassStar || rule.Opens == BattlePassBreakThrough || rule.Opens == BattlePassSkill;
        // hadBattlePass must be read before the insert below, or the first pass would count
        // itself. If the Star and Skill passes open in the same loop, Star fires the event and
        // Skill does not.
        const bool hadBattlePass = IsBattlePassUnlock(), opens = UnlockCheck(GetDRGameBasic().*rule.Condition);
        if (opens) m_Unlocked.insert(rule.Opens);
        if (!isBattlePass || (opens && !hadBattlePass)) Fire(UpdateMenuUnlock{});
    }
}

bool FunctionUnlockManager::IsBattlePassUnlock() const
{
    return IsUnlocked(Function::BattlePassStar) || IsUnlocked(Function::BattlePassBreakThrough) ||
           IsUnlocked(Function::BattlePassSkill);
}

bool FunctionUnlockManager::IsUnLockFunc(UIFormId form) const
{
    // These two pages have no row in the table and can be opened from the start.
    if (form == UIFormId::MenuForm || form == UIFormId::RosaliaGiftForm) return true;
    // Rows without a page carry Undefined. Without this test, Undefined would match any such row
    // whose feature is unlocked, and a jump to no page would be allowed.
    return form != UIFormId::Undefined && std::any_of(std::begin(Rules), std::end(Rules), [&](const Rule& rule) {
               return rule.Form == form && IsUnlocked(rule.Opens);
           });
}

bool FunctionUnlockManager::UnlockCheck(const std::vector<int>& conditions) const
{
    // {5} is met from level 5 on. An empty list is not met, so a feature without a condition stays
    // locked.
    if (conditions.size() == 1) return PlayerLevel() >= conditions[0];
    return conditions.size() == 3 && The<ChapterManager>().IsStagePassed(GetUnlockStageId(conditions));
}

int FunctionUnlockManager::GetUnlockPlayerLevel(const std::vector<int>& conditions) const
{
    // 0 means that the condition is not a level.
    return conditions.size() == 1 ? conditions[0] : 0;
}

int FunctionUnlockManager::GetUnlockStageId(const std::vector<int>& conditions) const
{
    // The condition is ordered difficulty, chapter, stage, but the lookup takes the difficulty
    // last: {1, 2, 3} becomes (2, 3, 1). 0 means that the condition is not a stage.
    return conditions.size() == 3 ? GetDRChapterStage(conditions[1], conditions[2], conditions[0]).Id : 0;
}

std::vector<int> FunctionUnlockManager::GetStageDetails5RoleUnlockCondition() const
{
    const auto& condition = GetDRGameBasic().RolePlaceUnlock;
    // The result has three values even if the table has none, so callers can index it without
    // checking its size.
    return condition.size() == 3 ? condition : std::vector<int>{0, 0, 0};
}

bool IsUnlocked(Function function) { return The<FunctionUnlockManager>().IsUnlocked(function); }

std::string GetUnlockTip(Function function)
{
    const auto rule =
        std::find_if(std::begin(Rules), std::end(Rules), [&](const Rule& one) { return one.Opens == function; });
    return GetUnlockTip(GetDRGameBasic().*rule->Condition);
}

std::string GetUnlockTip(UIFormId form)
{
    // Takes the first row with this page. A page without a row gets the general text.
    const auto rule =
        std::find_if(std::begin(Rules), std::end(Rules), [&](const Rule& one) { return one.Form == form; });
    return rule == std::end(Rules) ? engine::Text("text_main_prompt_unlock") : GetUnlockTip(rule->Opens);
}

// Needs exactly three values, which both callers check first. Hard stages get the difficulty word
// in front, since the title alone does not show the difficulty.
static std::string StageOf(const std::vector<int>& conditions)
{
    const std::string stage = GetDRChapterStage(conditions[1], conditions[2], conditions[0]).StageTitle;
    return conditions[0] == StageDifficulty::Hard ? engine::Text("text_main_btn_Difficulty") + " " + stage : stage;
}

std::string GetUnlockTip(const std::vector<int>& conditions)
{
    if (conditions.size() == 1 && conditions[0] >= 0) return engine::Text("text_Unlock_copy", conditions[0]);
    // Also catches a single negative value, which the line above lets through: {-1} gives the
    // general text, not a level.
    if (conditions.size() != 3) return engine::Text("text_main_prompt_unlock");
    return engine::Text("text_main_prompt_unlock1", StageOf(conditions));
}

std::string GetUnlockLabel(Function function)
{
    const auto rule =
        std::find_if(std::begin(Rules), std::end(Rules), [&](const Rule& one) { return one.Opens == function; });
    const auto& conditions = GetDRGameBasic().*rule->Condition;
    if (conditions.size() == 1 && conditions[0] >= 0)
        return Format("{0} {1}", engine::Text("text_role_title_level"), conditions[0]);
    // A single negative value ends here too and gives an empty label.
    return conditions.size() == 3 ? StageOf(conditions) : "";
}

}

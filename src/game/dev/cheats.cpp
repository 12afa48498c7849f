/*
 * Gives developers shortcuts through the game's progress and keys that change a running battle.
 * PrepareTestData runs the unlocking steps once, and each step skips what is already done.
 * HandleCheatKeys starts a routine that calls CheckKeys once per frame, which goes through the
 * Cheats table from top to bottom and calls the function of each pressed key. That function's
 * result decides whether the later keys are still checked in this frame. The switches and test
 * lists come from TestComponent, and the changes go through the game's own managers.
 */
#include "game/dev/cheats.h"

#include "engine/app/forms.h"
#include "engine/app/window_events.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/searches.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/normal_enemy.h"
#include "game/battle/population/item_effects.h"
#include "game/battle/population/role_events.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/test_component.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/new_guide_manager.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/save/views/role_view.h"

namespace game::Test {

// ---- Progress

void UnlockAllRoles()
{
    if (!IsOn(&TestComponent::IsUnlockAllRoles)) return;
    auto& heroes = The<NewRoleManager>();
    for (const int role : heroes.GetAllRoleId()) {
        if (!heroes.IsRoleUnLock(role)) heroes.RewardRoleUnlock(role, "测试获得");
    }
}

// Unlocks the stage before passing it, and skips either step if it is already done, so a stage may
// be in several test lists or be handled again at the next start.
static void PassStage(int stageId)
{
    auto& chapters = The<ChapterManager>();
    if (!chapters.IsStageUnlock(stageId)) chapters.StageUnlock(stageId);
    if (!chapters.IsStagePassed(stageId)) chapters.StagePass(stageId);
}

void UnLockTestChapter()
{
    auto& chapters = The<ChapterManager>();
    for (const int index : The<TestComponent>().TestChapters) {
        // TestChapters holds chapter indexes. The chapter manager needs the chapter's id, while
        // the stage list below is searched by the index, so both values are kept.
        const int chapter = chapters.GetChapterIdByIndex(index);
        if (!chapters.IsChapterUnlock(chapter, 1)) chapters.ChapterUnlock(chapter, 1);
        // Covers the stages of difficulty 1 only, the same difficulty for which the chapter was
        // unlocked.
        for (const DRChapterStage* stage : GetDRChapterStageList(index, 1)) PassStage(stage->Id);
    }
}

void UnLockTestStage()
{
    for (const int stage : The<TestComponent>().m_TestStage) PassStage(stage);
}

void CompleteTestGuide()
{
    auto& guide = The<NewGuideManager>();
    for (const int step : The<TestComponent>().m_CompleteGuideList) {
        if (!guide.IsComplete(step)) guide.CompleteGuide(step);
    }
    // Runs once after the loop, when all listed steps are complete.
    guide.CheckResetGuide();
}

void UnlockAllFunction()
{
    if (!IsOn(&TestComponent::IsUnlockAllFunction)) return;
    The<FunctionUnlockManager>().UnlockAll();
    // Enough experience for the highest level.
    if (!The<PlayerManager>().IsMaxPlayerLevel()) The<PlayerManager>().AddPlayerExp(2147473647);
}

void PrepareTestData()
{
    if (!The<TestComponent>().IsTestData) return;
    // Each step also works alone, since the header offers it separately. The unlocking of roles
    // and of functions has its own switch in addition to IsTestData.
    for (const auto step : {UnlockAllRoles, UnLockTestChapter, UnLockTestStage, CompleteTestGuide, UnlockAllFunction})
        step();
}

void AddPlayerLevel()
{
    // Adds the whole PlayerExpMax without subtracting the experience that the player already has.
    The<ItemManager>().AddItem(ItemIdEnum::PLAYER_EXP, The<PlayerManager>().GetPlayerInfo().PlayerExpMax, "");
}

// ---- Battle. A cheat that returns false skips the other keys of this frame

namespace {

bool TestAddTicket()
{
    if (The<engine::Input>().IsKeyHeld(engine::KeyCode::L))
        The<ItemManager>().AddItem(ItemIdEnum::ADS_TICKET, 1, "测试添加");
    return true;
}

// The choice is a template argument, so that each variant is a plain function without parameters
// and fits into the table of keys. TestAirDropItem does the same with its item type.
template <bool IsShown>
bool ShowCursor()
{
    engine::ShowCursor(IsShown);
    return true;
}

bool SpeedUp()
{
    auto& clock = The<engine::Clock>();
    // Goes up in steps of 0.1 and never above normal speed: 0.95 becomes 1, not 1.05. A speed that
    // is already 1 or more is left alone.
    if (IsOn(&TestComponent::IsCanChangeGameSpeed) && clock.SpeedSetting() < 1)
        clock.SetSpeed(std::min(clock.SpeedSetting() + 0.1f, 1.f));
    return true;
}

bool SlowDown() // does nothing while key A is pressed, because A speeds the game up
{
    auto& clock = The<engine::Clock>();
    const bool isFaster = The<engine::Input>().WasKeyPressed(engine::KeyCode::A);
    // The lower limit of 0.2 keeps the game from stopping: 0.25 becomes 0.2, not 0.15.
    if (IsOn(&TestComponent::IsCanChangeGameSpeed) && !isFaster && clock.SpeedSetting() > 0.2f)
        clock.SetSpeed(std::max(clock.SpeedSetting() - 0.1f, 0.2f));
    return true;
}

template <AirDropItemTypeEnum Type>
bool TestAirDropItem()
{
    ItemEffect::Find(Type)->Use(0);
    return true;
}

// Returns up to ten ordinary zombies near the leader. Calls `visit` for each enemy that it checks.
template <class Visit, class Change>
bool ChangeZombies(Visit visit, Change change)
{
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    // Returns true even without a leader, so a missing leader does not block the other keys.
    if (!leader) return true;
    int changed = 0;
    for (Enemy* enemy : SkillUtility::FindEnemyListSortByDistance(leader->Object().Position(), 100, true, true)) {
        // Only changed zombies count towards the limit, not all visited enemies. If three other
        // enemies come first, `visit` runs for 13 enemies and `change` for ten. The check stands
        // before `visit`, so no enemy is visited after the tenth change.
        if (changed > 9) break;
        visit(*enemy);
        auto* zombie = dynamic_cast<NormalEnemy*>(enemy);
        if (zombie) {
            change(*zombie);
            ++changed;
        }
    }
    return true;
}

bool TestVariant()
{
    // The healing effect goes to every visited enemy, including those that are not NormalEnemy;
    // durability and variant change only for zombies.
    return ChangeZombies([](Enemy& enemy) { The<EffectManager>().AddGameEffect(GameEffects::Heal, 3, enemy); },
                         [](NormalEnemy& zombie) {
                             zombie.SetDefenseDurability(5);
                             zombie.SetVariant(true, 0);
                         });
}

bool TestVariantBuffs()
{
    // Nothing is done to other enemies here, so the visitor is empty.
    return ChangeZombies([](Enemy&) {},
                         [](NormalEnemy& zombie) {
                             constexpr int MoreHealth = 40104, MoreSpeed = 40105;
                             for (const int buff : {MoreHealth, MoreSpeed}) zombie.AddBuff(&zombie, buff);
                             zombie.SetVariant(true, 1);
                             zombie.SetEnemyCanKnockDown(false);
                         });
}

bool ShowTest()
{
    for (const int one : {1, 2, 3}) Log(engine::Level::Info, "{0}", one);
    return true;
}

}

bool TestKillRole()
{
    if (RoleBase* role = The<BattleManager>().GetRandomRole()) {
        const Hit hit = MakeHit();
        // Damage equal to the full health is enough whatever health the role has left.
        hit->Damage = role->MaxHp();
        hit->DamageType = DamageType::REAL; // ignores armour
        role->ApplyDamage(hit);
    }
    return true;
}

bool TestCreateAirDrop()
{
    constexpr int TestCrates = 1001; // id of a row in AirDropStrategy.tsv
    The<BattleManager>().AirDrops().StartCreateAirDrop(TestCrates);
    return true;
}

bool TestAddRoleHP()
{
    // The amount is drawn once before the loop, so all living roles get the same.
    const int hp = CommonUtility::GetMathRandomLR(10000, 20000);
    for (RoleBase* role : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) role->AddHP(hp);
    return true;
}

bool CopyMainRole()
{
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader) return true;
    // Only the type and the position are taken over. The copy is a newly created role of the same
    // kind, not a duplicate of the leader's current state.
    const int roleId = leader->GetRoleData().TypeId;
    The<BattleManager>().BattleRoleGroup().CreateRole(roleId, leader->Object().Position(), RoleCreateType::Normal);
    return true;
}

bool ClearAllActiveEnemy()
{
    The<BattleManager>().BattleEnemyManager().ClearAllActiveEnemy();
    return true;
}

bool TestCreateRoleComposeEntity()
{
    constexpr int TestRecruits = 1001; // id of a row in BattleRoleComposeStrategy.tsv
    The<BattleManager>().RoleCompose().StartCreateRoleCompose(TestRecruits);
    return true;
}

// The only cheat here that can return false: it does so without a leader or without an enemy
// within 100, and CheckKeys then stops for this frame.
bool StopRoleTime()
{
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader) return false;
    const Enemies near =
        The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(leader->Object().Position(), 100);
    if (near.empty()) return false;
    // The enemy passed on is the first in the list, which is why an empty list must be ruled out
    // above.
    The<BattleManager>().TimeStop().StopRoleTime(near.front(), 5, 11905);
    return true;
}

// ---- Table of keys and their cheats

namespace {

// One key with its function. Cheats need a running battle unless their entry says false, so a new
// entry that forgets the flag cannot run outside a battle.
struct KeyCheat {
    engine::KeyCode Key;
    bool (*Do)();
    bool IsForBattle = true;
};

constexpr KeyCheat Cheats[] = {
    // The keys are checked in this order.
    {engine::KeyCode::F, TestAddTicket, false}, // F only works while L is pressed
    {engine::KeyCode::K, TestKillRole},
    {engine::KeyCode::C, TestCreateAirDrop},
    {engine::KeyCode::F1, ShowCursor<false>, false},
    {engine::KeyCode::F2, ShowCursor<true>, false},
    {engine::KeyCode::H, TestAddRoleHP},
    {engine::KeyCode::J, CopyMainRole},
    {engine::KeyCode::Digit1, ClearAllActiveEnemy},
    {engine::KeyCode::Digit2, TestCreateRoleComposeEntity},
    {engine::KeyCode::A, SpeedUp, false},
    {engine::KeyCode::D, SlowDown, false},
    {engine::KeyCode::V, StopRoleTime}, // without an enemy near, V blocks the keys listed below for this frame
    {engine::KeyCode::Digit6, TestAirDropItem<AirDropItemTypeEnum::FROZON>},
    {engine::KeyCode::Digit7, TestAirDropItem<AirDropItemTypeEnum::STOP_TIME>},
    {engine::KeyCode::Digit8, TestAirDropItem<AirDropItemTypeEnum::SUPER_BOMB>},
    {engine::KeyCode::Digit9, TestAirDropItem<AirDropItemTypeEnum::TEAM_STRENGTH>},
    {engine::KeyCode::Z, TestVariant},
    {engine::KeyCode::X, TestVariantBuffs},
    {engine::KeyCode::Space, ShowTest, false},
};

void CheckKeys()
{
    // Without the check for typing, letters entered into a text field would also trigger cheats.
    if (!The<TestComponent>().IsTestData || The<engine::Gui>().IsTyping()) return;
    const auto& input = The<engine::Input>();
    // Read once before the loop, so all keys of a frame are judged by the same state, even if a
    // cheat changes the battle.
    const bool isInBattle = !The<BattleManager>().IsBattleFinish();
    for (const KeyCheat& cheat : Cheats) {
        // Do() stands last, so it runs only if the key was pressed and is allowed now. Several
        // cheats can run in one frame, as long as each returns true.
        if (input.WasKeyPressed(cheat.Key) && (isInBattle || !cheat.IsForBattle) && !cheat.Do()) return;
    }
}

}

void HandleCheatKeys(engine::Scope& run)
{
    // A and D change the speed while that switch is on, so letters must not steer as well. The
    // switch is read once here; a later change to it does not alter the steering.
    The<engine::Input>().SetSteerByLetters(!IsOn(&TestComponent::IsCanChangeGameSpeed));
    run.On<engine::FormOpened>([](const engine::FormOpened& event) {
        if (event.Id == int(UIFormId::SettingForm) && The<TestComponent>().IsTestData) AddPlayerLevel();
    });
    // The lambda captures nothing, so the routine does not depend on the lambda object, which is
    // gone after this call.
    run.Run([]() -> Routine {
        for (;;) {
            engine::TryCall("a developer's key", CheckKeys);
            // Hands control back until the next frame; without it the endless loop would never let
            // the game go on.
            co_await NextFrame{};
        }
    });
}

}

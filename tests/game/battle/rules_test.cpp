/*
 * Plays whole battles from lobby to lobby at 60 frames per second and looks for states that no
 * mode may reach. In each frame a simulated player acts, walks and meets a staged surprise before
 * the game advances; every 30th frame the checker samples fighters, arrows and camera. Events
 * between two samples feed the checker's maps, which the next sample reads. Broken rules are
 * collected and reported once the battle is over. A second routine ends battles at an awkward
 * moment and compares kills, drops and newly shown things before and after the result page.
 */
#include "engine/app/tables.h"
#include "engine/base/clock.h"
#include "engine/draw/camera.h"
#include "engine/world/navigation.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/bullet.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/battle_role_compose_manager.h"
#include "game/battle/population/parachute.h"
#include "game/battle/population/pickup.h"
#include "game/battle/population/role_events.h"
#include "game/core/enums/buffs.h"
#include "game/core/enums/heroes.h"
#include "game/core/input_manager.h"
#include "game/dev/steer.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/save/records/hero_records.h"
#include "game/save/views/role_view.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/battle/grey.h"

#include <map>
#include <numeric>

using namespace battles;

namespace {

constexpr int BossStage = 1051;

// Naming the member through this derived class makes it accessible, while &Shot::Data still has
// the type of a pointer to a member of BulletBase. It can therefore be applied to any bullet
// without a cast to Shot.
struct Shot : BulletBase {
    using BulletBase::Data; // not public in BulletBase
};

// Watches a battle for states that are impossible in every mode.
class RuleChecker {
public:
    std::map<std::string, std::string> BrokenRules; // broken rule: first fighter who broke it, and when

    // The handlers catch what the half-second samples would miss. An arrow event replaces the
    // points known for its type, so points left out of the newest event are no longer checked. A
    // bullet with a known shooter restarts that shooter's idle time, and a hero is tested for a
    // faulty merge in the moment he is shown.
    RuleChecker()
    {
        m_Scope.On<BattleShowGuidePointEventArgs>(
            [this](const auto& event) { m_Arrows[event.GuideType] = event.ShowPointDict; });
        m_Scope.On<engine::EntityShown>([this](const engine::EntityShown& event) {
            if (const auto* hero = dynamic_cast<const RoleBase*>(event.Entity.Get())) CheckMerge(*hero);
            const auto* shot = dynamic_cast<const BulletBase*>(event.Entity.Get());
            const Hit hit = shot ? (shot->*&Shot::Data)().Damage : nullptr;
            if (hit && hit->AttackObject()) m_LastShot[hit->AttackObject()->Id()] = The<engine::Clock>().GameTime();
        });
    }
    // The handlers write to the maps below. m_Scope is declared before those maps and so is
    // destroyed after them, which is why it must be ended here.
    ~RuleChecker() { m_Scope.End(); }

    void Check() // called twice per second
    {
        const auto& battle = BattleGame::Battle();
        if (battle.IsBattleFinish()) return;
        // Rebuilt at each check. Until the next one it keeps heroes who have since vanished, and
        // CheckMerge needs exactly those to learn how strong the merged heroes were.
        m_Heroes.clear();
        const Roles heroes = BattleGame::Battle().BattleRoleGroup().GetAllAliveRoles();
        for (const RoleBase* hero : heroes) {
            m_Heroes[hero->Id()] = {hero->GetRoleData().TypeId, hero->GetRoleData().RoleAttrStrengthLevel};
            CheckPlace(*hero, heroes);
            CheckShots(*hero);
            const auto* tree = hero->Object().Get<engine::Tree>();
            const auto* target = tree->Get<engine::Ref<engine::SceneObject>>("target");
            const auto* enemy = target && *target ? (*target)->Get<Enemy>() : nullptr;
            const bool isBusy = hero->IsUsingSkill() || hero->IsLockingTarget() || tree->IsPaused();
            // A hero with no valid enemy in weapon range may keep a dead target, because there is
            // nobody to switch to. Skills, locked targets and a paused tree also excuse him.
            const bool hasChoice = BattleGame::Battle().BattleEnemyManager().GetValidEnemyBySightCount(
                                       hero->Object().Position(), hero->GetRoleData().GetWeaponRange()) > 0;
            BreakIfLasting("a hero attacks a dead enemy", *hero,
                           hero->IsAttacking() && !isBusy && enemy && enemy->IsDead() && hasChoice, 1);
            CheckFighter(*hero);
        }
        for (const engine::Entity* entity : The<engine::Entities>().InGroup("Enemy")) {
            const auto* enemy = dynamic_cast<const Enemy*>(entity);
            if (!enemy) continue;
            BreakIfLasting("a body stays", *enemy, enemy->IsDead(), 15);
            CheckFighter(*enemy);
        }
        CheckArrows();
        const engine::Camera* camera = engine::Camera::Main(); // null between the parts of a story
        // No fighter is concerned here, so the id is 0. The condition counts only while input is
        // enabled, which leaves a cutscene free to use another field of view.
        BreakIfLasting("the fight has the field of view of a cutscene", 0,
                       camera && camera->Fov() != 60 && The<InputManager>().IsEnableInput(), 1);
    }

private:
    void CheckMerge(const RoleBase& hero)
    {
        const RoleData& data = hero.GetRoleData();
        if (data.CreateType != RoleCreateType::Compose) return;
        for (const auto& [id, before] : m_Heroes) {
            // A hero of the same type whose entity is gone counts as merged into the new one. If
            // heroes of strength 2 and 3 vanished, a result of strength 3 breaks the rule and 4
            // keeps it.
            const bool hasMerged = before.TypeId == data.TypeId && !The<engine::Entities>().Find(id);
            if (hasMerged && before.Strength >= data.RoleAttrStrengthLevel)
                Break("a merge does not make a hero stronger", hero);
        }
    }

    void CheckPlace(const RoleBase& hero, const Roles& heroes)
    {
        const bool hasRing = hero.Object().Find("RoleSelection")->IsActive();
        BreakIfLasting("a hero whom nobody steers has the leader's ring", hero,
                       hasRing && &hero != The<BattleManager>().GetMainRole(), 1);
        const bool isInside = std::any_of(heroes.begin(), heroes.end(), [&](const RoleBase* other) {
            return other != &hero && Distance(other->Object().Position(), hero.Object().Position()) < 0.15f;
        });
        BreakIfLasting("a hero stands inside another", hero, isInside, 3);
    }

    // Only for heroes who shoot bullets at a target: Lycuris throws bombs around himself.
    void CheckShots(const RoleBase& hero)
    {
        const double now = The<engine::Clock>().GameTime();
        const bool isHeld = hero.IsUsingSkill() || !hero.IsActive() || !hero.IsCanAttack() ||
                            hero.Has(StatusEffect::ActionStopped) || hero.Has(StatusEffect::Frozen) ||
                            hero.Has(StatusEffect::TimeStopped) || hero.Has(StatusEffect::Dizzy);
        // The range is 0.1 shorter than the weapon's, so an enemy standing right at the edge does
        // not oblige the hero to shoot.
        const auto enemies = BattleGame::Battle().BattleEnemyManager().GetValidEnemyBySight(
            hero.Object().Position(), hero.GetRoleData().GetWeaponRange() - 0.1f);
        const bool hasTarget = std::any_of(enemies.begin(), enemies.end(), [](const Enemy* enemy) {
            return enemy->IsActive() && !enemy->IsInvincible();
        });
        const auto last = m_LastShot.find(hero.Id());
        if (last == m_LastShot.end() || hero.GetRoleData().TypeId == HeroId::Lycuris) return;
        if (isHeld || !hasTarget) last->second = now;
        if (now - last->second > 3) Break("a hero does not shoot at enemies in reach", hero);
    }

    void CheckFighter(const TargetableObject& fighter)
    {
        const bool isStopped = BattleGame::Battle().TimeStop().IsTimeStopingLoigc();
        // Adds up the HP in BaseAttr, BuffAttr and so on, because GetHP would hide HP above the maximum.
        const Attributes& attributes = fighter.GetAttributes();
        float health = 0;
        for (const AttributeData* layer :
             {&attributes.BaseAttr, &attributes.StrengthAttr, &attributes.BuffAttr, &attributes.TalentAttr,
              &attributes.ConsumeAttr, &attributes.ChipAttr, &attributes.RelicAttr})
            health += layer->Get(AttributeTypeEnum::HP);
        // The slack covers rounding: with a maximum of 1000 HP, the rule breaks above 1011.
        if (health > attributes.GetMaxHP() * 1.01f + 1) Break("health is above its maximum", fighter);
        BreakIfLasting("stopped time outlasts the stop", fighter, fighter.IsBeStopTime() && !isStopped, 1);
        // Two buffs can account for the frozen status, so it is a leftover only when both are
        // gone. The second of tolerance lets the status end slightly later than the buff.
        BreakIfLasting("ice outlasts its buff", fighter,
                       fighter.Has(StatusEffect::Frozen) && !fighter.IsHaveBuff(BuffType::FROZEN) &&
                           !fighter.IsHaveBuff(BuffType::STASIS),
                       1);
        BreakIfLasting("a fighter stays grey after stopped time", fighter, !isStopped && GreyOf(fighter) > 0, 1);
        // The checks above also apply to corpses. The one below does not, so a dead fighter may
        // keep a paused tree.
        if (fighter.IsDead()) return;
        const auto* tree = fighter.Object().Get<engine::Tree>();
        const bool isHeld = fighter.Has(StatusEffect::ActionStopped) || fighter.Has(StatusEffect::MovementStopped) ||
                            fighter.Has(StatusEffect::TimeStopped) || fighter.Has(StatusEffect::Frozen) ||
                            fighter.Has(StatusEffect::Dizzy);
        BreakIfLasting("a behaviour tree stays paused", fighter, fighter.IsActive() && tree->IsPaused() && !isHeld,
                       3);
    }

    void CheckArrows()
    {
        const RoleBase* leader = The<BattleManager>().GetMainRole();
        if (!leader) return;
        constexpr float Near = 2.5f; // metres; from this distance a hero touches a recruit or a crate
        std::vector<Vec3> path;
        for (const auto& [type, points] : m_Arrows) {
            if (type != GuideTypeEnum::AirBox && type != GuideTypeEnum::RoleCompose &&
                type != GuideTypeEnum::StoryCollection)
                continue;
            for (const GuidePoint& point : points) {
                The<engine::Navigation>().FindPath(leader->Object().Position(), point.Position, path);
                // The end of the path decides, not the return value of FindPath: a path that stops
                // 2.4 short of the point still counts, one that stops 2.6 short does not. Height
                // is ignored. An empty path counts as not reached.
                const bool isReached =
                    !path.empty() && Distance(path.back().Horizontal(), point.Position.Horizontal()) < Near;
                BreakIfLasting(Format("an arrow of type {0} leads nowhere", int(type)), point.Id, !isReached, 5);
            }
        }
    }

    void Break(const std::string& rule, const TargetableObject& fighter)
    {
        Break(rule, fighter.GetObjectData().TypeId);
    }
    void Break(const std::string& rule, int id)
    {
        // emplace leaves an existing entry alone, so a rule broken at many checks keeps its first
        // fighter and time and yields one failure per battle.
        BrokenRules.emplace(rule, Format("{0} at {1} s", id, int(BattleGame::Battle().Timer().BattlePassedTime())));
    }
    // The fighter's id becomes part of the timer key, so two fighters in the same state are timed
    // separately. The rule is recorded without the id, which merges their reports.
    void BreakIfLasting(const std::string& rule, const TargetableObject& fighter, bool condition, float max)
    {
        if (BreakIfLasting(rule + std::to_string(fighter.Id()), condition, max)) Break(rule, fighter);
    }
    void BreakIfLasting(const std::string& rule, int id, bool condition, float max)
    {
        if (BreakIfLasting(rule + std::to_string(id), condition, max)) Break(rule, id);
    }
    // true: `condition` was true for over `max` seconds
    bool BreakIfLasting(const std::string& key, bool condition, float max)
    {
        // The first true check stores its time, and later ones find it unchanged. With max 1 and
        // checks at 10, 10.5, 11 and 11.5 s, the result turns true at 11.5, because exactly 1 s is
        // not yet over the limit. A single false check erases the start, so interrupted spells do
        // not add up.
        const double now = The<engine::Clock>().GameTime();
        if (!condition) m_ConditionStarts.erase(key);
        return condition && now - m_ConditionStarts.emplace(key, now).first->second > max;
    }

    engine::Scope m_Scope;
    std::map<GuideTypeEnum, GuidePoints> m_Arrows;
    struct HeroState {
        int TypeId, Strength;
    };
    std::map<int, HeroState> m_Heroes; // living heroes at the last check, by entity id
    std::map<int, double> m_LastShot;  // game time in seconds, by entity id
    std::map<std::string, double> m_ConditionStarts;
};

// The player avoids marked ground, fetches recruits and crates, then goes to the nearest enemy, and rests at times.
void Walk(int frame)
{
    auto& battle = BattleGame::Battle();
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader || The<BattleManager>().CurrentBattleMode() != BattleModeEnum::CHAPTER) return;
    engine::Vec2 direction = DirectionOutOfDanger();
    // Time runs in cycles of 20 seconds. In the first 4 (frames 0 to 239) the direction stays zero
    // and the leader rests; in the other 16 he walks. Danger takes precedence in both phases.
    if (direction == engine::Vec2{} && frame / 60 % 20 >= 4) {
        GuidePoints goals = battle.RoleCompose().GetAllRoleComposeEntityPos();
        for (const GuidePoint& crate : battle.AirDrops().GetCurrentAirDropPositionDict()) goals.push_back(crate);
        const auto enemies = battle.BattleEnemyManager().GetEnemyPoints(
            {EnemyType::NORMAL, EnemyType::SPECIAL, EnemyType::ELITE, EnemyType::BOSS});
        // An enemy becomes a goal only if there is no recruit or crate, and only from more than 3
        // away, so the leader does not walk into him. Since goals[0] is used, recruits come before
        // crates.
        if (goals.empty() && !enemies.empty() && Distance(enemies[0].Position, leader->Object().Position()) > 3)
            goals.push_back(enemies[0]);
        if (!goals.empty()) direction = DirectionTo(goals[0].Position);
    }
    Steer(direction);
}

// Every ten seconds something happens that players meet sooner or later: a strength crate, a recruit beside the team,
// or an elite enemy or a boss who dies while time is stopped.
void Surprise(int frame)
{
    auto& battle = BattleGame::Battle();
    const Roles heroes = battle.BattleRoleGroup().GetAllAliveRoles();
    if (heroes.empty() || battle.IsBattleFinish() || frame % 600 != 0) return;
    const RoleBase& last = *heroes.back();
    const int id = last.GetRoleData().TypeId, level = last.GetRoleData().ComposeLevel;
    const Vec3 beside = last.Object().Position() + Vec3{-1.2f, 0, -0.5f};
    if (frame / 600 % 3 == 0) Fire(BattleRoleStrengthRequestEventArgs{id});
    if (frame / 600 % 3 == 1 && battle.Extras().Recruits != ModeExtras::Spawns::No)
        Fire(BattleRoleComposeEntityCreateRequestEventArgs{id, level, beside});
    if (frame / 600 % 3 != 2 || !battle.TimeStop().StopEnemyTime(heroes.front(), 2, 11905)) return;
    for (Enemy* enemy : BattleGame::ActivatedEnemies()) {
        if (IsEliteOrBoss(*enemy->EnemyKind()) && enemy->IsActive()) enemy->EnemyDie();
    }
}

// Enters the stage from the lobby, plays it for `seconds` and returns to the lobby.
void PlayByTheRules(BattleGame& game, int stage, const std::vector<int>& team, int level, float seconds)
{
    SCOPED_TRACE(stage);
    const bool isBossWanted = stage == BossStage; // its other enemies die early, so that the boss appears
    auto& heroes = The<NewRoleManager>();
    for (const int id : team) {
        if (!heroes.IsRoleUnLock(id)) heroes.RewardRoleUnlock(id, "");
        DBNewRoleInfo& saved = *heroes.GetDBRoleInfo(id);
        saved.roleLevel = saved.weaponInfo->weaponLevel = level;
    }
    for (const int index : TeamsFor(stage)) {
        // Iterates over a copy, because RemoveFromTeam may change the manager's own list during
        // the loop. Strangers leave before the wanted heroes join, so they take up no places.
        for (const auto& one : std::vector(heroes.GetUnlockRoleInfoList())) {
            if (heroes.IsInTeam(one.RoleId, index) && !Contains(team, one.RoleId))
                heroes.RemoveFromTeam(one.RoleId, index);
        }
        for (const int id : team) {
            if (!heroes.IsInTeam(id, index)) heroes.AddToTeam(id, index);
        }
    }
    // The levels were written straight into the saved records above. Sending the module through
    // its own text makes the manager load them as it would load a saved game.
    heroes.LoadText(heroes.ModuleText());
    game.Enter(stage);
    RuleChecker rules;
    for (int frame = 0; frame < int(seconds * 60) && !The<BattleManager>().IsBattleFinish(); ++frame) {
        ActInBattle(frame);
        Walk(frame);
        Surprise(frame);
        // From frame 1201, just after 20 seconds, enemies are killed in each frame until the boss
        // is called.
        if (isBossWanted && frame > 1200 && !BattleGame::Battle().Verdict().IsBossCalled()) BattleGame::Kill();
        game.Run(1 / 60.f);
        if (frame % 30 == 0) rules.Check();
    }
    Steer({});
    for (const auto& [rule, first] : rules.BrokenRules) ADD_FAILURE() << rule << ": " << first;
    Fire(BackToMenu{});
    game.RunTo<ProcedureMenu>();
    game.ToLobby();
}

// Adds up amounts instead of counting entries, so a reward that merely enlarges an existing stack
// is noticed too: stacks of 3 and 5 give 8.
int CountDrops()
{
    const auto drops = BattleGame::Battle().Rewards().GetBattleRewardList();
    return std::accumulate(drops.begin(), drops.end(), 0,
                           [](int sum, const VOItemInfo& drop) { return sum + drop.Num; });
}

// Ends a battle while an enemy, a recruit and a crate are about to appear, and if `isPausing`, the pause page, too.
void EndInTheMiddle(BattleGame& game, int stage, bool isWon, bool isPausing = false)
{
    SCOPED_TRACE(Format("{0} {1}", stage, isWon ? "won" : "lost"));
    // Keeps the team from losing before enough enemies have appeared; the result must come from
    // the BattleFinish call below.
    The<Test::TestComponent>().IsRoleInvincible = true;
    game.Enter(stage);
    auto& battle = BattleGame::Battle();
    const auto& enemies = battle.BattleEnemyManager();
    game.RunUntil(
        [&, frame = 0]() mutable {
            ActInBattle(frame++);
            return The<engine::Forms>().Find(UIFormId::BattleForm) && enemies.GetActivatedEnemyNumber() > 2;
        },
        60);
    Steer({});
    constexpr int TestDrops = 1001; // ids of strategies that drop something at once
    if (battle.Extras().AirDrops != ModeExtras::Spawns::No) battle.AirDrops().StartCreateAirDrop(TestDrops);
    if (battle.Extras().Recruits != ModeExtras::Spawns::No) battle.RoleCompose().StartCreateRoleCompose(TestDrops);
    game.Run(0.5f);
    Fire(BattleEnemyCreateRequestEventArgs{engine::MakePooled<EnemyData>(1101), true, 0.2f});
    // No frame runs between opening this page and ending the battle, so the result arrives while
    // the page is still new. It must be gone by the time the result page has opened.
    if (isPausing) The<engine::Forms>().Open(battle.PauseFormId());
    battle.BattleFinish(isWon ? BattleFinishResultEnum::MISSION_SUCESS : BattleFinishResultEnum::ROLE_ALL_DEAD);

    std::vector<std::string> news;
    // Listening starts after BattleFinish, so things shown earlier do not count as news.
    engine::Scope events;
    events.On<engine::EntityShown>([&news](const engine::EntityShown& event) {
        const engine::Entity* entity = event.Entity.Get();
        if (dynamic_cast<const Enemy*>(entity) || dynamic_cast<const Parachute*>(entity) ||
            dynamic_cast<const Pickup*>(entity))
            news.push_back(entity->Object().Name());
    });
    events.On<BattleTipEventArgs>([&news](const auto& tip) { news.push_back(tip.TipContent); });
    events.On<BattleFormBossPopupBubbleArgs>([&news](const auto& bubble) { news.push_back(bubble.BossText); });
    // These are the values at the result. The hurry tip and the kills that follow are
    // provocations: neither may show a tip, raise the kill number or add drops while the result
    // page is on its way.
    const int kills = enemies.KillNumber(), drops = CountDrops(), opened = game.FinishForms;
    TipManger::ShowHurry();
    BattleGame::Kill(2);
    game.RunUntil([&] { return game.FinishForms > opened; });
    EXPECT_EQ(engine::Join(news, ", "), "");
    EXPECT_EQ(enemies.KillNumber(), kills);
    EXPECT_EQ(CountDrops(), drops);
    EXPECT_FALSE(The<engine::Forms>().Find(battle.PauseFormId()));
    events.End();
    Fire(BackToMenu{});
    game.RunTo<ProcedureMenu>();
    game.ToLobby();
}

}

// After the result, nothing new appears, and nothing more is paid.
TEST(BattleRules, NothingBeginsAfterTheResult)
{
    BattleGame game;
    for (const int stage : {2031, BossStage, 100001, 200001, 300001, 400001, 500001}) {
        for (const bool isWon : {true, false}) EndInTheMiddle(game, stage, isWon);
    }
    // Together with the loop this makes 15 battles in one game, so each must return to the lobby
    // in a state from which the next can start.
    EndInTheMiddle(game, 2031, true, true);
}

TEST(BattleRules, HoldInEveryBattle)
{
    const struct {
        int Stage;
        std::vector<int> Team;
        int Level;
    } battles[] = {
        {2031, {1002, 1008, 1018}, 15},                  // a chapter stage, with heroes who taunt enemies
        {BossStage, {1001, 1005, 1006, 1007, 1019}, 25}, // a boss with his cutscene
        {100001, {1001, 1004, 1010}, 20},                // spiders, with heroes who freeze and heal
        {200001, {1001, 1010}, 30},                      // a story mission
        {300001, {1001, 1004, 1007}, 20},                // the mini gun
        {400001, {1002, 1004, 1017, 1018}, 25},          // the way out of town
        {500001, {1001, 1002, 1011}, 30},                // the tower
    };
    BattleGame game;
    // 90 seconds are 5400 frames, enough for nine turns of Surprise, three of each kind, unless
    // the battle ends sooner.
    for (const auto& battle : battles) PlayByTheRules(game, battle.Stage, battle.Team, battle.Level, 90);
}

#include "engine/app/tables.h"
#include "engine/base/clock.h"
#include "engine/draw/material.h"
#include "engine/world/navigation.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/population/role_events.h"
#include "game/battle/shown_events.h"
#include "game/core/enums/buffs.h"
#include "game/dev/steer.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/save/records/hero_records.h"
#include "game/save/views/role_view.h"
#include "tests/game/battle/battle_game.h"

#include <map>

using namespace battles;

namespace {

// Watches a battle for states that are impossible in every mode.
class Rules {
public:
    std::map<std::string, std::string> Broken; // broken rule: who broke it first, and when

    Rules()
    {
        m_Scope.On<BattleShowGuidePointEventArgs>(
            [this](const auto& event) { m_Arrows[event.GuideType] = event.ShowPointDict; });
        m_Scope.On<engine::EntityShown>([this](const engine::EntityShown& event) {
            const auto* hero = dynamic_cast<const RoleBase*>(event.Shown.Get());
            if (!hero || hero->GetRoleData().CreateType != RoleCreateType::Compose) return;
            const int level = hero->GetRoleData().RoleAttrStrengthLevel;
            if (level < m_Strength[hero->GetRoleData().TypeId]) Break("a hero is weaker after a merge", *hero);
        });
    }
    ~Rules() { m_Scope.End(); }

    void Check() // called twice per second
    {
        const auto& battle = BattleGame::Battle();
        if (battle.IsBattleFinish()) return;
        m_Strength.clear();
        for (const RoleBase* hero : BattleGame::Battle().BattleRoleGroup().GetAllAliveRoles()) {
            int& strength = m_Strength[hero->GetRoleData().TypeId];
            strength = std::max(strength, hero->GetRoleData().RoleAttrStrengthLevel);
            const auto* tree = hero->Object().Get<engine::Tree>();
            const auto* target = tree->Get<engine::Ref<engine::SceneObject>>("target");
            const auto* enemy = target && *target ? (*target)->Get<Enemy>() : nullptr;
            const bool isBusy = hero->IsUsingSkill() || hero->IsLockingTarget() || tree->IsPaused();
            const bool hasChoice = BattleGame::Battle().BattleEnemyManager().GetValidEnemyBySightCount(
                                       hero->Object().Position(), hero->GetRoleData().GetWeaponRange()) > 0;
            Lasts("a hero attacks a dead enemy", *hero,
                  hero->IsAttacking() && !isBusy && enemy && enemy->IsDead() && hasChoice, 1);
            CheckFighter(*hero);
        }
        for (const engine::Entity* one : The<engine::Entities>().InGroup("Enemy")) {
            const auto* enemy = dynamic_cast<const Enemy*>(one);
            if (!enemy) continue;
            Lasts("a body stays", *enemy, enemy->IsDead(), 15);
            if (!enemy->IsDead()) CheckFighter(*enemy);
        }
        CheckArrows();
    }

private:
    void CheckFighter(const TargetableObject& fighter)
    {
        const bool isStopped = BattleGame::Battle().TimeStop().IsTimeStopingLoigc();
        // Adds up the HP in BaseAttr, BuffAttr and so on, because GetHP would hide HP above the maximum.
        const Attributes& numbers = fighter.Numbers();
        float health = 0;
        for (const AttributeData* layer :
             {&numbers.BaseAttr, &numbers.StrengthAttr, &numbers.BuffAttr, &numbers.TalentAttr, &numbers.ConsumeAttr,
              &numbers.ChipAttr, &numbers.RelicAttr})
            health += layer->Get(AttributeTypeEnum::HP);
        if (health > numbers.GetMaxHP() * 1.01f + 1) Break("health is above its maximum", fighter);
        Lasts("stopped time outlasts the stop", fighter, fighter.IsBeStopTime() && !isStopped, 1);
        Lasts("ice outlasts its buff", fighter,
              fighter.Is(Held::Frozen) && !fighter.IsHaveBuff(BuffType::FROZEN) &&
                  !fighter.IsHaveBuff(BuffType::STASIS),
              1);
        const auto* tree = fighter.Object().Get<engine::Tree>();
        const bool isHeld = fighter.Is(Held::Action) || fighter.Is(Held::Move) || fighter.Is(Held::TimeStopped) ||
                            fighter.Is(Held::Frozen) || fighter.Is(Held::Dizzy);
        Lasts("a behaviour tree stays paused", fighter, fighter.IsActive() && tree->IsPaused() && !isHeld, 3);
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
                The<engine::Navigation>().Path(leader->Object().Position(), point.Place, path);
                const bool isReached = !path.empty() && Distance(path.back().Level(), point.Place.Level()) < Near;
                Lasts(Format("an arrow of type {0} leads nowhere", int(type)), point.Id, !isReached, 5);
            }
        }
    }

    void Break(const std::string& rule, const TargetableObject& who) { Break(rule, who.GetObjectData().TypeId); }
    void Break(const std::string& rule, int who)
    {
        Broken.emplace(rule, Format("{0} at {1} s", who, int(BattleGame::Battle().Timer().BattlePassedTime())));
    }
    void Lasts(const std::string& rule, const TargetableObject& who, bool isSo, float most)
    {
        if (Lasts(rule + std::to_string(who.Id()), isSo, most)) Break(rule, who);
    }
    void Lasts(const std::string& rule, int id, bool isSo, float most)
    {
        if (Lasts(rule + std::to_string(id), isSo, most)) Break(rule, id);
    }
    bool Lasts(const std::string& key, bool isSo, float most) // true: `isSo` was true for over `most` seconds
    {
        const double now = The<engine::Clock>().Game();
        if (!isSo) m_Since.erase(key);
        return isSo && now - m_Since.emplace(key, now).first->second > most;
    }

    engine::Scope m_Scope;
    std::map<GuideTypeEnum, GuidePoints> m_Arrows;
    std::map<int, int> m_Strength; // highest strength level of each hero type
    std::map<std::string, double> m_Since;
};

// The player avoids marked ground, fetches recruits and crates, then goes to the nearest enemy, and rests at times.
void Walk(int frame)
{
    auto& battle = BattleGame::Battle();
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader || The<BattleManager>().CurrentBattleMode() != BattleModeEnum::CHAPTER) return;
    engine::Vec2 way = WayOutOfDanger();
    if (way == engine::Vec2{} && frame / 60 % 20 >= 4) {
        GuidePoints goals = battle.RoleCompose().GetAllRoleComposeEntityPos();
        for (const GuidePoint& crate : battle.AirDrops().GetCurrentAirDropPositionDict()) goals.push_back(crate);
        const auto enemies = battle.BattleEnemyManager().GetEnemyPoints(
            {EnemyType::NORMAL, EnemyType::SPECIAL, EnemyType::ELITE, EnemyType::BOSS});
        if (goals.empty() && !enemies.empty() && Distance(enemies[0].Place, leader->Object().Position()) > 3)
            goals.push_back(enemies[0]);
        if (!goals.empty()) way = WayTo(goals[0].Place);
    }
    Steer(way);
}

// Enters the stage from the lobby, plays it for `seconds` and returns to the lobby.
void PlayByTheRules(BattleGame& game, int stage, const std::vector<int>& team, int level, float seconds)
{
    SCOPED_TRACE(stage);
    auto& heroes = The<NewRoleManager>();
    for (const int id : team) {
        if (!heroes.IsRoleUnLock(id)) heroes.RewardRoleUnlock(id, "");
        DBNewRoleInfo& saved = *heroes.GetDBRoleInfo(id);
        saved.roleLevel = saved.weaponInfo->weaponLevel = level;
    }
    for (const int place : TeamsFor(stage)) {
        for (const auto& one : std::vector(heroes.GetUnlockRoleInfoList())) {
            if (heroes.IsInTeam(one.RoleId, place) && !Contains(team, one.RoleId))
                heroes.RemoveFromTeam(one.RoleId, place);
        }
        for (const int id : team) {
            if (!heroes.IsInTeam(id, place)) heroes.AddToTeam(id, place);
        }
    }
    heroes.TakeText(heroes.ModuleText());
    game.Enter(stage);
    Rules rules;
    for (int frame = 0; frame < int(seconds * 60) && !The<BattleManager>().IsBattleFinish(); ++frame) {
        TakePart(frame);
        Walk(frame);
        game.Run(1 / 60.f);
        if (frame % 30 == 0) rules.Check();
    }
    Steer({});
    for (const auto& [rule, first] : rules.Broken) ADD_FAILURE() << rule << ": " << first;
    Fire(BackToMenu{});
    game.RunTo<ProcedureMenu>();
    game.ToLobby();
}

}

TEST(BattleRules, HoldInEveryBattle)
{
    const struct {
        int Stage;
        std::vector<int> Team;
        int Level;
    } battles[] = {
        {1031, {1001, 1004, 1010}, 15},             // heroes with ice and healing
        {2011, {1006, 1008, 1011}, 30},             // heroes who stop time
        {2031, {1002, 1004, 1017, 1018}, 35},       // heroes who taunt enemies
        {1081, {1001, 1005, 1007, 1009, 1019}, 25}, // a stage with a boss
        {200001, {1001, 1010}, 30},                 // a story mission
    };
    BattleGame game;
    for (const auto& battle : battles) PlayByTheRules(game, battle.Stage, battle.Team, battle.Level, 120);
}

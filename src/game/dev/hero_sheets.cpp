#include "game/dev/hero_sheets.h"

#include "engine/app/forms.h"
#include "engine/base/clock.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/bullet.h"
#include "game/battle/combat/effects.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/role_events.h"
#include "game/core/form_ids.h"
#include "game/core/test_component.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/dev/player.h"
#include "game/dev/press.h"
#include "game/dev/sheet.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/run/procedures.h"
#include "game/save/records/hero_records.h"

#include <cstdio>

namespace game {

namespace {

constexpr int Stage = 1031; // a stage at dusk

float BestMoment(int skillId) // for a picture: seconds since the start of the skill
{
    switch (skillId) {
    case 10072:              // a skill of Julia, who aims before she fires
    case 10082: return 2.1f; // a skill of Carl
    case 10085: return 3;    // longer, because Carl grows before he attacks
    case 10102: return 0.6f; // a skill of Rosalia
    case 10172: return 2.6f; // longer, because Lycuris's toy soldiers unfold before they fight
    default: return 1.4f;
    }
}

class HeroPhotographer : public Player {
public:
    explicit HeroPhotographer(engine::RunOptions options) : Player(std::move(options)) { WaitForLobby(); }

    void Draw(int heroId, int skillLevel)
    {
        const std::string name = Format("build/heroes/{0}", heroId);
        auto& test = The<Test::TestComponent>();
        test.IsTestData = test.IsEnableRoleAllSkill = test.IsRoleInvincible = true;
        SetTeamTo(heroId);
        for (DBNewSkillInfo& skill : The<NewRoleManager>().GetDBRoleInfo(heroId)->roleSkillInfoList)
            skill.skillLevel = skillLevel;
        EnterStage(Stage);
        WaitFor("the battle", [this, heroId] {
            return App->Procedures().IsIn<ProcedureBattle>() && Hero(heroId) && Hero(heroId)->IsActive();
        });
        Run(1);
        Take("comes");
        std::vector<StatusHold> idle; // stops the lent heroes: pictures may only show effects of hero `heroId`
        for (RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) {
            if (hero == Hero(heroId)) continue;
            idle.push_back(hero->Hold(StatusEffect::CannotAttack));
            idle.push_back(hero->Hold(StatusEffect::CannotCast));
        }
        TakeShot(heroId);
        TakeSeries(name + "_shoots.png", 4, 0);
        for (const SkillData& skill : Hero(heroId)->Skills().All()) {
            if (skill.TriggerType == SkillData::Trigger::Time) TakeSkill(heroId, skill.ID, name);
        }
        m_Sheet.Save(name + ".png");
        std::printf("%s.png\n", name.c_str());
    }

private:
    static RoleBase* Hero(int id) { return The<BattleManager>().BattleRoleGroup().GetRoleById(id); }

    static void SetTeamTo(int heroId)
    {
        auto& heroes = The<NewRoleManager>();
        const int team = TeamFor(Stage);
        heroes.RewardRoleUnlock(heroId, "sheet");
        const std::vector<int> before = heroes.GetTeam(team).HeroIdsBySlot();
        for (const int other : before) {
            if (other != 0) heroes.RemoveFromTeam(other, team);
        }
        heroes.ResetCurrentTeamOrder(team);
        heroes.AddToTeam(heroId, team);
    }

    void TakeShot(int heroId) // takes a picture just after the hero has fired
    {
        WaitFor("the first shots", [this, heroId] { return Hero(heroId)->IsAttacking(); });
        Run(2);
        bool hasShot = false, hasFlash = false; // projectile seen; effect seen, for heroes who have no projectile
        engine::Scope scope;
        scope.On<engine::EntityShown>([&](const auto& event) {
            const engine::Entity* shown = event.Entity.Get();
            if (!shown || Distance(shown->Object().Position(), Hero(heroId)->Object().Position()) > 3) return;
            hasShot |= dynamic_cast<const BulletBase*>(shown) != nullptr;
            hasFlash |= dynamic_cast<const GameEffect*>(shown) != nullptr;
        });
        for (int i = 0; i < 240 && !hasShot && (i < 120 || !hasFlash); ++i) Frame();
        Run(0.04f);
        Take("shoots");
    }

    void TakeSkill(int heroId, int skillId, const std::string& name)
    {
        bool hasBegun = false;
        engine::Scope scope;
        scope.On<BattleRoleStartUseSkill2EventArgs>([&](const auto& event) { hasBegun |= event.SkillId == skillId; });
        Run(2); // wait until earlier effects have ended
        Hero(heroId)->Skills().SetNextValidDisposeSkill(skillId);
        for (int i = 0; i < 20 * 60 && !hasBegun; ++i) {
            Frame();
            hasBegun |= Hero(heroId)->IsUsingSkill(); // needed, because some skills fire no event when they start
        }
        if (!hasBegun)
            return void(std::printf("  skill %d did not start\n", skillId)); // the skill's condition is not met
        TakeSeries(Format("{0}_{1}.png", name, skillId), 24, BestMoment(skillId));
    }

    // Takes 8 pictures of a skill, one every `frames` frames, and one more for the hero's sheet after `bestMoment`
    // seconds.
    void TakeSeries(const std::string& file, int frames, float bestMoment)
    {
        Sheet series;
        for (int frame = 1; frame <= 8 * frames; ++frame) {
            Frame();
            if (frame % frames == 0) series.AddPicture(*App);
            if (frame == int(bestMoment * 60)) m_Sheet.AddPicture(*App);
        }
        series.Save(file);
        std::printf("  %s\n", file.c_str());
    }

    void Take(const char* what)
    {
        std::printf("  %s\n", what);
        m_Sheet.AddPicture(*App);
    }

    bool Frame() override
    {
        if (The<engine::Forms>().Find(UIFormId::PlotForm)) Press("PlotForm.bg");
        return Player::Frame();
    }

    Sheet m_Sheet;
};

}

int DrawHeroes(engine::RunOptions options, std::vector<int> heroes, int skillLevel)
{
    if (heroes.empty()) {
        const HeroPhotographer nobody(options);
        for (const DRNewRoleBase* hero : GetDRRoleBaseCanUse()) heroes.push_back(hero->Id);
    }
    for (const int hero : heroes) HeroPhotographer(options).Draw(hero, skillLevel);
    return 0;
}

}

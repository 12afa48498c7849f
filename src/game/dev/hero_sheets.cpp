#include "game/dev/hero_sheets.h"

#include "engine/app/forms.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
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
#include "game/dev/press.h"
#include "game/dev/self_play.h"
#include "game/dev/sheet.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/run/procedures.h"
#include "game/save/records/hero_records.h"

#include <cstdio>

namespace game {

namespace {

constexpr int Stage = 1031; // dusk

float Height(int skillId) // seconds from the beginning of a cast to its best moment
{
    switch (skillId) {
    case 10072: // takes aim first
    case 10082: return 2.1f;
    case 10085: return 3; // he has to grow
    case 10102: return 0.6f;
    case 10172: return 2.6f; // they unfold first
    default: return 1.4f;
    }
}

class Sitting {
public:
    explicit Sitting(engine::RunOptions options) : m_App(std::move(options))
    {
        Until("the lobby", 60, [] { return IsLobbyOpen(); });
    }

    void Draw(int heroId, int skillLevel)
    {
        const std::string name = Format("build/heroes/{0}", heroId);
        auto& test = The<Test::TestComponent>();
        test.IsTestData = test.IsEnableRoleAllSkill = test.IsRoleInvincible = true;
        SendAlone(heroId);
        for (DBNewSkillInfo& skill : The<NewRoleManager>().GetDBRoleInfo(heroId)->roleSkillInfoList)
            skill.skillLevel = skillLevel;
        EnterStage(Stage);
        Until("the battle", 60, [this, heroId] {
            return m_App.Procedures().Is<ProcedureBattle>() && Hero(heroId) && Hero(heroId)->IsActive();
        });
        Wait(1);
        Take("comes");
        std::vector<HeldState> idle; // whom the stage lends him is there to be helped: all that one sees is his own
        for (RoleBase* one : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) {
            if (one == Hero(heroId)) continue;
            idle.push_back(one->Hold(Held::CannotAttack));
            idle.push_back(one->Hold(Held::CannotCast));
        }
        TakeShot(heroId);
        Course(name + "_shoots.png", 4, 0);
        for (const SkillData& skill : Hero(heroId)->Skills().All()) {
            if (skill.TriggerType == SkillData::Trigger::Time) TakeSkill(heroId, skill.ID, name);
        }
        m_Sheet.Save(name + ".png");
        std::printf("%s.png\n", name.c_str());
    }

private:
    static RoleBase* Hero(int id) { return The<BattleManager>().BattleRoleGroup().GetRoleById(id); }

    static void SendAlone(int heroId)
    {
        auto& heroes = The<NewRoleManager>();
        const int team = TeamFor(Stage);
        heroes.RewardRoleUnlock(heroId, "sheet");
        const std::vector<int> before = heroes.GetTeam(team).Ids();
        for (const int other : before) {
            if (other != 0) heroes.RemoveFromTeam(other, team);
        }
        heroes.ResetCurrentTeamOrder(team);
        heroes.AddToTeam(heroId, team);
    }

    void TakeShot(int heroId) // just after it has left his hands
    {
        Until("the first shots", 60, [this, heroId] { return Hero(heroId)->IsAttacking(); });
        Wait(2);
        bool hasShot = false, hasFlash = false; // some strike, and send nothing off
        engine::Scope scope;
        scope.On<engine::EntityShown>([&](const auto& event) {
            const engine::Entity* shown = event.Shown.Get();
            if (!shown || Distance(shown->Object().Position(), Hero(heroId)->Object().Position()) > 3) return;
            hasShot |= dynamic_cast<const BulletBase*>(shown) != nullptr;
            hasFlash |= dynamic_cast<const GameEffect*>(shown) != nullptr;
        });
        for (int i = 0; i < 240 && !hasShot && (i < 120 || !hasFlash); ++i) Frame();
        Wait(0.04f);
        Take("shoots");
    }

    void TakeSkill(int heroId, int skillId, const std::string& name)
    {
        bool hasBegun = false;
        engine::Scope scope;
        scope.On<BattleRoleStartUseSkill2EventArgs>([&](const auto& event) { hasBegun |= event.SkillId == skillId; });
        Wait(2); // what went before is over
        Hero(heroId)->Skills().SetNextValidDisposeSkill(skillId);
        for (int i = 0; i < 20 * 60 && !hasBegun; ++i) {
            Frame();
            hasBegun |= Hero(heroId)->IsUsingSkill(); // not all tell
        }
        if (!hasBegun) return void(std::printf("  %d did not begin\n", skillId)); // it wants more than to be ready
        Course(Format("{0}_{1}.png", name, skillId), 24, Height(skillId));
    }

    // Eight pictures of what now begins, one every so many frames; and its best moment for the hero's own sheet.
    void Course(const std::string& file, int frames, float height)
    {
        Sheet course;
        for (int frame = 1; frame <= 8 * frames; ++frame) {
            Frame();
            if (frame % frames == 0) course.Take(m_App);
            if (frame == int(height * 60)) m_Sheet.Take(m_App);
        }
        course.Save(file);
        std::printf("  %s\n", file.c_str());
    }

    void Take(const char* what)
    {
        std::printf("  %s\n", what);
        m_Sheet.Take(m_App);
    }

    void Frame()
    {
        if (!m_App.Frame(1 / 60.f)) engine::Fail("the run ended");
        if (The<engine::Forms>().Find(UIFormId::PlotForm)) Press("PlotForm.bg");
    }
    void Wait(float seconds)
    {
        for (int i = 0; i < int(seconds * 60); ++i) Frame();
    }
    template <class F>
    void Until(const char* what, int seconds, F isThere)
    {
        for (int i = 0; !isThere(); ++i) {
            if (i > seconds * 60) engine::Fail("waited {0} seconds for {1}", seconds, what);
            Frame();
        }
    }

    engine::App m_App;
    Sheet m_Sheet;
};

}

int DrawHeroes(engine::RunOptions options, std::vector<int> heroes, int skillLevel)
{
    if (heroes.empty()) {
        const engine::TemporaryFolder folder;
        options.DataFolder = folder.Path;
        const Sitting nobody(options);
        for (const DRNewRoleBase* hero : GetDRRoleBaseCanUse()) heroes.push_back(hero->Id);
    }
    for (const int hero : heroes) {
        const engine::TemporaryFolder folder; // a new player for each
        options.DataFolder = folder.Path;
        Sitting(options).Draw(hero, skillLevel);
    }
    return 0;
}

}

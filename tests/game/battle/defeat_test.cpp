#include "engine/app/texts.h"
#include "engine/gui/gui.h"
#include "game/battle/combat/damage.h"
#include "game/battle/combat/residue.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/constants.h"
#include "game/dev/steer.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;

namespace {

struct Defeat : testing::Test {
    BattleGame Game;

    void KillHeroes(bool isInRing)
    {
        The<game::Test::TestComponent>().IsRoleInvincible = false;
        const auto alive = The<BattleManager>().BattleRoleGroup().GetAllAliveRoles();
        for (const RoleBase* hero : alive) {
            if (!isInRing) break;
            SkillUtility::ShowSkillRange(1, hero->Object().Position(), SkillDamageCountType::SECTOR, 2, 360,
                                         engine::Forward);
        }
        Game.Run(0.2f);
        for (RoleBase* hero : alive) {
            const Hit hit = MakeHit();
            hit->Damage = 1000000;
            hit->DamageType = DamageType::REAL;
            hero->ApplyDamage(hit);
        }
        ReadFinishForm();
    }
    void ReadFinishForm()
    {
        Game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr; });
        Game.Run(2);
    }
    std::string Line(const char* name) { return Game.At(std::string("FinishForm.") + name).Text(); }
};

}

TEST_F(Defeat, ShowsReasonAndRemainingEnemies)
{
    constexpr struct {
        bool IsInRing, HasWalked;
        const char* Reason;
    } Cases[] = {
        {true, false, "text_defeat_red"}, {false, true, "text_defeat_dead"}, {false, false, "text_defeat_still"}};
    for (const auto& [isInRing, hasWalked, why] : Cases) {
        Game.Fight(1041);
        for (int frame = 0; frame < 2 * 60; ++frame) {
            Steer({0, 1});
            Game.Frames(1);
        }
        Steer({});
        if (!hasWalked) Game.Run(8); // long enough for the heroes to count as standing
        const int all = std::stoi(Game.RemainingText());
        const int killed = Game.Kill(3);
        KillHeroes(isInRing);
        EXPECT_EQ(Line("WhyLost"), engine::Text(why));
        EXPECT_EQ(Line("HowClose"), engine::Text("text_defeat_left", all - killed, all));
        EXPECT_TRUE(Game.At("FinishForm.DefeateTipsPanel.DaricSays").IsShown()); // shown if no hero can be trained
        Game.ToLobby();
    }
}

// The dead heroes are shown between the texts and the suggestions.
TEST_F(Defeat, FreePartOfThePageEndsAboveSuggestions)
{
    float bottom = 0; // of the free part
    Game.Events.On<game::FinishPageArranged>([&bottom](const game::FinishPageArranged& page) {
        bottom = The<engine::Gui>().FromPixels(page.LowerLeft).Y;
    });
    Game.Fight(1041);
    KillHeroes(false);
    EXPECT_NEAR(bottom, Game.At("FinishForm.DefeateTipsPanel.DaricSays").PointIn(Game.At("FinishForm")).Y, 0.1f);
}

TEST_F(Defeat, PoolPoisonCountsAsRedGround)
{
    constexpr int Cloud = 2011;
    Game.Fight(1041);
    Game.RunUntil([&] {
        for (const RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles())
            ResidueBase::Create(Cloud, hero->Object().Position(), nullptr, Constant::Layer::PlayerLayerMask);
        Game.Run(2);
        return The<BattleManager>().IsBattleFinish();
    });
    ReadFinishForm();
    EXPECT_EQ(Line("WhyLost"), engine::Text("text_defeat_red"));
}

// The time is up while all heroes are healthy.
TEST_F(Defeat, ShowsTimeAsReason)
{
    Game.Fight(100001);
    Game.Battle().BattleFinish(BattleFinishResultEnum::TIME_OVER);
    ReadFinishForm();
    EXPECT_EQ(Line("WhyLost"), engine::Text("text_defeat_time"));
    Game.Press("FinishForm.DefeateTipsPanel.List.0"); // opens the team page
    ASSERT_TRUE(Game.RunUntil(IsLobbyOpen));
    Game.Run(0.5f);
    EXPECT_TRUE(Game.At("MenuReadyBattleForm.TeamPanel").IsShown());
}

// A hard stage has its own team. The advice names heroes of this team before all others who can be trained.
TEST_F(Defeat, AdvisesToTrainHeroesOfThisTeam)
{
    auto& heroes = The<NewRoleManager>();
    heroes.RewardRoleUnlock(1007, "test");
    heroes.RemoveFromTeam(1007, 0);
    heroes.AddToTeam(1007, 3);
    The<ChapterManager>().StagePass(1011);
    for (const int item : {1001, 2001}) The<ItemManager>().AddItem(item, 10000, "test");
    Game.Fight(1012);
    KillHeroes(false);
    Game.Press("FinishForm.DefeateTipsPanel.List.0");
    ASSERT_TRUE(Game.RunUntil(IsLobbyOpen));
    Game.Run(1);
    EXPECT_EQ(Game.At("RoleEquipCultivateForm.rolePanel.roleInfoPanel.roleName").Text(),
              engine::Text("text_name_role_1007"));
}

// Only Carl can guard the lorry, and he lacks items for a new level. The advice still opens his page, not that of
// Daric, who could be trained but is not in this team.
TEST_F(Defeat, AdviceSkipsHeroesOfOtherTeams)
{
    constexpr int Carl = 1008, Julia = 1007, Lorry = 200001;
    auto& heroes = The<NewRoleManager>();
    for (const int hero : {Carl, Julia}) heroes.RewardRoleUnlock(hero, "test");
    heroes.AddToTeam(Carl, 1);
    heroes.AddToTeam(1001, 2);
    heroes.GetDBRoleInfo(Carl)->roleLevel = 11;
    The<ChapterManager>().StagePass(1011);
    for (const int item : {1001, 2001}) The<ItemManager>().AddItem(item, 60, "test");
    Game.Enter(Lorry);
    ASSERT_TRUE(Game.RunUntil([] {
        if (The<engine::Forms>().Find(UIFormId::PlotForm)) Press("PlotForm.bg");
        return The<engine::Forms>().Find(UIFormId::BattleStoryForm) != nullptr;
    }));
    ASSERT_EQ(FindHeroToUpgrade(FailTitleType::UpLevel, {Carl, 1001}), 1001);
    Game.Battle().BattleFinish(BattleFinishResultEnum::ROLE_ALL_DEAD);
    ReadFinishForm();
    // The form shows a general hint, because Carl is the only owned hero who can guard the lorry. Julia cannot.
    EXPECT_EQ(Line("DefeateTipsPanel.DaricSays.hint"), engine::Text("text_defeat_hint_story"));
    Game.Press("FinishForm.DefeateTipsPanel.List.0");
    ASSERT_TRUE(Game.RunUntil(IsLobbyOpen));
    Game.Run(1);
    EXPECT_EQ(Game.At("RoleEquipCultivateForm.rolePanel.roleInfoPanel.roleName").Text(),
              engine::Text("text_name_role_1008"));
}

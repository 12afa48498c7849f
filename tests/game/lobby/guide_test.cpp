#include "engine/app/values.h"
#include "engine/base/clock.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/core/guide_events.h"
#include "game/core/scene_events.h"
#include "game/dev/sample_player.h"
#include "game/dev/self_play.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/new_guide_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/save/views/role_view.h"
#include "tests/test_game.h"

#include <set>

using namespace game;
using engine::The;

namespace {

constexpr int Daric = 1001;
const std::string Guide = "NewGuideForm.window";

// Somebody who has never played: he presses nothing but what he is shown, and closes what opens by itself.
class Newcomer {
public:
    explicit Newcomer(bool hasPicture = false) : m_HasPicture(hasPicture) { Begin(); }

    TestGame& Game() { return *m_Game; }
    void StartAgain() // the program was killed
    {
        m_Game = nullptr;
        Begin();
    }
    // Until it is so; each press counts as a step. False: for too long nobody told him what to do.
    bool Play(const std::function<bool()>& isSo, const std::function<void()>& afterStep = {})
    {
        constexpr float Patience = 40;
        float quiet = 0;
        while (!isSo()) {
            m_Game->Run(0.5f);
            ReadTeaching();
            if (The<engine::Forms>().Find(UIFormId::PlotForm)) game::Press("PlotForm.bg");
            const bool isLobby = IsLobbyOpen();
            if (The<engine::Forms>().Find(UIFormId::BattleForm)) The<BattleManager>().Battle().BattleFinish(Result);
            const bool isLeaving = LeaveFinishForm(), isLed = FollowGuide();
            quiet = isLed || isLeaving ? 0 : quiet + 0.5f;
            if (isLobby && quiet > 2) ClearLobby();
            if (quiet > Patience) return false;
            if (getenv("SHOW"))
                std::printf("%.1f %s will %d led %d fights %d quiet %.1f\n", The<engine::Clock>().Real(),
                            m_Game->App->Procedures().Name().c_str(), The<NewGuideManager>().WillGuideId(), isLed,
                            The<engine::Forms>().Find(UIFormId::BattleForm) != nullptr, quiet),
                    fflush(stdout);
            if (isLed && afterStep) afterStep();
        }
        return true;
    }

    BattleFinishResultEnum Result = BattleFinishResultEnum::MISSION_SUCESS;

private:
    void Begin()
    {
        m_Game = std::make_unique<TestGame>(
            TestGameOptions{.DataFolder = m_Folder.Path, .IsGuided = true, .HasPicture = m_HasPicture});
        m_Game->RunUntil([] { return IsGuideOn.IsAnswered(); });
    }

    engine::TemporaryFolder m_Folder;
    bool m_HasPicture;
    std::unique_ptr<TestGame> m_Game;
};

bool IsLedThrough() { return The<NewGuideManager>().IsComplete(NewGuideId::Farewell); }

void ExpectTrained()
{
    const DBNewRoleInfo& daric = *The<NewRoleManager>().GetDBRoleInfo(Daric);
    EXPECT_GE(daric.roleLevel, 3);
    EXPECT_GE(daric.weaponInfo->weaponLevel, 2);
    EXPECT_TRUE(The<ChapterManager>().IsStagePassed(1051));
    EXPECT_FALSE(The<ChapterManager>().IsStagePassed(1061));
}

}

// From the very first start until 1-5 is won. With a display each step is a picture to look through.
TEST(Guide, LeadsANewcomerThroughHisFirstStreets)
{
    Newcomer player(getenv("DRAW") != nullptr);
    int step = 0, before = 0;
    const auto look = [&] {
        const int now = The<NewGuideManager>().WillGuideId();
        if (std::exchange(before, now) == now) return;
        ++step;
        if (player.Game().App->HasWindow()) player.Game().Picture(engine::Format("guide_{0:D2}_{1}", step, now));
    };
    ASSERT_TRUE(player.Play(IsLedThrough, look)) << "stuck before " << The<NewGuideManager>().WillGuideId();
    ExpectTrained();
    EXPECT_GT(step, 15);
}

TEST(Guide, GoesOnWhereverTheGameWasKilled)
{
    Newcomer player;
    std::set<int> killed; // once at each step, sometimes before his touch counts
    const auto kill = [&] {
        if (!killed.insert(The<NewGuideManager>().WillGuideId()).second) return;
        if (killed.size() % 2 == 0) player.Game().Run(0.2f);
        player.StartAgain();
    };
    ASSERT_TRUE(player.Play(IsLedThrough, kill)) << "stuck before " << The<NewGuideManager>().WillGuideId();
    ExpectTrained();
    EXPECT_GT(killed.size(), 15u);
}

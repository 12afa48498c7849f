#include "engine/base/random.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/recruit/recruit_manager.h"
#include "game/meta/relics/relic_manager.h"
#include "tests/test_game.h"

#include <chrono>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace game;
using engine::The;

namespace {

constexpr int Daric = 1001, Experience = 2001, Ticket = 1003, Key = 6001, Diamond = 1002, Radio = 21651;

int Held(int item) { return The<ItemManager>().GetItemNum(item); }
int HeldBeside(int price) // and a new hero counts as much as a thousand things
{
    int all = 1000 * The<NewRoleManager>().GetUnlockRoleInfoCount();
    for (const VOItemInfo& item : The<ItemManager>().GetAllItemInfo()) all += item.Id == price ? 0 : item.Num;
    return all;
}
int OpenPockets()
{
    const auto& all = *The<RelicManager>().GetRoleRelicGridInfo(Daric);
    return int(std::count_if(all.begin(), all.end(), [](const auto& pocket) { return pocket.Status != 2; }));
}
void OpenPocket()
{
    for (const DBRelicGridInfo& pocket : *The<RelicManager>().GetRoleRelicGridInfo(Daric)) {
        if (pocket.Status == 2) return The<RelicManager>().UnlockGridByDiamond(Daric, pocket.Id);
    }
}

struct Deal {
    const char* Is;
    void (*Do)();
    int (*Left)(); // of its price
    int (*Got)();  // of its goods
};
constexpr Deal Deals[] = {
    {"a level", [] { The<NewRoleManager>().RoleLevelUpOnce(Daric); }, [] { return Held(Experience); },
     [] { return The<NewRoleManager>().GetDBRoleInfo(Daric)->roleLevel; }},
    {"a notice", [] { The<RecruitManager>().Recruit(1, 1, false); }, [] { return Held(Ticket); },
     [] { return HeldBeside(Ticket); }},
    {"a trunk", [] { The<RelicManager>().OpenRelicBox(Key, 1); }, [] { return Held(Key); },
     [] { return int(The<RelicManager>().GetRoleAllRelicInfo(Daric).size()); }},
    {"a merged relic", [] { The<RelicManager>().RelicLevelUp(Radio); },
     [] { return The<RelicManager>().GetHaveRelicNumber(Radio); },
     [] { return The<RelicManager>().GetHaveRelicNumber(Radio + 1); }},
    {"a pocket", OpenPocket, [] { return Held(Diamond); }, OpenPockets},
};

// Each deal is done three times, and the program dies somewhere on the way.
struct KilledTest : testing::Test {
    static constexpr int Times = 3;
    const engine::TemporaryFolder Disk{"build"}; // where writing takes its time, so that death comes in between
    TestGame Game{{.DataFolder = Disk.Path}};
    std::vector<SavedBase*> Saved{&The<ItemManager>(), &The<NewRoleManager>(), &The<RelicManager>(),
                                  &The<RecruitManager>()};

    void Take(const engine::OrderedMap<std::string, std::string>& texts) const
    {
        for (SavedBase* feature : Saved) feature->TakeText(texts.Get(feature->Module()));
    }
    void DieAfter(std::chrono::microseconds time, const Deal& deal, const std::string& folder) const
    {
        The<DBService>().SetFolder(folder); // and nobody is writing: a thread is not copied
        const pid_t player = fork();
        if (player == 0) {
            for (int i = 0; i < Times; ++i) deal.Do();
            _exit(0);
        }
        std::this_thread::sleep_for(time);
        kill(player, SIGKILL);
        waitpid(player, nullptr, 0);
    }
};

}

TEST_F(KilledTest, NoPriceIsGoneWithoutItsGoods)
{
    for (const int item : {1001, Experience, Ticket, Key, Diamond}) The<ItemManager>().AddItem(item, 3000, "test");
    The<RelicManager>().AddRelic({{Radio, 9}});
    for (SavedBase* feature : Saved) feature->TakeText(feature->ModuleText());
    const auto before = ArchiveTexts(Saved);
    const engine::TemporaryFolder start;
    Game.CopyDataTo(start.Path);

    constexpr int kills = 40;
    int cutOff = 0; // in the middle of a deal
    for (const Deal& deal : Deals) {
        SCOPED_TRACE(deal.Is);
        The<engine::Random>().Seed(5);
        std::vector<std::pair<int, int>> steps{{deal.Got(), deal.Left()}};
        const auto since = std::chrono::steady_clock::now();
        for (int i = 0; i < Times; ++i) deal.Do(), steps.emplace_back(deal.Got(), deal.Left());
        const auto whole = std::chrono::steady_clock::now() - since;
        ASSERT_GT(steps.back().first, steps.front().first);
        ASSERT_LT(steps.back().second, steps.front().second);
        for (int i = 0; i < kills; ++i) {
            Take(before);
            The<engine::Random>().Seed(5);
            const engine::TemporaryFolder killed("build");
            std::filesystem::copy(start.Path, killed.Path, std::filesystem::copy_options::recursive);
            DieAfter(std::chrono::duration_cast<std::chrono::microseconds>(whole * 2 * (i + 1) / kills), deal,
                     killed.Path);
            DBService files;
            files.SetFolder(killed.Path);
            engine::OrderedMap<std::string, std::string> texts;
            for (const SavedBase* feature : Saved) texts.Set(feature->Module(), files.Load(feature->Module()));
            Take(texts);
            const int got = deal.Got(), left = deal.Left();
            const auto reached =
                std::find_if(steps.rbegin(), steps.rend(), [got](const auto& step) { return step.first <= got; });
            ASSERT_NE(reached, steps.rend());
            EXPECT_GE(left, reached->second) << "after " << i << " of " << kills;
            cutOff += reached != steps.rbegin() && reached != steps.rend() - 1;
        }
        Take(before);
    }
    The<DBService>().SetFolder(""); // that one is gone
    EXPECT_GT(cutOff, 0) << "nobody died in the middle of a deal: how many do depends on the machine";
}

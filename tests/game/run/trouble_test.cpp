#include "engine/app/texts.h"
#include "game/core/form_ids.h"
#include "game/core/scene_events.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/run/procedures.h"
#include "tests/test_game.h"

#include <csignal>
#include <fstream>
#include <sys/fsuid.h>
#include <sys/resource.h>

using namespace game;
using engine::The;
namespace fs = std::filesystem;

namespace {

// Files cannot grow, whoever writes them.
struct FullDisk {
    rlimit Before{};
    void (*Signal)(int) = std::signal(SIGXFSZ, SIG_IGN);
    FullDisk()
    {
        getrlimit(RLIMIT_FSIZE, &Before);
        const rlimit none{0, Before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &Before);
        std::signal(SIGXFSZ, Signal);
    }
};

// Somebody else's folder: also for root, who is nobody for a while.
struct LockedFolder {
    explicit LockedFolder(const fs::path& folder)
    {
        fs::permissions(folder, fs::perms::owner_all | fs::perms::group_read | fs::perms::group_exec |
                                    fs::perms::others_read | fs::perms::others_exec);
        setfsuid(65534);
    }
    ~LockedFolder() { setfsuid(0); }
};

struct Trouble : TestGame {
    using TestGame::TestGame;
    std::string Told() // by the lobby's dialog
    {
        RunUntil([] { return The<engine::Forms>().Find(UIFormId::CommonConfirmTipsForm) != nullptr; }, 5);
        const std::string text = At("CommonConfirmTipsForm.window.content").Text();
        Press("CommonConfirmTipsForm.window.btnConfirm");
        return text;
    }
};

template <class Obstacle>
void PlaysOnAndIsWarned(const std::function<std::unique_ptr<Obstacle>(const std::string& folder)>& hinder)
{
    const engine::TemporaryFolder folder;
    int bills = 0;
    {
        Trouble game({.DataFolder = folder.Path});
        The<ItemManager>().AddItem(ItemIdEnum::Bill, 100, "");
    }
    {
        auto obstacle = hinder(folder.Path);
        Trouble game({.DataFolder = folder.Path});
        EXPECT_EQ(game.Told(), engine::Text("text_save_unwritten"));
        The<ItemManager>().AddItem(ItemIdEnum::Bill, 7, "");
        bills = The<ItemManager>().GetItemNum(ItemIdEnum::Bill);
        Fire(EnterToBattle{BattleModeEnum::CHAPTER});
        game.RunTo<ProcedureBattle>();
        Fire(BackToMenu{});
        game.RunTo<ProcedureChangeSceneBattleToMenu>();
        game.RunTo<ProcedureMenu>();
        EXPECT_EQ(game.Told(), engine::Text("text_save_unwritten")) << "after each battle";
        obstacle = nullptr; // he has made room
        game.Run(0.1f);
        game.TakeError("");
    }
    const Trouble game({.DataFolder = folder.Path});
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::Bill), bills);
}

}

TEST(Trouble, AFullDiskIsToldAndNothingIsLostOnceThereIsRoom)
{
    PlaysOnAndIsWarned<FullDisk>([](const std::string&) { return std::make_unique<FullDisk>(); });
}

TEST(Trouble, AFolderThatMayNotBeWrittenLikewise)
{
    if (geteuid() != 0) GTEST_SKIP() << "only root can be somebody else";
    PlaysOnAndIsWarned<LockedFolder>(
        [](const std::string& folder) { return std::make_unique<LockedFolder>(folder); });
}

// Whatever is damaged, the game starts: the copies serve, and without them the rest begins anew.
TEST(Trouble, DamagedSavesAreToldAndStopNobody)
{
    const engine::TemporaryFolder folder;
    for (const int stage : {1011, 1021}) { // twice, so that there is a copy of each
        const Trouble game({.DataFolder = folder.Path});
        The<ChapterManager>().StagePass(stage);
    }
    const auto damage = [&](const char* ending) {
        int files = 0;
        for (const auto& file : fs::directory_iterator(folder.Path)) {
            const std::string name = file.path().filename().string();
            if (name.ends_with(ending) && std::isupper(name[0])) ++files, std::ofstream(file.path()) << "nothing";
        }
        return files;
    };
    EXPECT_GT(damage(".txt"), 15);
    {
        Trouble game({.DataFolder = folder.Path});
        EXPECT_EQ(game.Told(), engine::Text("text_save_copy"));
        EXPECT_TRUE(The<ChapterManager>().IsStagePassed(1011));
        game.TakeError("");
    }
    damage(".txt"), damage(".old");
    Trouble game({.DataFolder = folder.Path});
    EXPECT_NE(game.Told().find(engine::Text("text_save_part_Chapter")), std::string::npos);
    EXPECT_TRUE(The<ChapterManager>().IsStageUnlock(1011));
    game.TakeError("");
}

/*
 * Kills a running game again and again and checks that each new start still has what the last one
 * reported. For each death, KillRepeatedly forks a child in which PlayOn plays with the player's
 * saves and writes an Owned into a pipe whenever the progress changes. The parent compares the
 * first report with the last one from before the previous death, waits a random time, kills the
 * child and reads what is left in the pipe. That last report is what the next start has to show.
 * Kills sums up the results of four players.
 */
#include "faults/kills.h"

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "game/core/enums/items.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/save/views/role_view.h"
#include "players/game.h"
#include "players/runs.h"

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <exception>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

using engine::The;

namespace {

// The player's progress that the game saves at once, so that killing the game must not lose it.
struct Owned {
    int Stage = 0, Level = 0, Heroes = 0;
    // Stars count 100, levels 1. A hero of level 10 with 2 stars, a weapon of level 5 with 1 star
    // and skills of 3 and 4 give 10 + 200 + 5 + 100 + 7 = 322.
    int Growth = 0; // number of all upgrades of heroes and weapons
    // In the order of the ids listed in Now. The struct goes through the pipe as raw bytes, so it
    // may only hold plain values, no strings or pointers.
    int Items[6] = {};
    bool IsStart = false, HasFailed = false;

    static Owned Now()
    {
        Owned now;
        now.Stage = The<game::ChapterManager>().GetUnlockedHighestStageId(1);
        now.Level = The<game::PlayerManager>().GetPlayerLevel();
        const auto heroes = The<game::NewRoleManager>().GetUnlockRoleInfoList();
        now.Heroes = int(heroes.size());
        for (const auto& hero : heroes) {
            const auto& saved = *The<game::NewRoleManager>().GetDBRoleInfo(hero.RoleId);
            now.Growth += saved.roleLevel + saved.roleStar * 100 + saved.weaponInfo->weaponLevel +
                          saved.weaponInfo->weaponStar * 100;
            for (const auto& skill : saved.roleSkillInfoList) now.Growth += skill.skillLevel;
        }
        using enum game::ItemIdEnum;
        int* item = now.Items;
        for (const auto id : {Bill, Diamond, ROLE_EXP, WEAPON_EXP, ROLE_SKILL_ENHABCEMENT, ADS_TICKET})
            *item++ = The<game::ItemManager>().GetItemNum(id);
        return now;
    }
    // Returns what the player has lost since `before`. Missing items are ignored if the player has gained or upgraded
    // heroes, because that costs items.
    std::string LossesSince(const Owned& before) const
    {
        std::string lost;
        const auto check = [&](const char* what, int is, int was) {
            if (is < was) lost += engine::Format(" {0} {1} instead of {2}", what, is, was);
        };
        check("stage", Stage, before.Stage);
        check("level", Level, before.Level);
        check("heroes", Heroes, before.Heroes);
        check("growth", Growth, before.Growth);
        // If 500 of an item become 450 while Growth rises from 322 to 323, that is taken as the
        // price. With Growth and Heroes unchanged, it is a loss.
        if (Growth > before.Growth || Heroes > before.Heroes) return lost;
        for (size_t i = 0; i < std::size(Items); ++i) check("item", Items[i], before.Items[i]);
        return lost;
    }
    bool operator==(const Owned&) const = default;
};

// Plays on with the saves in this folder until the process is killed, and reports each change of the progress.
[[noreturn]] void PlayOn(uint64_t seed, const std::string& folder, int progressPipe)
{
    Owned lastSent;
    const auto sendIfChanged = [&](const Owned& now) {
        // HasFailed is part of the comparison, so an error gets through even if the progress is
        // the same.
        if (now == lastSent) return;
        lastSent = now;
        if (::write(progressPipe, &now, sizeof now) != sizeof now) ::_exit(1);
    };
    // Set up before the game is created, so that errors during loading count too. The listener
    // keeps references to local variables, which works because this function never returns.
    engine::ListenToLog([&](const engine::LogLine& line) {
        if (line.Severity < engine::Level::Error) return;
        std::fprintf(stderr, "%s\n", line.Text.c_str());
        Owned failed = lastSent;
        failed.HasFailed = true;
        sendIfChanged(failed);
    });
    try {
        Game game(seed, true, {.IsCareful = true}, folder);
        game.EachFrame = [&] {
            // Reports nothing while the level is still 0; the parent would take such a first
            // report for a loss, for example level 0 instead of 5.
            if (The<game::PlayerManager>().GetPlayerLevel() > 0) sendIfChanged(Owned::Now());
        };
        while (game.ToNextBattle()) {
            game.PlayFight(Tactic::StepsBack);
            game.LeaveBattle();
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        Owned failed = lastSent;
        failed.HasFailed = true;
        sendIfChanged(failed);
    }
    // Also reached after an exception. The child must not return, or it would carry on with the
    // parent's loop in KillRepeatedly.
    for (;;) ::pause(); // the campaign is finished: wait until the parent process kills this process
}

struct KillResult {
    // Taken from the first report after the start, not from the moment of death.
    int Stage = 0, Level = 0;
    bool HasSucceeded = true;
};

void KillRepeatedly(int player, int times, const std::function<void(const KillResult&)>& send)
{
    // One folder for all deaths of a player, so each start continues from the saves the killed
    // game left behind.
    const engine::TemporaryFolder folder;
    std::mt19937 random{unsigned(player) + 1};
    Owned before;
    for (int death = 0; death < times; ++death) {
        int ends[2];
        if (::pipe(ends) != 0) return;
        const pid_t game = ::fork();
        // Only the child gets 0 from fork. Player 3 plays with seed 3007 after 7 deaths, so each
        // start plays differently.
        if (game == 0) PlayOn(uint64_t(player * 1000 + death), folder.Path, ends[1]);
        ::close(ends[1]);
        Owned now;
        // Waits for the first report, so the random time of up to 3 seconds starts when the game
        // is running. Reading ends without a record if the child ends before that.
        const bool hasBegun = ::read(ends[0], &now, sizeof now) == sizeof now;
        const std::string lost = now.LossesSince(before);
        ::usleep(std::uniform_int_distribution(0, 3000000)(random));
        ::kill(game, SIGKILL);
        ::waitpid(game, nullptr, 0);
        KillResult end{now.Stage, now.Level, hasBegun && lost.empty() && !now.HasFailed};
        if (!lost.empty()) std::fprintf(stderr, "player %d lost after death %d:%s\n", player, death, lost.c_str());
        // Reads the reports still in the pipe until its end, which only comes because the child is
        // dead and the parent has closed its own writing end. Afterwards now holds the last one,
        // and a single failed report spoils the result.
        for (Owned next; ::read(ends[0], &next, sizeof next) == sizeof next; now = next)
            end.HasSucceeded &= !next.HasFailed;
        ::close(ends[0]);
        before = now;
        send(end);
    }
}

}

bool Kills(int times)
{
    constexpr int Players = 4;
    std::vector<KillResult> deaths;
    PlayRuns<KillResult>(Players, deaths, [=](int player, const auto& send) {
        // Whole numbers only: 200 gives 50 deaths for each player, 10 gives 2. Fewer than 4 gives
        // none, and then the result is false.
        KillRepeatedly(FirstPlayerNumber() + player, times / Players, send);
    });
    int well = 0, stage = 0, level = 0;
    for (const KillResult& death : deaths) {
        well += death.HasSucceeded;
        stage = std::max(stage, death.Stage);
        level = std::max(level, death.Level);
    }
    std::printf("%zu deaths of %d players up to stage %d, level %d: %zu starts lost progress or logged an error\n",
                deaths.size(), Players, stage, level, deaths.size() - size_t(well));
    return well == int(deaths.size()) && !deaths.empty();
}

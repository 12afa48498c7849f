/*
 * Flips single bits in copies of an advanced player's saves and looks at what three successive
 * starts make of them. Half of the cases use saves whose check sums were removed; there, changed
 * progress is counted separately and does not fail the test. The starts of undamaged saves are
 * recorded first and serve as the measure for the damaged ones. The cases are divided among eight
 * runs, and Bits adds up what they send.
 */
#include "faults/bits.h"

#include "engine/app/forms.h"
#include "faults/prepared_game.h"
#include "game/core/form_ids.h"
#include "game/save/check_sum.h"
#include "game/save/db_service.h"
#include "players/runs.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <filesystem>
#include <random>

namespace fs = std::filesystem;
using engine::The;

namespace {

constexpr int Starts = 3;

struct BitResult {
    bool HasNoCheckSums = false; // like the saves of older releases; wrong values can then stay unnoticed
    bool HasStarted = true, HasAllProgress = true, IsReported = true;
};

// Sorted, because the order of a directory is not fixed and a case picks its file by index. The
// backups are included, so a bit can also flip in one of them.
std::vector<std::string> SavesIn(const std::string& folder)
{
    std::vector<std::string> files;
    for (const auto& file : fs::directory_iterator(folder)) {
        const std::string path = file.path().string();
        if (path.ends_with(".txt") || path.ends_with(".txt.old")) files.push_back(path);
    }
    std::sort(files.begin(), files.end());
    return files;
}

// The text is stored XORed, so it is decoded before the sum is cut off and encoded again
// afterwards.
void TakeCheckSums(const std::string& folder)
{
    for (const std::string& file : SavesIn(folder)) {
        const std::string text = game::GetXorBytes(engine::ReadFile(file).value());
        engine::WriteFile(file, game::GetXorBytes(game::RemoveCheckSum(text)));
    }
}

// Both prefixes are four characters long, so callers can cut them off with substr(4) and compare
// the saves alone. The saves are taken before the extra frames, which are there for the message.
std::string ReadState(game::Player& player)
{
    const std::string saves = AllSaves();
    player.Frames(70); // just over a second: time for messages to the player to appear
    const bool isReported = The<engine::Forms>().Find(game::UIFormId::CommonConfirmTipsForm) != nullptr;
    return (isReported ? "told" : "    ") + saves;
}

// A run takes every case whose number leaves its own remainder: with 8 runs, run 1 takes 1, 9, 17
// and so on. As 8 is even, a run sees either only saves with check sums or only saves without.
void FlipBits(int run, int runs, int times, const std::function<void(const BitResult&)>& send)
{
    const PreparedGame preparedGame;
    const engine::TemporaryFolder advancedSaves, withoutSums;
    WriteAdvancedSaves(preparedGame, advancedSaves.Path);
    fs::copy(advancedSaves.Path, withoutSums.Path, fs::copy_options::recursive);
    TakeCheckSums(withoutSums.Path);
    std::array<std::string, Starts> expected;
    preparedGame.SetSaves(advancedSaves.Path);
    // The three starts follow each other on the same saves without a reset, as they do below. Each
    // damaged start is therefore compared with the undamaged one at the same position.
    for (std::string& start : expected) start = preparedGame.Start(ReadState).value();

    for (int i = run; i < times; i += runs) {
        // The seed depends on the case and not on the run, so a case number from the error output
        // leads to the same file, byte and bit again, given the same first player number.
        std::mt19937 random{unsigned(FirstPlayerNumber() + i) + 1};
        BitResult result{.HasNoCheckSums = i % 2 == 1};
        preparedGame.SetSaves(result.HasNoCheckSums ? withoutSums.Path : advancedSaves.Path);
        const auto files = SavesIn(preparedGame.Folder());
        const std::string file = files[random() % files.size()];
        std::string bytes = engine::ReadFile(file).value();
        const size_t at = random() % bytes.size(), bit = random() % 8;
        bytes[at] ^= char(1 << bit);
        engine::WriteFile(file, bytes);
        // The saves are not restored between the starts, so a repair that holds for one start only
        // is noticed as well.
        for (int start = 0; start < Starts; ++start) {
            const auto seen = preparedGame.Start(ReadState);
            result.HasStarted &= seen.has_value();
            // A failed start counts as that alone; progress and report keep their earlier values.
            if (!seen) continue;
            result.HasAllProgress &= seen->substr(4) == expected[size_t(start)].substr(4);
            // Only the first start has to inform the player, and only if a damaged file was kept.
            // A flip that left no such file needs no message.
            if (start == 0)
                result.IsReported = seen->starts_with("told") || !HasKeptDamagedFile(preparedGame.Folder());
        }
        if (!result.HasStarted || !result.IsReported || (!result.HasAllProgress && !result.HasNoCheckSums))
            std::fprintf(stderr, "%d: bit %zu of byte %zu in %s: %s\n", i, bit, at, fs::path(file).filename().c_str(),
                         !result.HasStarted       ? "the game did not start"
                         : !result.HasAllProgress ? "progress is lost"
                                                  : "the player was not informed");
        send(result);
    }
}

}

bool Bits(int times)
{
    constexpr int Runs = 8;
    std::vector<BitResult> flips;
    const bool hasSucceeded =
        PlayRuns<BitResult>(Runs, flips, [=](int run, const auto& send) { FlipBits(run, Runs, times, send); });
    int down = 0, lost = 0, untold = 0, unseen = 0;
    for (const BitResult& result : flips) {
        down += !result.HasStarted;
        untold += !result.IsReported;
        (result.HasNoCheckSums ? unseen : lost) += result.HasStarted && !result.HasAllProgress;
    }
    std::printf("%zu bits: %d prevented a start, %d lost progress, %d were not reported to the player\n",
                flips.size(), down, lost, untold);
    std::printf("%d more changed progress in files without a check sum, like those of older releases\n", unseen);
    return hasSucceeded && int(flips.size()) == times && down + lost + untold == 0;
}

#include "faults/bits.h"

#include "engine/app/forms.h"
#include "faults/ready.h"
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

struct Flip {
    bool HasNoCheckSums = false; // like the saves of older releases; wrong values can then stay unnoticed
    bool IsUp = true, IsWhole = true, IsReported = true;
};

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

void TakeCheckSums(const std::string& folder)
{
    for (const std::string& file : SavesIn(folder)) {
        const std::string text = game::GetXorBytes(engine::ReadFile(file).value());
        engine::WriteFile(file, game::GetXorBytes(game::RemoveCheckSum(text)));
    }
}

std::string Look(game::Player& player)
{
    const std::string saves = AllSaves();
    player.Frames(70); // just over a second: time for messages to the player to appear
    const bool isReported = The<engine::Forms>().Find(game::UIFormId::CommonConfirmTipsForm) != nullptr;
    return (isReported ? "told" : "    ") + saves;
}

void Turn(int run, int runs, int times, const std::function<void(const Flip&)>& tell)
{
    const Ready ready;
    const engine::TemporaryFolder grown, withoutSums;
    PutGrownPlayer(ready, grown.Path);
    fs::copy(grown.Path, withoutSums.Path, fs::copy_options::recursive);
    TakeCheckSums(withoutSums.Path);
    std::array<std::string, Starts> whole;
    ready.Put(grown.Path);
    for (std::string& start : whole) start = ready.Start(Look).value();

    for (int i = run; i < times; i += runs) {
        std::mt19937 random{unsigned(FirstPlayer() + i) + 1};
        Flip flip{.HasNoCheckSums = i % 2 == 1};
        ready.Put(flip.HasNoCheckSums ? withoutSums.Path : grown.Path);
        const auto files = SavesIn(ready.Folder());
        const std::string file = files[random() % files.size()];
        std::string bytes = engine::ReadFile(file).value();
        const size_t at = random() % bytes.size(), bit = random() % 8;
        bytes[at] ^= char(1 << bit);
        engine::WriteFile(file, bytes);
        for (int start = 0; start < Starts; ++start) {
            const auto seen = ready.Start(Look);
            flip.IsUp &= seen.has_value();
            if (!seen) continue;
            flip.IsWhole &= seen->substr(4) == whole[size_t(start)].substr(4);
            if (start == 0) flip.IsReported = seen->starts_with("told") || !HasKeptDamagedFile(ready.Folder());
        }
        if (!flip.IsUp || !flip.IsReported || (!flip.IsWhole && !flip.HasNoCheckSums))
            std::fprintf(stderr, "%d: bit %zu of byte %zu in %s: %s\n", i, bit, at, fs::path(file).filename().c_str(),
                         !flip.IsUp      ? "the game did not start"
                         : !flip.IsWhole ? "progress is lost"
                                         : "the player was not informed");
        tell(flip);
    }
}

}

bool Bits(int times)
{
    constexpr int Runs = 8;
    std::vector<Flip> flips;
    const bool hasSucceeded =
        PlayRuns<Flip>(Runs, flips, [=](int run, const auto& tell) { Turn(run, Runs, times, tell); });
    int down = 0, lost = 0, untold = 0, unseen = 0;
    for (const Flip& flip : flips) {
        down += !flip.IsUp;
        untold += !flip.IsReported;
        (flip.HasNoCheckSums ? unseen : lost) += flip.IsUp && !flip.IsWhole;
    }
    std::printf("%zu bits: %d prevented a start, %d lost progress, %d were not reported to the player\n",
                flips.size(), down, lost, untold);
    std::printf("%d more changed progress in files without a check sum, like those of older releases\n", unseen);
    return hasSucceeded && int(flips.size()) == times && down + lost + untold == 0;
}

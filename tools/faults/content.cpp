/*
 * Checks that damaged tables and settings neither crash the game nor spoil a player's saves. Each
 * case damages one file in a temporary place, starts the game with it on a fresh copy of a
 * veteran's saves, then starts once more with whole files and compares the saves with those of
 * undamaged starts. Log and saves come back from the copied process as one string, which StartWith
 * takes apart. The cases are divided among eight runs, and Content sums them up by kind of damage.
 */
#include "faults/content.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/base/fields.h"
#include "engine/base/log.h"
#include "engine/base/pack_file.h"
#include "faults/prepared_game.h"
#include "game/core/enums/teams.h"
#include "game/core/form_ids.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/survive_way_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "players/runs.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <random>
#include <regex>

namespace fs = std::filesystem;
using engine::The;

namespace {

constexpr const char* Assets = "build/assets";
constexpr const char* Configs = "Assets/GameMain/Configs/";

// The order matters: the values index Names, and Bit has to stay last because its number, 3, is
// used as the count of the kinds that are applied once to each file.
enum class Damage { Empty, Zeros, FewerRows, Bit };
constexpr const char* Names[] = {"empty", "zeros", "fewer rows", "wrong bit"};

struct Case {
    Damage Kind = Damage::Empty;
    bool IsNamed = false;    // an error named the file
    bool HasStarted = false; // the lobby opened in spite of the damage
    bool HasSucceeded = true;
};

std::vector<std::string> Files() // the files that the game reads when it starts: tables, texts, lists, settings
{
    std::vector<std::string> files;
    for (const char* folder : {"", "DataTables/"}) {
        for (const auto& file : fs::directory_iterator(fs::path(Assets) / Configs / folder)) {
            // The check leaves out folders, among them DataTables itself when its parent is
            // listed. The paths start at Assets/, so they fit both below the build folder and
            // below a replacement folder.
            if (file.is_regular_file()) files.push_back(Configs + (folder + file.path().filename().string()));
        }
    }
    std::sort(files.begin(), files.end());
    return files;
}

std::string WithoutLastRows(const std::string& table) // keeps half of the rows, like the table of an older release
{
    std::vector<size_t> ends{0};
    for (size_t at = 0; at < table.size();) {
        engine::NextRow(table, at);
        ends.push_back(at);
    }
    // The list starts with 0 and gets the end of each row, so the cut falls between rows. With 4
    // rows it has 5 entries, and entry 2 keeps 2 rows; with 5 rows, entry 3 keeps 3. A single row
    // stays whole.
    return table.substr(0, ends[ends.size() / 2]);
}

// Writes a damaged copy of the file into `folder` and returns the path from which the game loads it.
std::string WriteDamaged(const std::string& folder, const std::string& file, Damage damage, unsigned seed)
{
    const std::string bytes = engine::ReadFile(std::string(Assets) + "/" + file).value();
    // These two kinds change the length, so they are written as a loose file, and the folder
    // itself is the content to load.
    if (damage == Damage::Empty || damage == Damage::FewerRows) {
        engine::WriteFile(folder + "/" + file, damage == Damage::Empty ? "" : WithoutLastRows(bytes));
        return folder;
    }
    const std::string pack = folder + "/cinderhold.pack";
    // The pack is made from the whole file and changed afterwards. Whatever it records about its
    // content therefore still describes the undamaged bytes.
    engine::PackFile::Write(pack, Assets, {file});
    std::string packed = engine::ReadFile(pack).value();
    // Relies on the pack ending with the unchanged bytes of its only file. With a pack of 1100
    // bytes and a file of 1000, the damage begins at 100, behind the pack's own data.
    const size_t begin = packed.size() - bytes.size();
    std::mt19937 random{seed};
    if (damage == Damage::Zeros)
        std::fill(packed.begin() + std::ptrdiff_t(begin), packed.end(), '\0');
    else
        packed[begin + random() % bytes.size()] ^= char(1 << random() % 8);
    engine::WriteFile(pack, packed);
    return pack;
}

// Times in the saves depend on the number of frames until the lobby opens.
std::string WithoutFractions(const std::string& saves)
{
    // Cuts off what follows the seconds: 12:30:45.123 becomes 12:30:45. Two starts that need a
    // different number of frames then give equal texts.
    static const std::regex fraction("(:[0-9]{2})\\.[0-9]+");
    return std::regex_replace(saves, fraction, "$1");
}

struct Start {
    std::string Log;                  // all warnings and errors
    std::optional<std::string> Saves; // all saves in the lobby; nullopt: the lobby did not open
};

// Starts the game in a copy of this process. Files in `extraContent` replace those of the whole content. nullopt: the
// game crashed.
std::optional<Start> StartWith(const std::string& extraContent, const std::string& folder)
{
    constexpr char end = '\f'; // end of the log
    const auto output = RunInCopy([&] {
        std::string log;
        // Listening starts before the player is made, so that complaints made while the content
        // loads are in the log.
        engine::ListenToLog([&](const engine::LogLine& line) {
            if (line.Severity >= engine::Level::Warning) log += line.Text + "\n";
        });
        auto options = game::Headless();
        if (!extraContent.empty()) options.Content.push_back(extraContent);
        options.DataFolder = folder;
        game::Player player(std::move(options));
        const auto isUp = [] { return The<engine::Forms>().Find(game::UIFormId::MenuForm) != nullptr; };
        // Without the lobby the log is returned without the end mark, and this absence is how the
        // caller learns that there are no saves.
        if (!player.RunUntil(isUp, player.Timeout)) return log;
        player.Frames(70); // just over a second: features update
        const std::string saves = AllSaves();
        player.App->Quit(0);
        // Quit only asks for the end; the frames go on until the game has finished.
        while (player.Frame()) {}
        return log + end + WithoutFractions(saves);
    });
    if (!output) return {};
    const size_t at = output->find(end);
    // No mark means that the process ended in order but the lobby did not open. This differs from
    // the empty result above, which stands for a crash.
    if (at == output->npos) return Start{*output, {}};
    return Start{output->substr(0, at), output->substr(at + 1)};
}

// Brings the player to the last rows of the tables, which an older release does not have.
std::string WinEverything(game::Player& player)
{
    using namespace game;
    for (const int stage : AllStages()) {
        // A stage found among the daily missions is passed through their manager, the others
        // through the chapters.
        const auto* daily = engine::Rows<DRDailyMissionStage>().Find(stage);
        daily ? The<DailyMissionManager>().StagePass(daily->DailyMissionId, stage)
              : The<ChapterManager>().StagePass(stage);
    }
    for (const DRNewRoleBase* hero : engine::Rows<DRNewRoleBase>().All()) {
        SetLevel(hero->Id, 60);
        JoinTeam(hero->Id, TeamId::Main);
    }
    for (int layer = 0; layer < 100; ++layer)
        The<TrialLandManager>().IsTopLayer() ? The<TrialLandManager>().SetPass()
                                             : The<TrialLandManager>().UpdateDbData(1, 0);
    The<TrialLandManager>().FinishReward(); // ends the run
    // Puts the player on the last page by loading a save made for it, instead of playing the pages
    // before it.
    const SurviveWaySave lastPage{{.PageId = GetAllDRSurviveWayPage().back()->Id}};
    The<SurviveWayManager>().LoadText(ModuleText(lastPage));
    player.Frames(70); // the events of all this are delivered, and tasks are counted
    return "";
}

void WriteVeteranSaves(const std::string& folder)
{
    const PreparedGame preparedGame; // ends before StartWith: a process can run only one game
    WriteAdvancedSaves(preparedGame, folder);
    preparedGame.Start(WinEverything).value();
    // Files of the same name are replaced, so the veteran's saves take the place of the advanced
    // ones written before.
    fs::copy(preparedGame.Folder(), folder, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
}

void DamageFiles(int run, int runs, int bits, const std::function<void(const Case&)>& send)
{
    const engine::TemporaryFolder advancedSaves;
    WriteVeteranSaves(advancedSaves.Path);
    const auto copy = [&advancedSaves](const std::string& folder) {
        fs::copy(advancedSaves.Path, folder, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    };
    const engine::TemporaryFolder first;
    copy(first.Path);
    // Two starts in a row on one folder, because the second can leave other saves than the first.
    // After a damaged start, either can be the right measure: the first if the damaged game ended
    // before it changed the saves, the second if it ran as usual.
    const auto expected = StartWith("", first.Path).value().Saves, again = StartWith("", first.Path).value().Saves;

    const std::vector<std::string> files = Files();
    const int kinds = int(Damage::Bit), others = int(files.size()) * kinds;
    // The first numbers go through the files with three kinds each: case 7 is file 2 with zeros,
    // as 7 / 3 is 2 and 7 % 3 is 1. The numbers after them flip bits, and start again at the first
    // file when the files run out.
    for (int i = run; i < others + bits; i += runs) {
        const std::string& file = files[size_t(i < others ? i / kinds : i - others) % files.size()];
        Case damaged{.Kind = i < others ? Damage(i % kinds) : Damage::Bit};
        const bool isTable = file.ends_with(".bytes");
        // Only tables have rows to lose. Nothing is sent for the others, so the number of cases is
        // smaller than the range of the loop.
        if (damaged.Kind == Damage::FewerRows && !isTable) continue;
        const engine::TemporaryFolder content, saves;
        copy(saves.Path);
        const auto start =
            StartWith(WriteDamaged(content.Path, file, damaged.Kind, unsigned(FirstPlayerNumber() + i)), saves.Path);
        damaged.HasStarted = start && start->Saves;
        damaged.IsNamed = start && start->Log.find(fs::path(file).stem().string()) != std::string::npos;
        // The same saves again, now with whole files: this shows whether the damaged start did
        // lasting harm.
        const auto after = StartWith("", saves.Path);
        const bool isKept =
            after && (after->Saves == expected || after->Saves == again) && !HasKeptDamagedFile(saves.Path);
        // The lobby need not open with the damage; it is enough that the game did not crash and
        // the saves survived. A table must also be named in the log, except when it only lacks
        // rows, since it then looks like a valid table.
        damaged.HasSucceeded = start && isKept && (damaged.IsNamed || !isTable || damaged.Kind == Damage::FewerRows);
        if (!damaged.HasSucceeded)
            std::fprintf(stderr, "%d: %s, %s: %s\n", i, file.c_str(), Names[int(damaged.Kind)],
                         !start    ? "the game crashed"
                         : !isKept ? "the player has lost progress"
                                   : "the damage was not reported");
        send(damaged);
    }
}

}

bool Content(int bits)
{
    constexpr int Runs = 8;
    std::vector<Case> cases;
    const bool hasSucceeded =
        PlayRuns<Case>(Runs, cases, [=](int run, const auto& send) { DamageFiles(run, Runs, bits, send); });
    // An empty list counts as a failure, so that a test without cases does not pass.
    bool isAllWell = hasSucceeded && !cases.empty();
    for (const Damage kind : {Damage::Empty, Damage::Zeros, Damage::FewerRows, Damage::Bit}) {
        int all = 0, up = 0, named = 0, bad = 0;
        for (const Case& testCase : cases) {
            if (testCase.Kind == kind) {
                ++all;
                up += testCase.HasStarted;
                named += testCase.IsNamed;
                bad += !testCase.HasSucceeded;
            }
        }
        std::printf("%-10s %4d files: %4d reported, %4d started anyway, %d lost progress or were not reported\n",
                    Names[int(kind)], all, named, up, bad);
        isAllWell &= bad == 0;
    }
    return isAllWell;
}

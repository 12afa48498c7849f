/*
 * Tests how the game copes with wrong numbers in its saves. Each run makes its own prepared game
 * and advanced saves, lists the numbers in them with NumbersIn(), and takes its share of that
 * list. For each number and each wrong value it restores the saves, changes one file with Write()
 * and starts the game, which calls OpenPages(). Values() collects a Result for each try and counts
 * the failures.
 */
#include "faults/values.h"

#include "engine/app/forms.h"
#include "faults/prepared_game.h"
#include "game/core/enums/lobby.h"
#include "game/core/form_ids.h"
#include "game/save/check_sum.h"
#include "game/save/db_service.h"
#include "players/runs.h"

#include <cctype>
#include <cstdio>
#include <filesystem>
#include <map>

namespace fs = std::filesystem;
using engine::The;

namespace {

constexpr const char* Wrong[] = {"-1", "0", "2147483647", "987654"};

struct Number {
    std::string Module, Name;  // module and name of the field
    // Valid for the text that PlainText() returns for the unchanged saves. TryWrongNumbers()
    // therefore restores them before each Write(); after an earlier replacement of another length
    // the positions would be off.
    size_t At = 0, Length = 0; // position in the module's plain JSON
};

std::string FileOf(const std::string& folder, const std::string& module) { return folder + "/" + module + ".txt"; }

std::string PlainText(const std::string& folder, const std::string& module)
{
    const std::string text =
        game::RemoveCheckSum(game::GetXorBytes(engine::ReadFile(FileOf(folder, module)).value()));
    // Item is used as it is, while the other modules are unwrapped here and wrapped again by
    // Write(). The two functions must treat the same modules alike, or the game gets a file of the
    // wrong form.
    return module == "Item" ? text : game::JoinMembers(game::ModuleMembers(text));
}

// Returns the numbers that the test replaces: for each field name of a module only the first and the last one.
std::vector<Number> NumbersIn(const std::string& folder)
{
    std::vector<Number> numbers;
    for (const auto& file : fs::directory_iterator(folder)) {
        if (file.path().extension() != ".txt") continue;
        const std::string module = file.path().stem().string(), text = PlainText(folder, module);
        std::map<std::string, std::pair<Number, Number>> known;
        std::string name;
        for (size_t i = 0; i < text.size(); ++i) {
            if (text[i] == '"') {
                const size_t begin = ++i;
                while (text[i] != '"') i += text[i] == '\\' ? 2 : 1;
                // A string before a colon is a key. Keys that start with a digit do not replace
                // the name, so in "Levels":{"101":3,"102":5} both 3 and 5 belong to Levels.
                if (text[i + 1] == ':' && !std::isdigit(uint8_t(text[begin]))) name = text.substr(begin, i - begin);
            } else if (std::isdigit(uint8_t(text[i])) || text[i] == '-') {
                const size_t begin = i;
                while (std::string_view("+-.eE0123456789").find(text[i]) != std::string_view::npos) ++i;
                // Here `i` is just behind the number. For 42 at position 10 it is 12, so the
                // length is 2; the decrement to 11 makes up for the loop's own ++i, which would
                // otherwise skip a character.
                const Number number{module, name, begin, i-- - begin};
                // The first find fills both halves of the pair; later ones replace the second
                // half, which ends up as the last occurrence.
                known.try_emplace(name, number, number).first->second.second = number;
            }
        }
        for (const auto& [unused, both] : known) {
            numbers.push_back(both.first);
            if (both.second.At != both.first.At) numbers.push_back(both.second);
        }
    }
    return numbers;
}

void Write(const std::string& folder, const Number& number, const char* value)
{
    std::string text = PlainText(folder, number.Module);
    text.replace(number.At, number.Length, value);
    engine::WriteFile(FileOf(folder, number.Module),
                      game::GetXorBytes(number.Module == "Item" ? text : game::WrapModule(text)));
}

// The empty text it returns still counts as success, since the caller checks only whether Start()
// returned a value.
std::string OpenPages(game::Player& player)
{
    using enum game::UIFormId;
    player.Frames(70); // lets red dots and timers use the changed numbers
    auto& forms = The<engine::Forms>();
    for (const auto panel :
         {game::MenuPanelIndexEnum::Relic, game::MenuPanelIndexEnum::Adventure, game::MenuPanelIndexEnum::Role,
          game::MenuPanelIndexEnum::Mall, game::MenuPanelIndexEnum::MenuMain}) {
        forms.Open(MenuForm, panel);
        player.Frames(5);
    }
    for (const auto page : {BackpackForm, SigninForm, TaskFrom, PlayerLevelForm, RecruitForm, OffLineRewardForm,
                            MonsterManualForm, SurviveWayForm, TrialLandForm, VipForm, BattlePass, UpFund,
                            SettingForm, FirstImpulseForm, ChapterSelectForm, RoleEquipCultivateForm}) {
        const auto opened = forms.Open(page, forms.Sample(page));
        player.Frames(5);
        if (opened.IsFailed()) engine::Fail("{0}: {1}", game::FormName(page), opened.Reason());
        forms.Close(page);
    }
    return "";
}

struct Result {
    bool HasSucceeded = true;
};

void TryWrongNumbers(int run, int runs, const std::function<void(const Result&)>& send)
{
    const PreparedGame preparedGame;
    const engine::TemporaryFolder advancedSaves;
    WriteAdvancedSaves(preparedGame, advancedSaves.Path);
    const std::vector<Number> numbers = NumbersIn(advancedSaves.Path);
    // Shares the numbers among the runs: run 2 of 8 takes those at 2, 10, 18 and so on.
    for (size_t i = size_t(run); i < numbers.size(); i += size_t(runs)) {
        for (const char* value : Wrong) {
            preparedGame.SetSaves(advancedSaves.Path);
            Write(preparedGame.Folder(), numbers[i], value);
            const bool hasSucceeded = preparedGame.Start(OpenPages).has_value();
            if (!hasSucceeded)
                std::fprintf(stderr, "%s: %s is %s at %zu\n", numbers[i].Module.c_str(), numbers[i].Name.c_str(),
                             value, numbers[i].At);
            send({hasSucceeded});
        }
    }
}

}

bool Values()
{
    constexpr int Runs = 8;
    std::vector<Result> tries;
    const bool hasSucceeded =
        PlayRuns<Result>(Runs, tries, [](int run, const auto& send) { TryWrongNumbers(run, Runs, send); });
    const auto fell =
        std::count_if(tries.begin(), tries.end(), [](const Result& record) { return !record.HasSucceeded; });
    std::printf("%zu wrong numbers: %d caused an error\n", tries.size(), int(fell));
    // Without a single try nothing has been tested, so that counts as a failure too.
    return hasSucceeded && fell == 0 && !tries.empty();
}

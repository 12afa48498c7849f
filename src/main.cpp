#include "engine/app/app.h"
#include "engine/app/window_events.h"
#include "engine/base/files.h"
#include "engine/base/lists.h"
#include "engine/base/text.h"
#include "engine/draw/context.h"
#include "game/core/version.h"
#include "game/dev/enemy_sheets.h"
#include "game/dev/form_pictures.h"
#include "game/dev/hero_sheets.h"
#include "game/dev/player.h"
#include "game/dev/scene_view.h"
#include "game/dev/self_play.h"
#include "game/dev/street_tool.h"
#include "game/run/game_entry.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <pwd.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// The packed content lies beside the program, or beside its folder while the game is being built.
std::string Content(const char* program)
{
    std::error_code error;
    fs::path self = fs::read_symlink("/proc/self/exe", error);
    if (error) self = fs::absolute(program);
    for (const char* beside : {"cinderhold.pack", "assets"}) {
        if (fs::exists(self.parent_path() / beside, error)) return (self.parent_path() / beside).string();
    }
    return (self.parent_path().parent_path() / "assets").string();
}

std::string PlayersFolder()
{
    const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
    if (data && *data) return std::string(data) + "/cinderhold";
    const passwd* user = home && *home ? nullptr : getpwuid(getuid());
    if (user) home = user->pw_dir;
    return std::string(home && *home ? home : ".") + "/.local/share/cinderhold";
}

// As on a phone, and without a screen.
engine::RunOptions ForPictures(engine::RunOptions options, int width)
{
    options.Seed = 1;
    return game::WithPictures(std::move(options), width, 2 * width);
}

int Heroes(engine::RunOptions options, const std::vector<std::string>& words)
{
    std::vector<int> heroes;
    int skillLevel = 1;
    for (size_t i = 1; i < words.size(); ++i) {
        const bool isLevel = words[i] == "--level" && i + 1 < words.size();
        isLevel ? void(skillLevel = engine::ToInt(words[++i])) : heroes.push_back(engine::ToInt(words[i]));
    }
    return game::DrawHeroes(ForPictures(std::move(options), 480), heroes, skillLevel);
}

int Enemies(engine::RunOptions options, const std::vector<std::string>& words)
{
    return game::DrawEnemies(ForPictures(std::move(options), 480), std::span(words).subspan(1));
}

int Scene(engine::RunOptions options, const std::vector<std::string>& words)
{
    const bool hasDisplay = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
    const bool isPicture = words.back() == "--picture" || !hasDisplay;
    return game::ShowScene(isPicture ? ForPictures(std::move(options), 900) : std::move(options),
                           std::span(words).subspan(1));
}

int Battle(engine::RunOptions options, const std::vector<std::string>& words)
{
    options = ForPictures(std::move(options), 720);
    options.HasWindow = !engine::Contains(words, "--headless");
    const auto after = [&words](const char* option) {
        const auto found = std::find(words.begin(), words.end(), option);
        return words.end() - found > 1 ? engine::ToFloat(*(found + 1)) : 0;
    };
    const game::PictureTimes pictures{after("--every"), after("--from"), after("--until"),
                                      engine::Contains(words, "--stroll")};
    std::vector<int> heroes;
    if (const auto named = std::find(words.begin(), words.end(), "--heroes"); words.end() - named > 1) {
        for (const std::string_view hero : engine::Split(*(named + 1), ',')) heroes.push_back(engine::ToInt(hero));
    }
    return game::PlayBattle(std::move(options), words.size() > 1 ? engine::ToInt(words[1]) : 1011, pictures, nullptr,
                            heroes);
}

constexpr const char* Help = R"(cinderhold                     plays
cinderhold battle 1011         a stage plays itself, tells what happened and draws pictures
    --headless                   no pictures
    --every 5                    a picture every five seconds
    --every 0.5 --from 40 --until 45   a closer look at a part
    --heroes 1002,1007           with this team
    --stroll                     which walks past everything, and is told whether something hides it
cinderhold form MenuForm       a form of the interface as a picture; all: every form
    --size 720x1200 --lang en --page reward=0 --after 1.5 --bare
cinderhold heroes 1004 1007    a sheet for each: how he comes, how he shoots, his skills
    --level 10                   of his skills
cinderhold enemies [2101 …]    each kind of enemy, or these
cinderhold scene Workshop      a scene without a battle, where developers try things out; --picture draws it
cinderhold street              what scene configurations name and their scenes lack
cinderhold street ChapterMode 101 --save    this one is written back without it
cinderhold --help              this
In the project's folder ./run does all of it too, and ./run figures draws the figures.
)";

int Play(engine::RunOptions options)
{
    options.DataFolder = PlayersFolder();
    // Two games would overwrite each other's saves; but one that was just closed may still be on its way out.
    const engine::FolderLock lock(options.DataFolder, 5);
    if (lock.IsTaken()) {
        engine::TellOutside(options.Title, "The game is already running. Close it first, or go on there.");
        return 1;
    }
    if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN) // the terminal is shut: an end like any other, which saves
        std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    std::signal(SIGPIPE, SIG_IGN); // the reader of the log may end first
    engine::App app(options);
    if (!app.HasWindow()) {
        engine::TellOutside(
            options.Title,
            engine::Format("The game cannot open its window: {0}.\n\nIt needs a screen, and a graphics driver with "
                           "OpenGL ES 3.0; a newer driver may have it.",
                           engine::WhyNoWindow()));
        std::fprintf(stderr, "\nThese work without a screen:\n"
                             "  ./run form NAME      a form as a picture\n"
                             "  ./run figures        all figures as pictures\n"
                             "  ./run battle 1011    a stage that plays itself\n");
        return 1;
    }
    app.Loop();
    return app.ExitCode();
}

}

int main(int count, char** arguments)
try {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    const std::string command = words.empty() ? "" : words[0];
    if (command == "--help" || command == "-h" || command == "help") return std::fputs(Help, stdout), 0;
    if (command == "form") return game::DrawForms(std::span(words).subspan(1));
    if (command == "figures")
        engine::Fail("The figures are drawn before they are packed: say ./run figures in the project's folder.");
    if (!command.empty() && command != "battle" && command != "heroes" && command != "enemies" &&
        command != "street" && command != "scene")
        engine::Fail("There is no command \"{0}\".\n\n{1}", command, Help);

    engine::RunOptions options{.Title = "Cinderhold", .Release = std::string(game::GameVersion)};
    options.Content = {Content(arguments[0])};
    options.Begin = command.empty() ? game::GameEntry::Begin : game::BeginUnguided;
    if (!fs::exists(options.Content[0])) {
        engine::TellOutside(
            options.Title,
            engine::Format("The game's files are missing in {0}. Install the game anew, or say ./run in "
                           "the project's folder.",
                           options.Content[0]));
        return 1;
    }
    if (command == "scene") return Scene(options, words);
    if (command == "street") return game::CheckStreets(options, std::span(words).subspan(1));
    if (command == "enemies") return Enemies(options, words);
    if (command == "heroes") return Heroes(options, words);
    return command == "battle" ? Battle(options, words) : Play(options);
} catch (const std::exception& error) {
    if (count == 1) // somebody wants to play, and may see no terminal
        engine::TellOutside("Cinderhold", error.what());
    else
        std::fprintf(stderr, "%s\n", error.what());
    return 1;
}

#include "engine/app/app.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "game/dev/enemy_sheets.h"
#include "game/dev/form_pictures.h"
#include "game/dev/self_play.h"
#include "game/run/game_entry.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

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
    return std::string(home && *home ? home : ".") + "/.local/share/cinderhold";
}

// As on a phone, and without a screen.
engine::RunOptions ForPictures(engine::RunOptions options, const engine::TemporaryFolder& newPlayer)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    options.IsStill = true;
    options.Width = 720, options.Height = 1440;
    options.Seed = 1;
    options.DataFolder = newPlayer.Path;
    return options;
}

int Battle(engine::RunOptions options, const std::vector<std::string>& words)
{
    const engine::TemporaryFolder folder;
    options = ForPictures(std::move(options), folder);
    options.HasWindow = std::find(words.begin(), words.end(), "--headless") == words.end();
    const auto after = [&words](const char* option) {
        const auto found = std::find(words.begin(), words.end(), option);
        return words.end() - found > 1 ? engine::ToFloat(*(found + 1)) : 0;
    };
    const game::PictureTimes pictures{after("--every"), after("--from"), after("--until")};
    return game::PlayBattle(std::move(options), words.size() > 1 ? engine::ToInt(words[1]) : 1011, pictures);
}

}

// cinderhold                          plays
// cinderhold form NAME …              draws a form
// cinderhold battle 1011              plays a stage by itself, tells what happened, draws pictures
//                   --headless        … none;  --every 5   … one in so many seconds
//                   --every 0.5 --from 40 --until 45   … a closer look
// cinderhold enemies [2101 …]         draws each kind of enemy, or these
int main(int count, char** arguments)
try {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    engine::RunOptions options{.Title = "Cinderhold"};
    options.Content = {Content(arguments[0])};
    options.Begin = game::GameEntry::Begin;
    if (!words.empty() && words[0] == "form") return game::DrawForms(std::span(words).subspan(1));
    if (!words.empty() && words[0] == "battle") return Battle(options, words);
    if (!words.empty() && words[0] == "enemies") {
        const engine::TemporaryFolder folder;
        return game::DrawEnemies(ForPictures(std::move(options), folder), std::span(words).subspan(1));
    }
    if (!words.empty()) engine::Fail("there is no command \"{0}\": form, figures, battle, enemies", words[0]);

    options.DataFolder = PlayersFolder();
    engine::App app(options);
    if (!app.HasWindow()) {
        std::fprintf(stderr, "There is no display here. These work without one:\n"
                             "  ./run form NAME      a form as a picture\n"
                             "  ./run figures        all figures as pictures\n"
                             "  ./run battle 1011    a stage that plays itself\n");
        return 1;
    }
    app.Loop();
    return app.ExitCode();
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}

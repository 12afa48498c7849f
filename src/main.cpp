/*
 * Turns the command line into a run of the game or of a developer's tool. main hands the arguments
 * to RunCommand with the table Commands, whose functions return the exit code. Options finds the
 * content and sets the common defaults, and PictureOptions adapts them for drawing. Play instead
 * sets the real start of the game and the player's folder, and takes a lock on that folder before
 * it creates the App. Exceptions from any command end in the handler of main.
 */
#include "engine/app/app.h"
#include "engine/app/window_events.h"
#include "engine/base/commands.h"
#include "engine/base/files.h"
#include "engine/base/lists.h"
#include "engine/base/text.h"
#include "engine/draw/context.h"
#include "game/core/version.h"
#include "game/dev/enemy_sheets.h"
#include "game/dev/form_pictures.h"
#include "game/dev/hero_sheets.h"
#include "game/dev/page_pictures.h"
#include "game/dev/player.h"
#include "game/dev/scene_checker.h"
#include "game/dev/scene_view.h"
#include "game/dev/self_play.h"
#include "game/run/game_entry.h"

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <pwd.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// Returns the path of the packed content, which is beside the program or one folder above it.
std::string Content()
{
    // The link leads to the program itself, whatever the current folder is and even if it was
    // started through a symbolic link. The name it was called by is just the fallback.
    std::error_code error;
    fs::path self = fs::read_symlink("/proc/self/exe", error);
    if (error) self = fs::absolute(program_invocation_name);
    // For /opt/game/bin/cinderhold this tries /opt/game/bin/cinderhold.pack, then
    // /opt/game/bin/assets, and else returns /opt/game/assets. That last path is not tested here;
    // Options does it. Passing error keeps exists from throwing.
    for (const char* beside : {"cinderhold.pack", "assets"}) {
        if (fs::exists(self.parent_path() / beside, error)) return (self.parent_path() / beside).string();
    }
    return (self.parent_path().parent_path() / "assets").string();
}

// Uses XDG_DATA_HOME, then HOME, then the home folder in the user database, and at last the
// current folder. A variable that is set but empty counts as not set.
std::string PlayersFolder()
{
    const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
    if (data && *data) return std::string(data) + "/cinderhold";
    const passwd* user = home && *home ? nullptr : getpwuid(getuid());
    if (user) home = user->pw_dir;
    return std::string(home && *home ? home : ".") + "/.local/share/cinderhold";
}

engine::RunOptions Options()
{
    engine::RunOptions options{.Title = "Cinderhold", .Release = std::string(game::GameVersion)};
    options.Content = {Content()};
    // The default for the tools; Play replaces it with GameEntry::Begin.
    options.Begin = game::BeginUnguided;
    if (!fs::exists(options.Content[0]))
        engine::Fail(
            "The game's files are missing in {0}. Install the game again, or say ./run in the project's folder.",
            options.Content[0]);
    return options;
}

// Returns options for drawing pictures without a window, in the format of a phone screen.
engine::RunOptions PictureOptions(int width)
{
    engine::RunOptions options = Options();
    // A fixed seed, so that random choices do not differ from one run to the next and pictures can
    // be compared.
    options.Seed = 1;
    // The height is twice the width: 480 gives 480 by 960.
    return game::WithPictures(std::move(options), width, 2 * width);
}

using engine::Arguments;

// Returns the argument after `option`. Empty: not given.
std::string OptionValue(const char* option, Arguments arguments)
{
    const auto found = std::find(arguments.begin(), arguments.end(), option);
    // The distance is 0 if the option is missing and 1 if it is the last argument; in both cases
    // no value follows.
    return arguments.end() - found > 1 ? *(found + 1) : "";
}

// Every argument except --level and its value is the id of a hero: "1002 --level 10 1007" gives
// heroes 1002 and 1007 with level 10.
int Heroes(Arguments arguments)
{
    std::vector<int> heroes;
    int skillLevel = 1;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const bool isLevel = arguments[i] == "--level" && i + 1 < arguments.size();
        // ++i also consumes the value, which would otherwise be read as a hero. The cast to void
        // gives both branches the same type, as push_back returns nothing.
        isLevel ? void(skillLevel = engine::ToInt(arguments[++i])) : heroes.push_back(engine::ToInt(arguments[i]));
    }
    return game::DrawHeroes(PictureOptions(480), heroes, skillLevel);
}

int Scene(Arguments arguments)
{
    // X11 sets DISPLAY and Wayland sets WAYLAND_DISPLAY. With neither, a window cannot be
    // expected, so the scene becomes a picture even without --picture.
    const bool hasDisplay = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
    const bool isPicture = engine::Contains(arguments, "--picture") || !hasDisplay;
    return game::ShowScene(isPicture ? PictureOptions(900) : Options(), arguments);
}

int Battle(Arguments arguments)
{
    engine::RunOptions options = PictureOptions(720);
    options.HasWindow = !engine::Contains(arguments, "--headless");
    // A time that is not given becomes 0.
    const auto seconds = [&](const char* option) {
        const std::string value = OptionValue(option, arguments);
        return value.empty() ? 0 : engine::ToFloat(value);
    };
    const game::PictureTimes pictures{seconds("--every"), seconds("--from"), seconds("--until"),
                                      engine::Contains(arguments, "--stroll")};
    std::vector<int> heroes;
    // Needs a variable of its own: the parts below are views, which must not outlive the text they
    // point into.
    const std::string named = OptionValue("--heroes", arguments);
    for (const std::string_view hero : engine::Split(named, ',')) {
        // Skips empty parts, so "1002,,1007" gives two heroes, and without --heroes the list stays
        // empty.
        if (!hero.empty()) heroes.push_back(engine::ToInt(hero));
    }
    return game::PlayBattle(std::move(options), engine::NumberAt(arguments, 0, 1011), pictures, nullptr, heroes);
}

// The order matters: the folder is locked before the App exists, and since lock is declared first,
// it is released after the App is destroyed. A second game thus cannot get the folder while this
// one is still shutting down.
int Play(Arguments arguments)
{
    if (!arguments.empty()) engine::Fail("Playing takes no arguments. cinderhold --help lists the commands.");
    engine::RunOptions options = Options();
    options.Begin = game::GameEntry::Begin;
    options.DataFolder = PlayersFolder();
    // Two running games would overwrite each other's saves. Wait up to 5 seconds for a game that is just being
    // closed.
    const engine::FolderLock lock(options.DataFolder, 5);
    if (lock.IsLockedByOther()) {
        engine::ShowSystemMessage(options.Title, "The game is already running. Close it first, or go on there.");
        return 1;
    }
    // When the terminal is closed, save and end the game, as for SIGTERM.
    if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN) std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    std::signal(SIGPIPE, SIG_IGN); // the game continues if the program that reads its log ends first
    engine::App app(options);
    // Tells the player in a system message, and adds on stderr which commands work without a
    // screen for those who started it from a terminal.
    if (!app.HasWindow()) {
        engine::ShowSystemMessage(
            options.Title,
            engine::Format("The game cannot open its window: {0}.\n\nIt needs a screen, and a graphics driver with "
                           "OpenGL ES 3.0; a newer driver may have it.",
                           engine::WindowError()));
        std::fprintf(stderr, "\nThese work without a screen:\n"
                             "  ./run form NAME      draws a form\n"
                             "  ./run figures        draws all figures\n"
                             "  ./run battle 1011    plays a stage automatically\n");
        return 1;
    }
    app.Loop();
    // Read after Loop has returned, when the game has ended.
    return app.ExitCode();
}

// Each entry holds the name, the arguments, the help text and the function. Functions that need
// RunOptions are wrapped in a lambda or in a function above, because an entry's function gets
// nothing but the arguments. A new option must be added to the help here as well as to the code
// that reads it.
constexpr engine::Command Commands[] = {
    {"play", "", "Plays the game. The word \"play\" can be left out.", Play},
    {"battle",
     "[STAGE] [--heroes ID,ID] [--every SECONDS] [--from SECONDS] [--until SECONDS] [--stroll] [--headless]",
     "Plays a stage automatically, prints what happens and saves pictures to build/pictures.\n"
     "--heroes 1002,1007          with this team\n"
     "--every 5                   a picture every five seconds\n"
     "--from 40 --until 45        pictures of this part only\n"
     "--stroll                    walks through the whole street and prints whether anything hides the hero\n"
     "--headless                  no pictures",
     Battle},
    {"form", "NAME … [--size 720x1200] [--lang LANGUAGE] [--page NAME=NUMBER …] [--after SECONDS] [--rich] [--bare]",
     "Draws forms of the user interface to build/forms; \"all\" draws every form.\n"
     "--lang tw                   in another language: en, cn, tw, or the name of its column in content/texts\n"
     "--page reward=0             with this page of a controller\n"
     "--after 1.5                 so many seconds after the form has opened\n"
     "--rich                      for a player who owns everything\n"
     "--bare                      without the game, filled with the samples from content/ui",
     game::DrawForms},
    {"pages", "guide|modes|return",
     "Draws pages that follow each other to build/pictures: each step of the guide, the pages before and after\n"
     "a battle of each mode, or the lobby of a player who returns.",
     game::DrawPages},
    {"heroes", "[ID …] [--level NUMBER]",
     "Draws heroes in battle to build/heroes: their arrival, their shots and each skill. Without an ID: all heroes.\n"
     "--level 10                  level of the skills",
     Heroes},
    {"enemies", "[ID …]",
     "Draws enemies in battle to build/pictures: standing, running, attacking, dying, and each skill. Without an ID: "
     "all.",
     [](Arguments arguments) { return game::DrawEnemies(PictureOptions(480), arguments); }},
    {"scene", "NAME [--picture]",
     "Opens a scene without a battle. In Workshop, developers try effects, input, animation and sound; Platform has\n"
     "a button for each call to the platform.\n"
     "--picture                   saves it to build/pictures instead, as always without a screen",
     Scene},
    {"street", "[MODE NUMBER [--save]]",
     "Checks the streets: objects that are named in a configuration but missing in the scene, invisible walls, and\n"
     "places that the camera cannot show. Example: street ChapterMode 101\n"
     "--save                      removes the missing names from the configuration",
     [](Arguments arguments) { return game::CheckScenes(Options(), arguments); }},
};

}

// The try covers the whole body, and count can still be read in the handler. Exceptions from the
// constructors of global objects do not arrive here, as those run before main.
int main(int count, char** arguments)
try {
    // Leaves out the first argument, the name of the program, so a command's own arguments begin
    // after its name.
    return engine::RunCommand("cinderhold", Commands, {arguments + 1, arguments + count});
} catch (const std::exception& error) {
    // Only a start without arguments opens a message box; commands print the error, so that
    // scripts are not held up by a window.
    if (count == 1) // no arguments, as after a double click: the player sees no terminal
        engine::ShowSystemMessage("Cinderhold", error.what());
    else
        std::fprintf(stderr, "%s\n", error.what());
    return 1;
}

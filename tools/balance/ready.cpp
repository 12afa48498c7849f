/*
 * Brings one game to the point just before it reads the player's files, then forks the process for
 * each start. A copy goes on from that state with the files that are in the folder at that moment,
 * so the files have to be put there before Start. AskCopy does the forking and brings back a text
 * through a pipe, while the game in the parent process stays where it was.
 */
#include "balance/ready.h"

#include "engine/app/forms.h"
#include "engine/base/log.h"
#include "game/core/form_ids.h"
#include "game/dev/follow_guide.h"
#include "game/dev/press.h"
#include "game/dev/sample_player.h"
#include "game/run/features.h"
#include "game/run/procedures.h"
#include "game/save/db_service.h"
#include "game/save/saved_feature.h"

#include <cstdio>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;
using engine::The;

std::optional<std::string> AskCopy(const std::function<std::string()>& say)
{
    int ends[2];
    if (::pipe(ends) != 0) return {};
    // Text still in the buffer would be duplicated by the fork and could be printed twice.
    std::fflush(stdout);
    const pid_t copy = ::fork();
    if (copy == 0) {
        bool isWell = true;
        // An error in the log doesn't stop the copy, but its exit code becomes 1 and the caller
        // gets no text.
        engine::ListenToLog([&isWell](const engine::LogLine& line) {
            if (line.What < engine::Level::Error) return;
            isWell = false;
            std::fprintf(stderr, "%s\n", line.Text.c_str());
        });
        std::string said;
        try {
            said = say();
        } catch (const std::exception& error) {
            isWell = false;
            std::fprintf(stderr, "%s\n", error.what());
        }
        // A write can take only a part of the text, so this goes on from where the last one ended.
        for (size_t at = 0; at < said.size();) {
            const ssize_t written = ::write(ends[1], said.data() + at, said.size() - at);
            if (written <= 0) ::_exit(1);
            at += size_t(written);
        }
        ::_exit(isWell ? 0 : 1);
    }
    ::close(ends[1]);
    std::string heard;
    char part[4096];
    // Reads until the copy has closed its end, and only then waits for it. The other way round, a
    // text larger than the pipe holds would block both processes.
    for (ssize_t size; (size = ::read(ends[0], part, sizeof part)) > 0;) heard.append(part, size_t(size));
    ::close(ends[0]);
    int status = 0;
    ::waitpid(copy, &status, 0);
    // A failed fork gives -1. A crash or an exit code other than 0 makes the status non-zero, and
    // then even a text that arrived is dropped.
    return copy > 0 && status == 0 ? std::optional(heard) : std::nullopt;
}

Ready::Ready()
{
    engine::RunOptions options{.HasWindow = false, .Seed = 1, .Date = engine::DateTime(2024, 5, 1, 10)};
    options.DataFolder = m_Folder.Path;
    options.Content = {"build/assets"};
    options.Begin = game::BeginUnguided;
    m_App = std::make_unique<engine::App>(options);
    // A copy runs ahead to count the frames, because the game can't step back once it has begun to
    // read.
    const auto frames = AskCopy([this] { // until it reads them
        int count = 0;
        while (!m_App->Procedures().Is<game::ProcedurePrepare>()) m_App->Frame(1 / 60.f), ++count;
        return std::to_string(count);
    });
    // One frame fewer than counted: if the copy needed 12, this runs 11 and the next frame reaches
    // the procedure. Throws if the copy failed.
    for (int i = 1; i < engine::ToInt(frames.value()); ++i) m_App->Frame(1 / 60.f);
}

void Ready::Put(const std::string& saves) const
{
    for (const auto& file : fs::directory_iterator(Folder())) fs::remove_all(file.path());
    fs::copy(saves, Folder(), fs::copy_options::recursive);
}

std::optional<std::string> Ready::Start(const std::function<std::string(engine::App& app)>& look) const
{
    return AskCopy([&] {
        // Gives up after 3600 frames, one minute of game time at 1/60 second each.
        for (int frame = 0; !The<engine::Forms>().Find(game::UIFormId::MenuForm); ++frame) {
            if (frame > 60 * 60 || !m_App->Frame(1 / 60.f)) engine::Fail("the lobby does not open");
        }
        const std::string said = look(*m_App);
        m_App->Quit(0);
        // Runs the game until it has ended by itself, so errors on the way out count too.
        while (m_App->Frame(1 / 60.f)) {}
        return said;
    });
}

void PutGrownPlayer(const Ready& ready, const std::string& folder)
{
    game::WriteSamplePlayer("content/samples/player", ready.Folder());
    for (int start = 0; start < 2; ++start) {
        if (!ready.Start([](engine::App&) { return ""; })) engine::Fail("the grown player cannot start");
    }
    fs::copy(ready.Folder(), folder, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    for (const auto& file : fs::directory_iterator(folder)) {
        const std::string path = file.path().string();
        // The copies end in ".old", so they are not copied again if the loop comes across them.
        if (path.ends_with(".txt")) fs::copy_file(path, path + ".old", fs::copy_options::overwrite_existing);
    }
}

std::string AllSaves() { return game::JoinKeys(game::ArchiveTexts(game::ArchivedFeatures())); }

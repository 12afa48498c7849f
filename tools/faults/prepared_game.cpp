/*
 * Keeps one loaded game just before it reads its saves and forks the process for each start, so
 * that the loading is done once. RunInCopy() does the forking and brings a text back through a
 * pipe; the PreparedGame constructor uses it to find the frame to stop at, and Start() to play on
 * from there. Memory changed by a copy is lost with it, but files it writes in Folder() remain for
 * the next start.
 */
#include "faults/prepared_game.h"

#include "engine/base/log.h"
#include "game/dev/sample_player.h"
#include "game/run/features.h"
#include "game/run/procedures.h"
#include "game/save/db_service.h"
#include "game/save/saved_feature.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;
using engine::The;

std::optional<std::string> RunInCopy(const std::function<std::string()>& work)
{
    int ends[2];
    if (::pipe(ends) != 0) return {};
    // Text still buffered here would be duplicated by fork and could be printed twice.
    std::fflush(stdout);
    const pid_t copy = ::fork();
    if (copy == 0) {
        bool hasSucceeded = true;
        engine::ListenToLog([&hasSucceeded](const engine::LogLine& line) {
            if (line.Severity < engine::Level::Error) return;
            hasSucceeded = false;
            std::fprintf(stderr, "%s\n", line.Text.c_str());
        });
        std::string output;
        try {
            output = work();
        } catch (const std::exception& error) {
            hasSucceeded = false;
            std::fprintf(stderr, "%s\n", error.what());
        }
        // write may take fewer bytes than offered, so the loop goes on from where it stopped.
        for (size_t at = 0; at < output.size();) {
            const ssize_t written = ::write(ends[1], output.data() + at, output.size() - at);
            if (written <= 0) ::_exit(1);
            at += size_t(written);
        }
        ::_exit(hasSucceeded ? 0 : 1);
    }
    ::close(ends[1]);
    std::string log;
    char part[4096];
    // read reports the end once all write ends are closed, hence the close of ends[1] before.
    // Reading must come before waitpid: a copy with more output than the pipe holds would
    // otherwise block, and both would wait for each other.
    for (ssize_t size; (size = ::read(ends[0], part, sizeof part)) > 0;) log.append(part, size_t(size));
    ::close(ends[0]);
    int status = 0;
    ::waitpid(copy, &status, 0);
    // Status 0 means exit code 0 and no signal. If fork failed, `copy` is -1 and the result is
    // empty too.
    return copy > 0 && status == 0 ? std::optional(log) : std::nullopt;
}

PreparedGame::PreparedGame()
{
    const auto frames = RunInCopy([this] { // counts the frames until the game is about to read the saves
        int count = 0;
        while (!m_Player->App->Procedures().IsIn<game::ProcedurePrepare>()) {
            m_Player->Frame();
            ++count;
        }
        return std::to_string(count);
    });
    // One frame less than counted: if the 12th frame enters ProcedurePrepare in the copy, this
    // process runs 11 and stays in front of it.
    m_Player->Frames(engine::ToInt(frames.value()) - 1);
}

void PreparedGame::SetSaves(const std::string& saves) const
{
    for (const auto& file : fs::directory_iterator(Folder())) fs::remove_all(file.path());
    fs::copy(saves, Folder(), fs::copy_options::recursive);
}

std::optional<std::string> PreparedGame::Start(const std::function<std::string(game::Player& player)>& inspect) const
{
    return RunInCopy([&] {
        m_Player->WaitForForm(game::UIFormId::MenuForm);
        const std::string output = inspect(*m_Player);
        m_Player->App->Quit(0);
        // After Quit, frames must go on until Frame() returns false, so that the game can finish
        // its shutdown before the copy exits.
        while (m_Player->Frame()) {}
        return output;
    });
}

void WriteAdvancedSaves(const PreparedGame& preparedGame, const std::string& folder)
{
    game::WriteSamplePlayer("content/samples/player", preparedGame.Folder());
    for (int start = 0; start < 2; ++start) {
        if (!preparedGame.Start([](game::Player&) { return ""; }))
            engine::Fail("the game cannot start with the advanced player's saves");
    }
    fs::copy(preparedGame.Folder(), folder, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    for (const auto& file : fs::directory_iterator(folder)) {
        const std::string path = file.path().string();
        // The new files end in ".old", so they are not copied again if the running iteration comes
        // across them.
        if (path.ends_with(".txt")) fs::copy_file(path, path + ".old", fs::copy_options::overwrite_existing);
    }
}

std::string AllSaves() { return game::JoinMembers(game::CollectArchivedTexts(game::ArchivedFeatures())); }

bool HasKeptDamagedFile(const std::string& folder)
{
    const auto isDated = [](const fs::directory_entry& file) {
        return file.path().string().find(".txt.20") != std::string::npos ||
               file.path().string().find(".old.20") != std::string::npos;
    };
    return std::any_of(fs::directory_iterator(folder), fs::directory_iterator(), isDated);
}

#pragma once
#include "engine/app/app.h"
#include "engine/app/forms.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/gui/gui.h"
#include "game/core/form_ids.h"
#include "game/core/test_component.h"
#include "game/dev/follow_guide.h"
#include "game/dev/press.h"
#include "game/dev/self_play.h"
#include "game/run/procedures.h"
#include "game/save/db_service.h"
#include "tests/engine/draw/display.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <set>
#include <string>
#include <vector>

struct TestGameOptions {
    uint64_t Seed = 1;
    std::string Date = "2024-05-01 10:00";
    std::string DataFolder = ""; // of an earlier player; none: a new one, whose files go with the test
    std::vector<std::string> Content = {"build/assets"};
    bool IsToLobby = true;   // false: the first frame is still to come
    bool IsGuided = false;   // as players have it: a new one is led by the hand, and never sees the lobby first
    bool HasPicture = false; // can draw, without a screen
    int Width = 720, Height = 1440;
    std::function<void()> Prepare = {}; // before the first frame, when the services are there
};

// The real game without a display: step it, press buttons, look at what happened. A logged error that the test did
// not expect fails it.
class TestGame {
public:
    explicit TestGame(TestGameOptions options = {}) : m_Options(std::move(options))
    {
        m_Former = engine::ListenToLog([this](const engine::LogLine& line) {
            if (line.What == engine::Level::Error) m_Errors.push_back(line.Text);
            Lines.push_back(line.Text);
        });
        if (m_Options.DataFolder.empty()) m_Options.DataFolder = m_Temporary.emplace().Path;
        if (m_Options.HasPicture) {
            setenv("SDL_VIDEODRIVER", "offscreen", 1);
            setenv("SDL_AUDIODRIVER", "dummy", 1);
        }
        engine::RunOptions run;
        run.HasWindow = m_Options.HasPicture;
        run.IsStill = true; // a frame drawn without a graphics card takes a second
        run.Width = m_Options.Width, run.Height = m_Options.Height;
        run.Seed = m_Options.Seed;
        run.Date = engine::DateTime::Parse(m_Options.Date);
        run.DataFolder = m_Options.DataFolder;
        run.Content = m_Options.Content;
        run.Begin = [prepare = m_Options.Prepare, isGuided = m_Options.IsGuided](engine::App& app) {
            if (prepare) prepare();
            game::BeginUnguided(app);
            engine::The<game::Test::TestComponent>().IsGuide = isGuided;
        };
        App = std::make_unique<engine::App>(run);
        if (m_Options.HasPicture) KeepDriver();
        if (m_Options.IsToLobby && !m_Options.IsGuided) ToLobby();
    }
    ~TestGame()
    {
        App = nullptr;
        engine::ListenToLog(m_Former);
        EXPECT_TRUE(m_Errors.empty()) << m_Errors.front();
    }

    void Run(float seconds)
    {
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) App->Frame(1 / 60.f);
    }
    // False, and a failed test, when it did not come about in this time.
    bool RunUntil(const std::function<bool()>& isSo, float seconds = 30)
    {
        for (int i = 0; i < int(seconds * 60) && !isSo(); ++i) {
            if (!App->Frame(1 / 60.f)) break;
        }
        EXPECT_TRUE(isSo()) << "not within " << seconds << " s, in " << App->Procedures().Name();
        return isSo();
    }
    template <class Procedure>
    bool RunTo(float seconds = 30)
    {
        return RunUntil([this] { return App->Procedures().Is<Procedure>(); }, seconds);
    }
    // Out of a battle that is over, by its finish form.
    bool LeaveBattle(float seconds = 60)
    {
        return RunUntil(
            [this] { return LeavesBattle() || App->Procedures().Is<game::ProcedureChangeSceneBattleToMenu>(); },
            seconds);
    }
    bool ToLobby(float seconds = 60) // that nothing covers
    {
        const bool isThere = RunUntil(
            [this] {
                LeavesBattle();
                return game::IsLobbyOpen();
            },
            seconds);
        if (isThere) ClearLobby();
        return isThere;
    }

    engine::Form* Open(engine::FormId form, std::any data = {})
    {
        engine::The<engine::Forms>().Open(form, std::move(data));
        Run(1 / 60.f);
        return engine::The<engine::Forms>().Find(form);
    }
    engine::Widget& At(const std::string& path) { return game::WidgetAt(path); } // "MenuForm.battleBtn"
    void Press(const std::string& path)                                          // a real touch on its middle
    {
        while (engine::The<engine::Gui>().IsNew(At(path))) Run(1 / 60.f); // he looks first
        game::Press(path);
        Run(3 / 60.f);
    }
    void ReadTip() // of somebody new in the stage, over the team's page
    {
        RunUntil(
            [] {
                game::ReadTeaching();
                return !engine::The<engine::Forms>().Find(game::UIFormId::BattleTeachingForm);
            },
            10);
    }
    void ClearLobby() // of all that opened by itself
    {
        do Run(3 / 60.f);
        while (game::ClearLobby());
    }
    // The player's folder as a program that dies now leaves it, when what is under way has been written.
    void CopyDataTo(const std::string& folder) const
    {
        namespace fs = std::filesystem;
        std::set<std::string> modules;
        for (const auto& file : fs::directory_iterator(m_Options.DataFolder))
            modules.insert(file.path().filename().string().substr(0, file.path().filename().string().find('.')));
        for (const std::string& module : modules) engine::The<game::DBService>().HasModule(module); // waits for it
        fs::copy(m_Options.DataFolder, folder, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    }
    void Picture(const std::string& name) // build/pictures/NAME.png
    {
        EXPECT_TRUE(App->SavePicture("build/pictures/" + name + ".png"));
    }

    // Expected from now on: true when one with this text was logged, which then fails no test.
    bool TakeError(const std::string& part)
    {
        return std::erase_if(m_Errors, [&](const std::string& error) { return error.find(part) != error.npos; }) > 0;
    }

    std::unique_ptr<engine::App> App;
    std::vector<std::string> Lines; // of the log

private:
    bool LeavesBattle() // asks twice a second
    {
        if (++m_Asked % 30 == 0 && App->Procedures().Is<game::ProcedureBattle>()) game::LeaveFinishForm();
        return false;
    }

    int m_Asked = 0;
    TestGameOptions m_Options;
    std::optional<engine::TemporaryFolder> m_Temporary;
    std::vector<std::string> m_Errors;
    std::function<void(const engine::LogLine&)> m_Former;
};

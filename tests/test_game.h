#pragma once
#include "engine/app/forms.h"
#include "engine/base/log.h"
#include "engine/gui/gui.h"
#include "game/core/test_component.h"
#include "game/dev/follow_guide.h"
#include "game/dev/player.h"
#include "game/dev/press.h"
#include "game/dev/self_play.h"
#include "game/run/procedures.h"
#include "tests/engine/draw/display.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

struct TestGameOptions {
    uint64_t Seed = 1;
    std::string Date = "2024-05-01 10:00";
    // Folder with saves of an existing player; empty: a new player, whose saves are deleted after the test.
    std::string DataFolder = "";
    std::vector<std::string> Content = {"build/assets"};
    bool IsToLobby = true;   // true: runs the game until the lobby is open; false: runs no frame yet
    bool IsGuided = false;   // true: new players start with the guide, as in the real game; false: in the lobby
    bool HasPicture = false; // true: the test can save pictures; needs no screen
    int Width = 720, Height = 1440;
    std::function<void()> Prepare = {}; // called before the first frame, when all services exist
};

// Runs the real game without a display, so that tests can press buttons and check the result. A logged error fails
// the test unless the test expects it with `TakeError`.
class TestGame : public game::Player {
public:
    explicit TestGame(const TestGameOptions& options = {})
    {
        m_PreviousListener = engine::ListenToLog([this](const engine::LogLine& line) {
            if (line.Severity == engine::Level::Error) m_Errors.push_back(line.Text);
            LogLines.push_back(line.Text);
        });
        engine::RunOptions run = game::Headless(options.Seed);
        if (options.HasPicture) run = game::WithPictures(std::move(run), options.Width, options.Height);
        run.Date = engine::DateTime::Parse(options.Date);
        run.DataFolder = options.DataFolder;
        run.Content = options.Content;
        run.Begin = [prepare = options.Prepare, isGuided = options.IsGuided](engine::App& app) {
            if (prepare) prepare();
            game::BeginUnguided(app);
            engine::The<game::Test::TestComponent>().IsGuide = isGuided;
        };
        Start(std::move(run));
        if (options.HasPicture) KeepDriver();
        if (options.IsToLobby && !options.IsGuided) ToLobby();
    }
    ~TestGame()
    {
        App = nullptr;
        engine::ListenToLog(m_PreviousListener);
        EXPECT_TRUE(m_Errors.empty()) << m_Errors.front();
    }

    // Runs until the condition is true. If it takes too long, fails the test and returns false.
    bool RunUntil(const std::function<bool()>& isTrue, float seconds = 30)
    {
        const bool isReached = Player::RunUntil(isTrue, seconds);
        EXPECT_TRUE(isReached) << "not within " << seconds << " s, in " << App->Procedures().StateName();
        return isReached;
    }
    template <class Procedure>
    bool RunTo(float seconds = 30)
    {
        return RunUntil([this] { return App->Procedures().IsIn<Procedure>(); }, seconds);
    }
    // Leaves a finished battle through its finish form.
    bool LeaveBattle(float seconds = 60)
    {
        return RunUntil(
            [this] { return TryLeaveBattle() || App->Procedures().IsIn<game::ProcedureChangeSceneBattleToMenu>(); },
            seconds);
    }
    bool ToLobby(float seconds = 60) // runs until no page covers the lobby
    {
        const bool isThere = RunUntil([this] { return TryLeaveBattle() || game::IsLobbyOpen(); }, seconds);
        if (isThere) ClearLobby();
        return isThere;
    }

    engine::Form* Open(engine::FormId form, std::any data = {})
    {
        engine::The<engine::Forms>().Open(form, std::move(data));
        Run(1 / 60.f);
        return engine::The<engine::Forms>().Find(form);
    }
    engine::Widget& At(const std::string& path) { return game::WidgetAt(path); } // for example "MenuForm.battleBtn"
    // Touches the widget's centre, as players do: they need a moment to see a new button. For the second tap of a
    // double tap, use game::Press, which does not wait.
    void Press(const std::string& path)
    {
        while (engine::The<engine::Gui>().IsNew(At(path))) Run(1 / 60.f);
        game::Press(path);
        Run(3 / 60.f);
    }
    void CloseEnemyTip() // closes the card of a new enemy above the team page
    {
        RunUntil(
            [] {
                game::CloseInstructions();
                return !engine::The<engine::Forms>().Find(game::UIFormId::BattleTeachingForm);
            },
            10);
    }
    void Picture(const std::string& name) // saves build/pictures/NAME.png
    {
        EXPECT_TRUE(App->SavePicture("build/pictures/" + name + ".png"));
    }

    // True: an error with this text was logged. It does not fail the test any more.
    bool TakeError(const std::string& part)
    {
        return std::erase_if(m_Errors, [&](const std::string& error) { return error.find(part) != error.npos; }) > 0;
    }

    std::vector<std::string> LogLines; // lines of the log

private:
    // Call in each frame. Every 30th call tries to leave the result page of a finished battle. Always returns false.
    bool TryLeaveBattle()
    {
        if (++m_LeaveCalls % 30 == 0 && App->Procedures().IsIn<game::ProcedureBattle>()) game::LeaveFinishForm();
        return false;
    }

    int m_LeaveCalls = 0;
    std::vector<std::string> m_Errors;
    std::function<void(const engine::LogLine&)> m_PreviousListener;
};

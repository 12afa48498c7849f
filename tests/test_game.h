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
    std::string DataFolder = ""; // of an earlier player; none: a new one, whose files go with the test
    std::vector<std::string> Content = {"build/assets"};
    bool IsToLobby = true;   // false: the first frame is still to come
    bool IsGuided = false;   // as players have it: a new one is led by the hand, and never sees the lobby first
    bool HasPicture = false; // can draw, without a screen
    int Width = 720, Height = 1440;
    std::function<void()> Prepare = {}; // before the first frame, when the services are there
};

// The real game without a display: run it, press buttons, check the result. A logged error that the test does not
// take with `TakeError` fails it.
class TestGame : public game::Player {
public:
    explicit TestGame(const TestGameOptions& options = {})
    {
        m_Former = engine::ListenToLog([this](const engine::LogLine& line) {
            if (line.What == engine::Level::Error) m_Errors.push_back(line.Text);
            Lines.push_back(line.Text);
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
        engine::ListenToLog(m_Former);
        EXPECT_TRUE(m_Errors.empty()) << m_Errors.front();
    }

    // False, and a failed test, if it does not become true within this time.
    bool RunUntil(const std::function<bool()>& isTrue, float seconds = 30)
    {
        const bool isReached = Player::RunUntil(isTrue, seconds);
        EXPECT_TRUE(isReached) << "not within " << seconds << " s, in " << App->Procedures().Name();
        return isReached;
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
        const bool isThere = RunUntil([this] { return LeavesBattle() || game::IsLobbyOpen(); }, seconds);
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
    void Picture(const std::string& name) // build/pictures/NAME.png
    {
        EXPECT_TRUE(App->SavePicture("build/pictures/" + name + ".png"));
    }

    // Expected from now on: true when one with this text was logged, which then fails no test.
    bool TakeError(const std::string& part)
    {
        return std::erase_if(m_Errors, [&](const std::string& error) { return error.find(part) != error.npos; }) > 0;
    }

    std::vector<std::string> Lines; // of the log

private:
    bool LeavesBattle() // asks twice a second
    {
        if (++m_Asked % 30 == 0 && App->Procedures().Is<game::ProcedureBattle>()) game::LeaveFinishForm();
        return false;
    }

    int m_Asked = 0;
    std::vector<std::string> m_Errors;
    std::function<void(const engine::LogLine&)> m_Former;
};

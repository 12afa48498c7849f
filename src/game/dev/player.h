#pragma once
#include "engine/app/app.h"
#include "engine/base/files.h"
#include "game/core/enums/modes.h"
#include "game/core/form_ids.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace game {

void BeginUnguided(engine::App& app); // for RunOptions::Begin: new players start in the lobby, without the guide

// A run without a window: packed content from build/assets, 10:00 on 1 May 2024, no guide.
engine::RunOptions Headless(uint64_t seed = 1);
// Makes `App::SavePicture` work in a run without a window.
engine::RunOptions WithPictures(engine::RunOptions options, int width, int height);
void HideDisplay(); // call before a window opens: the program then draws in memory only and plays no sound

// Plays the real game from code, for tests and tools. A subclass that acts during all waits overrides `Frame`.
class Player {
public:
    Player() = default; // does not start the game yet, so that saves can be put into Folder()
    explicit Player(engine::RunOptions options) { Start(std::move(options)); }
    virtual ~Player();

    void Start(engine::RunOptions options);                     // an empty `DataFolder` means Folder()
    const std::string& Folder() const { return m_Folder.Path; } // folder of the saves, deleted with this object

    virtual bool Frame(); // runs 1/60 s; false: the game has ended
    void Frames(int count);
    void Run(float seconds) { Frames(int(seconds * 60 + 0.5f)); }
    // false: `condition` was false all the time
    bool RunUntil(const std::function<bool()>& condition, float seconds);
    void WaitFor(const char* what, const std::function<bool()>& condition); // throws after `Timeout` seconds
    void WaitForForm(UIFormId form);                                        // waits until the form is open

    void WaitForLobby();       // waits until the lobby is open
    void ClearLobby();         // closes all forms that have opened by themselves
    void ToStage(int stageId); // enters the stage from the lobby with the current team, waits until the battle begins
    void CopySavesTo(const std::string& folder) const; // copies the saves as a crash at this moment would leave them

    std::unique_ptr<engine::App> App;
    float Timeout = 60; // seconds until WaitFor throws

private:
    engine::TemporaryFolder m_Folder;
};

std::vector<int> AllStages();           // ids of all chapter stages, then of all daily missions
std::vector<int> TeamsFor(int stageId); // teams that fight in this stage, one after the other
int TeamFor(int stageId);               // first team that fights in this stage
BattleModeEnum ModeOf(int stageId);
void EnterStage(int stageId); // enters from the lobby, even a locked stage; an empty team gets the first hero

void UnlockHero(int hero);          // does nothing for owned heroes
void SetLevel(int hero, int level); // sets the level of hero and weapon; unlocks the hero if necessary
void JoinTeam(int hero, int team);  // does nothing if the hero is already in the team

}

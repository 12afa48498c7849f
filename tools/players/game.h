#pragma once
#include "engine/base/math.h"
#include "game/dev/player.h"

#include <functional>
#include <string>
#include <vector>

// Ways in which a simulated player fights.
enum class Tactic {
    StepsBack,    // moves away from close enemies
    WaitsTooLong, // moves away too late, when enemies can already attack
    StandsStill,
    Fetches,      // collects crates and recruits; steps back from enemies while there is nothing to collect
    AvoidsDanger, // used after a lost battle: leaves red ground, collects crates and recruits
    Untrained     // like StepsBack, but with heroes that were never trained
};
const char* Name(Tactic tactic);

// What a simulated player does between battles, besides training the first hero.
struct Habits {
    bool IsCareful = false;      // follows all red dots and fills the team
    bool WatchesAdverts = false; // watches each offered advert
    bool NeverTrains = false;
    bool TakesPictures = false; // true: the game can save pictures, without a screen
    float ReadingSeconds = 0;   // seconds at each hint, card and dialogue
    bool TapsTwice = false;     // taps everything twice that the guide points at
    int PageToLeave = 0; // n: presses "back" once, when a page with this button opens for the n-th time; 0: never
};

struct Fight {
    int Stage = 0, Won = 0, DeadHeroes = 0;
    float Seconds = 0;
    float Health = 0, TeamHealth = 0; // HP after the battle, 0–1: of the weakest hero; of the whole team
    float EnemiesOnScreen = 0;        // average number of enemies on the screen
    int CollectedItems = 0;           // number of collected crates and recruits
    float BossSeconds = 0;            // seconds for which the boss lived
};

// A simulated player who fights, and trains heroes between the battles.
class Game : public game::Player {
public:
    // isGuided: starts like the real game: a new player begins in the first battle and follows the guide until 1-5 is
    // won. `home`: folder of saves to continue and to update.
    explicit Game(uint64_t seed, bool isGuided = false, Habits habits = {}, const std::string& home = "");
    Game(uint64_t seed, const std::string& saves); // starts with a copy of the saves in this folder

    std::function<void()> EachFrame; // called after each frame; can be empty
    bool IsBrave = false;            // true: chooses the stairs with the stronger enemies in the tower

    void LeaveBattle(); // leaves a finished battle with any button that the game offers
    // Starts the battle of a stage for a new player. The heroes are as strong as players usually have them at this
    // stage, or at the stage `reached` if it is not 0.
    void ToBattle(int stageId, int reached = 0);
    void ToBattle(int stageId, const std::vector<int>& heroes, int level); // with exactly these heroes, none lent
    void ToMission(int stageId, int power); // trains each team to this combat power, then starts the mission
    // Uses the lobby's buttons. Chooses a normal or hard stage by the power of the team and returns it; 0: all are
    // won. After several fights the next day begins.
    int ToNextBattle(bool hasLost = false);
    int CurrentTeam() const;        // id of the team for the difficulty chosen in the lobby
    int TeamPower(int stage) const; // as the page of this stage shows it
    // Plays the battle to its end. After ten minutes, returns a defeat for the tactic Untrained, else throws.
    Fight PlayFight(Tactic tactic);
    bool Frame() override { return Frame(Tactic::StandsStill); }
    bool Frame(Tactic tactic);
    void GiveUp(); // gives up the fight with a phone's back key

private:
    int EnemiesInSight();
    static bool IsBossThere();
    void FollowGuideToBattle();
    bool HasRead();
    void TapAgain();
    bool GoBack();
    void TakeNewLevels(); // closes announcements of new player levels and claims their rewards
    std::vector<int> HeroesToTrain(bool isWholeTeam) const; // first hero; isWholeTeam: and the others
    void Train(const std::vector<int>& heroes);
    void TrainOne(int hero);
    void TakeBreakThrough();
    void FollowDots();
    void LookAround(); // opens each page that was unlocked since the last visit
    void Recruit();
    void OpenTrunks(const std::vector<int>& heroes);
    void WearRelics(int hero);
    void ChooseDifficulty();
    void FillTeam(bool isWholeTeam);
    static void FillMissionTeams(int second, const std::vector<int>& teams);
    void PressAndWait(const std::string& path, float seconds); // presses the widget and waits
    engine::Vec2 Retreat(float distance);
    engine::Vec2 Fetch();
    engine::Vec2 AvoidDanger();
    engine::Vec2 RoundTheCrowd(engine::Vec2 wanted);
    engine::Vec2 Approach();                  // direction to enemies that do not approach
    engine::Vec2 FollowArrow();               // direction to enemies out of sight; zero: enemies are near
    engine::Vec2 FollowStory(float distance); // direction to the battle's goal or away from enemies within `distance`

    Habits m_Habits;
    bool m_HasAdverts = false, m_HasDoubled = false;
    int m_Frames = 0, m_Fights = 0;
    int m_Alone = 0;                 // frames since an enemy was in range
    int m_Page = 0, m_PageSince = 0; // number of the text that the player reads; frame in which it appeared
    int m_AgainAt = 0;               // frame for the second tap of a double tap
    engine::Vec2 m_Again;            // position of the second tap, for players who tap everything twice
    int m_Pages = 0;                 // number of opened pages that had a back button
    bool m_WasOnPage = false;
};

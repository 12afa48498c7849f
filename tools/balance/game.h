#pragma once
#include "engine/base/math.h"
#include "game/dev/player.h"

#include <functional>
#include <string>
#include <vector>

// How a player fights.
enum class Tactic {
    StepsBack,    // from whatever comes close
    WaitsTooLong, // until it can strike
    StandsStill,
    Fetches,  // what falls from the sky; else he steps back
    LooksOut, // who has lost here: off red ground, and he fetches
    Untrained // he never trained anybody, and steps back
};
const char* Name(Tactic tactic);

// What a player does between battles, beside training the hero he began with.
struct Habits {
    bool IsCareful = false;      // takes whatever a red dot promises, and sends all who can go
    bool WatchesAdverts = false; // each that is offered
    bool NeverTrains = false;
    bool HasCamera = false; // there is a picture whenever one is wanted, without a screen
    float Reads = 0;        // seconds at each hint, card and dialogue
    bool TapsTwice = false; // wherever he is led, and on whatever he has read
    int GoesBack = 0;       // once, from so many pages that the guide had led him to; 0: never
};

struct Fight {
    int Stage = 0, Won = 0, Fell = 0; // heroes that fell
    float Seconds = 0;
    float Health = 0, Team = 0; // of the weakest hero at the end, and of all, as shares
    float Around = 0;           // enemies on the screen, on average
    int Found = 0;              // crates and recruits
    float Boss = 0;             // seconds that he stood
};

// A player who fights, and trains heroes between the battles.
class Game : public game::Player {
public:
    // Guided: as players have it. A new one begins in his first battle and is led by the hand until 1-5 is won.
    // With a home: whoever lives in that folder, which stays.
    explicit Game(uint64_t seed, bool isGuided = false, Habits habits = {}, const std::string& home = "");
    Game(uint64_t seed, const std::string& saves); // of somebody who has played before

    std::function<void()> EachFrame; // after it; may be none
    bool IsBrave = false;            // in the tower he takes the loud stairs

    void LeaveBattle(); // that is decided, wherever that leads
    // Of a new player, with a hero as good as those have who come so far, or to the stage `reached`.
    void ToBattle(int stageId, int reached = 0);
    void ToBattle(int stageId, const std::vector<int>& heroes, int level); // with these, and nobody is lent
    void ToMission(int stageId, int power); // each team counts as much as this on its page, or a little more
    // By the lobby's buttons, normal or hard as the team's power says; gives the stage, 0 after the last. After some
    // fights it is the next day.
    int ToNextBattle(bool hasLost = false);
    int Team() const;           // that goes to the chosen stages
    int Power(int stage) const; // of the team that goes there, as the page before the stage shows it
    // Of the battle. After ten minutes it has none: an error, but for the untrained, who gives up.
    Fight ToTheEnd(Tactic tactic);
    bool Frame() override { return Frame(Tactic::StandsStill); }
    bool Frame(Tactic tactic);
    void GiveUp(); // the fight, as a phone's "back" lets him

private:
    int EnemiesInSight();
    static bool IsBossThere();
    void FollowGuideToBattle();
    bool HasRead();
    void TapAgain();
    bool GoBack();
    void TakeNewLevels();                      // closes the news and takes what they bring
    std::vector<int> Mine(bool isWhole) const; // the team; else the first hero
    void Train(const std::vector<int>& heroes);
    void TrainOne(int hero);
    void TakeBreakThrough();
    void FollowDots();
    void LookAround(); // behind every door that has opened
    void Recruit();
    void OpenTrunks(const std::vector<int>& heroes);
    void WearRelics(int hero);
    void ChooseDifficulty();
    void FillTeam(bool isWhole);
    static void Join(int second, const std::vector<int>& teams);
    void Touch(const std::string& path, float seconds); // and wait so long
    engine::Vec2 Retreat(float distance);
    engine::Vec2 Fetch();
    engine::Vec2 LookOut();
    engine::Vec2 RoundTheCrowd(engine::Vec2 wanted);
    engine::Vec2 Approach();           // who does not come to him
    engine::Vec2 FollowArrow();        // none: he is not alone
    engine::Vec2 GoOn(float distance); // in a story, where there is more to do than to live

    Habits m_Habits;
    bool m_HasFilms = false, m_HasDoubled = false;
    int m_Frames = 0, m_Fights = 0;
    int m_Alone = 0;                 // frames
    int m_Page = 0, m_PageSince = 0; // what he reads, and since which frame
    int m_AgainAt = 0;               // the frame of his second tap
    engine::Vec2 m_Again;            // and its place
    int m_Pages = 0;                 // from which he could have gone back
    bool m_WasOnPage = false;
};

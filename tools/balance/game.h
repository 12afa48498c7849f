#pragma once
#include "engine/app/app.h"
#include "engine/base/files.h"
#include "engine/base/math.h"

#include <functional>
#include <memory>

// The real game without a window, and somebody who plays it.
enum class Player { StepsBack, StandsStill };

class Game {
public:
    explicit Game(uint64_t seed);
    ~Game(); // what was saved goes as well

    void ToLobby();
    void ToBattle(int stageId);
    void Frame(Player player); // of 1/60 s
    bool IsDecided() const;
    int EnemiesInSight();

private:
    void Run(const std::function<bool()>& isThere);
    void Steer(engine::Vec2 way);
    engine::Vec2 Retreat();

    engine::TemporaryFolder m_Folder; // goes after the run
    std::unique_ptr<engine::App> m_App;
    bool m_IsHeld = false;
    int m_Frames = 0;
};

#pragma once
#include "game/dev/player.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

// Runs `work` in a copy of this process and returns its result. Empty: the copy crashed or logged an error, which is
// printed.
std::optional<std::string> RunInCopy(const std::function<std::string()>& work);

// A game that has loaded its content but not the saves. Each start runs in a copy of this process, so that a thousand
// starts take only a minute.
class PreparedGame {
public:
    PreparedGame();
    const std::string& Folder() const { return m_Player->Folder(); }
    void SetSaves(const std::string& saves) const; // replaces the saves in Folder() by those in `saves`

    // Starts the game up to the lobby, calls `inspect` there and quits. Returns the result of `inspect`; empty: an
    // error occurred.
    std::optional<std::string> Start(const std::function<std::string(game::Player& player)>& inspect) const;

private:
    std::unique_ptr<game::Player> m_Player = std::make_unique<game::Player>(game::Headless());
};

// Writes the saves of an advanced player, with identical backups, to `folder`. First starts the game with them twice.
void WriteAdvancedSaves(const PreparedGame& preparedGame, const std::string& folder);
std::string AllSaves();                             // the saved state of all features as one text
bool HasKeptDamagedFile(const std::string& folder); // true: the game has renamed a save that it could not read

#pragma once
#include "game/dev/player.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

// Runs `say` in a copy of this process and returns its result. Empty: the copy crashed or logged an error, which is
// printed.
std::optional<std::string> AskCopy(const std::function<std::string()>& say);

// A game that has loaded its content but not the saves. Each start runs in a copy of this process, so that a thousand
// starts take only a minute.
class Ready {
public:
    Ready();
    const std::string& Folder() const { return m_Player->Folder(); }
    void Put(const std::string& saves) const; // replaces the saves in Folder() by those in `saves`

    // Starts the game up to the lobby, calls `look` there and quits. Returns the result of `look`; empty: an error
    // occurred.
    std::optional<std::string> Start(const std::function<std::string(game::Player& player)>& look) const;

private:
    std::unique_ptr<game::Player> m_Player = std::make_unique<game::Player>(game::Headless());
};

// Writes the saves of an advanced player, with identical backups, to `folder`. First starts the game with them twice.
void PutGrownPlayer(const Ready& ready, const std::string& folder);
std::string AllSaves();                             // the saved state of all features as one text
bool HasKeptDamagedFile(const std::string& folder); // true: the game has renamed a save that it could not read

#pragma once
#include "game/dev/player.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

// What a copy of this process says. None: it crashed, or logged an error, which is printed.
std::optional<std::string> AskCopy(const std::function<std::string()>& say);

// A game that has loaded its content and is about to read the player's files. Each start is a copy of it, so that a
// thousand starts take a minute.
class Ready {
public:
    Ready();
    const std::string& Folder() const { return m_Player->Folder(); }
    void Put(const std::string& saves) const; // these files, and no others

    // To the lobby, where `look` says what there is, and to an orderly end. None: something went wrong on the way.
    std::optional<std::string> Start(const std::function<std::string(game::Player& player)>& look) const;

private:
    std::unique_ptr<game::Player> m_Player = std::make_unique<game::Player>(game::Headless());
};

// A grown player, whose files have been through two starts: each has a copy beside it that holds the same.
void PutGrownPlayer(const Ready& ready, const std::string& folder);
std::string AllSaves(); // what the features hold now, as one text

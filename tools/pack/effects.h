#pragma once
#include "game/data/rows/system.h"
#include "pack/job.h"

#include <map>
#include <set>

// Effects are lines of content/effects: ids, a family, a colour and a size.
namespace pack {

struct EffectLine {
    std::string File;
    int Line = 0;
    std::string Family, Colour;
    float Size = 1, Seconds = 0;
    bool IsRing = false;
    std::string Asset; // below Effects/; effects that look alike share it
};
std::map<int, EffectLine> ReadEffects(Job& job, const std::string& file); // by id; "effects/game.tsv"

// "20101,20105-20108" as its ids; `isRange` tells which of them nobody cared to name.
struct ListedId {
    int Id = 0;
    bool IsRange = false;
};
std::vector<ListedId> ReadIds(Job& job, const std::string& file, int line, std::string_view cell);
std::set<int> ReadAllIds(Job& job, const std::string& file);

// Tables that are made from such lists.
inline const std::map<std::string, std::string> MadeTables{{"GameEffect", "effects/game.tsv"},
                                                           {"UIEffect", "effects/ui.tsv"},
                                                           {"GameSound", "sounds/game.tsv"},
                                                           {"UISound", "sounds/ui.tsv"},
                                                           {"Music", "sounds/music.tsv"}};

}

#pragma once
#include "game/data/rows/system.h"
#include "pack/job.h"

#include <map>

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

// "20101,20105-20108" as its ids; `IsRange` tells which of them nobody cared to name.
struct ListedId {
    int Id = 0;
    bool IsRange = false;
};
std::vector<ListedId> ReadIds(std::string_view cell);

}

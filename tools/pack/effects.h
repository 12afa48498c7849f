#pragma once
#include "game/data/rows/system.h"
#include "pack/job.h"

#include <map>

// Effects are lines in content/effects/ with ids, a family, a colour and a size.
namespace pack {

struct EffectLine {
    std::string File;
    int Line = 0;
    std::string Family, Color;
    float Size = 1, Seconds = 0;
    bool IsRing = false;
    std::string Asset; // path in Effects/; effects that look alike share an asset
};
// Returns the effects in "effects/game.tsv" or "effects/ui.tsv" by id.
std::map<int, EffectLine> ReadEffects(Job& job, const std::string& file);

// An id from a cell like "20101,20105-20108". IsRange: the id belongs to a range like 20105-20108.
struct ListedId {
    int Id = 0;
    bool IsRange = false;
};
std::vector<ListedId> ReadIds(std::string_view cell);

}

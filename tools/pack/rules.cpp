#include "pack/job.h"

namespace pack {

void PackEffects(Job&);
void PackGrowth(Job&);
void PackLists(Job&);
void PackObject(Job&);
void PackPieces(Job&);
void PackScene(Job&);
void PackTable(Job&);
void PackTexts(Job&);

const std::vector<Rule> Rules{
    {"", "", PackLists},
    {"tables", ".tsv", PackTable},
    {"tables", "growth.json", PackGrowth},
    {"texts", "", PackTexts},
    {"effects", "", PackEffects},
    {"objects", ".json", PackObject},
    {"scenes", "", PackPieces},
    {"scenes", ".json", PackScene},
};

}

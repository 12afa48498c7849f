#include "pack/job.h"

namespace pack {

void CheckTables(Job&);
void PackGameConfig(Job&);
void PackGrowth(Job&);
void PackLists(Job&);
void PackObject(Job&);
void PackPieces(Job&);
void PackScene(Job&);
void PackSceneConfig(Job&);
void PackTable(Job&);
void PackTexts(Job&);

const std::vector<Rule> Rules{
    {"", "", PackLists},
    {"", "", CheckTables},
    {"tables", ".tsv", PackTable},
    {"tables", "growth.json", PackGrowth},
    {"texts", "", PackTexts},
    {"config", "game.json", PackGameConfig},
    {"config", ".json", PackSceneConfig},
    {"objects", ".json", PackObject},
    {"scenes", "", PackPieces},
    {"scenes", ".json", PackScene},
};

}

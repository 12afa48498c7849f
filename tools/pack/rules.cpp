#include "pack/job.h"

namespace pack {

void CheckTables(Job&);
void PackEffects(Job&);
void PackForms(Job&);
void PackGameConfig(Job&);
void PackGameSounds(Job&);
void PackGrowth(Job&);
void PackInterface(Job&);
void PackLists(Job&);
void PackModels(Job&);
void PackMusic(Job&);
void PackObject(Job&);
void PackPiece(Job&);
void PackPieces(Job&);
void PackScene(Job&);
void PackSceneConfig(Job&);
void PackTable(Job&);
void PackTexts(Job&);
void PackUISounds(Job&);

// clang-format off
const std::vector<Rule> Rules{
    {"", "", PackLists},
    {"", "", CheckTables},
    {"models", "", PackModels},
    {"tables", ".tsv", PackTable},
    {"tables", "growth.json", PackGrowth},
    {"texts", "", PackTexts},
    {"effects", "", PackEffects},
    {"sounds", "game.tsv", PackGameSounds},
    {"sounds", "ui.tsv", PackUISounds},
    {"sounds", "music.tsv", PackMusic},
    {"sounds", ".txt", PackPiece},
    {"config", "game.json", PackGameConfig},
    {"config", ".json", PackSceneConfig},
    {"ui", ".xml", PackInterface},
    {"ui", "", PackForms},
    {"objects", ".json", PackObject},
    {"scenes", "", PackPieces},
    {"scenes", ".json", PackScene},
};
// clang-format on

}

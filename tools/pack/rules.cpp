#include "pack/job.h"

namespace pack {

void PackEffects(Job&);
void PackForms(Job&);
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
void PackTable(Job&);
void PackTexts(Job&);
void PackUISounds(Job&);

// clang-format off
const std::vector<Rule> Rules{
    {"", "", PackLists},
    {"models", "", PackModels},
    {"tables", ".tsv", PackTable},
    {"tables", "growth.json", PackGrowth},
    {"texts", "", PackTexts},
    {"effects", "", PackEffects},
    {"sounds", "game.tsv", PackGameSounds},
    {"sounds", "ui.tsv", PackUISounds},
    {"sounds", "music.tsv", PackMusic},
    {"sounds", ".txt", PackPiece},
    {"ui", ".xml", PackInterface},
    {"ui", "", PackForms},
    {"objects", ".json", PackObject},
    {"scenes", "", PackPieces},
    {"scenes", ".json", PackScene},
};
// clang-format on

}

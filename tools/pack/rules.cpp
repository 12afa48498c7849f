#include "pack/job.h"

namespace pack {

void CheckTables(Job&);
void CheckEnemies(Job&);
void CheckGuide(Job&);
void CheckMissions(Job&);
void CheckReferences(Job&);
void CheckSources(Job&);
void PackConfig(Job&);
void PackController(Job&);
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
void PackRecruiting(Job&);
void PackRelics(Job&);
void PackScene(Job&);
void PackSkills(Job&);
void PackStyle(Job&);
void PackTable(Job&);
void PackTexts(Job&);
void PackTimeline(Job&);
void PackTree(Job&);
void PackUISounds(Job&);

// What the slow ones depend on.
constexpr const char* Figures =
    "tools/pack/figures src/engine/motion src/engine/base src/game/battle/enemies/baked_clips";
constexpr const char* Objects = "tools src components";
constexpr const char* Trees = "tools src tasks";
constexpr const char* Sounds =
    "tools/pack/job tools/pack/sounds tools/pack/synth tools/pack/music tools/pack/tables src/game/data/rows";

// clang-format off
const std::vector<Rule> Rules{
    {"", "", PackLists},
    {"", "", CheckReferences, "tools src names"},
    {"", "", CheckTables},
    {"", "", CheckEnemies, Trees},
    {"", "", CheckMissions},
    {"", "", CheckSources},
    {"", "", CheckGuide},
    {"models", "", PackModels, Figures},
    {"models", ".json", PackController},
    {"tables", ".tsv", PackTable},
    {"tables", "growth.json", PackGrowth},
    {"tables", "skills.json", PackSkills},
    {"tables", "relics.json", PackRelics},
    {"tables", "recruit.json", PackRecruiting},
    {"texts", "", PackTexts},
    {"timelines", ".json", PackTimeline},
    {"effects", "", PackEffects},
    {"sounds", "game.tsv", PackGameSounds, Sounds},
    {"sounds", "ui.tsv", PackUISounds, Sounds},
    {"sounds", "music.tsv", PackMusic, Sounds},
    {"sounds", ".txt", PackPiece, Sounds},
    {"config", ".json", PackConfig},
    {"ui", ".xml", PackInterface},
    {"ui", "", PackForms},
    {"objects", ".json", PackObject, Objects},
    {"trees", ".json", PackTree, Trees},
    {"scenes", "", PackPieces},
    {"scenes", ".json", PackScene, Objects},
    {"scenes/styles", ".json", PackStyle},
};
// clang-format on

}

/*
 * Holds the table that pairs content files with the functions that pack or check them. A row names
 * a folder, an ending and a function, and some rows add a list of sources. PackLists and the
 * checks have an empty folder and ending, as they belong to no single kind of file. The source
 * lists are plain strings with entries separated by spaces. They must stay above the table,
 * because objects in one file are initialised from top to bottom and the rows use them.
 */
#include "pack/job.h"

namespace pack {

void CheckTables(Job&);
void CheckEnemies(Job&);
void CheckGuide(Job&);
void CheckMissions(Job&);
void CheckPrices(Job&);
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
void PackMusicPiece(Job&);
void PackSceneryPieces(Job&);
void PackRecruiting(Job&);
void PackRelics(Job&);
// Also gets the files in scenes/styles, returns at once for those and leaves them to PackStyle.
void PackScene(Job&);
void PackSkills(Job&);
void PackStyle(Job&);
void PackTable(Job&);
void PackTexts(Job&);
void PackTimeline(Job&);
void PackTree(Job&);
void PackUISounds(Job&);

// "components", "tasks" and "names" are lists of names from the game's code that content can use, see main.cpp.
const std::string ObjectSources = PackingSources + " components", TreeSources = PackingSources + " tasks",
                  NameSources = PackingSources + " names";
// Names its folders itself and does not build on PackingSources, unlike the lists above.
const std::string FigureSources =
    "tools/pack/figures src/engine/motion/model src/engine/base src/game/battle/enemies/baked_clips";
// The four sound rules share this list, so a path added here counts for music as well as for game
// and UI sounds.
const std::string SoundSources =
    "tools/pack/job tools/pack/sounds tools/pack/synth tools/pack/music tools/pack/tables src/game/data/rows";

// clang-format off
const std::vector<Rule> Rules{
    {"", "", PackLists},
    {"", "", CheckReferences, NameSources},
    {"", "", CheckTables},
    {"", "", CheckEnemies, TreeSources},
    {"", "", CheckMissions},
    {"", "", CheckPrices},
    {"", "", CheckSources},
    {"", "", CheckGuide},
    {"models", "", PackModels, FigureSources},
    {"models", ".json", PackController},
    {"tables", ".tsv", PackTable},
    {"tables", "growth.json", PackGrowth},
    {"tables", "skills.json", PackSkills},
    {"tables", "relics.json", PackRelics},
    {"tables", "recruit.json", PackRecruiting},
    {"texts", "", PackTexts},
    {"timelines", ".json", PackTimeline},
    {"effects", "", PackEffects},
    {"sounds", "game.tsv", PackGameSounds, SoundSources},
    {"sounds", "ui.tsv", PackUISounds, SoundSources},
    {"sounds", "music.tsv", PackMusic, SoundSources},
    {"sounds", ".txt", PackMusicPiece, SoundSources},
    {"config", ".json", PackConfig},
    {"ui", ".xml", PackInterface},
    {"ui", "", PackForms},
    {"objects", ".json", PackObject, ObjectSources},
    {"trees", ".json", PackTree, TreeSources},
    {"scenes", "", PackSceneryPieces},
    {"scenes", ".json", PackScene, ObjectSources},
    {"scenes/styles", ".json", PackStyle},
};
// clang-format on

}

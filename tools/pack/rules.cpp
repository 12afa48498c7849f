#include "pack/job.h"

namespace pack {

void PackForms(Job&);
void PackGrowth(Job&);
void PackInterface(Job&);
void PackLists(Job&);
void PackModels(Job&);
void PackObject(Job&);
void PackPieces(Job&);
void PackScene(Job&);
void PackTable(Job&);
void PackTexts(Job&);

// clang-format off
const std::vector<Rule> Rules{
    {"", "", PackLists},
    {"models", "", PackModels},
    {"tables", ".tsv", PackTable},
    {"tables", "growth.json", PackGrowth},
    {"texts", "", PackTexts},
    {"ui", ".xml", PackInterface},
    {"ui", "", PackForms},
    {"objects", ".json", PackObject},
    {"scenes", "", PackPieces},
    {"scenes", ".json", PackScene},
};
// clang-format on

}

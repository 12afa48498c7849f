#include "pack/job.h"

namespace pack {

void PackGrowth(Job&);
void PackLists(Job&);
void PackModels(Job&);
void PackTable(Job&);
void PackTexts(Job&);

const std::vector<Rule> Rules{
    {"", "", PackLists},           {"models", "", PackModels},
    {"tables", ".tsv", PackTable}, {"tables", "growth.json", PackGrowth},
    {"texts", "", PackTexts},
};

}

#include "pack/job.h"

namespace pack {

void PackGrowth(Job&);
void PackLists(Job&);
void PackTable(Job&);
void PackTexts(Job&);

const std::vector<Rule> Rules{
    {"", "", PackLists},
    {"tables", ".tsv", PackTable},
    {"tables", "growth.json", PackGrowth},
    {"texts", "", PackTexts},
};

}

#include "tools/pack/figures_body.h"
namespace pack {
void BuildCrawler(Sculptor&) {}
void BuildWorm(Sculptor&) {}
}

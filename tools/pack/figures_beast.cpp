#include "pack/figures_body.h"
namespace pack::figures {
void BuildCrawler(Sculptor&) {}
void BuildWorm(Sculptor&) {}
}
#include "pack/figures_moves.h"
namespace pack::figures {
void AddCrawlerMoves(ModelData&, const Figure&) {}
void AddWormMoves(ModelData&, const Figure&) {}
}

#include "tools/pack/figures_moves.h"
namespace pack {
std::vector<Move> GiantMoves(const Figure&) { return {}; }
std::vector<Move> CrowdMoves(const Figure&) { return {}; }
void AddCrawlerMoves(ModelData&, const Figure&) {}
void AddWormMoves(ModelData&, const Figure&) {}
}

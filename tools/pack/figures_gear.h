#pragma once
#include "pack/figures_body.h"

// Pieces that figures wear; each hangs itself onto the body that is there.
namespace pack::figures {

// Two bones that trail behind: ends of scarves, braids, tails of coats.
std::pair<int, int> Trail(Sculptor& s, int parent, Vec3 at, float length);

void Hood(Sculptor& s);
void Cap(Sculptor& s);
void Helmet(Sculptor& s);
void Visor(Sculptor& s);
void Mask(Sculptor& s);
void Goggles(Sculptor& s);
void Hair(Sculptor& s);
void Hat(Sculptor& s);
void Braid(Sculptor& s);
void Ears(Sculptor& s);
void Horns(Sculptor& s);
void Beak(Sculptor& s);

}

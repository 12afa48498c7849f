#pragma once
#include "pack/shape.h"

#include <string>
#include <string_view>
#include <vector>

namespace pack {

// A rectangle on the ground that blocks figures, in metres.
struct Block {
    Vec2 Min, Max;
    float Height;
};

// A piece of scenery, such as a house or a street. Figures walk on its ground, and cannot enter its Blocks.
struct Piece {
    const char* Name;
    Vec2 GroundHalfSize; // of the walkable area, in metres; 0: not walkable
    std::vector<Block> Blocks;
    void (*Draw)(Shape& shape, Dice& dice); // draws the piece; the dice vary colours and details
    Vec3 LampPosition;                      // 0, 0, 0: no light
    bool IsThin = false;                    // true: the piece is too thin to hide figures
    bool IsNeon = false;                    // true: the piece's light is green and flickers at night
    float GroundHeight = 0;                 // metres from the ground up to the walkable area
    // Draws what is visible while the piece is transparent, such as rooms. null: a base for each of its Blocks.
    void (*DrawInside)(Shape& shape, Dice& dice) = nullptr;
};

const Piece* FindPiece(std::string_view name);
const std::vector<Piece>& AllPieces();

}

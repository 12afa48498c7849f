/*
 * Declares the drawing functions for the scenery together with the base colours that they share.
 * Each function adds its geometry to the Shape passed in and takes its random variation from the
 * Dice. Apart from DrawCrack and DrawFloor, which need more parameters, they all have the same
 * signature, so a piece without random parts takes a Dice too. Some functions build on others:
 * DrawPier calls DrawWater, for example, and the ground and the street both use DrawCrack.
 */
#pragma once
#include "pack/pieces.h"

// Functions that draw the pieces of scenery, for the pieces_*.cpp files only. The front of a piece points along +z.
namespace pack {

// Colours are cold and dull, except for glowing parts: figures must stand out from the scenery.
inline constexpr Paint Street = 0x2E343F, Pavement = 0x4A5361, Concrete = 0x5B6472, Wood = 0x6E5643,
                       Leaves = 0x4F6B4A;
// The drawing code varies these colours through Shade instead of naming new ones. Slabs, joints,
// stains and cracks of the ground are all shades of Pavement, for example, so a change here moves
// them together and keeps their contrast.
inline constexpr Paint Dark = 0x23272F, Steel = 0x6B7583, Glass = 0x39465A, Rust = 0x6B4B3F, Chalk = 0x8A93A0;
inline constexpr Paint LitWindow{0xFFC978, 0.85f}, ColdWindow{0x9FC4D8, 0.35f};

// Draws a crack along `points`, widest in the middle; width and height in metres.
void DrawCrack(Shape& shape, std::span<const Vec2> points, float width, float height, Paint paint);

void DrawGround(Shape& shape, Dice& dice);
void DrawStreet(Shape& shape, Dice& dice);
void DrawKerb(Shape& shape, Dice& dice);
void DrawPier(Shape& shape, Dice& dice);
void DrawHouse(Shape& shape, Dice& dice);
// Must stay in step with the size of DrawHouse: the rooms end 0.1 m inside its outer walls, so
// that they don't show through them.
void DrawRooms(Shape& shape, Dice& dice);
void DrawWall(Shape& shape, Dice& dice);
void DrawFence(Shape& shape, Dice& dice);

// Draws 20 × 20 m of ground with varying brightness. The edges have the same colour, so that neighbours fit together.
void DrawFloor(Shape& shape, Dice& dice, float height, Paint paint, float contrast);
void DrawMoor(Shape& shape, Dice& dice);
void DrawField(Shape& shape, Dice& dice);
void DrawMire(Shape& shape, Dice& dice);
void DrawBank(Shape& shape, Dice& dice);
void DrawSnag(Shape& shape, Dice& dice);
void DrawWeb(Shape& shape, Dice& dice);
void DrawEggs(Shape& shape, Dice& dice);

// DrawPier calls this too, so a pier brings its own 20 × 20 m of water.
void DrawWater(Shape& shape, Dice& dice);
void DrawQuay(Shape& shape, Dice& dice);
void DrawCrane(Shape& shape, Dice& dice);
void DrawShip(Shape& shape, Dice& dice);
void DrawShipInside(Shape& shape, Dice& dice);
void DrawSalt(Shape& shape, Dice& dice);
void DrawTrack(Shape& shape, Dice& dice);
void DrawBoat(Shape& shape, Dice& dice);
void DrawBoatInside(Shape& shape, Dice& dice);
void DrawRibs(Shape& shape, Dice& dice);
void DrawBuoy(Shape& shape, Dice& dice);
void DrawAnchor(Shape& shape, Dice& dice);
void DrawNets(Shape& shape, Dice& dice);
void DrawLighthouse(Shape& shape, Dice& dice);

void DrawDeck(Shape& shape, Dice& dice);
void DrawHelipad(Shape& shape, Dice& dice);
void DrawBrink(Shape& shape, Dice& dice);
void DrawDepth(Shape& shape, Dice& dice);
void DrawHatch(Shape& shape, Dice& dice);
void DrawVent(Shape& shape, Dice& dice);
void DrawPillar(Shape& shape, Dice& dice);

void DrawBarricade(Shape& shape, Dice& dice);
// The three states of the barricade come from one routine with a rising degree of ruin, so they
// share posts, rows and measures.
void DrawBarricadeHurt(Shape& shape, Dice& dice);
void DrawBarricadeRuin(Shape& shape, Dice& dice);
void DrawGunFoot(Shape& shape, Dice& dice);
// Foot, body and barrels are separate shapes because each one turns around its own origin.
void DrawGunBody(Shape& shape, Dice& dice);
void DrawGunBarrels(Shape& shape, Dice& dice);
void DrawGunWreck(Shape& shape, Dice& dice);

void DrawLorry(Shape& shape, Dice& dice);
void DrawLorryHurt(Shape& shape, Dice& dice);
void DrawLorryRuin(Shape& shape, Dice& dice);
void DrawLorryWreck(Shape& shape, Dice& dice);
void DrawGear(Shape& shape, Dice& dice);
void DrawPump(Shape& shape, Dice& dice);
void DrawScrap(Shape& shape, Dice& dice);
void DrawHoist(Shape& shape, Dice& dice);

void DrawParachute(Shape& shape, Dice& dice);
void DrawSupply(Shape& shape, Dice& dice);
void DrawFlask(Shape& shape, Dice& dice);
void DrawMedkit(Shape& shape, Dice& dice);
void DrawHelicopter(Shape& shape, Dice& dice);
void DrawRotor(Shape& shape, Dice& dice);
void DrawSnowflake(Shape& shape, Dice& dice);
void DrawHourglass(Shape& shape, Dice& dice);
void DrawRocket(Shape& shape, Dice& dice);
void DrawFlasks(Shape& shape, Dice& dice);
void DrawHealth(Shape& shape, Dice& dice);
void DrawSpark(Shape& shape, Dice& dice);
void DrawChest(Shape& shape, Dice& dice);
void DrawCoin(Shape& shape, Dice& dice);
void DrawLocker(Shape& shape, Dice& dice);
void DrawLockerDoor(Shape& shape, Dice& dice);

}

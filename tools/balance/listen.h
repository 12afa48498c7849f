#pragma once

// What the mixer gives out in the lobby, in streets and in a mission of each kind: how loud it is, how high its peaks
// are, how far apart the ears, and what cannot be heard. With a stage (0: the lobby) each of its sounds is told as
// well. False: something is not as it should be.
bool Listen(int only = -1);

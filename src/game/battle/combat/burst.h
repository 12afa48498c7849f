#pragma once
#include "game/battle/combat/areas.h"
#include "game/core/constants.h"

// What happens where something goes off, and where a wide blow lands.
namespace game {

struct Blast {
    engine::Vec3 At;
    float Range = 0;
    game::Hit Hit; // for everybody it reaches
    engine::LayerMask Targets = Constant::Layer::MonsterLayerMask;
    int Effect = 0, Sound = 0;
    int SoundNumber = 1; // one of so many, from that id on
    float EffectLife = 6;
    engine::Vec3 EffectScale{1, 1, 1};
    int Residue = 0;           // stays on the ground
    bool SparesHidden = false; // who is in the air or cannot be aimed at
    bool IsHeavy = false;      // strikes enemies as a bomb, not as a shot does, and throws loose things about
    bool ReachesAir = false;   // ordinary enemies up there too; heavy ones only
    float FarShare = 1;        // of the damage, 3 m away and more; heavy ones only
};
// Noise, light, hits, broken things, and what is left. Whom it reached, those too whom it spared or killed.
FoundTargets Burst(const Blast& blast);

// The way from a touch to a hit that shots and most bombs share: what relics and the target's buffs make of it, and
// what it gives back to the attacker. It changes the record for whoever comes next.
void HitAsShot(TargetableObject& target, const Hit& hit, float height); // of the shot

// A blow over a sector. The weak fall to a hero's relic as by a shot, but elites and bosses too, and whoever comes
// after them takes the same damage.
struct SweepRules {
    bool HasRelic = true;
    bool SparesHidden = false;
};
void Sweep(const Sector& sector, const Hit& hit, SweepRules rules = {});
void Strike(TargetableObject& target, const Hit& hit); // one of them, or whoever is held

}

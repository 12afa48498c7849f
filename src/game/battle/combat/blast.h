#pragma once
#include "game/battle/combat/areas.h"
#include "game/core/constants.h"

// Explosions, and attacks that hit all enemies in a sector.
namespace game {

struct Blast {
    engine::Vec3 Centre;
    float Range = 0;
    game::Hit Hit; // hit dealt to all targets in range; null: no damage
    engine::LayerMask Targets = Constant::Layer::MonsterLayerMask;
    int Effect = 0, Sound = 0;
    int SoundCount = 1; // number of sounds, of which one plays; their ids begin at Sound
    float EffectLife = 6;
    engine::Vec3 EffectScale{1, 1, 1};
    int Residue = 0;               // id of the residue left on the ground; 0: no residue
    bool OnlyValidTargets = false; // skips targets in the air and those that cannot be aimed at
    bool IsHeavy = false;          // hits enemies with Enemy::BeBomb, not as a shot, and pushes loose objects away
    bool ReachesAir = false;       // also hits ordinary enemies in the air; only if IsHeavy
    float FarDamageShare = 1;      // share of the damage at a distance of 3 m and more; only if IsHeavy
};
// Plays the sound and the effect, hits the targets, damages objects in the scene and leaves the residue. Returns all
// targets in range, including those that it skipped or killed.
FoundTargets TriggerBlast(const Blast& blast);

// Hits a target by the rules for shots and most bombs: applies the attacker's relic and the target's buffs to the
// hit, then heals the attacker. If the same hit has further targets, they get the changed values. height: height of
// the shot in metres.
void HitAsShot(TargetableObject& target, const Hit& hit, float height);

// Sweep hits all enemies in a sector. The relic of the attacking hero can kill weakened enemies, in a sweep also
// elites and bosses. After such a kill, the remaining enemies of the sweep take the same deadly damage.
struct SweepRules {
    bool HasRelic = true;
    bool OnlyValidTargets = false;
};
void Sweep(const Sector& sector, const Hit& hit, SweepRules rules = {});
void HitWithRelic(TargetableObject& target, const Hit& hit); // hits a single target by the same rules as Sweep

}

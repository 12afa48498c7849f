/*
 * Gives fixed numbers names, so that code can request sounds, music and effects without repeating
 * bare ids. The namespaces separate the kinds, since a name can occur in more than one:
 * GameSounds::ToyBlast is 21702, GameEffects::ToyBlast is 101702. The four id types are all
 * aliases of int, so the compiler accepts an id of one kind where another is expected. Whoever
 * adds or passes an id has to check the kind.
 */
#pragma once

// Ids of sounds and effects, as in the tables of content/sounds and content/effects. Ids that only one source file
// uses are constants in that file.
namespace game {

using UISoundId = int;
using GameSoundId = int;
using GameEffectId = int;
using MusicId = int;

namespace UISounds {
inline constexpr UISoundId Click = 10001;
inline constexpr UISoundId Close = 10002;
inline constexpr UISoundId Reward = 10100;
inline constexpr UISoundId Details = 10102;
inline constexpr UISoundId Refused = 10400;
inline constexpr UISoundId ToBattle = 30004;
inline constexpr UISoundId Settings = 40000;
inline constexpr UISoundId Toggle = 40100;
inline constexpr UISoundId Buy = 40201;
inline constexpr UISoundId PickHero = 50002;
inline constexpr UISoundId HeroSkill = 50103;
inline constexpr UISoundId CloseTeam = 50116;
inline constexpr UISoundId BackToHero = 50201;
inline constexpr UISoundId Skill = 50202;
inline constexpr UISoundId Cancelled = 60201;
inline constexpr UISoundId Confirmed = 60202;
inline constexpr UISoundId Dismissed = 80000;
inline constexpr UISoundId TurnPage = 80003;
inline constexpr UISoundId ChapterOpens = 80100;
inline constexpr UISoundId CloseList = 100000;
inline constexpr UISoundId CollectFromList = 100001;
inline constexpr UISoundId TaskReward = 120004;
inline constexpr UISoundId CloseOffer = 140007;
}

namespace GameSounds {
inline constexpr GameSoundId Explosion = 10035;
inline constexpr GameSoundId ClockStops = 20603;
inline constexpr GameSoundId SwordWhirls = 20910;
inline constexpr GameSoundId SpringIsWound = 21701;
// The sound of the blast only; its visible part is the separate effect GameEffects::ToyBlast, and
// CakeBlast is split in the same way.
inline constexpr GameSoundId ToyBlast = 21702;
inline constexpr GameSoundId CakeBlast = 21704;
inline constexpr GameSoundId WalkingBombExplodes = 30301;
}

// Stands outside the namespaces of sounds and effects, with its own alias MusicId.
inline constexpr MusicId LobbyMusic = 1001;

namespace GameEffects {
inline constexpr GameEffectId UltimateBegins = 10017;
inline constexpr GameEffectId ObjectBreaks = 10018;
// A base number, not an id to use as it stands: level 1 gives 10104 and level 3 gives 10106. New
// effects must therefore stay clear of 10104 to 10106.
inline constexpr GameEffectId StrengthFootmark = 10103; // add the strength level, 1–3
inline constexpr GameEffectId HelpRing = 10113;
inline constexpr GameEffectId Heal = 10201;
inline constexpr GameEffectId BulletHit = 20008;
inline constexpr GameEffectId BloodHit = 20010;
inline constexpr GameEffectId GroundCracks = 30001;
inline constexpr GameEffectId TimeStops = 100602;
inline constexpr GameEffectId SkillsReadySooner = 100607;
inline constexpr GameEffectId CarlProtects = 100805;
inline constexpr GameEffectId Invincible = 101005;
inline constexpr GameEffectId Toy = 101701;
inline constexpr GameEffectId ToyBlast = 101702;
inline constexpr GameEffectId CakeBlast = 101706;
inline constexpr GameEffectId Whirlwind = 200147;
inline constexpr GameEffectId EliteShot = 300130;
inline constexpr GameEffectId VenomPool = 300133;
inline constexpr GameEffectId SmallExplosion = 400121;
}

}

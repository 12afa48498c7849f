/*
 * Holds shared strings, layer masks and numbers, so that the places that write and read a value
 * use the same spelling. Tags and data keys are plain C strings, while layers are engine names
 * from which the masks are built. The masks are then combined into groups, such as all monsters,
 * so a change to a basic mask reaches each group that contains it.
 */
#pragma once
#include "engine/world/object.h"

// Names and numbers that several folders of the game use.
namespace game::Constant {

// Tags of scene objects
inline constexpr const char* OperationTime = "OperationTime"; // tag: particle systems whose duration a skill changes
inline constexpr const char* AddParticleDelayTime = "AddParticleDelayTime";
inline constexpr const char* Obstructions = "Obstructions";
// This is a tag, whereas Layer::Player is a layer; the same holds for Bullet. Inside namespace
// Layer the short names mean the layers.
inline constexpr const char* Player = "Player";
inline constexpr const char* GuardAttackTarget = "GuardAttackTarget";
inline constexpr const char* GuardCar = "GuardCar";
inline constexpr const char* Bullet = "Bullet";

namespace ProcedureData { // keys of data that procedures, forms and battles pass on
// Keys in Procedure::Data()
inline constexpr const char* NeedUpdateResourceCount = "NeedUpdateResourceCount";
inline constexpr const char* NeedUpdateResourceZipLength = "NeedUpdateResourceZipLength";
inline constexpr const char* LastProcedureType = "LastProcedureType";
// Keys in The<Values>()
inline constexpr const char* IsAutoShowFirstCharged = "IsAutoShowFirstCharge";
// Writer and reader find the same value only if their key texts are equal, so both should use the
// constant.
inline constexpr const char* IsAutoShowRosaliaGift = "IsAutoShowRosaliaGift";
inline constexpr const char* IsAutoShowOmegaGift = "IsAutoShowOmegaGift";
inline constexpr const char* IsAutoShowSignin = "IsAutoShowSignin";
inline constexpr const char* SDKReportRoleSwitch = "SDKReportRoleSwitch";
inline constexpr const char* SDKReportAttrGrowth = "SDKReportAttrGrowth";
inline constexpr const char* SDKReportRoleRevive = "SDKReportRoleRevive";
inline constexpr const char* SDKReportAirDropCount = "SDKReportAirDropCount";
}

namespace Layer {
inline const engine::Name Default{"Default"}, UI{"UI"}, UIModel{"UIModel"}, Enemy{"Enemy"}, Elite{"Elite"},
    Boss{"Boss"}, Player{"Player"}, Bullet{"Bullet"}, Tips{"Tips"}, EnvRigidbody{"EnvRigidbody"};

// These are computed from the names above when the program starts, so the names must be defined
// first.
inline const engine::LayerMask DefaultLayerMask = engine::Layers(Default), EnemyLayerMask = engine::Layers(Enemy),
                               EliteLayerMask = engine::Layers(Elite), BossLayerMask = engine::Layers(Boss),
                               PlayerLayerMask = engine::Layers(Player), BulletLayerMask = engine::Layers(Bullet),
                               EnvRigidbodyMask = engine::Layers(EnvRigidbody);
// A union of bits: an object matches if it is in any one of the three layers.
inline const engine::LayerMask MonsterLayerMask = EnemyLayerMask | EliteLayerMask | BossLayerMask;
// Currently equal to MonsterLayerMask, but separate, so that the targets of bombs can change
// without affecting other uses of that mask.
inline const engine::LayerMask BeBombLayerMask = MonsterLayerMask;   // enemies that bombs hit
inline const engine::LayerMask BeInjureLayerMask = DefaultLayerMask; // objects of the scene that can break

// Shifts the bit of `layer` to the lowest place and tests it: for layer 3 and a mask with the
// value 8, 8 >> 3 is 1, so the result is true. `layer` must not be negative or reach the number of
// bits in the mask.
inline bool IsInLayerMask(int layer, engine::LayerMask mask) { return (mask >> layer & 1) != 0; }
}

namespace AssetPriority {
// The numbers run from 100 for configuration, tables and dictionaries down to 0 for scenes.
inline constexpr int ConfigAsset = 100, DataTableAsset = 100, DictionaryAsset = 100, FontAsset = 50, UIFormAsset = 50,
                     SoundAsset = 30, UISoundAsset = 30, MusicAsset = 20, SceneAsset = 0;
inline constexpr int PlayerAsset = 90, WeaponAsset = 90, BulletAsset = 80, EffectAsset = 80, EnemyAsset = 80,
                     PropAsset = 80, SkillAsset = 80, OtherThingsAsset = 70;
}

}

namespace game::Const::StageId {
// The ids follow chapter * 1000 + stage * 10 + 1: stage 5 of chapter 2 is 2000 + 50 + 1 = 2051.
inline constexpr int CHAPTER_SIMPLE_1_1 = 1011, CHAPTER_SIMPLE_1_2 = 1021, CHAPTER_SIMPLE_1_3 = 1031,
                     CHAPTER_SIMPLE_1_4 = 1041, CHAPTER_SIMPLE_1_5 = 1051, CHAPTER_SIMPLE_2_5 = 2051;
}

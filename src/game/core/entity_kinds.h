/*
 * Describes each kind of entity by a string, the function that finds its asset and a loading
 * priority, as inline constants, so that the whole program shares one object per kind and
 * references to it agree everywhere.
 */
#pragma once
#include "engine/app/entity.h"
#include "game/core/asset_names.h"
#include "game/core/constants.h"

// The kinds of entities. An entity class names its kind, and derived classes inherit it:
//  static constexpr const engine::EntityKind& Kind = Kinds::Bullet;
namespace game::Kinds {

using engine::EntityKind;
namespace Asset = AssetUtility;

inline constexpr EntityKind Role{"Player", Asset::GetEntityAsset, Constant::AssetPriority::PlayerAsset};
// Shares the string "Player" and the asset function with Role, so only the priority differs
// between the two.
inline constexpr EntityKind Turret{"Player", Asset::GetEntityAsset, Constant::AssetPriority::OtherThingsAsset};
inline constexpr EntityKind Weapon{"Weapon", Asset::GetEntityAsset, Constant::AssetPriority::WeaponAsset};
inline constexpr EntityKind Enemy{"Enemy", Asset::GetEnemyAsset, Constant::AssetPriority::EnemyAsset};
inline constexpr EntityKind Bullet{"Bullet", Asset::GetEffectAsset, Constant::AssetPriority::BulletAsset};
inline constexpr EntityKind SkillEffect{"Skill", Asset::GetEffectAsset, Constant::AssetPriority::SkillAsset};
// Of the four kinds with the string "Skill", only this one takes its asset from GetResidueAsset.
inline constexpr EntityKind Residue{"Skill", Asset::GetResidueAsset, Constant::AssetPriority::SkillAsset};
inline constexpr EntityKind SkillRange{"Skill", Asset::GetEntityAsset, Constant::AssetPriority::SkillAsset};
inline constexpr EntityKind SkillObject{"Skill", Asset::GetEntityAsset, Constant::AssetPriority::OtherThingsAsset};
inline constexpr EntityKind Effect{"Effect", Asset::GetEffectAsset, Constant::AssetPriority::EffectAsset};
// Equal to Effect in everything but its string.
inline constexpr EntityKind UIEffect{"UIEffect", Asset::GetEffectAsset, Constant::AssetPriority::EffectAsset};
inline constexpr EntityKind Drop{"Drop", Asset::GetEntityAsset, Constant::AssetPriority::OtherThingsAsset};

}

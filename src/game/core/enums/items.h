#pragma once
#include "engine/base/type_names.h"

// Kinds of items and their sources. Tables and saves use the numbers, and some names are misspelt there.
namespace game {

using engine::FromName;
using engine::NameOf;

enum class ItemIdEnum { // only items that code refers to; the table of items contains more
    Bill = 1001,
    Diamond,
    RECRUIT_NORMAL_TICKET,
    RECRUIT_SPECIAL_TICKET,
    STAR_DUST,
    NormalFreeAd = 1007,
    Gold,
    VIP_EXP,
    ADS_TICKET,
    DifficultFreeAd,
    ROLE_EXP = 2001,
    ROLE_1_BREACH,
    ROLE_2_BREACH,
    ROLE_3_BREACH,
    ROLE_4_BREACH,
    ROLE_5_BREACH,
    ROLE_STAR_UP_STONE,
    ROLE_SKILL_POINT,
    WEAPON_EXP = 3001,
    ROLE_1_WEAPON_BREACH,
    ROLE_2_WEAPON_BREACH,
    ROLE_3_WEAPON_BREACH,
    ROLE_4_WEAPON_BREACH,
    ROLE_5_WEAPON_BREACH,
    WEAPON_STAR_UP_STONE,
    PLAYER_EXP = 4001,
    DAILY_MISSION_SCORE,
    ROLE_SKILL_ENHABCEMENT = 6004,
    ROLE_1_FRAG_1 = 10010,
    ROLE_1_WEAPON_FRAG_1,
    ROLE_2_FRAG_1 = 10020,
    ROLE_2_WEAPON_FRAG_1,
    ROLE_3_FRAG_1 = 10040,
    ROLE_3_WEAPON_FRAG_1,
    ROLE_4_FRAG_1 = 10060,
    ROLE_4_WEAPON_FRAG_1,
    ROLE_5_FRAG_1 = 10080,
    ROLE_5_WEAPON_FRAG_1,
    ROLE_6_FRAG_1 = 10110,
    ROLE_6_WEAPON_FRAG_1
};

enum class ItemTypeEnum {
    Bill = 1,
    Gold,
    ROLE_EXP,
    WEAPON_EXP,
    STAR,
    ROLE_FRAG,
    WEAPON_FRAG,
    ADS_TICKET,
    PLAYER_EXP,
    RECRUIT_TICKET,
    DAILY_MISSION_SCORE,
    STAR_DUST,
    ROLE_BREACH,
    WEAPON_BREACH,
    ROLE_STAR_UP_STONE,
    WEAPON_STAR_UP_STONE,
    ROLE_SKILL_POINT,
    RewardBox, // an item that is opened at once and has random content
    SelcetBox = 21,
    CHIP = 100,
    CHIP_DEBRIS
};

enum class PropGetWayEnum { // sources of items; the tables of items contain the numbers
    NONE,
    NormalChapter,
    Task,
    HangUp,
    MoneySecondary,
    ExpSecondary,
    DiffChapter,
    BreakthroughSecondary,
    ShopBlackMarket,
    TrialLand,
    ShopDiamondExchange,
    ShopBoxGift,
    BattlePass,
    Bag,
    ShopStrengthenMaterial,
    BattlePassBreak,
    ShopStrengthenHero,
    ShopStrengthenStar,
    BattlePassUpStar,
    BattlePassSkill,
    ShopStrengthenWeapon,
    ShopStrengthSkill,
    ShopViewProp,
    Recruit = 218 // the recruiting page; the table of heroes uses this number
};

enum class UIItemTypeEnum { OtherItem, RoleDebris, ChipDebris, Role, Chip, WeaponDebris, RewardBox, SelectBox };

}

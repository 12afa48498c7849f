/*
 * Numbers the choices that battles, scenes, heroes, items, the lobby and adverts share. An entry
 * without a number of its own counts on from the one before, so inserting or reordering entries
 * would change the meaning of numbers already stored; a new entry belongs at the end of a run.
 * Some enumerations have an EnumNames overload beside them, which lists their names through the
 * engine; each of these runs without gaps up to the entry that the overload cites. Headers under
 * enums/ define many of the same types, so one source file cannot include both definitions.
 */
#pragma once
#include "engine/base/spelled.h"

// Enumerations that several rooms name. Their numbers stand in tables and saves; odd spellings too.
namespace game {

using engine::FromName;
using engine::NameOf;

// ---- Battles

enum class BattleModeEnum { CHAPTER, SPIDER, STORY, MINIGUN, RUNAWAY, ROADOFTRIAL };
// The parameter has no name because only its type matters: it selects the overload for this
// enumeration. The last entry is spelled out, so a mode appended after ROADOFTRIAL has to take its
// place here.
constexpr auto EnumNames(BattleModeEnum) { return engine::NamesUpTo<BattleModeEnum::ROADOFTRIAL>(); }

// A test for anything but NONE also accepts the four endings after MISSION_SUCESS, so success has
// to be compared by name.
enum class BattleFinishResultEnum { NONE, MISSION_SUCESS, TIME_OVER, ROLE_ALL_DEAD, MISSION_FAILURE, GIVE_UP };

// The values of the modes, one earlier: a chapter stage has none.
enum class DailyMissionType { NONE, SPIDER, STORY, MINIGUN, RUNAWAy, ROADOFTRIAL };

// BACK, LEFT and RIGHT each lie 4 below their STRAIGHT_ counterparts: LEFT is 2 and STRAIGHT_LEFT
// is 6. An entry inserted in the first half would shift the second.
enum class CameraPosType {
    FORT,
    BACK,
    LEFT,
    RIGHT,
    STRAIGHT_FORWARD,
    STRAIGHT_BACKWARD,
    STRAIGHT_LEFT,
    STRAIGHT_RIGHT
};
constexpr auto EnumNames(CameraPosType) { return engine::NamesUpTo<CameraPosType::STRAIGHT_RIGHT>(); }

enum class BossExhibitEnum { NONE, ENTER, CHANGESTATE, CONTINUATIONANI, ENTER_NO_TIMELINE };
enum class GuideTypeEnum {
    LittleMonster,
    EliteMonster,
    BossMonster,
    AirBox,
    SpiderCocoon,
    StoryCollection,
    RoleCompose
};
enum class BattleRoleForwardTipsEnum { SET_DIR, SHOW_DIR, CLOSE_DIR };
enum class FlyTextTypeEnum { ADD, REDUCE, REDUCE_CRIT, INVINCIBLE };
// NONE is 9999 here, not 0 as in other enumerations. A value-initialised item is 0, which matches
// no entry, so "no item" must be set explicitly.
enum class AirDropItemTypeEnum {
    ATTR_GROWTH = 1,
    ROLE_REVIVE = 4,
    FROZON = 11,
    STOP_TIME,
    SUPER_BOMB,
    TEAM_STRENGTH,
    NONE = 9999
};

// ---- Scenes

enum class SceneStyle { Daytime, Dusk, Night };
constexpr auto EnumNames(SceneStyle) { return engine::NamesUpTo<SceneStyle::Night>(); }

// Rain, snow and dust, each light, middling and heavy.
enum class WEATHERLEVEL { 小雨 = 1, 中雨, 大雨, 小雪, 中雪, 大雪, 小沙尘, 中沙尘, 大沙尘 };
// The values start at 1 and go in threes, so (value - 1) / 3 gives the kind and (value - 1) % 3
// the strength. For 大雪, which is 6, that is 5 / 3 = 1, snow, and 5 % 3 = 2, heavy.
constexpr auto EnumNames(WEATHERLEVEL) { return engine::NamesUpTo<WEATHERLEVEL::大沙尘>(); }

// ---- Enemies

enum class EnemyType { NORMAL = 1, SPECIAL, ELITE, BOSS, OTHER };
// Names both types instead of testing for ELITE or higher, because OTHER (5) comes after BOSS (4)
// and would pass such a test.
constexpr bool IsEliteOrBoss(EnemyType type) { return type == EnemyType::ELITE || type == EnemyType::BOSS; }

enum class EnemyBronType { STANDOUT = 1, CLIMBOUT, SPLITOUT }; // how it comes onto the field
constexpr auto EnumNames(EnemyBronType) { return engine::NamesUpTo<EnemyBronType::SPLITOUT>(); }

enum class EnemyRallyType { WALK, RUN };
constexpr auto EnumNames(EnemyRallyType) { return engine::NamesUpTo<EnemyRallyType::RUN>(); }

enum class ClusterType { NONE, STAND, WANDOR, GNAW };
constexpr auto EnumNames(ClusterType) { return engine::NamesUpTo<ClusterType::GNAW>(); }

enum class EnemyBeCreateType { TRIGGER, NATURE, NPC };
// Covers three of the four combinations: there is no entry for a fighter that is hurt but not
// selected. The value 0 means selected and hurt, not a neutral state.
enum class FightStateEnum { SELECTED_AND_HURT, NO_SELECTED_AND_NO_HURT, SELECTED_AND_NO_HURT };

// ---- Fighting

enum class AttributeTypeEnum {
    ATTACK = 1,
    ATTACK_SPEED, // seconds from attack to attack
    HP,
    DEFENSE,
    SHIELD,
    CRIT_RATE,
    CRIT_BOOST,
    CRIT_RESIST,
    MOVE_SPEED,
    MAX_HP,
    // The multipliers do not follow the order of the plain attributes, so adding 100 does not lead
    // from one to the other: ATTACK_SPEED is 2 and its multiplier 102, but ATTACK is 1 and its
    // multiplier 103.
    MAX_HP_MULTIPLE = 101,
    ATTACK_SPEED_MULTIPLE,
    ATTACK_MULTIPLE,
    DEFENSE_MULTIPLE,
    MOVE_SPEED_MULTIPLE,
    ADD_DAMAGE_MULTIPLE
};

enum class DamageType {
    NONE,
    NORMAL,
    BOOM,
    REAL, // neither defence nor shields
    PENETRATE,
    SKILL,
    NORMAL_FROZEN,
    BLUNT,
    FLOATING, // throws into the air
    PUSH,
    MACHINEGUN,
    MACHINEGUNBIG
};
constexpr auto EnumNames(DamageType) { return engine::NamesUpTo<DamageType::MACHINEGUNBIG>(); }
enum class HitEffectType { NULL_, FOOT, BODY, HEAD }; // NULL is taken
enum class ShieldTypeEnum { COMMON, FROST, DECAY, DARIC, ORISSA, JESSYCA };

enum class BuffCategory { None, BUFF, DEBUFF };
constexpr auto EnumNames(BuffCategory) { return engine::NamesUpTo<BuffCategory::DEBUFF>(); }

// The first run ends with PARALYSIS at 23 and the next starts at 30. Because of such gaps, a loop
// over the numbers from first to last would mostly meet values without an entry.
enum class BuffType {
    NONE,
    FROZEN_SLOW,
    FROZEN,
    DIZZINESS,
    BLEED,
    BURN,
    POISON,
    NO_HEAL,
    SHOCK,
    REGENERATION,
    ROSE_MARK,
    PHANTOM_MARK,
    NO_ATTACK,
    NO_ULTIMATE_SKILL,
    INVINCIBLE,
    COMMON_SLOW,
    MISS_CONTROL,
    COLD_PURSUIT,
    WEAK_POINT_ATTACK,
    STOP_TIME,
    TAUNT,
    STASIS,
    FROZEN_VULNERABLE,
    PARALYSIS,
    COMMON_ATTACK_SPEED_UP = 30,
    COMMON_PERCENT_DAMAGE_REDUCTION,
    BLAZING_FIRE = 300,
    FIRE_SCORCH,
    BIOCHEMICAL_MARK,
    SELF_IGNITION,
    SPIDER_TERRITORY_BOOST = 900,
    SURVIVAL_EXPERT = 10101,
    PIERCING_BARRAGE = 10201,
    FROZEN_DEFENSE_DOWN = 10403,
    OUTSTANDING = 10501,
    OUTSTANDING_2,
    MOVE_SPEED_UP = 10601,
    SELF_ATTACK_SPEED_UP = 10801,
    JUSTICE_PARTNER_1,
    JUSTICE_PARTNER_2,
    STEADFAST_1,
    STEADFAST_2,
    COMBAT_EXPERT = 10901,
    HOLY_PRAYER = 11001,
    RADIANT_NOVA,
    RELAX = 11101,
    RALLY_CALL = 11801,
    NANO_HORMONE = 11901,
    MONSTER_MOVE_SPEED_UP = 20000,
    MAX_HP_UP
};

// Some buffs, such as SHOCK and NO_HEAL, have no entry of the same name here. The numbers differ
// as well: BURN is 5 in BuffType and 7 here, so a buff's look cannot be found by a cast.
enum class BuffEffectEnum { // what a buff looks like
    NONE,
    BLEED,
    FROZEN,
    FROZEN_SLOW,
    ROSE_MARK,
    PHANTOM_MARK,
    COMMON_SLOW,
    BURN,
    DIZZINESS,
    BIOCHEMICAL_MARK,
    POISON,
    SURVIVAL_EXPERT,
    MOVE_SPEED_UP,
    RELAX,
    RADIANT_NOVA,
    TAUNT,
    STASIS,
    RALLY_CALL,
    NANO_HORMONE,
    COMBAT_EXPERT,
    OUTSTANDING,
    OUTSTANDING_2,
    SELF_IGNITION,
    SPIDER_TERRITORY_BOOST,
    PARALYSIS
};

// ---- Heroes

enum class ChipType { // general kinds, then those of one skill
    AddAttackSpeedPercent = 1,
    ReduceDamagePercent,
    AddKeepTime,
    AttackRound,
    // The number 5 is left out before this entry. Removing the explicit 6 would move this entry
    // and the next down by one.
    Karl_10085_GrenadeNum = 6,
    Karl_10085_GrenadeParalysisTime,
    TreatUpPercent = 9,
    AttackPercent,
    GetBuffPercent = 13,
    BuffOverlayNun = 16,
    Jero_10092_AttackCount = 20,
    Jero_10093_CritRatio = 23,
    Jero_10093_CritDamage,
    Rosalia_10105_TreatNum = 28,
    Rosalia_10105_TreatValue,
    // A general kind that stands among those of single skills, so a range of numbers cannot
    // separate the two groups.
    HpTriggerPercent = 34,
    Daisy_10045_AddIceTime = 43,
    Daisy_10045_AddTrapTime,
    Daisy_10042_AddBoomNum = 46,
    Daisy_10042_AddIceTime = 48,
    Daisy_10044_TriggerPercent = 50,
    Daisy_10044_AddShieldHpPercent,
    Daric_10012_AddArrowNum = 53,
    Daric_10014_AddShieldHpPercent = 56,
    Daric_10013_AddRefreshArrowNum = 59,
    // Takes 60 from the entry above, which is 59. A new entry between them would push this one to
    // 61, although it belongs to another hero.
    MrV_10062_AddStopTime,
    MrV_10064_AddTragetNum = 62,
    MrV_10063_AddTreatHpPercent = 65,
    MrV_10063_ReduceRechargeTime,
    Yulia_10074_AddMirageTime,
    Yulia_10072_AddAttackNum = 69,
    Tyrone_10112_AddRocketMissileNum = 74,
    Licorice_10172_AddMinesNum = 79,
    Otulissa_10182_AddShieldHp = 86,
    Otulissa_10183_AddShieldTime,
    Otulissa_10183_AddDefPercent,
    Jessica_10192_AddTreatNum = 93,
    Jessica_10192_AddRevertHpPercent,
    Jessica_10195_AddShieldTime = 96,
    Jessica_10195_AddShieldHpPercent,
    Common_RevetHpPercent = 101,
    // This entry and the four after it have the numbers 102 to 106, one for each value raised:
    // damage, defence, attack speed, critical ratio and critical boost.
    Common_SkillOverWithIn3s_AddDamagePercent,
    Common_SkillOverWithIn3s_AddDefencePercent,
    Common_SkillOverWithIn3s_AddAttackSpeedPercent,
    Common_SkillOverWithIn3s_AddCritRatioPercent,
    Common_SkillOverWithIn3s_AddCritBoostPercent,
    Common_SkillInvincibleTime,
    Common_SkillReduceDefencePercent = 111,
    Common_SkillCdTimeReduce = 200
};

// No entry has an explicit number, so each depends on all those before it: ReduceSkillCd_1008 is
// 10 only because ten entries precede it. Append new talents after AddSkillTargetNumber, which is
// 42.
enum class TalentTypeEnum { // of the tower's teams
    None,
    TeamAddCurePercent,
    TeamReduceSkillCdPercent,
    TeamAddMaxHpLimitPercent,
    TeamRoleDefPercent,
    TeamRoleCritRatePercent,
    TeamReplyHPEffect,
    RandomRoleAddMaxHp,
    RandomReduceSkillCd,
    LeastRoleAddHp,
    ReduceSkillCd_1008,
    AddSkillDuration_1008,
    ReduceSkillCd_1011,
    AddSkillScope_1011,
    AddRocketNumber_1011,
    ReduceSkillCd_1019,
    AddSkillReplyHPEffect_1019,
    AddSkillShieldValue_1019,
    ReduceSkillCd_1001,
    AddSkillArrowNum_1001,
    ReduceSkillCd_1017,
    AddSkillMinesNumber_1017,
    AddSkillMinesScope_1017,
    ReduceSkillCd_1007,
    AddSkillDuration_1007,
    AddSkillScope_1007,
    ReduceSkillCd_1004,
    AddSkillIceScope_1004,
    AddSkillIceTime_1004,
    ReduceSkillCd_1010,
    AddSkillDuration_1010,
    AddSkillReplyHp_1010,
    ReduceSkillCd_1009,
    AddSkillAttackNumber_1009,
    ReduceSkillCd_1005,
    AddSkillTrigger_1005,
    ReduceSkillCd_1002,
    AddSkillAttackValue_1002,
    ReduceSkillCd_1018,
    AddSkillShieldValue_1018,
    ReduceSkillCd_1006,
    AddSkillDuration_1006,
    AddSkillTargetNumber
};
// Starts far above the tower's talents, which end at 42, so the two sets of numbers do not
// overlap.
enum class RelicTalentTypeEnum { KillMonster = 40001, AddAttackValue, AddSkillLevel };

// ---- Items and rewards

enum class ItemIdEnum { // items that code names; the table has them all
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
    // The five breach items are 2002 to 2006, and those of the weapons lie exactly 1000 higher:
    // ROLE_3_BREACH is 2004 and ROLE_3_WEAPON_BREACH is 3004.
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
    // A weapon's fragment is the hero's fragment plus 1, but the hero's own number cannot be
    // calculated from the digit in the name: ROLE_2 has 10020, while ROLE_3 has 10040 and ROLE_6
    // has 10110.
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

// Some names also occur in ItemIdEnum with other numbers: STAR_DUST is type 12 but item 1005. Both
// are scoped enumerations, so the compiler rejects a mix-up unless the value is cast.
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
    RewardBox, // opened by chance, at once
    SelcetBox = 21,
    CHIP = 100,
    CHIP_DEBRIS
};

enum class PropGetWayEnum { // where an item can be had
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
    ShopViewProp
};

// Numbered independently of ItemTypeEnum: RewardBox is 6 here and 18 there, so a type has to be
// translated, not cast.
enum class UIItemTypeEnum { OtherItem, RoleDebris, ChipDebris, Role, Chip, WeaponDebris, RewardBox, SelectBox };

// ---- Lobby and features

enum class MenuPanelIndexEnum { Relic, Adventure, MenuMain, Role, Mall };
constexpr auto EnumNames(MenuPanelIndexEnum) { return engine::NamesUpTo<MenuPanelIndexEnum::Mall>(); }

// Counts from 1 and has no entry for "nowhere", so a value-initialised target matches none of the
// forms.
enum class FormSkipTargetType { SkipRoleForm = 1, SkipRelicForm, SkipMenuReadyBattleForm };

enum class FunctionEnum { // what a player level can open
    None,
    Shop,
    Recruitment,
    Task,
    SignIn,
    Role,
    DailyBook,
    OfflineRevenue,
    DifficultCopy
};
enum class FunctionLevelEnum { None, TaskLevel };

// The value 0 is MANUAL_COMPLETE, a real kind of guide, so zero cannot stand for a missing one.
// The special guides follow at 101 and 102, apart from the ordinary four.
enum class NewGuideType {
    MANUAL_COMPLETE,
    HARD_CLICK,
    HARD_LONG_TAP,
    SOFT_CLICK,
    SPECIAL_GUIDE_1 = 101,
    SPECIAL_GUIDE_2
};
enum class NewGuideStartConditionTypeEnum { None, OpenForm, CloseForm, MenuIndex, StagePass };
constexpr auto EnumNames(NewGuideStartConditionTypeEnum)
{
    return engine::NamesUpTo<NewGuideStartConditionTypeEnum::StagePass>();
}
// OpenForm is 4 here but 1 among the start conditions, so a stored number has a meaning only
// together with the enumeration it belongs to.
enum class NewGuideCompleteConditionTypeEnum { None, ClickTarget, RoleLevel, PlayerLevel, OpenForm };
constexpr auto EnumNames(NewGuideCompleteConditionTypeEnum)
{
    return engine::NamesUpTo<NewGuideCompleteConditionTypeEnum::OpenForm>();
}

// The first three rewards and their counts lie 6 apart: expMissionReward is 1 and expMissionCount
// 7. This ends after the trial entries, since 5 is normalMissionReward but 11 is hangupCount.
enum class VipPrevilegeEnum {
    expMissionReward = 1,
    monenyMissionReward,
    breakThroughReward,
    TrialRoadReward,
    normalMissionReward,
    difficultMissionReward,
    expMissionCount,
    moneyMissionCount,
    breakthroughMissionCount,
    TrialLandCount,
    hangupCount,
    diamondBagCount,
    boxCount,
    dailyMissionReward,
    weeklyMissionReward,
    AchievementReward,
    SignReward,
    receiveReward,
    hangupReward,
    hangupTime,
    speedup,
    normalNoAds,
    difficultNoAds
};

// The numbers run from 0 to 53 without a gap and without explicit values, so a new task belongs
// after RoleStarPhaseUp; anywhere else it would renumber the tasks that follow.
enum class TaskEnum { // what a task counts
    Normal,
    AdNum,
    WeaponUp,
    RoleUp,
    RoleStarUp,
    WeaponStarUp,
    OnLineTime,
    KillMonster,
    KillBoss,
    KillEliteMonster,
    Recruit,
    DailyBook,
    StagePass,
    HangUp,
    OffLineReward,
    SendSuccess,
    SignIn,
    DiamondSpend,
    DiamondRecharge,
    RoleSkillUp,
    PlayerLevel,
    TotalSignIn,
    GetRoleNum,
    SpecificRoleLevel,
    SpecificRoleStar,
    SpecificRoleWeaponLevel,
    SpecificRoleWeaponStar,
    SpecificRoleSkillLevel,
    SpecificRolePlayNum,
    NormalStage,
    DiffStage,
    SendTask,
    ChallengeDailyBookSimple,
    ChallengeDailyBookNormal,
    ChallengeDailyBookDiff,
    ChallengeDailyBookElite,
    ChallengeDailyBookHell,
    ShopBoxGifOpen,
    ShopDiamondExchange,
    ShopHangupExchange,
    DailyBookSweep,
    CollectAirBox,
    DifficultModePassCount,
    ChallengeClimbingMode,
    TrialRoadPassCount,
    SkillChipCount,
    GetRelicNumber,
    RoleGetRelicNumber_C,
    RoleGetRelicNumber_B,
    RoleGetRelicNumber_A,
    RoleGetRelicNumber_S,
    RoleGetRelicNumber_SS,
    RelicBoxOpenNumber,
    RoleStarPhaseUp
};

// Shares names with TaskEnum but not numbers: GetRoleNum is 3 here and 22 there, and
// SkillChipCount is 12 here and 45 there. No fixed offset converts one into the other.
enum class SurviveWayTaskEnum {
    SpecificRoleLevel = 1,
    AdVideoDiamond,
    GetRoleNum,
    SurpriseProp,
    HangupShopGoods,
    ArriveLvlForty,
    WeaponArriveLvlForty,
    CharactersStarUp,
    DifficultPass,
    TrialWayChallengeCount,
    TrialWayPassCount,
    SkillChipCount,
    GetRelicNumber,
    RoleGetRelicNumber_C,
    RoleGetRelicNumber_B,
    RoleGetRelicNumber_A,
    RoleGetRelicNumber_S,
    RoleGetRelicNumber_SS,
    RelicBoxOpenNumber
};

// Success is 1, and the reasons for a refusal come after it, so a test for "not None" would also
// accept refusals. PropInsufficient names neither hero nor weapon; the other reasons are separate
// for each.
enum class RoleTryUpResultEnum { // whether a hero, or his weapon, can take a step now
    None,
    Success,
    PropInsufficient,
    RoleLock,
    RoleLevelLimit, // of his stars
    RoleNeedLevelUp,
    RoleNeddBreakThrough,
    RoleStarLimit,
    WeaponLock,
    WeaponLevelLimit,
    WeaponNeedLevelUp,
    WeaponStarLimit,
    WeaponNeedBreakThrough
};

// The dot LevelUp of the hero at place 0 is node 10000, and WeaponUp of the hero at place 2 is
// 10000 × 3 + 4 = 30004. Entries must stay below 10000, or they would run into the nodes of the
// next hero.
enum class RedTagTypeEnum { // dots of one hero: node 10000 × (place of the hero + 1) + this
    // Must not go into the formula: for the hero at place 2 it would give 29999, which lies in the
    // range of the hero before.
    None = -1,
    LevelUp,
    Breakthrough,
    StarUp,
    WeaponUp = 4,
    WeaponBreakthrough,
    WeaponStarUp,
    RoleUnlock,
    GetNewRole,
    RoleReward,
    RelicGrid,
    RelicLevelUp,
    RelicTalent1,
    RelicTalent2,
    RelicTalent3,
    RoleSkillPanelItem1,
    RoleSkillPanelItem2,
    RoleSkillPanelItem3,
    LevelUpSwitchBtn = 100,
    StarUpSwitchBtn = 102,
    SkillUpSwitchBtn,
    // Is 104 only because SkillUpSwitchBtn takes 103. That keeps it 100 above WeaponUp, just as
    // LevelUp, StarUp and WeaponStarUp lie 100 below their buttons.
    WeaponLevelUpSwitchBtn,
    WeaponStarUpSwitchBtn = 106,
    RoleRewardBtn,
    RelicAllLevelUpBtn,
    RelicTalentBtn1,
    RelicTalentBtn2,
    RelicTalentBtn3,
    RoleInfoPanlSkillItem1,
    RoleInfoPanlSkillItem2,
    RoleInfoPanlSkillItem3,
    RoleSwitchBtn = 200,
    WeaponSwitchBtn = 202,
    RelicWearRoleIcon,
    TopRoleSwitchBtn = 300,
    RoleListBtn = 400,
    UnLockRoleListBtn,
    RelicRoleListBtn
};

// ---- The outside

enum class DBResponseResultEnum { SUCCESS, FAILURE };
// Two entries carry a reward, RewardedInterstitialAd (3) and RewardedAd (4), so a test for
// rewarded adverts has to name both.
enum class AdType { None, BannerAd, InterstitialAd, RewardedInterstitialAd, RewardedAd, OpenAd };

}

/*
 * Numbers the actions that tasks count, in two separate enumerations, and makes the engine's
 * conversions between enumeration values and names available in this namespace. Several names
 * occur in both enumerations with different numbers: GetRoleNum is 22 in TaskEnum but 3 in
 * SurviveWayTaskEnum. A stored number therefore has a meaning only together with the enumeration
 * it belongs to.
 */
#pragma once
#include "engine/base/type_names.h"

// Actions that tasks count. Tables and saves contain the numbers of these values, so their order must not change.
namespace game {

using engine::FromName;
using engine::NameOf;

// Counts from 0 without gaps, up to RoleStarPhaseUp = 53. A new action has to go to the end, as
// 54; inserted earlier, it would shift all values after it.
enum class TaskEnum {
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

// Counts from 1, so 0 is not an action here. RelicBoxOpenNumber is 19 in this enumeration and 52
// in TaskEnum.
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

}

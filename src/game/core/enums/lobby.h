/*
 * Numbers the choices of the lobby, the beginner's guide, the player's privileges and the adverts,
 * and lists the names of three of these enumerations for the engine.
 */
#pragma once
#include "engine/base/type_names.h"

// Enumerations for the lobby, features and adverts. Tables and saves use the numbers; some names are misspelt there.
namespace game {

using engine::FromName;
using engine::NameOf;

// The main page is in the middle, at 2, so a value-initialised index selects Relic and not
// MenuMain.
enum class MenuPanelIndexEnum { Relic, Adventure, MenuMain, Role, Mall };
constexpr auto EnumNames(MenuPanelIndexEnum) { return engine::NamesUpTo<MenuPanelIndexEnum::Mall>(); }

enum class FormSkipTargetType { SkipRoleForm = 1, SkipRelicForm, SkipMenuReadyBattleForm };

enum class FunctionEnum { // features that unlock when the player reaches a certain level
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

enum class NewGuideType {
    MANUAL_COMPLETE,
    HARD_CLICK,
    HARD_LONG_TAP,
    SOFT_CLICK,
    SPECIAL_GUIDE_1 = 101,
    SPECIAL_GUIDE_2
};
// MenuIndex and StagePass exist only as start conditions, while ClickTarget and the two level
// checks exist only as conditions for completion.
enum class NewGuideStartConditionTypeEnum { None, OpenForm, CloseForm, MenuIndex, StagePass };
constexpr auto EnumNames(NewGuideStartConditionTypeEnum)
{
    return engine::NamesUpTo<NewGuideStartConditionTypeEnum::StagePass>();
}
enum class NewGuideCompleteConditionTypeEnum { None, ClickTarget, RoleLevel, PlayerLevel, OpenForm };
constexpr auto EnumNames(NewGuideCompleteConditionTypeEnum)
{
    return engine::NamesUpTo<NewGuideCompleteConditionTypeEnum::OpenForm>();
}

// Counts from 1 to 23, so 0 is no privilege. An array indexed directly by these values needs 24
// elements.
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

enum class AdType { None, BannerAd, InterstitialAd, RewardedInterstitialAd, RewardedAd, OpenAd };

}

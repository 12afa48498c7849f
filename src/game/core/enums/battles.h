#pragma once
#include "game/core/enums/modes.h"

// Enumerations for battles. Tables and saves contain the values as numbers. Some names are misspelt and stay so.
namespace game {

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
enum class AirDropItemTypeEnum {
    ATTR_GROWTH = 1,
    ROLE_REVIVE = 4,
    FROZON = 11,
    STOP_TIME,
    SUPER_BOMB,
    TEAM_STRENGTH,
    NONE = 9999
};

enum class SceneStyle { Daytime, Dusk, Night };
constexpr auto EnumNames(SceneStyle) { return engine::NamesUpTo<SceneStyle::Night>(); }

// Strength of the weather. For rain, snow and dust storms: light, medium and heavy.
enum class WEATHERLEVEL { 小雨 = 1, 中雨, 大雨, 小雪, 中雪, 大雪, 小沙尘, 中沙尘, 大沙尘 };
constexpr auto EnumNames(WEATHERLEVEL) { return engine::NamesUpTo<WEATHERLEVEL::大沙尘>(); }

}

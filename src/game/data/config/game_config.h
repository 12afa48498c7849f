#pragma once
#include "engine/base/fields.h"
#include "game/data/cell_types.h"

namespace game {

enum class CameraPosType;
using engine::Archive;
using engine::OrderedMap;

// What somebody may want to tune, from content/config/game.json. All of it must stand there.
struct GameConfigInfo {
    // The outside
    std::string RESOURCE_UPLOAD_SERVER_URL, CHECK_VERSION_URL, UPDATE_RESOURCE_URL;

    // Growth
    int TEST_CHAPTER_INDEX = 0;  // hidden without test data
    Ints ROLE_LIST_NOT_USE;      // heroes that have rows but no class yet
    int ROLE_MAX_STAR_PHASE = 0; // phases of a star
    int WEAPON_MAX_STAR = 0, WEAPON_MAX_STAR_PHASE = 0;
    Ints SPECIAL_ROLE_FRAG_LIST; // fragments that are not drawn before their hero is there
    Ints SPECIAL_WEAPON_FRAG_LIST;
    int SkillReSetCost = 0; // diamonds

    // How enemies wake and where they come
    float BATTLE_ENEMY_ACTIVE_INTERVAL = 0; // seconds between two wakings
    int BATTLE_ENEMY_ACTIVE_COUNT = 0;      // woken each time
    int ENEMY_SPECIAL_SEEK_INTERVAL_FRAME = 0, ELITE_BOSS_SEEk_INTERVAL_FRAME = 0;
    int BATTLE_ENEMY_MAX_LIMIT = 0; // awake at once
    int BATTLE_ENEMY_MIN_LIMIT = 0; // with fewer, the next ones come early
    int BATTLE_ENEMY_MAX_LIMIT_SPIDER = 0, BATTLE_ENEMY_MAX_LIMIT_STORY_GUARD = 0;
    int BATTLE_ENEMY_MAX_LIMIT_MINIGUN = 0;
    int BATTLE_AUTO_CREATE_DISTANCE_SHORT = 0; // metres from the leader
    int BATTLE_AUTO_CREATE_DISTANCE_LONG = 0;
    int BATTLE_AUTO_CREATE_PERCENT_BETWEEN_DISTANCE = 0; // of them between the two
    int BATTLE_AUTO_CREATE_DISTANCE_SHORT_ELITE = 0, BATTLE_AUTO_CREATE_DISTANCE_LONG_ELITE = 0;
    int BATTLE_AUTO_CREATE_PERCENT_BETWEEN_DISTANCE_ELITE = 0;
    Ints BATTLE_AUTO_CREATE_OUT_SIGHT_DISTANCE_LIST;

    // Fights
    float BATTLE_FOLLOW_MAIN_ROLE_MOVE_DISTANCE = 0; // the leader's way before the others follow
    int BATTLE_MonsterNum_Min = 0; // with at most this many left, or more than the next awake, new ones come running
    int BATTLE_MonsterNum_Max = 0;
    Ints SpecialDealSkillIds;               // four times the damage to plain zombies
    int BATTLE_ATTR_STRENGTH_MAX_LEVEL = 0; // in one battle

    // Music: id to the scenes that play it; one of the boss's is drawn
    OrderedMap<int, Texts> BATTLE_BGM_DICT;
    Ints BATTLE_BGM_BOSS;

    // Modes
    OrderedMap<int, int> BATTLE_ROLE_COMPOSE_WEIGHT_DICT;      // hero to weight; missing heroes are never drawn
    float BATTLE_SPIDER_COCOON_SAVE_DURATION = 0;              // seconds
    int BATTLE_SPIDER_LEFT_ENEMY_SHOW_POINT = 0;               // with fewer left, arrows point at them
    Texts STANDOUT_SCENES;                                     // where enemies just stand there
    float BATTLE_STORY_SEARCH_CREATE_ENEMY_GROUP_INTERVAL = 0; // seconds
    Ints BATTLE_CHAPTER_CAMERA_ENTRANCE_STAGE_ID_LIST;         // stages whose entrance is filmed once
    int BATTLE_CHAPTER_SHOW_LITTLE_MONSTER_LIMIT = 0;          // the same in chapters, with at most this many

    // The turret
    float BATTLE_MINIGUN_MAX_TURN_ANGLE = 0, BATTLE_MINIGUN_GUN_TURN_SPEED = 0;
    float BATTLE_MINIGUN_SHOOT_ANGLE_OFFSET = 0;
    float BATTLE_MINIGUN_DAMAGED_STAGE_HP_PERCENT = 0; // share of health at which it smokes
    float BATTLE_MINIGUN_MAX_ROTATE_MUZZLE_SPEED = 0, BATTLE_MINIGUN_MUZZLE_ROTATE_ACCELERATION = 0;
    float BATTLE_MINIGUN_PRE_FIRE_TIME = 0, BATTLE_MINIGUN_STOP_FIRE_TIME = 0;
    Ints BATTLE_MINIGUN_DISABLE_ROLE_LIST; // who cannot come along
    float BATTLE_MINIGUN_ROTATE_SOUND_DELAY_TIME = 0;

    // Reports
    Ints BATTLE_RUNAWAY_NPC_ROLES;    // companions
    Ints BATTLE_REPORT_ROLE_SKILL_ID; // whose damage the banner tells

    void Fields(Archive& a)
    {
        a("RESOURCE_UPLOAD_SERVER_URL", RESOURCE_UPLOAD_SERVER_URL)("CHECK_VERSION_URL", CHECK_VERSION_URL);
        a("UPDATE_RESOURCE_URL", UPDATE_RESOURCE_URL)("TEST_CHAPTER_INDEX", TEST_CHAPTER_INDEX);
        a("ROLE_LIST_NOT_USE", ROLE_LIST_NOT_USE)("ROLE_MAX_STAR_PHASE", ROLE_MAX_STAR_PHASE);
        a("WEAPON_MAX_STAR", WEAPON_MAX_STAR)("WEAPON_MAX_STAR_PHASE", WEAPON_MAX_STAR_PHASE);
        a("SPECIAL_ROLE_FRAG_LIST", SPECIAL_ROLE_FRAG_LIST)("SPECIAL_WEAPON_FRAG_LIST", SPECIAL_WEAPON_FRAG_LIST);
        a("SkillReSetCost", SkillReSetCost)("BATTLE_ENEMY_ACTIVE_INTERVAL", BATTLE_ENEMY_ACTIVE_INTERVAL);
        a("BATTLE_ENEMY_ACTIVE_COUNT", BATTLE_ENEMY_ACTIVE_COUNT);
        a("ENEMY_SPECIAL_SEEK_INTERVAL_FRAME", ENEMY_SPECIAL_SEEK_INTERVAL_FRAME);
        a("ELITE_BOSS_SEEk_INTERVAL_FRAME", ELITE_BOSS_SEEk_INTERVAL_FRAME);
        a("BATTLE_ENEMY_MAX_LIMIT", BATTLE_ENEMY_MAX_LIMIT)("BATTLE_ENEMY_MIN_LIMIT", BATTLE_ENEMY_MIN_LIMIT);
        a("BATTLE_ENEMY_MAX_LIMIT_SPIDER", BATTLE_ENEMY_MAX_LIMIT_SPIDER);
        a("BATTLE_ENEMY_MAX_LIMIT_STORY_GUARD", BATTLE_ENEMY_MAX_LIMIT_STORY_GUARD);
        a("BATTLE_ENEMY_MAX_LIMIT_MINIGUN", BATTLE_ENEMY_MAX_LIMIT_MINIGUN);
        a("BATTLE_AUTO_CREATE_DISTANCE_SHORT", BATTLE_AUTO_CREATE_DISTANCE_SHORT);
        a("BATTLE_AUTO_CREATE_DISTANCE_LONG", BATTLE_AUTO_CREATE_DISTANCE_LONG);
        a("BATTLE_AUTO_CREATE_PERCENT_BETWEEN_DISTANCE", BATTLE_AUTO_CREATE_PERCENT_BETWEEN_DISTANCE);
        a("BATTLE_AUTO_CREATE_DISTANCE_SHORT_ELITE", BATTLE_AUTO_CREATE_DISTANCE_SHORT_ELITE);
        a("BATTLE_AUTO_CREATE_DISTANCE_LONG_ELITE", BATTLE_AUTO_CREATE_DISTANCE_LONG_ELITE);
        a("BATTLE_AUTO_CREATE_PERCENT_BETWEEN_DISTANCE_ELITE", BATTLE_AUTO_CREATE_PERCENT_BETWEEN_DISTANCE_ELITE);
        a("BATTLE_AUTO_CREATE_OUT_SIGHT_DISTANCE_LIST", BATTLE_AUTO_CREATE_OUT_SIGHT_DISTANCE_LIST);
        a("BATTLE_FOLLOW_MAIN_ROLE_MOVE_DISTANCE", BATTLE_FOLLOW_MAIN_ROLE_MOVE_DISTANCE);
        a("BATTLE_MonsterNum_Min", BATTLE_MonsterNum_Min)("BATTLE_MonsterNum_Max", BATTLE_MonsterNum_Max);
        a("SpecialDealSkillIds", SpecialDealSkillIds);
        a("BATTLE_ATTR_STRENGTH_MAX_LEVEL", BATTLE_ATTR_STRENGTH_MAX_LEVEL)("BATTLE_BGM_DICT", BATTLE_BGM_DICT);
        a("BATTLE_BGM_BOSS", BATTLE_BGM_BOSS)("BATTLE_ROLE_COMPOSE_WEIGHT_DICT", BATTLE_ROLE_COMPOSE_WEIGHT_DICT);
        a("BATTLE_SPIDER_COCOON_SAVE_DURATION", BATTLE_SPIDER_COCOON_SAVE_DURATION);
        a("BATTLE_SPIDER_LEFT_ENEMY_SHOW_POINT", BATTLE_SPIDER_LEFT_ENEMY_SHOW_POINT);
        a("STANDOUT_SCENES", STANDOUT_SCENES);
        a("BATTLE_STORY_SEARCH_CREATE_ENEMY_GROUP_INTERVAL", BATTLE_STORY_SEARCH_CREATE_ENEMY_GROUP_INTERVAL);
        a("BATTLE_CHAPTER_CAMERA_ENTRANCE_STAGE_ID_LIST", BATTLE_CHAPTER_CAMERA_ENTRANCE_STAGE_ID_LIST);
        a("BATTLE_CHAPTER_SHOW_LITTLE_MONSTER_LIMIT", BATTLE_CHAPTER_SHOW_LITTLE_MONSTER_LIMIT);
        a("BATTLE_MINIGUN_MAX_TURN_ANGLE", BATTLE_MINIGUN_MAX_TURN_ANGLE);
        a("BATTLE_MINIGUN_GUN_TURN_SPEED", BATTLE_MINIGUN_GUN_TURN_SPEED);
        a("BATTLE_MINIGUN_SHOOT_ANGLE_OFFSET", BATTLE_MINIGUN_SHOOT_ANGLE_OFFSET);
        a("BATTLE_MINIGUN_DAMAGED_STAGE_HP_PERCENT", BATTLE_MINIGUN_DAMAGED_STAGE_HP_PERCENT);
        a("BATTLE_MINIGUN_MAX_ROTATE_MUZZLE_SPEED", BATTLE_MINIGUN_MAX_ROTATE_MUZZLE_SPEED);
        a("BATTLE_MINIGUN_MUZZLE_ROTATE_ACCELERATION", BATTLE_MINIGUN_MUZZLE_ROTATE_ACCELERATION);
        a("BATTLE_MINIGUN_PRE_FIRE_TIME", BATTLE_MINIGUN_PRE_FIRE_TIME);
        a("BATTLE_MINIGUN_STOP_FIRE_TIME", BATTLE_MINIGUN_STOP_FIRE_TIME);
        a("BATTLE_MINIGUN_DISABLE_ROLE_LIST", BATTLE_MINIGUN_DISABLE_ROLE_LIST);
        a("BATTLE_MINIGUN_ROTATE_SOUND_DELAY_TIME", BATTLE_MINIGUN_ROTATE_SOUND_DELAY_TIME);
        a("BATTLE_RUNAWAY_NPC_ROLES", BATTLE_RUNAWAY_NPC_ROLES);
        a("BATTLE_REPORT_ROLE_SKILL_ID", BATTLE_REPORT_ROLE_SKILL_ID);
    }
};

struct BattleConfigInfo {
    int MaxBattleRoleCount = 7;                             // living heroes of a team
    int GetYAngleOffset(CameraPosType cameraPosType) const; // the camera's yaw; the stick turns with it
};

class GameConfigComponent {
public:
    void InitAssetData(); // an error names every field that is missing or wrong

    const game::GameConfigInfo& GameConfigInfo() const { return m_GameConfigInfo; }
    const game::BattleConfigInfo& BattleConfigInfo() const { return m_BattleConfigInfo; }

private:
    game::GameConfigInfo m_GameConfigInfo;
    game::BattleConfigInfo m_BattleConfigInfo;
};

const GameConfigInfo& GameConfig(); // for short

}

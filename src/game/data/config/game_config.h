#pragma once
#include "engine/base/fields.h"
#include "game/data/cell_types.h"

namespace game {

enum class CameraPosType;
using engine::Archive;
using engine::OrderedMap;

// Values for tuning the game, read from content/config/game.json. Every field must be present in that file.
struct GameConfigInfo {
    // Addresses of servers
    std::string RESOURCE_UPLOAD_SERVER_URL, CHECK_VERSION_URL, UPDATE_RESOURCE_URL;

    // Settings for chapters, heroes, weapons and skills
    int TEST_CHAPTER_INDEX = 0;  // number of a chapter that only appears with test data
    Ints ROLE_LIST_NOT_USE;      // ids of unfinished heroes, which players must not meet
    int ROLE_MAX_STAR_PHASE = 0; // upgrade steps per star
    int WEAPON_MAX_STAR = 0, WEAPON_MAX_STAR_PHASE = 0;
    Ints SPECIAL_ROLE_FRAG_LIST; // random rewards contain these fragments only if the player owns their hero
    Ints SPECIAL_WEAPON_FRAG_LIST;
    int SkillReSetCost = 0; // diamonds for resetting a skill

    // Activation and spawning of enemies
    float BATTLE_ENEMY_ACTIVE_INTERVAL = 0; // seconds between two activations of waiting enemies
    int BATTLE_ENEMY_ACTIVE_COUNT = 0;      // waiting enemies activated every BATTLE_ENEMY_ACTIVE_INTERVAL seconds
    int ENEMY_SPECIAL_SEEK_INTERVAL_FRAME = 0, ELITE_BOSS_SEEk_INTERVAL_FRAME = 0;
    int BATTLE_ENEMY_MAX_LIMIT = 0; // maximum of active enemies
    int BATTLE_ENEMY_MIN_LIMIT = 0; // with fewer active enemies, the next wave starts early
    int BATTLE_ENEMY_MAX_LIMIT_SPIDER = 0, BATTLE_ENEMY_MAX_LIMIT_STORY_GUARD = 0;
    int BATTLE_ENEMY_MAX_LIMIT_MINIGUN = 0;
    int BATTLE_AUTO_CREATE_DISTANCE_SHORT = 0; // metres: most enemies spawn at least this far from the leader
    int BATTLE_AUTO_CREATE_DISTANCE_LONG = 0;  // metres: most enemies spawn at most this far from the leader
    int BATTLE_AUTO_CREATE_PERCENT_BETWEEN_DISTANCE = 0; // % of enemies that spawn between DISTANCE_SHORT and _LONG
    int BATTLE_AUTO_CREATE_DISTANCE_SHORT_ELITE = 0, BATTLE_AUTO_CREATE_DISTANCE_LONG_ELITE = 0;
    int BATTLE_AUTO_CREATE_PERCENT_BETWEEN_DISTANCE_ELITE = 0;
    Ints BATTLE_AUTO_CREATE_OUT_SIGHT_DISTANCE_LIST;

    // Combat
    float BATTLE_FOLLOW_MAIN_ROLE_MOVE_DISTANCE = 0; // metres the leader moves before the team follows
    // New enemies run to the heroes at once if at most Min enemies are left in the battle or more than Max are
    // active.
    int BATTLE_MonsterNum_Min = 0;
    int BATTLE_MonsterNum_Max = 0;
    Ints SpecialDealSkillIds;               // skills with fourfold damage to ordinary zombies
    int BATTLE_ATTR_STRENGTH_MAX_LEVEL = 0; // highest strength level of a hero in a battle

    // Music. Key: id of a piece; value: scenes that play it. Boss battles play a random piece of BATTLE_BGM_BOSS.
    OrderedMap<int, Texts> BATTLE_BGM_DICT;
    Ints BATTLE_BGM_BOSS;

    // Heroes that join a battle at random: hero id to weight. Heroes not listed are never chosen.
    OrderedMap<int, int> BATTLE_ROLE_COMPOSE_WEIGHT_DICT;
    float BATTLE_SPIDER_COCOON_SAVE_DURATION = 0;              // seconds to free a hero from a cocoon
    int BATTLE_SPIDER_LEFT_ENEMY_SHOW_POINT = 0;               // arrows point at enemies if fewer than this are left
    Texts STANDOUT_SCENES;                                     // scenes where enemies do not climb out of the ground
    float BATTLE_STORY_SEARCH_CREATE_ENEMY_GROUP_INTERVAL = 0; // seconds between two groups of enemies
    Ints BATTLE_CHAPTER_CAMERA_ENTRANCE_STAGE_ID_LIST;         // stages with a camera flight at the first visit
    int BATTLE_CHAPTER_SHOW_LITTLE_MONSTER_LIMIT = 0; // arrows point at enemies if at most this many are left

    // The turret of the machine gun mode
    float BATTLE_MINIGUN_MAX_TURN_ANGLE = 0, BATTLE_MINIGUN_GUN_TURN_SPEED = 0;
    float BATTLE_MINIGUN_SHOOT_ANGLE_OFFSET = 0;
    float BATTLE_MINIGUN_DAMAGED_STAGE_HP_PERCENT = 0; // share of health (0–1) below which the turret smokes
    float BATTLE_MINIGUN_MAX_ROTATE_MUZZLE_SPEED = 0, BATTLE_MINIGUN_MUZZLE_ROTATE_ACCELERATION = 0;
    float BATTLE_MINIGUN_PRE_FIRE_TIME = 0, BATTLE_MINIGUN_STOP_FIRE_TIME = 0;
    Ints BATTLE_MINIGUN_DISABLE_ROLE_LIST; // heroes that cannot join the machine gun mode
    float BATTLE_MINIGUN_ROTATE_SOUND_DELAY_TIME = 0;

    // Settings for companions and damage reports
    Ints BATTLE_RUNAWAY_NPC_ROLES;    // heroes that join the team in runaway mode
    Ints BATTLE_REPORT_ROLE_SKILL_ID; // skills whose total damage is shown in a banner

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
    int MaxBattleRoleCount = 7;                             // maximum of living heroes in a team
    int GetYAngleOffset(CameraPosType cameraPosType) const; // camera yaw in degrees; also used by the control stick
};

class GameConfigComponent {
public:
    void InitAssetData(); // reads game.json; throws and names every missing or invalid field

    const game::GameConfigInfo& GameConfigInfo() const { return m_GameConfigInfo; }
    const game::BattleConfigInfo& BattleConfigInfo() const { return m_BattleConfigInfo; }

private:
    game::GameConfigInfo m_GameConfigInfo;
    game::BattleConfigInfo m_BattleConfigInfo;
};

const GameConfigInfo& GameConfig(); // short for The<GameConfigComponent>().GameConfigInfo()

}

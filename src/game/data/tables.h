#pragma once
#include <span>
#include <vector>

// Functions that read table rows. Functions that return a reference throw if the row does not exist; the error names
// the sheet and the key. Functions that return a pointer return null instead. To use a row's columns, include its
// header from game/data/rows. For other queries, use Rows<…>() from engine/app/tables.h.
namespace game {

template <class Row>
using RowList = std::span<const Row* const>; // in table order, valid until the game exits
template <class Row>
using RowVector = std::vector<const Row*>;

// ---- General

struct DRGameBasic;
struct DRGameEffect;
struct DRGameSound;
struct DRMusic;
struct DRNewGuide;
struct DRUIEffect;
struct DRUIForm;
struct DRUISound;

const DRGameBasic& GetDRGameBasic(); // returns the only row; its id is 10000
const DRUIForm& GetDRUIForm(int id);
const DRUISound& GetDRUISound(int id);
const DRMusic& GetDRMusic(int id);
const DRGameSound& GetDRGameSound(int id);
const DRGameEffect& GetDRGameEffect(int id);
const DRUIEffect& GetDRUIEffect(int id);
const DRNewGuide& GetDRNewGuide(int id);
const DRNewGuide& GetDRNewGuideFirst();

// ---- Battles

struct DRAirDropBase;
struct DRAirDropStrategy;
struct DRBattleBase;
struct DRBattleBaseMiniGun;
struct DRBattleBaseRoadOfTrial;
struct DRBattleBaseRunaway;
struct DRBattleBaseSpider;
struct DRBattleBaseStory;
struct DRBattleItem;
struct DRBattleRoleComposeStrategy;
struct DRBuff;
struct DRDropLib;
struct DRMiniGun;
struct DRMonsterBase;
struct DRMonsterSkill;
struct DRPlot;
struct DRResidue;
struct DRRoadOfTrialEnemyLib;
struct DRRoadOfTrialStrategy;
struct DRRoadOfTrialTalentLib;
struct DRRoadOfTrialTalentStrategy;
struct DRRoleComposeLevel;
struct DRRunawayPickItem;
struct DRStageDifficulty;

const DRMonsterBase& GetDRMonsterBase(int id);
const DRMonsterSkill& GetDRMonsterSkill(int id);
const DRMiniGun& GetDRMiniGun(int id);
const DRBuff& GetDRBuff(int id);
const DRResidue& GetDRResidue(int id);
const DRStageDifficulty& GetDRStageDifficulty(int id);

const DRBattleBase& GetDRBattleBase(int id);
const DRBattleBaseSpider& GetDRBattleBaseSpider(int id);
const DRBattleBaseMiniGun& GetDRBattleBaseMiniGun(int id);
const DRBattleBaseRunaway& GetDRBattleBaseRunaway(int id);
const DRBattleBaseStory& GetDRBattleBaseStory(int id);
// Returns the rows whose ids are in `idList`, in the order of the table. Throws if no id in `idList` has a row.
RowVector<DRBattleBaseStory> GetDRBattleBaseStoryList(const std::vector<int>& idList);

const DRPlot& GetDRPlot(int id);
RowList<DRPlot> GetDRPlotByGroup(int groupId);

const DRDropLib& GetDRDropLib(int id);
const DRBattleItem& GetDRBattleItem(int id);
const DRAirDropBase& GetDRAirDropBase(int id);
const DRAirDropStrategy& GetDRAirDropStrategy(int id);
const DRBattleRoleComposeStrategy& GetDRBattleRoleComposeStrategy(int id);
const DRRoleComposeLevel& GetDRRoleComposeLevel(int roleId, int level); // `level`: the hero's RoleAttrStrengthLevel
const DRRunawayPickItem& GetDRRunawayPickItem(int id);

const DRBattleBaseRoadOfTrial& GetTrialLandLibById(int id);
const DRBattleBaseRoadOfTrial& GetRoadOfTrialLib(int id); // like GetTrialLandLibById, with another error message
const DRBattleBaseRoadOfTrial* GetTrialLandLibByLayer(int layer);
RowList<DRBattleBaseRoadOfTrial> GetTrialLandLibByDiff(int diff);
RowList<DRBattleBaseRoadOfTrial> GetAllTrialLandLib();
std::vector<int> GetRoadOfTrialStageConfigIds(int difficulty); // returns one id per layer
const DRRoadOfTrialStrategy& GetRoadOfTrialStrategy(int id);
const DRRoadOfTrialEnemyLib& GetRoadOfTrialEnemyLib(int id);
const DRRoadOfTrialTalentStrategy& GetRoadOfTrialTalentGroupLib(int id);
const DRRoadOfTrialTalentLib& GetRoadOfTrialTalentLib(int id);

// ---- Heroes and weapons

struct DRNewRoleBase;
struct DRNewRoleLevel;
struct DRNewRoleSkill;
struct DRNewRoleStar;
struct DRNewWeaponBase;
struct DRNewWeaponFeature;
struct DRNewWeaponLevel;
struct DRNewWeaponStar;
struct DRSkillChipLib;

const DRNewRoleBase& GetDRRoleBaseNew(int id);
RowList<DRNewRoleBase> GetDRRoleBaseNewAll();   // throws if the table is empty
RowVector<DRNewRoleBase> GetDRRoleBaseCanUse(); // without the heroes in ROLE_LIST_NOT_USE
const DRNewRoleBase& GetDRRoleBaseByFragIdNew(int roleFragId);
const DRNewRoleBase* GetDRRoleBaseByWeaponIdNew(int weaponFragId); // hero whose weapon uses these fragments

const DRNewRoleLevel& GetDRRoleLevelByRoleNew(int roleId, int roleLevel);
RowList<DRNewRoleLevel> GetRoleLevelBySkill(int skillGroupId); // the breakthroughs that unlock this skill
RowList<DRNewRoleLevel> GetAllRoleLevel();
const DRNewRoleStar& GetDRRoleStarByRoleNew(int roleId, int roleStar, int roleStarPhase);
RowList<DRNewRoleStar> GetAllRoleStar();
int GetRoleLevelLimitNew(int roleId, int roleStar, int roleStarPhase);
int GetRoleStarLimitNew(int roleId);

RowList<DRNewRoleSkill> GetDRRoleSkills(int skillId); // throws if the skill does not exist
RowList<DRNewRoleSkill> GetAllDRRoleSkill();
int GetRoleSkillLevelMax(int skillId); // highest level of the skill that heroes can reach; unknown skill: 0
// Uses the highest level that heroes can reach if `skillLevel` is above it.
const DRNewRoleSkill* GetDRRoleSkillNew(int skillId, int skillLevel);
int GetRoleSkillIndexById(int roleId, int skillId); // slot of the skill; −1: not a skill of this hero

const DRNewWeaponBase& GetDRWeaponBaseNew(int id);
const DRNewWeaponLevel& GetDRWeaponLevelNew(int weaponId, int weaponLevel);
const DRNewWeaponStar& GetDRWeaponStarByRoleNew(int weaponId, int weaponStar, int weaponStarPhase);
RowList<DRNewWeaponStar> GetAllDRNewWeaponStar();
const DRNewWeaponFeature& GetDRWeaponFeatureNew(int skillId, int skillLevel);

const DRSkillChipLib& GetOneChipsLib(int chipId);
RowList<DRSkillChipLib> GetAllChipsLib();

// ---- Progress

struct DRChapterBase;
struct DRChapterStage;
struct DRDailyMissionBase;
struct DRDailyMissionStage;
struct DRPlayerLevel;

const DRChapterBase& GetDRChapterBaseById(int id);
const DRChapterBase& GetDRChapterBaseByIndex(int chapterIndex);
RowList<DRChapterBase> GetDRChapterBaseAll();
const DRChapterStage& GetDRChapterStage(int id);
const DRChapterStage& GetDRChapterStage(int chapterIndex, int index, int difficulty);
const DRChapterStage& GetDRChapterStage(int chapterIndex, int stageRoute, int stageDifficulty, int stageNumber);
RowList<DRChapterStage> GetDRChapterStageList();
RowList<DRChapterStage> GetDRChapterStageList(int chapterIndex, int stageDifficulty);

const DRPlayerLevel& GetDRPlayerLevel(int id);
const DRPlayerLevel& GetDRPlayerLevelByLevel(int playerLevel);
// Returns the rows up to and including this level. Throws if there are none.
RowVector<DRPlayerLevel> GetDRPlayerLevelByLessLevel(int playerLevel);
RowList<DRPlayerLevel> GetDRPlayerLevelAll();
int GetPlayerLevelMax();

const DRDailyMissionBase& GetDRDailyMissionBase(int id);
const DRDailyMissionBase& GetDRDailyMissionBaseByID(int id); // like GetDRDailyMissionBase, with another error message
RowList<DRDailyMissionBase> GetDRDailyMissionBaseAll();
const DRDailyMissionStage& GetDRDailyMissionStage(int stageId);
RowList<DRDailyMissionStage> GetDRDailyMissionStagesByID(int id); // `id`: daily mission; throws if it has no stages

// ---- Items, goods and random rewards

struct DRAdsReward;
struct DRCardPool;
struct DRGiftReward;
struct DRItem;
struct DRRechargeLib;
struct DRRecruitCard;
struct DRRecruitLib;
enum class GoodsKind;

const DRItem& GetDRItem(int id);
int GetItemTransformDiamond(int id, int num);
int GetItemTransformStarDust(int id, int num);

const DRRechargeLib& GetDRRechargeLib(int id);
RowList<DRRechargeLib> GetDRRechargeLibByType(GoodsKind kind);
RowList<DRRechargeLib> GetAllDRRechargeLib();
const DRGiftReward& GetDRGiftReward(int id);
RowList<DRGiftReward> GetAllDRGiftReward();
RowVector<DRGiftReward> GetDRGiftRewardForCondition(int roleId, int level);
RowVector<DRGiftReward> GetDRGiftRewardForCondition(int battleId, int result, int times);
const DRAdsReward& GetDRAdsReward(int boxId);

const DRRecruitCard& GetDRRecruitCard(int id);
const DRRecruitCard& GetDRRecruitCard(int recruitGroup, int recruitLevel);
RowList<DRRecruitCard> GetDRRecruitCardByGroup(int cardGroup); // throws if the group is empty
RowList<DRRecruitCard> GetAllDRRecruitCard();
const DRRecruitLib& GetDRRecruitLib(int id);
const DRCardPool& GetDrCardPool(int group, int playerLevel); // last row whose required level the player has reached

// ---- Relics

struct DRRelicBoxLevelLib;
struct DRRelicGridLib;
struct DRRelicStarLevelLib;
struct DRRelicTalentLib;
enum class RelicTalentTypeEnum;

const DRRelicStarLevelLib& GetDRRelicStarLevelLibById(int id);
RowList<DRRelicStarLevelLib> GetAllDRRelicStarLevelLib();
const DRRelicGridLib& GetRelicGridLibById(int id);
RowList<DRRelicGridLib> GetAllRelicGridLib();
const DRRelicBoxLevelLib& GetRelicBoxLevelLibById(int id);
const DRRelicBoxLevelLib* GetRelicBoxLevelLibByLevel(int level);
RowList<DRRelicBoxLevelLib> GetAllRelicBoxLevelLib();
const DRRelicTalentLib& GetRelicTalentLibById(int id);
RowList<DRRelicTalentLib> GetRelicTalentLibByType(RelicTalentTypeEnum type); // throws if no row matches
const DRRelicTalentLib& GetHighestRelicTalentLibByType(RelicTalentTypeEnum type);

// ---- Daily and long-term rewards

struct DRBattlePass;
struct DRMonsterManual;
struct DROffLineReward;
struct DRSignin;
struct DRSurviveWayPage;
struct DRSurviveWayTask;
struct DRTaskDaily;
struct DRTaskLib;
struct DRTrialLandRewardLib;
struct DRVip;
struct DRVipDaliy;
struct DRVipPrivilegeLib;
enum class VipPrevilegeEnum;

const DRVip* GetDrVipById(int id);
RowList<DRVip> GetAllVip();
const DRVipDaliy* TryGetVipDaliyById(int id);
RowList<DRVipDaliy> GetAllVipDaily();
const DRVipPrivilegeLib* TryGetVipPrevilegeById(int id);
std::vector<int> GetVipPrevilegeByType(VipPrevilegeEnum type); // returns the ids of the privileges
RowList<DRVipPrivilegeLib> GetAllVipPrivilege();
RowList<DRBattlePass> GetAllDRBattlePass();

const DRTaskLib& GetDRTaskLib(int id);
RowList<DRTaskLib> GetDRTaskLibListByCategory(int category); // throws if no row matches
const DRTaskDaily& GetDRTaskDaily(int id);
const DRTaskDaily& GetDRTaskDailyByLevel(int type, int level);
RowList<DRTaskDaily> GetDRTaskDailyAll();
int GetMaxTaskDailyLevel();
const DRSurviveWayPage& GetDRSurviveWayPage(int id);
RowList<DRSurviveWayPage> GetAllDRSurviveWayPage();
const DRSurviveWayTask& GetDRSurviveWayTask(int id);

const DRSignin& GetDRSigninByDayIndex(int dayIndex); // dayIndex: 1–8
const DROffLineReward& GetDrOffLineRewardData(int level);
const DROffLineReward* GetDrOffLineRewardDataByChapterId(int id); // `id`: stage, not chapter, that unlocks the row
const DRTrialLandRewardLib& GetDRTrialLandRewardLib(int id);
RowList<DRTrialLandRewardLib> GetDRTrialLandRewardLibByType(int type); // throws if no row matches
const DRMonsterManual& GetDRMonsterManual(int id);
RowList<DRMonsterManual> GetDRMonsterManuals();

}

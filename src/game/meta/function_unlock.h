#pragma once
#include "game/core/feature.h"
#include "game/core/query.h"

#include <set>
#include <string>
#include <vector>

namespace game {

enum class UIFormId;

enum class Function { // parts of the game that the player unlocks, such as the shop
    FirstCharge,
    Relic,
    Shop,
    Role,
    Weapon,
    HardMode,
    AdBox,
    AdShop,
    Adventure,
    Signin,
    Task,
    OffLine,
    PermanentAdFreeGift,
    MonsterManual,
    DaricGift,
    Sidebar,
    OmegaGift,
    JarrowGift,
    SurviveWay,
    TrialLandShop,
    Vip,
    BattlePassStar,
    BattlePassBreakThrough,
    BattlePassSkill,
    UpFund
};

inline const Query<int()> PlayerLevel{"PlayerLevel", 1}; // level of the player's account
// Progress to the next player level, 0–1.
inline const Query<float()> PlayerLevelProgress{"PlayerLevelProgress", 0};

// Knows which functions the player may use. Each function unlocks at the player level or after the stage that
// DRGameBasic defines for it, and stays unlocked until the game exits. The conditions are checked after every passed
// stage and level-up, which fires UpdateMenuUnlock.
class FunctionUnlockManager : public Feature {
public:
    void Init() override;
    void FunctionUnlockCheck();
    void UnlockAll(); // for developers: unlocks all functions
    bool IsUnlocked(Function function) const { return m_Unlocked.contains(function); }
    bool IsBattlePassUnlock() const;        // true if any of the three battle passes is unlocked
    bool IsUnLockFunc(UIFormId form) const; // true if a jump to this page is allowed

    // True if the player meets the conditions: [player level] or [difficulty, chapter, stage number]. False for any
    // other number of values.
    bool UnlockCheck(const std::vector<int>& conditions) const;
    int GetUnlockPlayerLevel(const std::vector<int>& conditions) const;
    int GetUnlockStageId(const std::vector<int>& conditions) const;
    std::vector<int> GetStageDetails5RoleUnlockCondition() const;

private:
    std::set<Function> m_Unlocked;
};

bool IsUnlocked(Function function);
std::string GetUnlockTip(Function function); // text about what unlocks the function
std::string GetUnlockTip(UIFormId form);     // text about what unlocks this page
std::string GetUnlockTip(const std::vector<int>& conditions);
std::string GetUnlockLabel(Function function); // short text for the condition: "1-8", "Level 3"; "": no condition

}

#pragma once
#include "game/core/feature.h"
#include "game/core/question.h"

#include <set>
#include <string>
#include <vector>

namespace game {

enum class UIFormId;

enum class Function {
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

inline const Question<int()> PlayerLevel{"PlayerLevel", 1};                   // of the player's account
inline const Question<float()> PlayerLevelProgress{"PlayerLevelProgress", 0}; // to the next one, 0 to 1

// What the player may use: each function opens at a player level or after a stage, as the game's basic row says, and
// stays open for the run. Worked out anew after every pass and level-up; what opened is told by UpdateMenuUnlock.
class FunctionUnlockManager : public Feature {
public:
    void Init() override;
    void FunctionUnlockCheck();
    void UnlockAll(); // for developers
    bool IsUnlocked(Function function) const { return m_Open.contains(function); }
    bool IsBattlePassUnlock() const;        // any of the three
    bool IsUnLockFunc(UIFormId form) const; // whether a jump may open it

    // [level], or [difficulty, chapter, stage number]; any other condition never holds.
    bool UnlockCheck(const std::vector<int>& conditions) const;
    int GetUnlockPlayerLevel(const std::vector<int>& conditions) const;
    int GetUnlockStageId(const std::vector<int>& conditions) const;
    std::vector<int> GetStageDetails5RoleUnlockCondition() const;

private:
    std::set<Function> m_Open;
};

bool Unlocked(Function function);
std::string GetUnlockTip(Function function); // what opens it, for a player who cannot use it yet
std::string GetUnlockTip(UIFormId form);     // to which a jump would lead
std::string GetUnlockTip(const std::vector<int>& conditions);
std::string GetUnlockLabel(Function function); // the same in a word: "1-8", "Level 3"; "" when nothing opens it

}

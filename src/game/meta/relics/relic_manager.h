#pragma once
#include "game/data/tables.h"
#include "game/meta/relics/relic_data.h"
#include "game/meta/relics/relic_events.h"
#include "game/save/records/activity_records.h"
#include "game/save/saved_feature.h"

#include <map>
#include <set>
#include <vector>

namespace game {

// Keeps the player's relics, the slots in which heroes wear them, and the relic box. Each relic belongs to one hero,
// who can wear one of each type. Three equal relics merge into one of the next level.
class RelicManager : public SavedFeature<RelicSave> {
public:
    RelicManager();

    static constexpr int CopperGroup = 40, SilverGroup = 41, GoldGroup = 42; // card groups that the boxes draw from
    // Opens relic boxes. Each key used adds experience to the level of the box. Fires DBRelicBoxOpenEvent.
    void OpenRelicBox(int keyId, int number);
    void CalculateBoxLevel(int experience);
    VORelicFormInfo GetRelicInfo() const { return VORelicFormInfo(m_Saved.RelicInfo); }
    std::vector<VORelicBoxLevelRewardInfo> GetBoxLevelList() const;
    std::vector<VOUIItemInfo> GetBoxLevelReward(int boxId) const;
    bool HasBoxLevelReward() const;
    void ReceiveBoxLevelReward(); // collects all rewards that are ready
    bool HasRelicBoxKey() const;

    // Returns the slots in which this hero wears relics; null: no slots.
    const std::vector<DBRelicGridInfo>* GetRoleRelicGridInfo(int roleId) const
    {
        return m_Saved.GridInfo.Find(roleId);
    }
    // Unlocks the slot for diamonds before the hero reaches its level; fires DBRelicGridUnlockEvent.
    void UnlockGridByDiamond(int roleId, int gridId);

    void AddRelic(const std::vector<AddRelicData>& relics); // adds relics to the player's relics; the caller saves
    void RelicWear(int relicId, int gridId); // replaces the relic in that slot and a worn relic of the same type
    void RelicUninstall(int relicId);
    void RelicLevelUp(int relicId);            // merges the copies needed for one relic of the next level
    void AllRelicLevelUp(int roleId);          // merges all relics of this hero that can be merged, by one level
    int GetHaveRelicNumber(int relicId) const; // number of owned copies, including the worn one
    int GetRoleRelicNum(int roleId) const;     // number of relics that the hero wears

    // Returns the bonus of this relic talent. It grows with the number of worn relics that have the talent.
    int GetRoleRelicTalentAddition(int roleId, RelicTalentTypeEnum type) const;
    // Pairs of attribute type and bonus in per mille.
    const std::vector<std::pair<int, int>>& GetRelicPropertyAddition(int roleId) const;
    float GetRelicCombatpowerAddition(int roleId) const; // 0.1: 10% more combat power

    // Conditions for red dots
    bool RoleIsRelicWear(int roleId) const; // true: hero could wear another relic (one is owned, a slot is empty)
    bool CanRelicLevelUp(int roleId) const;
    bool ShowRelicTalentRedtag(int roleId, RelicTalentTypeEnum type) const;

    // Data for the relic pages
    std::vector<VORelicRoleInfo> GetRelicRoleInfo() const;
    VORelicWearInfo GetRelicWearInfo(int roleId) const;
    std::vector<VOBagRelicItemInfo> GetRoleAllRelicInfo(int roleId) const; // one entry for each copy of a relic
    std::vector<VORelicPokedexInfo> GetRelicPokedexInfo() const;           // all relic types, grouped by quality
    VORelicTalentPopupInfo GetRelicTalentPopupInfo(int roleId, RelicTalentTypeEnum type) const;
    // Opens the popup and clears the talent's red dot.
    void OpenTalentPopup(int roleId, const VORelicTalentItemInfo& talent);

private:
    // Relics of one hero, and the sums of their bonuses.
    struct RelicBonuses {
        std::set<int> Types; // relic types that the player has ever found
        bool CanLevelUp = false;
        int Worn = 0, CombatPower = 0; // number of worn relics; their combat power bonus in per mille
        std::vector<std::pair<int, int>> Properties;
        std::map<RelicTalentTypeEnum, int> Talents;
    };

    void CreateData() override;
    void OnLoaded() override;
    void Subscribe() override;
    void UnlockReachedGrids(int roleId);
    DBRelicGridInfo* FindGrid(int roleId, int gridId);
    DBRelicGridInfo* FindGridOf(const DRRelicStarLevelLib& relic);
    void TakeOff(DBRelicGridInfo& grid);
    AddRelicData Merge(const DRRelicStarLevelLib& relic, int used, int made, const char* reason);
    void FinishMerge(const std::vector<AddRelicData>& relics);
    void UpdateBonuses();
    const RelicBonuses& BonusesOf(int roleId) const;
    std::map<int, RelicBonuses> m_Bonuses; // key: hero id; recalculated after each change
};

}

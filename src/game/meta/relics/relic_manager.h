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

// The relics that a player found, the heroes who wear them, and the box from which they come. A hero wears his own
// only, each kind once; three of a kind merge into the next.
class RelicManager : public SavedFeature<RelicSave> {
public:
    RelicManager();

    // The box, opened with keys. Each one lets it rise, and its levels hold rewards.
    static constexpr int CopperGroup = 40, SilverGroup = 41, GoldGroup = 42; // of the card pools
    void OpenRelicBox(int keyId, int number);                                // answers by DBRelicBoxOpenEvent
    void CalculateBoxLevel(int experience);
    VORelicFormInfo GetRelicInfo() const { return VORelicFormInfo(m_Saved.RelicInfo); }
    std::vector<VORelicBoxLevelRewardInfo> GetBoxLevelList() const;
    std::vector<VOUIItemInfo> GetBoxLevelReward(int boxId) const;
    bool HasBoxLevelReward() const;
    void ReceiveBoxLevelReward(); // all that wait
    bool HasRelicBoxKey() const;

    // Pockets
    const std::vector<DBRelicGridInfo>* GetRoleRelicGridInfo(int roleId) const
    {
        return m_Saved.GridInfo.Find(roleId);
    }
    void UnlockGridByDiamond(int roleId, int gridId); // before he has its level; answers by DBRelicGridUnlockEvent

    // Relics
    void AddRelic(const std::vector<AddRelicData>& relics); // who adds them saves
    void RelicWear(int relicId, int gridId);                // in place of what is there, and of the same kind
    void RelicUninstall(int relicId);
    void RelicLevelUp(int relicId);            // merges as many as it needs
    void AllRelicLevelUp(int roleId);          // all of his that can be merged, by one level
    int GetHaveRelicNumber(int relicId) const; // the worn one included
    int GetRoleRelicNum(int roleId) const;     // that he wears

    // What they do for him
    int GetRoleRelicTalentAddition(int roleId, RelicTalentTypeEnum type) const;
    const std::vector<std::pair<int, int>>& GetRelicPropertyAddition(int roleId) const; // kind, per mille
    float GetRelicCombatpowerAddition(int roleId) const;                                // a share

    // Red dots
    bool RoleIsRelicWear(int roleId) const; // he has room for a kind that he does not wear
    bool CanRelicLevelUp(int roleId) const;
    bool ShowRelicTalentRedtag(int roleId, RelicTalentTypeEnum type) const;

    // Views
    std::vector<VORelicRoleInfo> GetRelicRoleInfo() const;
    VORelicWearInfo GetRelicWearInfo(int roleId) const;
    std::vector<VOBagRelicItemInfo> GetRoleAllRelicInfo(int roleId) const; // a cell for each copy
    std::vector<VORelicPokedexInfo> GetRelicPokedexInfo() const;           // every kind there is, by quality
    VORelicTalentPopupInfo GetRelicTalentPopupInfo(int roleId, RelicTalentTypeEnum type) const;
    void OpenTalentPopup(int roleId, const VORelicTalentItemInfo& talent); // looking at it ends its red dot

private:
    struct Sum {             // of one hero's relics
        std::set<int> Types; // that were ever found
        bool CanLevelUp = false;
        int Worn = 0, CombatPower = 0; // per mille
        std::vector<std::pair<int, int>> Properties;
        std::map<RelicTalentTypeEnum, int> Talents;
    };

    void Create() override;
    void Complete() override;
    void Listen() override;
    void OpenDueGrids(int roleId);
    DBRelicGridInfo* FindGrid(int roleId, int gridId);
    DBRelicGridInfo* FindGridOf(const DRRelicStarLevelLib& relic);
    void TakeOff(DBRelicGridInfo& grid);
    AddRelicData Merge(const DRRelicStarLevelLib& relic, int used, int made, const char* reason);
    void Merged(const std::vector<AddRelicData>& relics);
    void SumUp();
    const Sum& SumOf(int roleId) const;
    std::map<int, Sum> m_Sums; // by hero, worked out after each change
};

}

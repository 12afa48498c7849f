#pragma once
#include "engine/base/ordered_map.h"
#include "game/core/enums/heroes.h"
#include "game/core/feature.h"
#include "game/meta/activities/trial_land_view.h"

#include <map>
#include <vector>

namespace game {

class RoleBase;

struct RoleTalentInfo {
    int RoleId = 0; // hero that the talent applies to; 0: the whole team
    int Number = 0; // how often the player has taken the talent
};

// Keeps the talents of the current run in the trial tower. Taking a talent changes the heroes in the battle at once,
// or raises a sum that their skills read at each use, or both.
class RoleTalentManager : public Feature {
public:
    void Init() override;

    void AddTalent(int talentId); // each further call for the same talent increases its effect
    // Restores the talents of an interrupted tower run, for the same heroes.
    void DealReconnectTalent(const std::vector<DBTalentInfo>& talents);
    void ClearTalent(); // called when a tower run ends

    bool HasTalentById(int talentId) const { return m_ActiveTalent.Has(talentId); }
    // Returns the sum of all talents of this type, in the unit of the table.
    float GetTalentValueByType(TalentTypeEnum type) const;
    // Returns the talents in the order in which the player took them.
    const engine::OrderedMap<int, RoleTalentInfo>& GetTalentIdLibs() const { return m_ActiveTalent; }
    int GetAttckNumber() const; // the team's combat power including talents, for display
    // Returns the talents for the pause page: one entry for each hero of the team, then one for the whole team.
    std::vector<VOTrialLandPauseInfo> GetVOHaveTalentInfo() const;

private:
    engine::OrderedMap<int, RoleTalentInfo> m_ActiveTalent;
    std::map<TalentTypeEnum, float> m_ValueByType;
};

}

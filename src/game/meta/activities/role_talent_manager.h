#pragma once
#include "engine/base/ordered_map.h"
#include "game/core/enums/heroes.h"
#include "game/core/feature.h"
#include "game/meta/activities/trial_land_view.h"

#include <array>
#include <vector>

namespace game {

class RoleBase;

struct RoleTalentInfo {
    int RoleId = 0; // 0: the whole team
    int Number = 0; // how often it was taken
};

// The talents of a run in the tower. Taking one acts on the heroes in the battle at once, or raises a number that
// their skills read at each use, or both.
class RoleTalentManager : public Feature {
public:
    void Init() override;

    void AddTalent(int talentId);                                       // taken twice: two calls
    void DealReconnectTalent(const std::vector<DBTalentInfo>& talents); // takes them again for the same heroes
    void ClearTalent();                                                 // the run is over

    bool HasTalentById(int talentId) const { return m_ActiveTalent.Has(talentId); }
    float GetTalentValueByType(TalentTypeEnum type) const { return m_Sums.at(size_t(type)); } // as the rows have it
    const engine::OrderedMap<int, RoleTalentInfo>& GetTalentIdLibs() const { return m_ActiveTalent; } // as taken
    int GetAttckNumber() const; // the team's combat power with its talents, as it is shown
    std::vector<VOTrialLandPauseInfo> GetVOHaveTalentInfo() const; // of each hero of the team, the whole team last

private:
    engine::OrderedMap<int, RoleTalentInfo> m_ActiveTalent;
    std::array<float, size_t(TalentTypeEnum::AddSkillTargetNumber) + 1> m_Sums{};
};

}

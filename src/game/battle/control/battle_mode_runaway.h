#pragma once
#include "game/battle/control/battle_mode_daily.h"

namespace game {

struct DRBattleBaseRunaway;

// Out of town: the team fights its way down a road and takes what lies there. Won as soon as one of them reaches the
// end, lost when all have fallen.
class BattleModeRunaway : public BattleModeDaily {
public:
    BattleModeRunaway();

    void Init() override;
    void InitLogic() override;
    void Preload(LoadGate& gate) override;
    void Loaded() override;
    EntranceFilm Entrance() const override { return {.IsAlways = true}; }
    void Entered() override;
    int GetStartPlotId() const; // before the first of these battles; 0 later
    Plot PrePlot() const override;
    void PlotRead() override;
    void OnTimerIntervalUpdate() override;
    std::type_index PhaseAfter(std::type_index phase) const override;
    FinishCamera LastCameraMove() const override;
    std::string HowClose() const override;

    Vec3 DestinationPoint() const { return m_DestinationPoint; } // zero: there is none

private:
    std::vector<int> Companions() const; // heroes who hold the street; none of them is in the team
    void PlaceCompanions(LoadGate& gate);
    void PlaceTheirEnemies();
    void PlacePickThings(LoadGate& gate);
    void PlaceDestination(LoadGate& gate);
    void OnPickThingGet(int typeId);
    void UpdateDistance();

    const DRBattleBaseRunaway& m_Row;
    std::string m_EndPointName;
    Vec3 m_DestinationPoint;
    std::vector<Vec3> m_DesNavMeshPath;
};

}

#pragma once
#include "game/battle/control/battle_mode_daily.h"

namespace game {

struct DRBattleBaseRunaway;

// The team fights its way along a road out of the town and picks up what it finds. Won as soon as one hero reaches
// the end of the road, lost when all heroes are dead.
class BattleModeRunaway : public BattleModeDaily {
public:
    BattleModeRunaway();

    void Init() override;
    void InitLogic() override;
    void Preload(LoadGate& gate) override;
    void OnLoaded() override;
    EntranceCutscene Entrance() const override { return {.IsAlways = true}; }
    void OnEntered() override;
    int GetStartPlotId() const; // dialogue before the player's first battle of this mode; 0: already read
    Plot PrePlot() const override;
    void OnPlotRead() override;
    void OnTimerIntervalUpdate() override;
    std::type_index PhaseAfter(std::type_index phase) const override;
    FinishCamera GetFinishCamera() const override;
    std::string HowClose() const override;

    Vec3 DestinationPoint() const { return m_DestinationPoint; } // zero: the scene has no end point

private:
    std::vector<int> Companions() const; // the four heroes who defend the road; never heroes of the team
    void PlaceCompanions(LoadGate& gate);
    void PlaceEnemiesOfCompanions();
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

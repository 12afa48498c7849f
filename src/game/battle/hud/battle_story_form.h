#pragma once
#include "game/ui/game_form.h"

namespace game {

// How far a stage is: a bar over all its parts, and an icon for each that lights up once it is over. Stages of one
// round have two parts, those of two have four: BattleStoryFormPhaseProgressPanel1 and 2.
class BattleStoryFormPhaseProgressPanel : public View {
public:
    using View::View;
    void SetInfo(int progressIndex, int phases); // the part that begins, from 0
    void SetProgress(float progress);            // of this part, 0 to 1

private:
    int m_ProgressIndex = 0, m_Phases = 1;
};

// Over the battle form while the story is played: what is to be done, and how far it is.
class BattleStoryForm : public GameForm {
public:
    static std::any Sample();

    void SetPhaseInfo(int mode, int phaseIndex, int maxRound);
    void SetCarInfo(int curLife, int maxLife);
    void SetGuardNextWaveEnemyCDTime(int cdTime);             // seconds; told of the last ten
    void SetCollectInfo(int curCollect, int maxCollect);      // to be seen when the gear that flies has landed
    void UpdateUiCollectInfo(int curCollect, int maxCollect); // at once
    void SetCollectCDTime(int cdTime);
    void SetCurRoundProgress(float curRoundProgress);

private:
    void Bind() override;
    void Opened() override;
    Routine Fly(Vec2 from);

    BattleStoryFormPhaseProgressPanel* m_ProgressPanels[2] = {}; // by rounds
    int m_MaxRound = 0, m_CurCollect = 0, m_MaxCollect = 0;
    Scope m_Flight;
};

}

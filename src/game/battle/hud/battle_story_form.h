#pragma once
#include "game/ui/game_form.h"

namespace game {

// The progress bar of a story stage, with an icon for each part that lights up when the part is finished. Stages with
// one round have two parts, stages with two rounds have four.
class BattleStoryFormPhaseProgressPanel : public View {
public:
    using View::View;
    void SetInfo(int progressIndex, int phases); // index of the stage's part that begins; number of the stage's parts
    void SetProgress(float progress);            // progress within the current part of the stage, 0–1

private:
    int m_ProgressIndex = 0, m_Phases = 1;
};

// The form of the story mode: shows the current task and its progress above the battle form.
class BattleStoryForm : public GameForm {
public:
    static std::any Sample();

    void SetPhaseInfo(int mode, int phaseIndex, int maxRound);
    void SetCarInfo(int curLife, int maxLife);
    void SetGuardNextWaveEnemyCDTime(int cdTime);        // seconds until the next wave; shown only for the last ten
    void SetCollectInfo(int curCollect, int maxCollect); // the new number appears when the flying gear arrives
    void UpdateUiCollectInfo(int curCollect, int maxCollect); // the new number appears immediately
    void SetCollectCDTime(int cdTime);
    void SetCurRoundProgress(float curRoundProgress);

private:
    void Bind() override;
    void OnOpened() override;
    Routine Fly(Vec2 from);

    BattleStoryFormPhaseProgressPanel* m_ProgressPanels[2] = {}; // for missions with two parts and with four parts
    int m_MaxRound = 0, m_CurCollect = 0, m_MaxCollect = 0;
    Scope m_Flight;
};

}

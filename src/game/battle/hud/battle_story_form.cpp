/*
 * Shows the task of a story stage: a progress bar by parts, the life of a guarded car, countdowns
 * and a row of collected gears. SetPhaseInfo picks one of two progress panels by the number of
 * rounds, and SetCurRoundProgress then moves the bar of that panel. A collected gear first flies
 * across the form. The row is redrawn only at the end of the flight, from the counts that
 * SetCollectInfo has stored by then.
 */
#include "game/battle/hud/battle_story_form.h"

#include "engine/gui/gui.h"
#include "engine/gui/tweens.h"
#include "game/battle/control/battle_mode_story.h"
#include "game/battle/control/story_collection.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/core/text_utility.h"

namespace game {

// ---- BattleStoryFormPhaseProgressPanel

void BattleStoryFormPhaseProgressPanel::SetInfo(int progressIndex, int phases)
{
    m_ProgressIndex = progressIndex;
    m_Phases = phases;
    // The icons are numbered from 1. With a progressIndex of 2 out of 4 phases, icons 1 and 2 are
    // lit and icons 3 and 4 are not.
    for (int i = 0; i < phases; ++i) At(Format("ItemIcon{0}", i + 1)).SetPage(i < progressIndex ? 1 : 0);
    SetProgress(0);
}

void BattleStoryFormPhaseProgressPanel::SetProgress(float progress)
{
    // Finished parts count as whole units: index 1, progress 0.5 and 4 phases fill (1 + 0.5) / 4 =
    // 0.375 of the bar.
    At("Progress").SetAmount((float(m_ProgressIndex) + progress) / float(m_Phases));
}

// ---- BattleStoryForm

std::any BattleStoryForm::Sample() { return BattleStoryFormData{1}; }

void BattleStoryForm::Bind()
{
    m_ProgressPanels[0] = &Panel<BattleStoryFormPhaseProgressPanel>("FightingProgress1");
    m_ProgressPanels[1] = &Panel<BattleStoryFormPhaseProgressPanel>("FightingProgress2");
    On<BattleStorySearchCollectionGotRequestEventArgs>([this](const auto& event) {
        const auto from = The<engine::Gui>().FromWorld(event.Position);
        m_Flight.Begin();
        // If the place has no position on the screen, the gear starts from the middle of the form.
        m_Flight.Run([this, from] { return Fly(from.value_or(Vec2{Root().Width(), Root().Height()} * 0.5f)); });
    });
}

void BattleStoryForm::OnOpened()
{
    At("NextWaveEnemyTips").SetVisible(false);
    At("FlyCollection").SetAlpha(0);
    Root().SetPage("CtrlMode", Need<BattleStoryFormData>().StoryMode != BattleModeStory::GuardPart);
}

void BattleStoryForm::SetPhaseInfo(int mode, int phaseIndex, int maxRound)
{
    m_MaxRound = maxRound;
    Root().SetPage("CtrlMode", mode != BattleModeStory::GuardPart);
    // Each round has two parts, so index 1 in a stage with two rounds is written as 2/4.
    At(mode == BattleModeStory::GuardPart ? "GuardCarPanel.NumText" : "CollectPanel.NumText")
        .SetText(Format("{0}/{1}", phaseIndex + 1, 2 * maxRound));
    // There are panels for one and two rounds only. Other stages still get the number above, but
    // no bar.
    if (maxRound < 1 || maxRound > 2) return;
    Root().SetPage("PhaseCtrl", maxRound - 1);
    m_ProgressPanels[maxRound - 1]->SetInfo(phaseIndex, 2 * maxRound);
}

void BattleStoryForm::SetCurRoundProgress(float curRoundProgress)
{
    // m_MaxRound is 0 until SetPhaseInfo has run, so progress that comes earlier is ignored
    // instead of indexing the array with -1.
    if (m_MaxRound == 1 || m_MaxRound == 2) m_ProgressPanels[m_MaxRound - 1]->SetProgress(curRoundProgress);
}

void BattleStoryForm::SetCarInfo(int curLife, int maxLife)
{
    // The lower limit of 1 prevents a division by zero.
    engine::AmountTo(m_Scope, At("GuardCarPanel.Progress"), float(curLife) / float(std::max(maxLife, 1)), 0.3f);
    At("GuardCarPanel.ProgressText").SetText(Format("{0}/{1}", curLife, maxLife));
}

void BattleStoryForm::SetGuardNextWaveEnemyCDTime(int cdTime)
{
    constexpr int Last = 10;
    At("NextWaveEnemyTips").SetVisible(cdTime >= 1 && cdTime <= Last);
    At("NextWaveEnemyTips.TimeText").SetValues(Format("[color=#FCB905][size=32]{0}[/size][/color]", cdTime));
}

void BattleStoryForm::SetCollectCDTime(int cdTime)
{
    // A negative time leaves the last text in place.
    if (cdTime >= 0)
        At("CountDown.Time").SetText(TextUtility::GetTimeString(cdTime, TextUtility::SecondsFormat::MinutesSeconds));
}

// ---- Gears

void BattleStoryForm::SetCollectInfo(int curCollect, int maxCollect)
{
    m_CurCollect = curCollect;
    m_MaxCollect = maxCollect;
}

void BattleStoryForm::UpdateUiCollectInfo(int curCollect, int maxCollect)
{
    SetCollectInfo(curCollect, maxCollect);
    At("CollectPanel.ScrewList").SetCells(maxCollect, [curCollect](int i, Widget& gear) {
        gear.SetPage(i < curCollect ? 1 : 0);
    });
}

// Moves a gear from the position where it was found to the row of collected gears.
Routine BattleStoryForm::Fly(Vec2 from)
{
    using engine::Ease;
    Widget &gear = At("FlyCollection"), &goal = At("CollectPanel.FlyCollection");
    gear.Play("t0");
    gear.SetAlpha(1);
    gear.SetScale(1);
    gear.SetMiddle(from);
    // The gear rests for 0.6 s and then moves for 1 s, so it arrives at 1.6 s. The fade begins at
    // 1.4 s, shortly before the arrival, and the row is updated at 0.6 + 0.8 + 0.2 = 1.6 s.
    co_await RealSeconds{0.6f};
    MoveTo(m_Flight, gear, goal.PointIn(Root()), 1).Ease(Ease::InExpo);
    co_await RealSeconds{0.8f};
    FadeTo(m_Flight, gear, 0, 0.25f).Ease(Ease::InCubic);
    ScaleTo(m_Flight, gear, 0.8f, 0.25f).Ease(Ease::InCubic);
    co_await RealSeconds{0.2f};
    // Reads the fields now and not at the start of the flight, so counts that changed meanwhile
    // are shown correctly.
    UpdateUiCollectInfo(m_CurCollect, m_MaxCollect);
}

}

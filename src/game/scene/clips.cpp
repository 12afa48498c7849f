/*
 * Runs cutscenes whose markers call operations by name. TimeLineClipPlay handles slow motion, the
 * end callback and repeating; its boss version handles two more names and passes the rest on to
 * it. ArtsTimelineBossSkinController prepares a cutscene shared by several bosses: one of its Set
 * methods should run before the cutscene plays, since it shows the figure, binds the tracks to it
 * and decides which voice Cry uses.
 */
#include "game/scene/clips.h"

#include "engine/app/tables.h"
#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/motion/animator.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/core/enums/battles.h"
#include "game/core/sounds.h"
#include "game/data/rows/fighters.h"

#include <algorithm>

namespace game {

using namespace engine;

void TimeLineClipPlay::OnCreate() { m_PlayableDirector = &Object().Need<Timeline>(); }

void TimeLineClipPlay::OnEnable()
{
    m_PlayableDirector->WhenStopped(m_Scope, [this] { PlayComplete(); });
}

// Unlike the callback in OnEnable, m_SlowMotion is not tied to m_Scope, so it is ended here;
// otherwise the game could stay slow when a cutscene is cut short.
void TimeLineClipPlay::OnDisable() { m_SlowMotion.End(); }

void TimeLineClipPlay::PlayBegin() { m_PlayableDirector->Play(); }
void TimeLineClipPlay::Stop() { m_PlayableDirector->Stop(); }

void TimeLineClipPlay::PlayComplete()
{
    ClipTimeScaleEnd();
    m_IsCanOnClick = true;
    // The callback is cleared before it runs, so it runs once and may itself set a new one for the
    // next play.
    if (const auto call = std::exchange(m_PlayEnd, nullptr)) call();
}

void TimeLineClipPlay::OnKeypadDown()
{
    if (m_IsCanOnClick && The<Input>().WasKeyPressed(KeyCode::P)) {
        m_IsCanOnClick = false;
        PlayAgain();
    }
}

void TimeLineClipPlay::ClipTimeScaleBegin()
{
    // The factors multiply: with m_TimeScale 0.8 the first call gives 0.8 and the second 0.64.
    // Begin() drops the previous slowdown, so only the product applies.
    m_SpeedFactor *= m_TimeScale;
    m_SlowMotion.Begin();
    The<Clock>().Slow(m_SlowMotion, m_SpeedFactor);
}

void TimeLineClipPlay::ClipTimeScaleEnd()
{
    m_SpeedFactor = 1;
    m_SlowMotion.End();
}

bool TimeLineClipPlay::OnCall(Name operation, const CallValues&)
{
    static const Name begin = "ClipTimeScaleBegin", end = "ClipTimeScaleEnd", other = "DealOther",
                      key = "OnKeypadDown";
    if (operation == begin)
        ClipTimeScaleBegin();
    else if (operation == end)
        ClipTimeScaleEnd();
    else if (operation == key)
        OnKeypadDown();
    else if (operation != other)
        return false;
    else if (m_DealOther)
        m_DealOther();
    // A known name counts as handled even if no function has been set for it.
    return true;
}

bool ClipPlay_BossChangeState::OnCall(Name operation, const CallValues& values)
{
    static const Name up = "BossUpFunc", camera = "CM_Switch";
    if (operation == up)
        Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::CONTINUATIONANI, BattleModeEnum::CHAPTER});
    else if (operation != camera)
        return TimeLineClipPlay::OnCall(operation, values);
    else if (m_ChangeCamera)
        m_ChangeCamera();
    return true;
}

// Requests the change of state again by event, instead of restarting the timeline directly.
void ClipPlay_BossChangeState::PlayAgain() { Fire(BattleBossShowRequestEventArgs{BossExhibitEnum::CHANGESTATE, {}}); }

void ArtsTimelineBossSkinController::SetBossEnemyId(int enemyId)
{
    ShowFigure(enemyId, {"Animation Track", "ActorAnim"});
}
void ArtsTimelineBossSkinController::SetBossChangeStateEnemyId(int enemyId)
{
    ShowFigure(enemyId, {"BossAnimation Track"});
}

size_t ArtsTimelineBossSkinController::FigureIndex(int enemyId) const
{
    const auto* row = engine::Rows<DRMonsterBase>().Find(enemyId);
    const auto isIts = [&](const auto& figure) { return row && figure && figure->Object().Name() == row->AssetName; };
    const auto figure = std::find_if(m_AnimatorList.begin(), m_AnimatorList.end(), isIts);
    // Without a match, enemy 1203 gives index 3. That may lie beyond the list, so callers must
    // check the range.
    return figure == m_AnimatorList.end() ? size_t(enemyId % 10) : size_t(figure - m_AnimatorList.begin());
}

void ArtsTimelineBossSkinController::ShowFigure(int enemyId, std::initializer_list<const char*> tracks)
{
    const size_t skin = m_Figure = FigureIndex(enemyId);
    for (size_t i = 0; i < m_AnimatorList.size(); ++i) {
        // Empty entries are skipped. If the index is beyond the list, all figures are hidden.
        if (m_AnimatorList[i]) m_AnimatorList[i]->Object().SetActive(i == skin);
    }
    if (m_View && skin < m_Sizes.size()) m_View->SetLocalScale(Vec3{1, 1, 1} * m_Sizes[skin]);
    auto* cutscene = Object().FindInParents<Timeline>();
    if (!cutscene || skin >= m_AnimatorList.size() || !m_AnimatorList[skin]) return;
    for (const char* track : tracks) cutscene->Bind(track, &m_AnimatorList[skin]->Object());
}

bool ArtsTimelineBossSkinController::OnCall(Name operation, const CallValues&)
{
    if (operation != Name("Cry")) return false;
    if (m_Figure < m_Voices.size()) PlayGameSound(m_Voices[m_Figure]);
    return true;
}

}

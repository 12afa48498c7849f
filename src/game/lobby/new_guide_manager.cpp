/*
 * Keeps the player's progress through a chain of guide steps and decides which step runs next.
 * CheckGuide looks for a step that is due, ExecuteGuide starts it and opens its form, and
 * CompleteGuide records it, moves to the next id and checks again. WillGuideId is the step to
 * start next, CurrentGuideId the one last started or queued, and m_IsGuiding allows one running
 * step at a time. Interrupted lessons go through RestartLesson, which moves WillGuideId back and
 * removes completed marks. Finish and RestartLesson only change the data, so their callers save
 * it.
 */
#include "game/lobby/new_guide_manager.h"

#include "engine/app/forms.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/input_manager.h"
#include "game/core/queries.h"
#include "game/core/test_component.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/save/known_rows.h"
#include "game/save/views/pictures.h"
#include "game/save/views/role_view.h"
#include "game/sdk/reports.h"

#include <algorithm>

namespace game {

namespace {

// Steps that end when their stage is won.
constexpr std::pair<int, int> StageSteps[] = {{1011, NewGuideId::PASS_1_1}, {1021, NewGuideId::PASS_1_2},
                                              {1031, NewGuideId::PASS_1_3}, {1041, NewGuideId::PASS_1_4},
                                              {1051, NewGuideId::PASS_1_5}, {1061, NewGuideId::Farewell}};

// ---- Conditions: each has a name and parameters

bool Always(const Texts&) { return true; }
// Entry 0 of a condition is its type and the parameters start at 1. A missing parameter makes at()
// throw.
bool IsFormOpen(const Texts& condition)
{
    const auto form = FormByName(condition.at(1));
    return form && The<engine::Forms>().Find(*form);
}
// An unknown form name counts neither as open nor as closed, so a typing error in the table keeps
// the step from starting.
bool IsFormClosed(const Texts& condition) { return FormByName(condition.at(1)) && !IsFormOpen(condition); }
bool IsPanelShown(const Texts& condition)
{
    const auto panel = FromName<MenuPanelIndexEnum>(condition.at(1));
    return panel && CurrentMenuPanel() == panel;
}
bool IsStageWon(const Texts& condition)
{
    return The<ChapterManager>().IsStagePassedByIndex(ToInt(condition.at(1)), ToInt(condition.at(2)));
}
bool HasRoleLevel(const Texts& condition)
{
    const auto role = The<NewRoleManager>().GetRoleInfo(ToInt(condition.at(1)));
    return role && role->RoleLevel >= ToInt(condition.at(2));
}

using ConditionCheck = bool (*)(const Texts& condition);
// Indexed by the value of the condition enum, so the order here must match
// NewGuideStartConditionTypeEnum, and the next table NewGuideCompleteConditionTypeEnum. A new enum
// value needs an entry at the same place.
constexpr ConditionCheck StartChecks[] = {Always, IsFormOpen, IsFormClosed, IsPanelShown, IsStageWon};
constexpr ConditionCheck CompleteChecks[] = {Always, Always, HasRoleLevel, Always, IsFormOpen};

template <class Type>
bool AreMet(const TextLists& conditions, const ConditionCheck* checks)
{
    // All conditions must hold, and an empty list counts as met. An empty condition or an unknown
    // type is never met.
    return std::all_of(conditions.begin(), conditions.end(), [checks](const Texts& condition) {
        const auto type = condition.empty() ? std::nullopt : FromName<Type>(condition[0]);
        return type && checks[size_t(*type)](condition);
    });
}

bool IsWaitingForStage(const DRNewGuide& guide)
{
    // True if at least one required stage is not won yet. RestartLesson uses this to keep a hint
    // that the player could not have seen.
    return std::any_of(guide.StartGuideCondition.begin(), guide.StartGuideCondition.end(),
                       [](const Texts& condition) {
                           return !condition.empty() && condition[0] == "StagePass" && !IsStageWon(condition);
                       });
}

void InputControl(bool isOn) // only has an effect in battles, because the lobby has no controls for heroes
{
    // After the end of a battle the input is left as it is.
    if (The<BattleManager>().IsBattleFinish()) return;
    auto& input = The<InputManager>();
    isOn ? input.EnableInput() : input.DisableInput();
}

void AddOnce(std::vector<int>& list, int id)
{
    if (!Contains(list, id)) list.push_back(id);
}

}

// The table row is copied into the base class first, because the other members are built from its
// fields. A TextId of 12 gives the key "plot12".
VONewGuideInfo::VONewGuideInfo(int guideId)
    : DRNewGuide(GetDRNewGuide(guideId)), DialogRoleIcon(DialogRoleId > 0 ? Pictures::RoleVertan(DialogRoleId) : ""),
      TextKey("plot" + std::to_string(TextId))
{}

void VONewGuideInfo::OnGuideCompleteAction() const
{
    if (CompleteAction.size() < 2 || CompleteAction[0] != "CloseForm") return;
    if (const auto form = FormByName(CompleteAction[1])) The<engine::Forms>().Close(*form);
}

// ---- Progress

NewGuideManager::NewGuideManager() : SavedFeature(Constant::DBModule::NewGuide) {}

void NewGuideManager::Init()
{
    // Set before the base class starts up, because Subscribe decides by this flag which events to
    // listen to.
    m_IsEnableGuide = The<Test::TestComponent>().IsGuide;
    SavedFeature::Init();
}

void NewGuideManager::CreateData() { m_Saved.WillGuideId = GetDRNewGuideFirst().Id; }

void NewGuideManager::OnLoaded()
{
    // 0 means that there is no step and is valid. Any other id must still have a row, because
    // GetDRNewGuide is called with it later.
    const auto isKnown = [](int step) { return step == 0 || FindRowOrLog<DRNewGuide>("step of the guide", step); };
    if (!isKnown(m_Saved.CurrentGuideId)) m_Saved.CurrentGuideId = 0;
    if (!isKnown(m_Saved.WillGuideId)) { // continue with the first step that is not completed
        m_Saved.WillGuideId = GetDRNewGuideFirst().Id;
        // Follows NextGuideId from the first row. If all steps are completed, the id ends at the
        // end of the chain and no step is due.
        while (m_Saved.WillGuideId > 0 && IsComplete(m_Saved.WillGuideId))
            m_Saved.WillGuideId = GetDRNewGuide(m_Saved.WillGuideId).NextGuideId;
    }
    // Completes steps whose stage was won before the game had a guide, or just before the player closed the game.
    for (const auto& [stage, step] : StageSteps) {
        // The steps are finished in the order of the table, so WillGuideId ends up behind the last
        // one. If 1011 and 1021 are won and neither step is complete, the chain continues after
        // PASS_1_2.
        if (The<ChapterManager>().IsStagePassed(stage) && !IsComplete(step)) Finish(GetDRNewGuide(step));
    }
    // No form is open after loading, so a step that was running when the game was closed has to
    // start again from its lesson's beginning.
    RestartLesson();
}

void NewGuideManager::Subscribe()
{
    // The three queries are answered even if the guide is off; every step then counts as complete,
    // so features that wait for a step are not held back.
    IsGuideOn.SetHandler(m_Scope, [this] { return m_IsEnableGuide; });
    game::IsGuiding.SetHandler(m_Scope, [this] { return m_IsGuiding && !m_IsCovered; });
    IsGuideComplete.SetHandler(m_Scope, [this](int guideId) { return !m_IsEnableGuide || IsComplete(guideId); });
    if (!m_IsEnableGuide) return;

    m_Scope.On<CheckNewGuide>([this] { CheckGuide(); });
    m_Scope.On<game::ExecuteGuide>([this](const game::ExecuteGuide& event) { ExecuteGuide(event.Step); });
    m_Scope.On<game::CompleteGuide>([this](const game::CompleteGuide& event) {
        // Skips completed steps, because completing one again would set WillGuideId back to its
        // successor.
        if (!IsComplete(event.Step)) CompleteGuide(event.Step);
    });
    m_Scope.On<ResetGuide>([this] { CheckResetGuide(); });
    m_Scope.On<CompleteCurrentGuide>([this] { CompleteGuide(m_Saved.CurrentGuideId); });
    m_Scope.On<StagePassEvent>([this](const StagePassEvent& event) {
        if (event.StageType != StagePassEvent::Chapter) return;
        // A chapter battle that was not won restarts the lesson; a won one completes the step that
        // belongs to its stage.
        if (event.ResultEnum != BattleFinishResultEnum::MISSION_SUCESS) return CheckResetGuide();
        for (const auto& [stage, step] : StageSteps) {
            if (stage == event.StageId && !IsComplete(step)) CompleteGuide(step);
        }
    });
}

bool NewGuideManager::IsComplete(int guideId) const { return Contains(m_Saved.CompleteGuideIdList, guideId); }

int NewGuideManager::FindCanGuideId() const
{
    const int next = m_Saved.WillGuideId;
    // SPECIAL_GUIDE_2 is never found here. Like steps of type MANUAL_COMPLETE, it only starts when
    // ExecuteGuide is called with its id.
    if (!m_IsEnableGuide || next < 1 || next == NewGuideId::SPECIAL_GUIDE_2 || IsComplete(next)) return 0;
    const DRNewGuide& guide = GetDRNewGuide(next);
    // A step without a predecessor can start at once. The conditions are checked only if it is the
    // step's turn.
    const bool isItsTurn = guide.PrevGuideId < 1 || IsComplete(guide.PrevGuideId);
    const bool isDue = guide.GuideType != NewGuideType::MANUAL_COMPLETE && isItsTurn &&
                       AreMet<NewGuideStartConditionTypeEnum>(guide.StartGuideCondition, StartChecks);
    return isDue ? next : 0;
}

bool NewGuideManager::NeedsBattleHint() const
{
    // True in the gaps of the guide: it is on and not finished, but no step is running or due.
    return m_IsEnableGuide && !m_IsGuiding && !IsComplete(NewGuideId::Farewell) && FindCanGuideId() == 0;
}

bool NewGuideManager::CheckCompleteCondition(const DRNewGuide& guide) const
{
    return AreMet<NewGuideCompleteConditionTypeEnum>(guide.CompleteGuideCondition, CompleteChecks);
}

// ---- Changing steps

void NewGuideManager::CheckGuide()
{
    if (!m_IsEnableGuide || m_IsGuiding) return;
    if (const int due = FindCanGuideId())
        ExecuteGuide(due);
    else
        InputControl(true);
}

void NewGuideManager::ExecuteGuide(int guideId)
{
    // A running step is never replaced; the request is dropped.
    if (guideId < 1 || m_IsGuiding) return;
    const VONewGuideInfo guide(guideId);
    m_IsGuiding = true;
    m_IsCovered = false;
    Fire(GuideReport{guideId, false});
    // Progress is stored before the form opens, so that closing the game during the step still
    // leaves a record of where to restart.
    m_Saved.CurrentGuideId = guideId;
    m_Saved.CurrentGuideGroupId = guide.Group;
    Save(false);
    // These steps have no form. m_IsGuiding stays set until other code completes or resets the
    // step.
    if (guide.GuideType == NewGuideType::MANUAL_COMPLETE) return;
    The<engine::Forms>().Open(UIFormId::NewGuideForm, NewGuideFormData{guide});
    InputControl(true); // the input was disabled between two steps of a lesson
}

void NewGuideManager::CompleteGuide(int guideId)
{
    if (guideId < 1) return;
    const VONewGuideInfo guide(guideId);
    // Cleared before the action below, because closing a form may call Interrupt, which must not
    // restart this lesson. CheckGuide at the end would also return at once if it were still set.
    m_IsGuiding = false;
    guide.OnGuideCompleteAction();
    Finish(guide);
    Save(false);
    if (guide.NextGuideId > 0 && GetDRNewGuide(guide.NextGuideId).Group == guide.Group) InputControl(false);
    CheckGuide();
}

void NewGuideManager::Finish(const DRNewGuide& guide)
{
    Fire(GuideReport{guide.Id, true});
    AddOnce(m_Saved.CompleteGuideIdList, guide.Id);
    AddOnce(m_Saved.CompleteGuideGroupIdList, guide.Group);
    // The next step becomes the current one before it has started. RestartLesson can therefore
    // meet a current step that was never shown.
    m_Saved.WillGuideId = m_Saved.CurrentGuideId = guide.NextGuideId;
}

void NewGuideManager::Interrupt(int guideId)
{
    // Ignores a form that closes late, when its step has ended or another has become current.
    if (m_IsGuiding && guideId == m_Saved.CurrentGuideId) CheckResetGuide();
}

void NewGuideManager::CheckResetGuide()
{
    RestartLesson();
    Save(false);
}

void NewGuideManager::RestartLesson()
{
    m_IsGuiding = false;
    // Without a current step, the one that waits to start is used.
    const int current = m_Saved.CurrentGuideId, open = current > 0 ? current : m_Saved.WillGuideId;
    const bool isHint = current > 0 && GetDRNewGuide(current).GuideType == NewGuideType::SOFT_CLICK;
    if (isHint && !IsWaitingForStage(GetDRNewGuide(current))) {
        Finish(GetDRNewGuide(current)); // a hint is completed even if the player did not follow it
    } else if (open > 0 && !IsComplete(open)) {
        // ResetGuideId names the step where the lesson begins again; without one, the open step
        // itself is repeated.
        const int lesson = GetDRNewGuide(open).ResetGuideId;
        m_Saved.WillGuideId = lesson > 0 ? lesson : open;
    }
    // Removes the marks of the steps to be repeated, because FindCanGuideId skips completed ones.
    // If step 5 is open and resets to 3, then 3 and 4 are unmarked, and the loop stops at 5, which
    // has no mark.
    for (int id = m_Saved.WillGuideId; id > 0 && IsComplete(id); id = GetDRNewGuide(id).NextGuideId)
        std::erase(m_Saved.CompleteGuideIdList, id);
}

}

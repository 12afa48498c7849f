#pragma once
#include "engine/base/assets.h"
#include "engine/motion/tween.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"
#include "game/lobby/battle_line.h"

#include <functional>
#include <optional>
#include <string>

namespace game {

struct DRChapterStage;

// The maps of one difficulty: the chapter that was shown last, and the newest unlocked chapter if it is another one.
class SceneChapter {
public:
    explicit SceneChapter(int difficulty) : m_Diff(difficulty) {}

    void RecordSceneData(); // stores the newest chapter and stage as the ones to show
    void InitChapter();     // loads the maps; a missing map is logged and stays empty
    bool IsLoadComplete() const { return m_Gate && m_Gate->IsOpen(); }
    bool IsMoving() const { return m_CameraTween.IsPlaying(); } // true: the camera moves to the newest chapter
    int ChapterIndex() const { return m_SceneChapterIndex; }
    int StageIndex() const { return m_SceneStageIndex; }

    void PlaceCamera();
    Vec3 GetBoxPoint() const { return m_Current ? m_Current->GetBoxPoint() : Vec3(); }
    // Returns the position of a stage of the current chapter. `stage` counts from 1.
    Vec3 GetStagePos(int stage) const { return m_Current ? m_Current->GetStagePos(stage) : Vec3(); }
    // Shows the path, then the mark of a defeated boss (−1: no boss) and the arrow above the next stage (null: no
    // arrow).
    void ShowLine(bool areAllPassed, int passedBoss, const DRChapterStage* next);
    void HideLine();
    void MoveNextChapter(std::function<void()> onArrival); // moves the camera to the newest chapter; takes 2 seconds

private:
    void ShowArrow(const DRChapterStage& stage);

    int m_Diff;
    int m_SceneChapterIndex = 0, m_SceneStageIndex = 0; // 0: nothing selected yet
    engine::Ref<BattleLineManager> m_Current, m_Next;
    engine::Asset<engine::Template> m_ArrowAsset;
    engine::Ref<engine::SceneObject> m_Arrow;
    std::optional<LoadGate> m_Gate;
    Scope m_Loading, m_MotionScope;
    engine::Tween m_CameraTween;
};

}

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

// The maps of one difficulty: the chapter that was seen last, and the newest one if the player has moved on.
class SceneChapter {
public:
    explicit SceneChapter(int difficulty) : m_Diff(difficulty) {}

    void RecordSceneData(); // what is shown is the newest chapter and its stage
    void InitChapter();     // loads the maps; one that is missing is an empty place, and the log names it
    bool IsLoadComplete() const { return m_Gate && m_Gate->IsOpen(); }
    bool IsMoving() const { return m_Move.Playing(); } // to the newest chapter
    int ChapterIndex() const { return m_SceneChapterIndex; }
    int StageIndex() const { return m_SceneStageIndex; }

    void PlaceCamera();
    Vec3 GetBoxPoint() const { return m_Current ? m_Current->GetBoxPoint() : Vec3(); }
    Vec3 GetStagePos(int stage) const { return m_Current ? m_Current->GetStagePos(stage) : Vec3(); } // the first is 1
    // Then a boss who was passed (−1: none) gets his mark, and the arrow stands over the next stage, if there is one.
    void ShowLine(bool areAllPassed, int passedBoss, const DRChapterStage* next);
    void HideLine();
    void MoveNextChapter(std::function<void()> arrived); // the camera flies there in 2 seconds

private:
    void ShowArrow(const DRChapterStage& stage);

    int m_Diff;
    int m_SceneChapterIndex = 0, m_SceneStageIndex = 0; // 0: nothing is recorded
    engine::Ref<BattleLineManager> m_Current, m_Next;
    engine::Asset<engine::Template> m_ArrowAsset;
    engine::Ref<engine::SceneObject> m_Arrow;
    std::optional<LoadGate> m_Gate;
    Scope m_Loading, m_Moving;
    engine::Tween m_Move;
};

}

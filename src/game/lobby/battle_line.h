#pragma once
#include "engine/draw/mesh.h"
#include "engine/draw/renderer.h"
#include "engine/world/object.h"

#include <vector>

namespace game {

// The path through a chapter on its map: a point for each stage, the road between them, and marks at bosses that are
// not defeated. The map's object has a child "Points" with one child for each stage, a "CameraPoint" and a
// "BoxPoint".
class BattleLineManager : public engine::Component {
public:
    void Init(int chapter, int difficulty);
    // Shows the points of the stages one after the other, those before `stage` as passed; then calls `shown`.
    void ActivePoint(int stage, bool areAllPassed, std::function<void()> shown);
    void Hide();
    void PassBoss(int stageNumber); // shows the mark of a defeated boss until Hide

    engine::Vec3 GetCameraPoint() const;
    engine::Vec3 GetBoxPoint() const;          // position for a supply box
    engine::Vec3 GetStagePos(int stage) const; // `stage` counts from 1; above Count(): the last stage
    int Count() const { return int(m_Points.size()); }

    void OnFrame(float) override;

private:
    struct Point {
        engine::Vec3 Position;
        engine::Ref<engine::SceneObject> Mark;
    };
    static void DrawSkull(engine::SceneObject& mark);
    engine::SceneObject& MakeMark(const engine::MeshRef& mesh, engine::Vec3 position);

    std::vector<Point> m_Points, m_Bosses;         // m_Bosses: only undefeated bosses
    engine::Ref<engine::SceneObject> m_PassedBoss; // mark of the boss that was defeated last
    engine::Ref<engine::Line> m_Line;
    engine::Scope m_ShowScope;
};

}

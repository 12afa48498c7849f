#pragma once
#include "engine/draw/mesh.h"
#include "engine/draw/renderer.h"
#include "engine/world/object.h"

#include <vector>

namespace game {

// The way through a chapter on its map: a point for each stage, the road between them, marks over bosses still to
// come. The map's object has a child "Points" with one child for each stage, a "CameraPoint" and a
// "BoxPoint".
class BattleLineManager : public engine::Component {
public:
    void Init(int chapter, int difficulty);
    // Those before `stage` are behind the player. The points light up one after the other, then `shown` runs.
    void ActivePoint(int stage, bool areAllPassed, std::function<void()> shown);
    void Hide();
    void PassBoss(int stageNumber); // his mark comes, and stays until the line goes

    engine::Vec3 GetCameraPoint() const;
    engine::Vec3 GetBoxPoint() const;          // where a supply box may stand
    engine::Vec3 GetStagePos(int stage) const; // the first is 1; beyond the last: the last
    int Count() const { return int(m_Points.size()); }

    void OnFrame(float) override;

private:
    struct Point {
        engine::Vec3 Place;
        engine::Ref<engine::SceneObject> Shown;
    };
    static void DrawSkull(engine::SceneObject& mark);
    engine::SceneObject& Mark(const engine::MeshRef& mesh, engine::Vec3 place);

    std::vector<Point> m_Points, m_Bosses;     // of the bosses only those that are still alive
    engine::Ref<engine::SceneObject> m_Passed; // the mark of the boss passed last
    engine::Ref<engine::Line> m_Line;
    engine::Scope m_Showing;
};

}

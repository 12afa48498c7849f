#pragma once
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace game {

// In a battle's scene: the arrow that shows a leader who stands about where to go.
class RoleDirectionGuid : public engine::Component {
public:
    void SetDefaultDirPoint(engine::SceneObject* guidePoint) { m_GuidePoint = guidePoint; }

    void Fields(Archive& a) override { a("DirObj", m_DirObj)("GuidePoint", m_GuidePoint)("OffsetDis", m_OffsetDis); }
    void OnEnable() override;

private:
    void ShowDir(const engine::SceneObject* followObj); // it stays there, whoever moves
    void CloseDir();

    engine::Tied<engine::SceneObject> m_DirObj, m_GuidePoint;
    float m_OffsetDis = 3; // metres from the hero
};

}

#pragma once
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace game {

// An arrow in a battle's scene. It shows where to go when the leader has not moved for a while.
class RoleDirectionGuid : public engine::Component {
public:
    void SetDefaultDirPoint(engine::SceneObject* guidePoint) { m_GuidePoint = guidePoint; }

    void Fields(Archive& a) override { a("DirObj", m_DirObj)("GuidePoint", m_GuidePoint)("OffsetDis", m_OffsetDis); }
    void OnEnable() override;

private:
    void ShowDir(const engine::SceneObject* followObj); // puts the arrow near the hero; it does not follow the hero
    void CloseDir();

    engine::PathRef<engine::SceneObject> m_DirObj, m_GuidePoint;
    float m_OffsetDis = 3; // metres between hero and arrow
};

}

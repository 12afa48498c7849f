#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

namespace engine {
class Collider;
class Line;
}

namespace game {

// A ring above an object. It fills up while a hero stays beside the object. Needs the child "Ring" with the child
// "LightSpot", which moves along the ring.
class ProgressRing : public engine::Component {
public:
    void OnCreate() override;
    void OnFrame(float realElapsed) override;

    void Reset(); // empties and hides the progress ring
    void UpdateProgress(float share);
    void ShowProgress(bool isShow);

private:
    engine::SceneObject *m_ProgressNode = nullptr, *m_LightSpot = nullptr;
    engine::Line* m_ProgressImg = nullptr;
};

// Activated when heroes have stood beside it long enough. The time of all visits is added up; two heroes are twice as
// fast.
class TimedVisitTrigger : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;

protected:
    explicit TimedVisitTrigger(float reach) : m_Reach(reach) {} // a hero within `reach` metres is a visitor
    virtual float Duration() const = 0; // seconds until one hero beside this object activates it
    virtual void OnActivated() = 0;

    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnStay(engine::Collider& other) override;
    void OnExit(engine::Collider& other) override;

private:
    const float m_Reach;
    ProgressRing* m_Ring = nullptr;
    float m_ActiveTimer = 0;
    bool m_IsActivated = false;
};

}

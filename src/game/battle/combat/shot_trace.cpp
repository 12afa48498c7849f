#include "game/battle/combat/shot_trace.h"

#include "engine/draw/renderer.h"
#include "game/battle/actors/scene_entity.h"
#include "game/core/kinds.h"
#include "game/core/names.h"

namespace game {

namespace {

struct ShotLineData : SceneEntityData {
    Vec3 From, To;
    engine::Color Colour;
    float Width = 0;
};

class ShotLine : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Effect;

private:
    void OnInit() override
    {
        SceneEntity::OnInit();
        m_Line = &Object().Need<engine::Line>();
    }
    void OnShow(engine::EntityData& data) override
    {
        SceneEntity::OnShow(data);
        m_Data = &dynamic_cast<ShotLineData&>(data);
        m_Left = 1;
        m_Line->SetPoints(std::array{m_Data->From, m_Data->To});
        Draw();
    }
    void OnUpdate(float elapsed, float realElapsed) override
    {
        SceneEntity::OnUpdate(elapsed, realElapsed);
        m_Left -= elapsed / 0.12f;
        if (m_Left <= 0) return HideSelf();
        Draw();
    }
    void Draw()
    {
        const float glow = m_Left * (2 - m_Left); // bright first, then soon gone
        engine::Color near = m_Data->Colour, far = near;
        near.A *= 0.4f * glow, far.A *= glow;
        m_Line->SetColors(near, far);
        m_Line->SetWidth(m_Data->Width * 0.4f, m_Data->Width * glow);
    }

    engine::Line* m_Line = nullptr;
    ShotLineData* m_Data = nullptr;
    float m_Left = 0;
};

}

void ShotTrace::Leave(Vec3 from, Vec3 to) const
{
    auto data = engine::MakePooled<ShotLineData>();
    static const engine::Name line{"shot_line"};
    data->AssetName = line;
    data->From = from, data->To = to, data->Colour = m_Colour, data->Width = m_Width;
    The<engine::Entities>().Show<ShotLine>(data);
}

}

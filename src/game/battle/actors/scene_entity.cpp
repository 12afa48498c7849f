#include "game/battle/actors/scene_entity.h"

#include "engine/base/services.h"

namespace game {

void SceneEntity::OnShow(engine::EntityData& data)
{
    m_Data = &dynamic_cast<SceneEntityData&>(data);
    Object().SetName(m_Data->Name);
    Object().SetLocalScale(m_Size * m_Data->Scale);
}

void SceneEntity::HideSelf() { engine::The<engine::Entities>().Hide(*this); }

}

#pragma once
#include "engine/app/entity.h"
#include "engine/base/pool.h"
#include "engine/base/text.h"

namespace game {

class TargetableObject;

class SceneEntityData : public engine::EntityData {
public:
    explicit SceneEntityData(int typeId = 0) : TypeId(typeId), Name(engine::FormatWithoutCopy("Entity_{0}", Id)) {}

    const int TypeId; // id of the entity's table row: of a hero, a monster, an effect …
    std::basic_string<char, std::char_traits<char>, engine::PoolAllocator<char>> Name; // pooled: often allocated
    engine::Vec3 Scale{1, 1, 1}; // multiplies the size of the scene object
    float Height = 0;

    engine::Ref<TargetableObject> AttackObject; // fighter who sent this entity; null: no fighter, or he is hidden
    engine::LayerMask TargetLayer = 0;          // layers whose objects the entity may hit
    bool EndsWithSender = false;                // true: hidden when the sender dies or is hidden
};

// Base of all entities on the battlefield. Keeps the data that was passed to Show.
class SceneEntity : public engine::Entity {
public:
    SceneEntityData& GetSceneEntityData() const { return *m_Data; }

    // True while time is stopped for the fighter who sent this entity. Without a living sender: true during any time
    // stop if the entity can hit heroes, otherwise while time is stopped for its parent.
    bool IsTimeStopped() const override;

protected:
    void OnInit() override { m_BaseScale = Object().LocalScale(); }
    void OnShow(engine::EntityData& data) override;
    void HideSelf();

private:
    SceneEntityData* m_Data = nullptr;
    engine::Vec3 m_BaseScale{1, 1, 1};
};

}

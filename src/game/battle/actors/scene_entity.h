#pragma once
#include "engine/app/entity.h"
#include "engine/base/pool.h"
#include "engine/base/text.h"

namespace game {

class TargetableObject;

class SceneEntityData : public engine::EntityData {
public:
    explicit SceneEntityData(int typeId = 0) : TypeId(typeId), Name(engine::FormatBriefly("Entity_{0}", Id)) {}

    const int TypeId; // the row that it stands for: a hero's, a monster's, an effect's …
    std::basic_string<char, std::char_traits<char>, engine::PoolAllocator<char>> Name; // dozens a second
    engine::Vec3 Scale{1, 1, 1}; // of the size that its object has
    float Height = 0;

    engine::Ref<TargetableObject> AttackObject; // the fighter who sent it; null: no sender, or hidden
    engine::LayerMask TargetLayer = 0;          // whom it may hit
    bool EndsWithSender = false;                // hidden when the sender dies or is hidden
};

// An entity of the battlefield. It keeps the data with which it was shown.
class SceneEntity : public engine::Entity {
public:
    SceneEntityData& GetSceneEntityData() const { return *m_Data; }

    // What a fighter has sent stops in time with that fighter, what aims at heroes also after the sender's death.
    bool StandsStill() const override;

protected:
    void OnInit() override { m_Size = Object().LocalScale(); }
    void OnShow(engine::EntityData& data) override;
    void HideSelf();

private:
    SceneEntityData* m_Data = nullptr;
    engine::Vec3 m_Size{1, 1, 1};
};

}

#pragma once
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/bombs.h"

namespace game {

// Lycuris. Shoots at nobody: leaves toys where they will come, and throws those that go by themselves.
class Role1017 : public RoleBase, public IBombOwner {
public:
    using RoleBase::Fire;
    bool Fire() override;
    Vec3 GetNextPutPostion() const;          // where the next toy would lie
    bool IsCanPutPosition(Vec3 place) const; // none lies there

protected:
    void OnShow(engine::EntityData& data) override;
    float GetAddChipAttr(AttributeTypeEnum type, int skillId) const override;

private:
    Hit MakeBomb();
};

}

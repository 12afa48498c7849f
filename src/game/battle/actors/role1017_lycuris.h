#pragma once
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/bombs.h"

#include <array>
#include <optional>

namespace game {

// Lycuris. Shoots at nobody: leaves toys where they will come, and throws those that go by themselves.
class Role1017 : public RoleBase, public IBombOwner {
public:
    using RoleBase::Fire;
    bool Fire() override;
    Vec3 GetNextPutPostion() const;          // where the next toy would lie
    bool IsCanPutPosition(Vec3 place) const; // none lies there

    // For skills that leave several: a fan of five places before him, the next free one each time.
    struct PutDown {
        Vec3 Place;
        float Angle = 0; // degrees to the right of where he looks
    };
    std::array<PutDown, 5> GetPutBoomPositions() const;
    std::optional<PutDown> SetBoomPutDowmPositionAndAngele(); // none: all are taken

protected:
    void OnShow(engine::EntityData& data) override;
    float GetAddChipAttr(AttributeTypeEnum type, int skillId) const override;

    void OnMoveStateChange() override;

private:
    Hit MakeBomb();
    size_t m_BoomIndex = 0; // where the search of the fan goes on
};

}
